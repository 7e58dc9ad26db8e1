/*
 * Turns readings from a live car or a replay into one telemetry state and hands it to the
 * indicators below this node. UpdateTelemetry and UpdateReplayTelemetry fill in what is reported;
 * Show then adds the oil temperature and the G forces. Those are smoothed from one call to the
 * next, so Show depends on the speed and values kept from the previous call. Rebind renews the
 * cached indicators and dial when the panel is enabled or its children change.
 */
using Vantor.Audio;
using Vantor.Vehicle;

namespace Vantor.UI.Hud;

/// <summary>The instrument panel: it works out what the car does not report, and feeds every indicator below it.</summary>
public sealed class GaugeCluster : Component
{
    const float KmhPerMps = 3.6f, Gravity = 9.81f, MostG = 1.5f, GResponse = 5f, ShortestFrame = 0.001f;
    const float ColdOil = 78f, OilPerRevs = 24f, OilPerSpeed = 7f, OilFullSpeedKmh = 160f, OilResponse = 0.18f;
    const float RpmOnDial = 1000f, RedBand = 400f;
    const float AlphaWithoutCar = 0.7f, PreviewBrightness = 0.95f, PreviewPosition = 0.72f;

    [Authored] float previewCycleSeconds = 3f;
    [Authored] bool themeDrivesElementColor = true;

    /// <summary>
    /// Null means that the next use searches the children again; Rebind resets it to that.
    /// </summary>
    List<GaugeIndicator>? indicators;
    GaugeDial? dial;
    CarController_V2 boostCar;
    ProceduralEngineAudio? boostAudio;
    /// <summary>
    /// Null until the first update. Without that, a car first seen at 30 m/s would read as a leap
    /// from standstill, about 191 g over a frame of 0.016 seconds before the clamp.
    /// </summary>
    float? previousSpeed;
    float longitudinalG, lateralG, oilTemperature = 82f;

    public OpacityGroup Group => field ??= Node.GetOrAdd<OpacityGroup>();
    public GaugeClusterLayout Layout => GaugeClusterLayout.SingleGauge;
    public float PreviewCycleSeconds => MathF.Max(previewCycleSeconds, 0.25f);

    /// <summary>How far a preview sweep may overshoot the dial.</summary>
    public float PreviewCeiling => LiveIndicators.Select(indicator => indicator.Range.NormalizedCeiling).Append(1f).Max();

    IEnumerable<GaugeIndicator> LiveIndicators => Indicators.Where(indicator => indicator.IsAlive());
    List<GaugeIndicator> Indicators => indicators ??= Node.FindAllInChildren<GaugeIndicator>();

    public void Rebind() => (indicators, dial) = (null, Node.FindInChildren<GaugeDial>());

    public void ApplyPreferences() => ApplyStyle(GaugeClusterSettings.Theme, GaugeClusterSettings.Brightness);

    /// <summary>Lights the graphics that stand on an indicator's own node.</summary>
    public void ApplyStyle(GaugeClusterTheme theme, float brightness)
    {
        if (!themeDrivesElementColor) return;
        Color light = GaugeClusterSettings.ThemeColor(theme).Brightened(GaugeClusterSettings.LimitBrightness(brightness));
        foreach (GaugeIndicator indicator in LiveIndicators) indicator.Node.Get<Graphic>()?.Color = light;
    }

    public void SetPreview(GaugeClusterTheme theme)
    {
        ApplyStyle(theme, PreviewBrightness);
        ApplyEditorPreview(PreviewPosition, 0f);
    }

    public void ApplyEditorPreview(float normalized, float time)
    {
        foreach (GaugeIndicator indicator in LiveIndicators) indicator.SetRangePreview(normalized, time);
    }

    public void UpdateTelemetry(CarController_V2 car, float deltaTime)
    {
        // Without a car no state is sent, so the indicators get no new values and the panel only
        // dims.
        if (!car.IsAlive())
        {
            Group.Alpha = AlphaWithoutCar;
            return;
        }
        var reported = new GaugeTelemetryState
        {
            Rpm = car.Rpm, RedlineRpm = car.RedlineRpm, SpeedKmh = car.SpeedKmh, Gear = car.Gear,
            BoostPercent = BoostPercent(car), DriftAngle = car.DriftAngle,
        };
        Show(reported, car.Speed, car.SlipYawVelocity, deltaTime);
    }

    /// <summary>
    /// Speed comes in metres per second: 20 is shown as 72 km/h. The boost is held to 0 to 100, the
    /// scale that BoostPercent uses for a live car.
    /// </summary>
    public void UpdateReplayTelemetry(float speedMetersPerSecond, float rpm, float redlineRpm, int gear, float driftAngle,
        float slipYawVelocity, float boostPercent, float deltaTime)
    {
        var reported = new GaugeTelemetryState
        {
            Rpm = rpm, RedlineRpm = redlineRpm, SpeedKmh = speedMetersPerSecond * KmhPerMps, Gear = gear,
            BoostPercent = Maths.Clamp(boostPercent, 0f, 100f), DriftAngle = driftAngle,
        };
        Show(reported, speedMetersPerSecond, slipYawVelocity, deltaTime);
    }

    public void ApplyState(in GaugeTelemetryState state, float deltaTime, float time, bool immediate)
    {
        // Tests each indicator inside the loop, because LiveIndicators would allocate an iterator
        // on every telemetry update.
        foreach (GaugeIndicator indicator in Indicators)
            if (indicator.IsAlive()) indicator.SetTelemetry(state, deltaTime, time, immediate);
    }

    public float BoostPercent(CarController_V2 car)
    {
        // The search through the car's children runs only when a different car is passed;
        // otherwise the remembered audio is used.
        if (car != boostCar) (boostCar, boostAudio) = (car, car.Node.FindInChildren<ProceduralEngineAudio>());
        return boostAudio.IsAlive() ? boostAudio.TurboChargePressure01 * 100f : 0f;
    }

    protected override void OnCreate() => ApplyPreferences();

    protected override void OnEnable() => Rebind();

    protected override void OnChildrenChanged() => Rebind();

    void Show(in GaugeTelemetryState reported, float speed, float slipYawVelocity, float deltaTime)
    {
        Group.Alpha = 1f;
        // The dial counts in thousands, and the red starts 400 revs before the redline: 7000 gives
        // 6.6.
        dial?.StartRedAt((reported.RedlineRpm - RedBand) / RpmOnDial);
        // Keeps a frame time of zero out of the division below.
        float dt = MathF.Max(deltaTime, ShortestFrame);
        if (previousSpeed is { } previous) longitudinalG = FollowG(longitudinalG, (speed - previous) / dt, dt);
        previousSpeed = speed;
        // Speed times turn rate in radians is the sideways acceleration: 20 m/s at 30 degrees per
        // second is about 10.5 m/s², or 1.07 g.
        lateralG = FollowG(lateralG, speed * slipYawVelocity * Maths.Deg2Rad, dt);
        // Revs add up to 24 and speed up to 7, so the target lies between 78 and 109. The floor of
        // 1 guards against a redline of zero.
        float heat = OilPerRevs * Maths.Clamp01(reported.Rpm / MathF.Max(reported.RedlineRpm, 1f))
            + OilPerSpeed * Maths.Clamp01(reported.SpeedKmh / OilFullSpeedKmh);
        oilTemperature = Smooth.Towards(oilTemperature, ColdOil + heat, OilResponse, dt);
        var state = reported with { OilTemperature = oilTemperature, LateralG = lateralG, LongitudinalG = longitudinalG };
        ApplyState(state, dt, Time.UnscaledNow, immediate: false);
    }

    /// <summary>
    /// Clamps before smoothing, so a sudden jump in speed cannot pull the shown value towards more
    /// than 1.5 g.
    /// </summary>
    static float FollowG(float shown, float acceleration, float dt) =>
        Smooth.Towards(shown, Maths.Clamp(acceleration / Gravity, -MostG, MostG), GResponse, dt);
}
