/*
 * Turns one frame's Reading into the button's look: background, icons, stage mark, burn ring,
 * speed lines and shot arcs. Refresh calls ShowFace, ShowBurn and ShowShots with the same Reading,
 * and ShowBurn ends by passing its intensity and colour to ShowSpeedLines. They rely on Refresh
 * having set canRequestNitro and observedTank beforehand. Eased values such as iconAlpha and
 * displayedSpeedLinesIntensity carry over between frames, so each of these methods should run once
 * a frame.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

public sealed partial class NitroButton
{
    const float LockedWobbleSeconds = 0.35f, WobbleRate = 55f, WobbleDegrees = 14f;
    const float SpeedLinesGain = 2.6f, SpeedLinesRise = 4.5f, SpeedLinesFall = 8f, DimRate = 12f, HeldAlpha = 0.45f, Faint = 0.001f;

    static readonly Color Dark = new(0.015f, 0.025f, 0.04f, 0.96f);
    static readonly ShaderId BurnAmountId = "_BurnAmount", IntensityId = "_Intensity", ColorId = "_Color", TintId = "_Tint";
    static readonly ShaderId SpeedId = "_Speed", LengthId = "_Length", DensityId = "_Density", FocusId = "_Focus";

    Material? burnMaterial, speedLinesMaterial;
    float displayedSpeedLinesIntensity, iconAlpha;

    /// <summary>
    /// Gives the graphic a copy of its material, so that properties set here stay with this button.
    /// Without a graphic or a material it returns null, and the later property writes are skipped.
    /// </summary>
    static Material? OwnMaterial(Graphic graphic)
    {
        if (graphic?.Material?.Copy() is not { } copy) return null;
        copy.Name += " (Instance)";
        return graphic.Material = copy;
    }

    void ShowFace(in Reading reading, int upgradeStage, float flash, float gain)
    {
        Color light = StageColor(reading.Active || canRequestNitro ? reading.BoostColour : 0);
        buttonBackground.Color = Color.Lerp(Dark, light, reading.Active ? 0.25f + flash * 0.12f : gain * 0.12f);
        // A running burn shows in full and a suspended one at 0.45; without a burn the icon is
        // full if a press could fire, else 0.35.
        float goal = reading.Active ? (reading.Suspended ? HeldAlpha : 1f) : (canRequestNitro ? 1f : 0.35f);
        iconAlpha = Smooth.Towards(iconAlpha, goal, DimRate, Time.UnscaledFrame);    // in a crowd of cars a burn is held back again and again
        specMarker.Value = StageMark(upgradeStage);
        specMarker.Alpha = iconAlpha;

        float swell = reading.Stage switch { 3 => 0.1f, 2 => 0.07f, _ => 0.04f };
        // The beat quickens with the stage: 7 radians a second at stage 1, 11 at stage 3. The
        // swell dies away as iconAlpha sinks to HeldAlpha, so a suspended burn comes to rest
        // without a jump.
        float beat = 0.5f + 0.5f * MathF.Sin((2 * reading.Stage + 5) * Time.UnscaledNow);
        float pulse = reading.Active ? swell * beat * Maths.InverseLerp(HeldAlpha, 1f, iconAlpha) : 0f;
        ShowIcon(icon, !reading.Active, iconAlpha, 1f + gain * gainIconPop + pulse);
        ShowIcon(activeIcon, reading.Active, iconAlpha, 1f + gain * gainIconPop + pulse);

        lockedWobbleAge += Time.UnscaledFrame;
        // A sine under a line that falls to zero in 0.35 seconds: halfway through, the swing is at
        // most 7 of the 14 degrees. Refuses starts it by setting the age to 0; any age past the
        // end gives no turn.
        float wobble = MathF.Sin(WobbleRate * lockedWobbleAge) * (1f - Maths.Clamp01(lockedWobbleAge / LockedWobbleSeconds));
        icon.Node.LocalRotation = Turn.AboutForward(wobble * WobbleDegrees);
    }

    static void ShowIcon(Graphic picture, bool shown, float alpha, float scale)
    {
        if (picture != null) (picture.Enabled, picture.Alpha, picture.Node.LocalScale) = (shown, alpha, new Vector3(scale, scale, 1f));
    }

    void ShowBurn(in Reading reading, NitroSettings? settings, float gain)
    {
        // During a burn the stage's tuned intensity counts, otherwise the share of shots that are
        // ready. Active is true only if a tank was read, and Refresh has by then made that tank
        // observedTank, so it can be used here without a null check.
        float burn = settings == null ? 0f
            : reading.Active ? observedTank.EvaluateStageValue(settings.stage1UiIntensity,
                settings.stage2UiIntensity, settings.stage3UiIntensity)
            : Maths.SmoothRamp(0f, reading.Shots, reading.Ready);
        Color color = StageColor(reading.BoostColour);
        burnMaterial?.Properties.Set(BurnAmountId, burn);
        burnMaterial?.Properties.Set(IntensityId, burn + (reading.Active ? 1f : gain * 0.18f));
        burnMaterial?.Properties.Set(ColorId, color);
        // The ring runs down with the burn: 1 second left of a window of 2 draws half of it. The
        // floor of 0.01 prevents division by zero, and FillAmount clamps the result. Without a
        // burn the ring is whole.
        burnRing.FillAmount =
            reading.Active ? observedTank.ActiveRemainingSeconds / MathF.Max(observedTank.ChainWindowSeconds, 0.01f) : 1f;
        ShowSpeedLines(reading.Active ? (reading.Stage == 3 ? 0.55f : 1f) * burn * SpeedLinesGain : 0f, color);
    }

    void ShowSpeedLines(float goal, Color tint)
    {
        // The lines fade faster than they build up, so they are soon gone after a burn.
        float rate = goal > displayedSpeedLinesIntensity ? SpeedLinesRise : SpeedLinesFall;
        displayedSpeedLinesIntensity = Smooth.Towards(displayedSpeedLinesIntensity, goal, rate, Time.UnscaledFrame);
        speedLines?.Enabled = displayedSpeedLinesIntensity > Faint;
        if (speedLinesMaterial?.Properties is not { } lines) return;
        // Pressure moves all four shader values together; at 0.5 the speed is 1.375 and the length
        // 0.51. Without a tank they rest at their low ends.
        float pressure = Maths.Clamp01(observedTank?.Pressure01 ?? 0f);
        lines.Set(IntensityId, displayedSpeedLinesIntensity);
        lines.Set(TintId, tint);
        lines.Set(SpeedId, Maths.Lerp(0.55f, 2.2f, pressure));
        lines.Set(LengthId, Maths.Lerp(0.3f, 0.72f, pressure));
        lines.Set(DensityId, Maths.Lerp(0.4f, 0.9f, pressure));
        lines.Set(FocusId, Maths.Lerp(0.27f, 0.34f, pressure));
    }

    void ShowShots(in Reading reading, float flash)
    {
        Color color = StageColor(reading.BoostColour);
        // Shares out what the gaps leave of the circle: three shots with gaps of 12 degrees get
        // 108 each, starting at 6, 126 and 246. Reading keeps Shots at 1 or more, so the division
        // holds.
        float span = MathF.Max(360f - stageArcGapDegrees * reading.Shots, 0f) / reading.Shots;
        for (int i = 0; i < stageReserveBars.Length; i++)
        {
            float start = stageArcStartDegrees + i * (span + stageArcGapDegrees), whole = i < reading.Shots ? span : 0f;
            // A ready shot is full whatever the charge. With a cost of 100, two ready shots and a
            // charge of 250, the third bar gets 2.5 - 2 = 0.5. Bars beyond Shots have no width.
            float fill = i < reading.Ready ? 1f : Maths.Clamp01(reading.Charge / reading.ShotCost - i);
            Color bar = i < reading.Ready
                ? Color.Lerp(color, Color.White, flash * 0.6f)
                : color.WithAlpha(fill > Faint ? partialShotAlpha : depletedStageAlpha);
            ShowArc(stageReserveBars[i], start, whole * fill, bar);
            // The faint track shows only behind a shot that is not ready, since a full bar takes
            // up the same arc.
            float track = i < reading.Ready ? 0f : whole;
            if (i < stageReserveTracks.Length) ShowArc(stageReserveTracks[i], start, track, color.WithAlpha(depletedStageAlpha));
        }
    }

    static void ShowArc(ArcBar arc, float start, float degrees, Color color) =>
        (arc.Node.LocalRotation, arc.Value, arc.Color) = (Turn.AboutForward(-start), degrees / 360f, color);
}
