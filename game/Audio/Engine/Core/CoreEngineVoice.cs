using Vantor.Audio.Synth;
using CarParts = Vantor.Audio.SoundCoreNative.CarParts;

namespace Vantor.Audio;

/// <summary>One car's voice in the sound core. The game's thread tells it the engine's state; the mixer's takes its samples.</summary>
public sealed class CoreEngineVoice : IDisposable
{
    readonly float[] block = new float[SoundCoreNative.Block];
    int read = SoundCoreNative.Block;
    volatile EngineVoice car;

    // Single words: a block may mix the values of two frames.
    volatile float rpm, throttle, pedal, clutch, speed;
    volatile int gear;
    volatile bool cut, nitro;

    CoreEngineVoice(EngineVoice car, EnginePack pack, CarParts parts, int sampleRate) =>
        (this.car, Parts, IdleRpm, TopRpm, SampleRate) = (car, parts, pack.IdleRpm, pack.TopRpm, sampleRate);

    public float IdleRpm { get; }
    public float TopRpm { get; }
    public int SampleRate { get; }
    public CarParts Parts { get; private set; }
    public int Detail { get; private set; }

    /// <summary>Null, with a reason for the log, when the pack cannot sound.</summary>
    public static CoreEngineVoice TryCreate(SoundCorePackStore.Pack pack, CarParts parts, ulong seed, int sampleRate, out string reason)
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
        car?.SetParts(parts.ForCore());
    }

    public void SetGears(float[] ratios)
    {
        if (ratios is { Length: > 0 }) car?.SetGears(ratios);
    }

    public void SetMix(int layer, float level) => car?.SetMix((Layer)layer, level);

    public void SetDetail(int detail)
    {
        Detail = detail;
        car?.SetDetail((Detail)detail);
    }

    public void SetWetness(float wetness) => car?.SetWetness(wetness);

    public void SetState(in CarState state) => (rpm, throttle, pedal, clutch, speed, gear, cut, nitro) = state;

    /// <summary>On the mixer's thread: fills the span with mono samples. False once the voice is disposed.</summary>
    public bool Render(Span<float> output)
    {
        if (car is not { } sounding) return false;
        foreach (ref float sample in output)
        {
            if (read == block.Length)
            {
                sounding.Render(new CarState(rpm, throttle, pedal, clutch, speed, gear, cut, nitro), block);
                read = 0;
            }
            sample = block[read++];
        }
        return true;
    }

    public void Dispose() => car = null;
}
