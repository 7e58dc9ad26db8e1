namespace Vantor.Audio;

/// <summary>
/// The two gains that every voice of a car is under, on the mixer's thread: the duck, and the fade while frames stand still.
/// </summary>
struct CarVoiceFade()
{
    /// <summary>How long a voice takes to fall silent as its car goes.</summary>
    public const float LeaveSeconds = 0.25f;

    const float FadeOut = 0.000937f, FadeIn = 0.000292f, Full = 0.9999f;

    // In single precision steps this small would stop short of the target.
    double _duckLevel = 1, _mainThreadLevel = 1;
    float _wantedDuck = CarAudioDuck.Target, _wantedAwake;

    /// <summary>Once a block.</summary>
    public void Aim(MainThreadAudioWatchdog? watchdog)
    {
        (_wantedDuck, _wantedAwake) = (CarAudioDuck.Target, watchdog?.TargetLevel ?? 1f);
        if (Math.Abs(_wantedDuck - _duckLevel) < 1e-6) _duckLevel = _wantedDuck;
        if (Math.Abs(_wantedAwake - _mainThreadLevel) < 1e-6) _mainThreadLevel = _wantedAwake;
    }

    public float Next()
    {
        _duckLevel += (_wantedDuck - _duckLevel) * CarAudioDuck.SampleAlpha;
        _mainThreadLevel += (_wantedAwake - _mainThreadLevel) * (_wantedAwake < _mainThreadLevel ? FadeOut : FadeIn);
        return (float)(_duckLevel * _mainThreadLevel);
    }

    public void Apply(Span<float> samples, int channels, MainThreadAudioWatchdog? watchdog)
    {
        Aim(watchdog);
        if (_wantedDuck >= Full && _wantedAwake >= Full && _duckLevel >= Full && _mainThreadLevel >= Full) return;
        for (int first = 0; first < samples.Length; first += channels)
        {
            float gain = Next();
            foreach (ref float sample in samples.Slice(first, channels)) sample *= gain;
        }
    }
}
