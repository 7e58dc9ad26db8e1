/*
 * Shows speed, gear and revs, taken each frame from the player's car if there is one. OnFrame
 * passes the readings to Show, which first lets EnsureRevSetup fit the scale and markers to the
 * redline, then sets the two fills, their colour and the figures. The scale fields set there are
 * shared with the marker code.
 */
using Vantor.Race;

namespace Vantor.UI.Hud;

/// <summary>Speed, gear and an arched bar of revs that reads the player's car by itself. Any screen may carry one.</summary>
public sealed partial class UISpeedometer : Component
{
    const float RpmStep = 1000f;

    [Authored] UiRect normalFillRect, redFillRect;
    [Authored] Text speedText, gearText;
    [Authored] RevBarGraphic revBarGraphic;
    [Authored] bool tintFillByRpm = true, flashOnRedline = true;
    [Authored] Gradient rpmGradient = DefaultRpmGradient();
    [Authored] Color flashColor = new(1f, 0.95f, 0.55f);
    [Authored] float flashSpeed = 9f, flashMinIntensity = 0.15f, flashMaxIntensity = 1f;

    /// <summary>
    /// The -1 differs from any real redline, so the first Show builds the markers.
    /// </summary>
    float configuredRedlineRpm = -1f, configuredRedlineStartRpm, displayMaxRpm = 9000f;

    public static Gradient DefaultRpmGradient() => new(
        [new(new(0.3f, 0.85f, 1f), 0f), new(new(0.55f, 1f, 0.45f), 0.45f), new(new(1f, 0.85f, 0.2f), 0.75f), new(new(1f, 0.18f, 0.1f), 1f)],
        [new(1f, 0f), new(1f, 1f)]);

    public void Show(float speedKmh, int gear, float rpm, float redlineRpm)
    {
        // Comes first, since the shares below divide by the maximum it sets.
        EnsureRevSetup(redlineRpm);
        float revs = Maths.Clamp01(rpm / displayMaxRpm), red = Maths.Clamp01(configuredRedlineStartRpm / displayMaxRpm);
        SetFill(normalFillRect, 0f, MathF.Min(revs, red));
        // Below the red zone this runs from red to red and has no width. At 8400 revs of 9000,
        // with red from 8000, the normal fill ends at 0.889 and this one at 0.933.
        SetFill(redFillRect, red, MathF.Max(revs, red));
        UpdateBarColor(revs, red);
        HudText.ShowInt(speedText, Maths.RoundToInt(speedKmh));
        HudText.ShowInt(gearText, gear);
    }

    protected override void OnFrame()
    {
        if (GameManager.Instance?.PlayerCar is { } car) Show(car.SpeedKmh, car.Gear, car.Rpm, car.RedlineRpm);
    }

    static void SetFill(UiRect fill, float from, float to) => fill.SetAnchors(fill.AnchorMin.WithX(from), fill.AnchorMax.WithX(to));

    void EnsureRevSetup(float redlineRpm)
    {
        if (Maths.Approximately(redlineRpm, configuredRedlineRpm)) return;
        configuredRedlineRpm = redlineRpm;
        // Rounded down for the start and up for the maximum: 8500 gives 8000 and 9000. An even
        // 8000 gives 8000 for both, which leaves the red zone no width. Neither falls below 1000.
        configuredRedlineStartRpm = MathF.Max(1f, MathF.Floor(redlineRpm / RpmStep)) * RpmStep;
        displayMaxRpm = MathF.Max(1f, MathF.Ceiling(redlineRpm / RpmStep)) * RpmStep;
        BuildRevMarkers();
    }

    void UpdateBarColor(float revs, float red)
    {
        Graphic? normal = normalFillRect.Node.Get<Graphic>(), beyond = redFillRect.Node.Get<Graphic>();
        Color color = tintFillByRpm ? rpmGradient.Evaluate(revs) : normal!.Tint;
        bool flashing = flashOnRedline && revs >= red;
        // Swings between 0 and 1, flashSpeed times a second, in unscaled time.
        float beat = 0.5f + 0.5f * MathF.Sin(Maths.Tau * flashSpeed * Time.UnscaledNow);
        if (flashing) color = Color.Lerp(color, flashColor, Maths.Lerp(flashMinIntensity, flashMaxIntensity, beat));
        if (tintFillByRpm) normal!.Tint = color;
        // Without tinting only the red fill flashes. The normal fill's tint is the base colour
        // then, and stays unwritten so that the flash does not feed on itself.
        if (tintFillByRpm || flashing) beyond!.Tint = color;
    }
}
