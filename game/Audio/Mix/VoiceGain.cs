namespace Vantor.Audio;

/// <summary>A gain for the source on its node that ramps sample by sample, whatever the frames do. It may pass 1.</summary>
public abstract class VoiceGain : Component, IAudioFilter
{
    volatile float target, step = 1f;
    float gain;

    public float Current => Volatile.Read(ref gain);

    /// <param name="fadeSeconds">How long a change from 0 to 1 takes; smaller ones take less.</param>
    public void SetTarget(float value, float fadeSeconds)
    {
        step = fadeSeconds > 0.001f ? 1f / (AudioSystem.SampleRate * fadeSeconds) : 1f;
        target = value > 0f ? value : 0f;
    }

    public void SnapTo(float value) => Volatile.Write(ref gain, target = value > 0f ? value : 0f);

    void IAudioFilter.Filter(Span<float> samples, int channels)
    {
        float from = Current, wanted = target, change = step, now = from;
        if (from == 1f && wanted == 1f) return;
        for (int first = 0, frame = 1; first < samples.Length; first += channels, frame++)
        {
            now = Maths.MoveTowards(from, wanted, change * frame);
            for (int i = first; i < first + channels; i++) samples[i] *= now;
        }

        // A snap that came during the block must not be overwritten.
        Interlocked.CompareExchange(ref gain, now, from);
    }
}

public sealed class AmbienceVoiceGain : VoiceGain;

public sealed class RadioVoiceGain : VoiceGain;
