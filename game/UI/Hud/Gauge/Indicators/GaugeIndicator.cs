namespace Vantor.UI.Hud;

/// <summary>Shows one telemetry channel in one way: it smooths the value and finds its position in a range.</summary>
public abstract class GaugeIndicator : Component
{
    [Authored] GaugeTelemetryChannel channel;
    [Authored] GaugeValueRange range = new();

    /// <summary>Per second; 0 shows the value as it comes.</summary>
    [Authored] float damping = 14f;

    bool initialized;

    public GaugeTelemetryChannel Channel => channel;
    public GaugeValueRange Range => range ??= new GaugeValueRange();
    public float DisplayedValue { get; private set; }

    public void SetTelemetry(in GaugeTelemetryState state, float deltaTime, float time, bool immediate)
    {
        float value = state.Value(channel);
        if (!immediate && damping > 0f && initialized) value = Smooth.Towards(DisplayedValue, value, damping, MathF.Max(deltaTime, 0.001f));
        (float minimum, float maximum) = Range.Resolve(channel, state.RedlineRpm);
        SetPreview(Range.Evaluate(value, minimum, maximum), value, time);
    }

    public void SetRangePreview(float normalized, float time)
    {
        (float minimum, float maximum) = ResolvePreviewRange();
        SetPreview(Range.Shape(normalized), Maths.LerpUnclamped(minimum, maximum, normalized), time);
    }

    public void SetPreview(float normalized, float rawValue, float time)
    {
        (DisplayedValue, initialized) = (rawValue, true);
        ApplyValue(normalized, rawValue, time);
    }

    public (float Minimum, float Maximum) ResolvePreviewRange() => Range.Resolve(channel, GaugeChannelRange.PreviewRedlineRpm);

    protected static float Wave(float frequency, float time) => MathF.Sin(MathF.Tau * frequency * time);

    /// <param name="normalized">The position in the range.</param>
    /// <param name="rawValue">The smoothed value in the channel's unit.</param>
    /// <param name="time">Unscaled seconds, for blinking.</param>
    protected abstract void ApplyValue(float normalized, float rawValue, float time);
}
