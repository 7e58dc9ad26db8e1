namespace Vantor.Audio;

/// <summary>
/// The two gains that every voice of a car is under, on the mixer's thread: the duck, and the fade while frames stand still.
/// </summary>
struct CarVoiceFade()
{
    const float FadeOut = 0.000937f, FadeIn = 0.000292f, Full = 0.9999f;

    // In single precision steps this small would stop short of the target.
    double duck = 1, awake = 1;
    float wantedDuck = CarAudioDuck.Target, wantedAwake;

    /// <summary>Once a block.</summary>
    public void Aim(MainThreadAudioWatchdog watchdog)
    {
        (wantedDuck, wantedAwake) = (CarAudioDuck.Target, watchdog?.TargetLevel ?? 1f);
        if (Math.Abs(wantedDuck - duck) < 1e-6) duck = wantedDuck;
        if (Math.Abs(wantedAwake - awake) < 1e-6) awake = wantedAwake;
    }

    public float Next()
    {
        duck += (wantedDuck - duck) * CarAudioDuck.SampleAlpha;
        awake += (wantedAwake - awake) * (wantedAwake < awake ? FadeOut : FadeIn);
        return (float)(duck * awake);
    }

    public void Apply(Span<float> samples, int channels, MainThreadAudioWatchdog watchdog)
    {
        Aim(watchdog);
        if (wantedDuck >= Full && wantedAwake >= Full && duck >= Full && awake >= Full) return;
        for (int first = 0; first < samples.Length; first += channels)
        {
            float gain = Next();
            foreach (ref float sample in samples.Slice(first, channels)) sample *= gain;
        }
    }
}
