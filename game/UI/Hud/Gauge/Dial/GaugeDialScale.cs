namespace Vantor.UI.Hud;

public enum GaugeDialTier { Major, Minor, Sub }

/// <param name="Index">Its place among all ticks.</param>
/// <param name="TierIndex">Its place among the ticks of its tier.</param>
public readonly record struct GaugeDialTick(float Value, float Normalized, GaugeDialTier Tier, int Index, int TierIndex);

/// <summary>The values along a dial and how finely they are divided.</summary>
public sealed class GaugeDialScale
{
    public const int MaximumSubdivisions = 4096;

    const float LeastSpan = 1e-6f, LeastStep = 1e-4f;

    public float minimumValue, maximumValue = 9f, majorStep = 1f;
    public int minorPerMajor = 2, subPerMinor = 1;

    public float Span => maximumValue - minimumValue;
    public float SubStep => MathF.Max(majorStep, LeastStep) / StepsPerMajor;

    int StepsPerMinor => Math.Max(subPerMinor, 1);
    int StepsPerMajor => StepsPerMinor * Math.Max(minorPerMajor, 1);
    bool IsEmpty => MathF.Abs(Span) < LeastSpan;

    public float NormalizedOf(float value) => IsEmpty ? 0f : (value - minimumValue) / Span;

    public float ValueOf(float normalized) => minimumValue + Span * normalized;

    public void Validate()
    {
        (minorPerMajor, subPerMinor, majorStep) = (Math.Max(minorPerMajor, 1), StepsPerMinor, MathF.Max(majorStep, LeastStep));
        if (IsEmpty) maximumValue = minimumValue + 1f;
    }

    /// <summary>Fills the list with ticks spread evenly from end to end, and returns their number.</summary>
    public int Collect(List<GaugeDialTick> buffer)
    {
        buffer.Clear();
        if (IsEmpty) return 0;
        float steps = MathF.Round(MathF.Abs(Span) / SubStep);
        int intervals = float.IsFinite(steps) ? (int)Maths.Clamp(steps, 1f, MaximumSubdivisions) : 1;
        Span<int> seen = stackalloc int[3];
        for (int i = 0; i <= intervals; i++)
        {
            GaugeDialTier tier =
                i % StepsPerMajor == 0 ? GaugeDialTier.Major : i % StepsPerMinor == 0 ? GaugeDialTier.Minor : GaugeDialTier.Sub;
            float normalized = (float)i / intervals;
            buffer.Add(new GaugeDialTick(ValueOf(normalized), normalized, tier, i, seen[(int)tier]++));
        }
        return buffer.Count;
    }
}
