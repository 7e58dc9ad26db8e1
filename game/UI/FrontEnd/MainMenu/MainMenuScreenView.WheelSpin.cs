/*
 * Draws the wheel tile from the spin wallet: title, colours, icon, spin count and countdown.
 * RefreshWheelSpinStatus recomputes the whole tile on show, on wallet and economy changes, and
 * once a second from Tick. Because it runs so often, it scales from resting values captured once
 * rather than from what is on screen.
 */
using Vantor.App;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.FrontEnd;

// The wheel's tile: lit while a spin is at hand, and otherwise counting down to the next.
public sealed partial class MainMenuScreenView
{
    [Authored(Optional = true)] Button wheelSpinButton;
    [Authored(Optional = true)] Node wheelSpinTimerPanel, wheelSpinCountPanel;
    [Authored(Optional = true)] Text wheelSpinTitle, wheelSpinStatusLabel, wheelSpinCountLabel;
    [Authored(Optional = true)] Graphic wheelSpinPlate;
    [Authored(Optional = true)] WheelSpinIcon wheelSpinIcon;
    [Authored(Optional = true)] UiAttentionGlow wheelSpinGlow;
    [Authored] Color wheelSpinReadyColor = MenuStyle.Go, wheelSpinCooldownColor = new(0.24f, 0.28f, 0.34f);
    [Authored] Color wheelSpinSuperColor = new(1f, 0.74f, 0.18f), wheelSpinSuperGlowColor = new(1f, 0.72f, 0.16f);
    [Authored] float wheelSpinIconReadyScale = 1.18f, wheelSpinIconReadyY = -22f;

    float nextWheelClockRefresh;
    (Color Glow, Vector2 IconSize, float IconY)? wheelSpinResting;

    /// <summary>
    /// Minutes are cut off, not rounded: 59 seconds gives "&lt;1m", 59:59 gives "59m" and 135
    /// minutes gives "2h 15m".
    /// </summary>
    public static string FormatSpinCountdown(TimeSpan remaining) => (int)remaining.TotalMinutes switch
    {
        < 1 => "<1m",
        < 60 and var minutes => $"{minutes}m",
        var minutes => $"{minutes / 60}h {minutes % 60:00}m",
    };

    void RefreshWheelSpinStatus()
    {
        bool open = CanOpen(FeatureId.WheelSpin);
        wheelSpinButton?.Node.Active = open;
        if (!open) return;

        WheelSpinType best = WheelSpinWallet.BestAvailable;
        // Other spin types are not counted, so the count panel stays hidden for them even though
        // the tile is lit.
        int count = best == WheelSpinType.Regular ? WheelSpinWallet.Spins : 0;
        bool super = WheelSpinWallet.IsSuper(best), idle = best == WheelSpinType.Regular && count < 1;
        // An offered ad spin gives the plate its ready colour, but the tile still counts as idle:
        // no highlight, and the icon keeps its resting size.
        bool lit = !idle || WheelSpinWallet.AdSpinOffered;
        UiRect? icon = wheelSpinIcon?.Node.Rect();
        // Must run before the glow, icon size and position are written below, or the altered look
        // would be stored as the resting one.
        wheelSpinResting ??= (wheelSpinGlow?.Color ?? Color.White, icon?.Size ?? Vector2.Zero, icon?.Position.Y ?? 0f);

        wheelSpinIcon?.Show(best);
        SetText(wheelSpinTitle, super ? "SUPER SPIN" : "WHEEL SPIN");
        wheelSpinTitle?.Tint = super ? wheelSpinSuperColor : Color.White;
        wheelSpinGlow?.Color = super ? wheelSpinSuperGlowColor : wheelSpinResting.Value.Glow;
        wheelSpinGlow?.SetHighlighted(!idle);
        wheelSpinPlate?.Color = super ? wheelSpinSuperColor : lit ? wheelSpinReadyColor : wheelSpinCooldownColor;

        // The daily clock only starts with the first spin.
        bool clock = idle && WheelSpinWallet.FirstSpinTaken;
        wheelSpinTimerPanel?.Active = clock;
        wheelSpinCountPanel?.Active = count > 0;
        if (count > 0) SetText(wheelSpinCountLabel, $"{count}");
        if (idle) SetText(wheelSpinStatusLabel, FormatSpinCountdown(WheelSpinWallet.DailyTimeRemaining));
        ApplyWheelSpinIconRect(icon, held: !idle, aboveClock: clock);
    }

    void ApplyWheelSpinIconRect(UiRect? icon, bool held, bool aboveClock)
    {
        if (icon == null || wheelSpinResting is not { } resting) return;
        // Multiplying the resting size keeps repeated refreshes from growing the icon: at 1.18, a
        // width of 100 becomes 118 and stays there.
        icon.Size = resting.IconSize * (held ? wheelSpinIconReadyScale : 1f);
        // The clock shows only when idle, so a held spin uses the ready height; so does an idle
        // tile whose clock has not started.
        icon.Position = icon.Position.WithY(aboveClock ? resting.IconY : wheelSpinIconReadyY);
    }
}
