/*
 * Carries one frame of a car's readings and supplies the span and unit that belong to each.
 * GaugeIndicator picks its reading with Value, and GaugeValueRange.Resolve falls back to Default
 * when no other source gives the bounds. The three switches share one enum, so a new channel needs
 * an arm in each; without them it reads 0, over a span of 0 to 1, with no unit.
 */
namespace Vantor.UI.Hud;

public enum GaugeTelemetryChannel { Rpm, SpeedKmh, BoostPercent, OilTemperature, DriftAngle, LateralG, LongitudinalG, Gear }

/// <summary>Everything that the gauges may show of a car in one frame.</summary>
public readonly record struct GaugeTelemetryState(
    float Rpm, float RedlineRpm, float SpeedKmh, float BoostPercent, float OilTemperature, float DriftAngle, float LateralG,
    float LongitudinalG, int Gear)
{
    public float Value(GaugeTelemetryChannel channel) => channel switch
    {
        GaugeTelemetryChannel.Rpm => Rpm,
        GaugeTelemetryChannel.SpeedKmh => SpeedKmh,
        GaugeTelemetryChannel.BoostPercent => BoostPercent,
        GaugeTelemetryChannel.OilTemperature => OilTemperature,
        GaugeTelemetryChannel.DriftAngle => DriftAngle,
        GaugeTelemetryChannel.LateralG => LateralG,
        GaugeTelemetryChannel.LongitudinalG => LongitudinalG,
        GaugeTelemetryChannel.Gear => Gear,
        _ => 0f,
    };
}

/// <summary>The span and unit that each channel has unless an indicator says otherwise.</summary>
public static class GaugeChannelRange
{
    /// <summary>
    /// Takes the place of the car's redline where an indicator is previewed without telemetry, by
    /// way of ResolvePreviewRange.
    /// </summary>
    public const float PreviewRedlineRpm = 9000f;

    /// <summary>
    /// Rpm is the one span that depends on the car: a redline of 7500 gives 0 to 7500, while 0, as
    /// in an empty state, gives 0 to 1000 so that the span cannot collapse.
    /// </summary>
    public static (float Minimum, float Maximum) Default(GaugeTelemetryChannel channel, float redlineRpm) => channel switch
    {
        GaugeTelemetryChannel.Rpm => (0f, MathF.Max(redlineRpm, 1000f)),
        GaugeTelemetryChannel.SpeedKmh => (0f, 280f),
        GaugeTelemetryChannel.BoostPercent => (0f, 100f),
        GaugeTelemetryChannel.OilTemperature => (60f, 130f),
        GaugeTelemetryChannel.DriftAngle => (-45f, 45f),
        GaugeTelemetryChannel.LateralG or GaugeTelemetryChannel.LongitudinalG => (-1.5f, 1.5f),
        GaugeTelemetryChannel.Gear => (0f, 6f),
        _ => (0f, 1f),
    };

    public static string UnitLabel(GaugeTelemetryChannel channel) => channel switch
    {
        GaugeTelemetryChannel.Rpm => "rpm",
        GaugeTelemetryChannel.SpeedKmh => "km/h",
        GaugeTelemetryChannel.BoostPercent => "%",
        GaugeTelemetryChannel.OilTemperature => "°C",
        GaugeTelemetryChannel.DriftAngle => "°",
        GaugeTelemetryChannel.LateralG or GaugeTelemetryChannel.LongitudinalG => "g",
        GaugeTelemetryChannel.Gear => "gear",
        _ => "",
    };
}
