namespace Vantor.Engine;

/// <summary>Roughens the source on its node without making it much louder.</summary>
public sealed class AudioDistortionFilter : Component, IAudioFilter
{
    const float HighestLevel = 0.99f;

    [Authored] float level;

    float drive;

    /// <summary>From 0 (clean) to 1.</summary>
    public float Level { get => level; set => level = value; }

    void IAudioFilter.Filter(Span<float> samples, int channels)
    {
        float amount = level > 0f ? Math.Min(level, HighestLevel) : 0f;
        float wanted = 2f * amount / (1f - amount), change = (wanted - drive) / samples.Length;
        foreach (ref float sample in samples)
        {
            drive += change;
            sample *= (1f + 0.35f * drive) / (1f + drive * Math.Abs(sample));
        }
        drive = wanted;
    }
}
