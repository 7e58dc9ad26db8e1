using Vantor.Audio.Synth;
using CarParts = Vantor.Audio.SoundCoreNative.CarParts;

namespace Vantor.Audio;

/// <summary>One car's voice in the sound core. The game's thread tells it the engine's state; the mixer's takes its samples.</summary>
public sealed class CoreEngineVoice : IDisposable
{
    readonly float[] _block = new float[SoundCoreNative.Block];
    int _read = SoundCoreNative.Block;
    volatile EngineVoice? _car;

    // Single words: a block may mix the values of two frames.
    volatile float _rpm, _throttle, _pedal, _clutch, _speed;
    volatile int _gear;
    volatile bool _cut, _nitro;

    CoreEngineVoice(EngineVoice car, EnginePack pack, CarParts parts, int sampleRate)
    {
        this._car = car;
        Parts = parts;
        IdleRpm = pack.IdleRpm;
        TopRpm = pack.TopRpm;
        SampleRate = sampleRate;
    }

    public float IdleRpm { get; }
    public float TopRpm { get; }
    public int SampleRate { get; }
    public CarParts Parts { get; private set; }
    public int Detail { get; private set; }

    /// <summary>Gives a reason for the log when the pack cannot sound.</summary>
    public static CoreEngineVoice? TryCreate(SoundCorePackStore.Pack? pack, CarParts parts, ulong seed, int sampleRate, out string? reason)
    {
        reason = null;
        if (pack == null) reason = "no engine pack for this car";
        else if (!pack.Ready || pack.Handle == null) reason = pack.Reason ?? "engine pack not loaded";
        else if (EngineVoice.Create(pack.Handle, parts.ForCore(), seed, sampleRate) is { } car)
            return new(car, pack.Handle, parts, sampleRate);
        else reason = $"sound core refused the pack at {sampleRate} Hz";
        return null;
    }

    /// <summary>True when the parts are other than before.</summary>
    public bool SetParts(CarParts parts)
    {
        if (parts.SameAs(Parts)) return false;
        Fit(parts);
        return true;
    }

    public void Fit(CarParts parts)
    {
        Parts = parts;
        _car?.SetParts(parts.ForCore());
    }

    public void SetGears(float[]? ratios)
    {
        if (ratios is { Length: > 0 }) _car?.SetGears(ratios);
    }

    public void SetMix(int layer, float level) => _car?.SetMix((Layer)layer, level);

    public void SetDetail(int detail)
    {
        Detail = detail;
        _car?.SetDetail((Detail)detail);
    }

    public void SetWetness(float wetness) => _car?.SetWetness(wetness);

    public void SetFrame(float seconds) => _car?.SetFrame(seconds);

    public void SetState(in CarState state) => (_rpm, _throttle, _pedal, _clutch, _speed, _gear, _cut, _nitro) = state;

    /// <summary>On the mixer's thread: fills the span with mono samples. False once the voice is disposed.</summary>
    public bool Render(Span<float> output)
    {
        if (_car is not { } sounding) return false;
        foreach (ref float sample in output)
        {
            if (_read == _block.Length)
            {
                sounding.Render(new CarState(_rpm, _throttle, _pedal, _clutch, _speed, _gear, _cut, _nitro), _block);
                _read = 0;
            }
            sample = _block[_read++];
        }
        return true;
    }

    public void Dispose() => _car = null;
}
