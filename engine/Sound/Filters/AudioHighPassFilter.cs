namespace Vantor.Engine;

/// <summary>Thins out the source on its node.</summary>
public sealed class AudioHighPassFilter : Component, IAudioFilter
{
    [Authored] float cutoff = StereoFilter.LowestHz;
    [Authored] float resonance = 1f;

    StereoFilter filter;

    /// <summary>In Hz.</summary>
    public float Cutoff { get => cutoff; set => cutoff = value; }

    /// <summary>The filter's Q.</summary>
    public float Resonance { get => resonance; set => resonance = value; }

    void IAudioFilter.Filter(Span<float> samples, int channels) => filter.HighPass(samples, cutoff, resonance);
}
