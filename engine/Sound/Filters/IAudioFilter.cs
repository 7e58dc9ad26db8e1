namespace Vantor.Engine;

/// <summary>
/// A component that shapes, or makes, the sound of the <see cref="AudioSource"/> on its node, in the order of components.
/// </summary>
public interface IAudioFilter
{
    /// <summary>Changes one block of interleaved samples in place. It runs on the mixer's thread: no allocation, no lock.</summary>
    void Filter(Span<float> samples, int channels);
}
