/*
 * Shows one of three states: an empty icon, an icon with a count, or a running booster with glows
 * and orbiting dots. Refresh reads the wallet and the service and sets the state; OnFrame animates
 * only while that state is active. Events redraw at once, and a poll every second catches time
 * running out between them. Animation uses unscaled time, so it does not follow the game's time
 * scale.
 */
using Vantor.UI.Rewards;

namespace Vantor.UI.Widgets;

/// <summary>The booster chip: how many the player holds, or, while one runs, a pulse and comets round its outline.</summary>
public sealed class BoosterStatusButton : Component
{
    const float PulsePeriod = 1.4f, IconPulse = 0.09f, GlowPulse = 0.12f, OrbitSpeed = 320f, TrailGap = 15f, PollSeconds = 1f;
    const int DotsPerComet = 4;

    [Authored] Button button;
    [Authored] UiRect icon;
    [Authored] Node emptyIcon, countBadge, orbitRoot;
    [Authored] Text countLabel;
    [Authored] Graphic chipGlow, iconGlow;
    [Authored] UiRect[] orbitDots = [];
    [Authored] float orbitHalfWidth = 152f, orbitHalfHeight = 48f, orbitRadius = 22f;

    float nextRefresh;
    int displayedOwned = -1;
    bool active;

    Vector2 Straights => new(orbitHalfWidth - orbitRadius, orbitHalfHeight - orbitRadius);
    /// <summary>
    /// Four quarter arcs make one full circle, and Straights holds half lengths, hence the 4. The
    /// default sizes give 138.2 + 4 * (130 + 26), about 762 units, or 2.4 seconds a lap.
    /// </summary>
    float Perimeter => Maths.Tau * orbitRadius + 4f * (Straights.X + Straights.Y);

    protected override void OnEnable()
    {
        button.BindWithSound(Open);
        BoosterWallet.Changed += OnWalletChanged;
        BoosterService.Changed += Redraw;
        LocalizationService.Changed += Redraw;
        Redraw();
    }

    protected override void OnDisable()
    {
        BoosterWallet.Changed -= OnWalletChanged;
        BoosterService.Changed -= Redraw;
        LocalizationService.Changed -= Redraw;
    }

    protected override void OnFrame()
    {
        if (Time.UnscaledNow >= nextRefresh) Refresh();
        if (!active) return;

        float pulse = 0.5f + 0.5f * MathF.Sin(Time.UnscaledNow * Maths.Tau / PulsePeriod);
        icon.Node.LocalScale = new Vector3(new Vector2(1f + IconPulse * pulse), 1f);
        chipGlow.Alpha = Maths.Lerp(0.6f, 1f, pulse);
        iconGlow.Alpha = Maths.Lerp(0.55f, 1f, pulse);
        iconGlow.Node.LocalScale = new Vector3(new Vector2(1f + GlowPulse * pulse), 1f);

        // Whole comets share the outline evenly. Max avoids dividing by zero when there are fewer
        // than four dots.
        float spacing = Perimeter / Math.Max(1, orbitDots.Length / DotsPerComet);
        float lead = Time.UnscaledNow * OrbitSpeed;
        // Dot 5 belongs to comet 1 and trails its head by 15 units.
        for (int i = 0; i < orbitDots.Length; i++)
            orbitDots[i].Position = OutlinePoint(lead + spacing * (i / DotsPerComet) - TrailGap * (i % DotsPerComet));
    }

    static void Open()
    {
        BoosterPopup.Show();
    }

    void OnWalletChanged(BoosterType type) => Redraw();

    void Redraw()
    {
        // No real count equals -1, so the label is rewritten even if the number is unchanged, as
        // after a change of language.
        displayedOwned = -1;
        Refresh();
    }

    void Refresh()
    {
        nextRefresh = Time.UnscaledNow + PollSeconds;
        int owned = BoosterWallet.Count(BoosterType.Silver);
        active = BoosterService.RemainingSilverSeconds > 0;
        emptyIcon.Active = !active && owned < 1;
        icon.Node.Active = active || owned > 0;
        countBadge.Active = !active && owned > 0;
        if (owned != displayedOwned) countLabel.Value = LocaleFormatting.Integer(owned);
        displayedOwned = owned;
        chipGlow.Node.Active = active;
        iconGlow.Node.Active = active;
        orbitRoot.Active = active;
        // OnFrame stops pulsing once inactive, which would leave the icon at its last swollen
        // size.
        if (!active) icon.Node.LocalScale = Vector3.One;
    }

    /// <summary>Clockwise from the middle of the top edge. The outline is the upper right quarter, mirrored.</summary>
    Vector2 OutlinePoint(float distance)
    {
        float around = Maths.Repeat(distance, Perimeter), quarter = Perimeter / 4f, arc = orbitRadius * Maths.Pi / 2f;
        // PingPong runs out and back along one quarter, so neighbouring quarters meet without a
        // jump. Negative values lie on the top edge, those up to arc on the corner, and the rest
        // on the right side.
        float along = Maths.PingPong(around, quarter) - Straights.X;
        var point = along < 0f ? new Vector2(Straights.X + along, orbitHalfHeight)
            : along < arc ? Straights + Vector2.FromAngle(90f - along / arc * 90f) * orbitRadius
            : new Vector2(orbitHalfWidth, Straights.Y - (along - arc));
        // The right half is the first two quarters; the upper half is the first and the last.
        return point * new Vector2(around < 2f * quarter ? 1f : -1f, around < quarter || around > 3f * quarter ? 1f : -1f);
    }
}
