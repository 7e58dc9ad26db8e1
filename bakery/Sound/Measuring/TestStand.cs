/*
 * Runs an engine voice on made-up car states and collects its samples. Render is the core: it asks
 * a function of time for the state of each block and hands that to the voice. Held gives a
 * constant state, which Steady uses, while Lap works out a whole drive beforehand and returns a
 * lookup into it. The remaining helpers find the packs and build the parts and the voice.
 */
using Vantor.Audio.Synth;
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Bakery.Sound;

/// <summary>An engine without a car: states as the game would send them, sixty times a second, and their rendering.</summary>
public static class TestStand
{
    public const float LapSeconds = 16f;
    static readonly float[] Ratios = [3.4f, 2.1f, 1.45f, 1.1f, 0.85f];
    static readonly string[] TurboPacks =
        ["rb26dett", "sr20det", "6g72tt", "2jz", "13b_rew", "flat6_930", "4g63t", "ej_boxer", "diesel_4jj1"];

    public static string[] PackNames => [.. Assets.PathsIn("EngineSound").Select(Path.GetFileName)];

    public static string PackText(string name) => Assets.Load<DataAsset>("EngineSound/" + name).Text;

    public static CarParts Factory(string pack) => new(TurboPacks.Contains(pack) ? Induction.TurboBlowOff : Induction.Natural);

    public static float[] Render(EngineVoice voice, float seconds, Func<float, CarState> stateAt, int rate = AudioSystem.SampleRate)
    {
        // Rounds down to whole blocks, so the result can be a little shorter than asked.
        float[] samples = new float[(int)(seconds * rate) / EngineVoice.BlockSize * EngineVoice.BlockSize];
        for (int start = 0; start < samples.Length; start += EngineVoice.BlockSize)
            voice.Render(stateAt(Floor(start * 60f / rate) / 60f), samples.AsSpan(start));
        return samples;
    }

    public static EngineVoice Voice(EnginePack pack, CarParts parts) => EngineVoice.Create(pack, parts, 21, AudioSystem.SampleRate);
    public static float RpmAt(EnginePack pack, float rev) => Lerp(pack.IdleRpm, pack.TopRpm, rev);
    public static CarState Held(float rpm, float load) => new(rpm, load, load, 1f, 0f, 3, false, false);

    /// <summary>Three seconds at one speed, after one to settle.</summary>
    public static float[] Steady(EngineVoice voice, float rpm, float load) =>
        Render(voice, 4f, _ => Held(rpm, load))[AudioSystem.SampleRate..];

    /// <summary>Idle, a blip, three gears flat out, the limiter, a lift, two downshifts.</summary>
    public static Func<float, CarState> Lap(EnginePack pack)
    {
        const float Dt = 1f / 60f;
        var frames = new List<CarState>();
        // Speed 14 in first gear comes to TopRpm; the other gears follow by their ratios.
        float rpm = pack.IdleRpm, speed = 0f, shiftEnds = 0f, pedal = 0f, rpmPerSpeed = pack.TopRpm / 14f / Ratios[0];
        int gear = 1;
        for (int frame = 0; frame <= LapSeconds * 60; frame++)
        {
            float time = frame * Dt, coupled = speed * Ratios[gear - 1] * rpmPerSpeed;
            bool pulling = time is > 3f and < 11.5f, blip = time is > 1.4f and < 1.75f;
            if (pulling && gear < 3 && coupled > pack.ShiftRpm) (gear, shiftEnds) = (gear + 1, time + 0.15f);
            // The two downshifts are set at 13 s and 14.5 s and do not check the gear. They count
            // on third being reached before, which needs a ShiftRpm below TopRpm, where the speed
            // is capped.
            if (frame is 13 * 60 or 14 * 60 + 30) (gear, shiftEnds) = (gear - 1, time + 0.15f);
            // At the limiter the cut holds for four frames out of nine, about 6.7 times a second.
            bool shifting = time < shiftEnds, cut = pulling && gear == 3 && coupled > 0.99f * pack.TopRpm && frame % 9 < 4;

            if (pulling && !shifting) speed = Min(speed + 2.3f * Ratios[gear - 1] * Dt, pack.TopRpm / rpmPerSpeed / Ratios[gear - 1]);
            if (time > 11.5f) speed = Max(0f, speed - 6.5f * Dt);
            // The engine's speed without the wheels. The larger of this and the coupled speed
            // wins, so that a start from rest does not pull the engine below 30% of its range.
            float free = blip ? RpmAt(pack, 0.75f) : RpmAt(pack, pulling ? 0.3f : 0f);
            Follow(ref rpm, Max(free, coupled) * (cut ? 0.93f : 1f), time < 3f ? 0.28f : 0.07f, Dt);
            Follow(ref pedal, pulling || blip ? 1f : 0f, 0.05f, Dt);
            float foot = shifting ? 0f : pedal;
            frames.Add(new CarState(rpm, cut ? 0f : foot, foot, shifting ? 0f : 1f, speed, gear, cut, false));
        }
        // Takes the nearest ready frame and holds the first or last outside the lap, so times may
        // be asked in any order.
        return time => frames[Math.Clamp((int)Round(time * 60f), 0, frames.Count - 1)];
    }
}
