namespace Vantor.Audio;

/// <summary>Puts the plain source on its node under the cars' duck.</summary>
public sealed class CarOneShotAudioGain : Component, IAudioFilter
{
    CarVoiceFade fade = new();

    void IAudioFilter.Filter(Span<float> samples, int channels) => fade.Apply(samples, channels, watchdog: null);
}
