/*
 * Decides which span an indicator covers and what becomes of a value that leaves it. Resolve picks
 * the bounds, Evaluate turns a value into a share of them, and Shape applies the overflow mode; a
 * range preview already has a share and calls Shape directly.
 */
namespace Vantor.UI.Hud;

public enum GaugeRangeSource { ChannelDefault, Custom, Dial, Redline }

public enum GaugeOverflowMode { Clamp, Continue, Compress, Wrap }

/// <summary>Maps a channel's value to a position on an indicator: 0 at the minimum, 1 at the maximum.</summary>
public sealed class GaugeValueRange
{
    const float LeastSpan = 1e-5f, LeastRedlineFraction = 0.01f;

    public GaugeRangeSource source;
    public float minimumValue, maximumValue = 9000f;
    public GaugeTicks dialTicks;

    /// <summary>From the dial's numbers to the channel's unit: 1000 for a dial that counts thousands.</summary>
    public float dialUnitScale = 1f;
    public float redlineFraction = 1f;
    public GaugeOverflowMode overflow;
    public float overflowHeadroom = 0.15f, underflowHeadroom;

    public float NormalizedCeiling => HasHeadroom ? 1f + MathF.Max(overflowHeadroom, 0f) : 1f;
    public float NormalizedFloor => HasHeadroom ? -MathF.Max(underflowHeadroom, 0f) : 0f;

    bool HasHeadroom => overflow is GaugeOverflowMode.Continue or GaugeOverflowMode.Compress;

    /// <summary>
    /// Rises as steeply as the amount at first, then flattens towards the headroom, so a needle
    /// slows past the limit without a jump. With 0.15 of headroom an excess of 0.15 yields about
    /// 0.095.
    /// </summary>
    public static float SoftKnee(float amount, float headroom) => headroom <= 0f ? 0f : headroom * (1f - MathF.Exp(-amount / headroom));

    public (float Minimum, float Maximum) Resolve(GaugeTelemetryChannel channel, float redlineRpm)
    {
        // A scale of 0 would collapse the dial's span, so it counts as 1.
        float unit = Maths.Approximately(dialUnitScale, 0f) ? 1f : dialUnitScale;
        (float minimum, float maximum) = source switch
        {
            GaugeRangeSource.Redline => (0f, MathF.Max(redlineRpm, 1f) * MathF.Max(redlineFraction, LeastRedlineFraction)),
            GaugeRangeSource.Dial when dialTicks.OrNull()?.Scale is { } scale => (unit * scale.minimumValue, unit * scale.maximumValue),
            GaugeRangeSource.Custom => (minimumValue, maximumValue),
            _ => GaugeChannelRange.Default(channel, redlineRpm),
        };
        // Evaluate divides by this span, so ends that coincide are opened by 1: 5 to 5 becomes 5
        // to 6. A maximum below the minimum is kept and runs the indicator backwards.
        return (minimum, MathF.Abs(maximum - minimum) < LeastSpan ? minimum + 1f : maximum);
    }

    public float Evaluate(float value, float minimum, float maximum) => Shape((value - minimum) / (maximum - minimum));

    /// <summary>
    /// NaN has to be caught first, or it would pass through the arithmetic to the node. Wrap turns
    /// 1.25 into 0.25, -0.25 into 0.75 and exactly 1 into 0. Compress within 0 to 1 reaches the
    /// last arm and stays as it is.
    /// </summary>
    public float Shape(float normalized) => (overflow, normalized) switch
    {
        (_, float.NaN) => 0f,
        (GaugeOverflowMode.Wrap, _) => Maths.Clamp01(normalized - MathF.Floor(normalized)),
        (GaugeOverflowMode.Compress, > 1f) => 1f + SoftKnee(normalized - 1f, overflowHeadroom),
        (GaugeOverflowMode.Compress, < 0f) => -SoftKnee(-normalized, underflowHeadroom),
        _ => Maths.Clamp(normalized, NormalizedFloor, NormalizedCeiling),
    };
}
