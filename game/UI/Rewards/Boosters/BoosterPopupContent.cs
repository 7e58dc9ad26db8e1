/*
 * Fills the body of the booster popup with the player's stock, the bonus and the time. Refresh
 * redraws everything from BoosterWallet, BoosterService and the economy's tuning. It runs on
 * binding, whenever the Silver stock, the booster or the language changes while the view is
 * enabled, and about once a second while a booster runs.
 */
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>How many boosters the player has, what they give, and how long one lasts or has left.</summary>
public sealed class BoosterPopupContent : PopupContentView
{
    [Authored] Node ownedIcon, emptyIcon, countBadge, clock;
    [Authored] Text countLabel, bonusLabel, bonusCaption, stateLabel, plateCaption;
    [Authored] ArcadeText plateValue;
    [Authored] Color activeColor = new(0.349f, 1f, 0.749f), readyColor = new(0.349f, 0.851f, 1f), noneColor = new(0.722f, 0.8f, 0.859f);
    [Authored] float captionXWithClock = 74f, captionXWithoutClock = 34f;

    /// <summary>
    /// The seconds left at the last Refresh. Until the first one it is -1, which keeps OnFrame
    /// idle.
    /// </summary>
    int shownSeconds = -1;
    float nextCheck;

    /// <summary>What a running booster adds to the Silver of a race.</summary>
    public static string BonusText => LocalizationService.Format(LocKey.UiBoosterBonus, "+{percent}%",
        new { percent = LocaleFormatting.Integer((int)MathF.Round(EconomyFormulas.BoosterTuning.bonusRate * 100f)) });

    /// <summary>The same with its object, in one line.</summary>
    public static string BonusLine => $"{BonusText} {BonusCaption}";

    static string BonusCaption => LocalizationService.Get(LocKey.UiBoosterBonusCaption, "RACE SILVER");

    public void Refresh()
    {
        int count = BoosterWallet.Count(BoosterType.Silver);
        (shownSeconds, nextCheck) = (BoosterService.RemainingSilverSeconds, Time.UnscaledNow + 1f);
        // Running outranks the stock: with the last booster in use the state reads ACTIVE and the
        // owned icon stays, though the count badge is hidden.
        bool running = shownSeconds > 0;

        (ownedIcon.Active, emptyIcon.Active) = (running || count > 0, !running && count < 1);
        (countBadge.Active, countLabel.Value) = (count > 0, "x" + LocaleFormatting.Integer(count));
        (bonusLabel.Value, bonusCaption.Value) = (BonusText, BonusCaption);
        (stateLabel.Value, stateLabel.Color) = running ? (LocalizationService.Get(LocKey.UiBoosterStateActive, "ACTIVE"), activeColor)
            : count > 0 ? (LocalizationService.Get(LocKey.UiBoosterStateReady, "READY"), readyColor)
            : (LocalizationService.Get(LocKey.UiBoosterStateNone, "NONE LEFT"), noneColor);

        // The clock and the caption's place go together, as the caption moves to make room. Below,
        // a booster's length is rounded up to whole minutes: 1800 seconds give 30M, 1801 give 31M.
        clock.Active = running;
        plateCaption.Rect.Position = plateCaption.Rect.Position.WithX(running ? captionXWithClock : captionXWithoutClock);
        (plateCaption.Value, plateValue.Text) = running
            ? (LocalizationService.Get(LocKey.UiBoosterTimeLeft, "TIME LEFT"), DailyMissionFormat.TimeLeft(TimeSpan.FromSeconds(shownSeconds)))
            : (LocalizationService.Get(LocKey.UiBoosterLasts, "LASTS"), LocaleFormatting.Integer((EconomyFormulas.BoosterTuning.durationSeconds + 59) / 60) + "M");
    }

    protected override void OnBound() => Refresh();

    protected override void OnEnable()
    {
        BoosterWallet.Changed += OnWalletChanged;
        BoosterService.Changed += Refresh;
        LocalizationService.Changed += Refresh;
    }

    /// <summary>
    /// Mirrors OnEnable line by line; a handler left behind would go on refreshing a disabled view.
    /// </summary>
    protected override void OnDisable()
    {
        BoosterWallet.Changed -= OnWalletChanged;
        BoosterService.Changed -= Refresh;
        LocalizationService.Changed -= Refresh;
    }

    protected override void OnFrame()
    {
        // Unscaled time keeps the countdown going when game time is slowed or stopped. The refresh
        // that finds no time left switches the plate back to LASTS, and the polling ends with it.
        if (shownSeconds > 0 && Time.UnscaledNow >= nextCheck) Refresh();
    }

    void OnWalletChanged(BoosterType type)
    {
        if (type == BoosterType.Silver) Refresh();
    }
}
