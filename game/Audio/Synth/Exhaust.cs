using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>Pressure pulses from the valves, through headers and pipes, to the open air.</summary>
public sealed class Exhaust(EnginePack pack, float rate, uint seed)
{
    const int Echoes = 4;
    const float Unevenness = 0.42f, GrowlHz = 150f;

    readonly Impulses bodies = new(rate), edges = new(rate), uneven = new(rate), bangs = new(rate), cracks = new(rate);
    readonly Pipes pipes = new(rate);
    readonly float white = Sqrt(rate / 48000f);
    readonly float frontRise = Lag(0.035f, 1000f / rate), frontDecay = Lag(0.14f, 1000f / rate), meanPole = Lag(12f, 1000f / rate);
    readonly float eddyPole = Pole(1100f, rate), radiationPole = Pole(170f, rate), swellPole = Pole(400f, rate);
    readonly float jetPole = Pole(3500f, rate), growlPole = Pole(GrowlHz, rate);

    // Unequal banks growl by themselves.
    readonly float unevenness = Unevenness * Ramp(0.5f, 0.1f, pack.SecondBankMetres);
    Dice dice = new(seed + 1);
    Filter jetBand, rumbleCut, chest;
    float body1, body2, body3, growl1, growl2, edge1, edge2, edge3, mean, eddy;
    float bang1, bang2, crack, crackLow, boom, boomLow;
    float nearField, swell, jetLow, lastJet, lastLift, heat = -1f;
    int popSteps;

    public CarParts Parts { get; private set; }

    /// <summary>Only for a silent exhaust: the pipes change their lengths at once.</summary>
    public void Fit(CarParts parts)
    {
        Parts = parts;
        pipes.Fit(pack, parts);
        float mouthMm = parts.TipMm > 0 ? parts.TipMm : pack.BoreMm;
        jetBand.Tune(Math.Clamp(1700f * Sqrt(55f / mouthMm), 900f, 2600f) * (parts.TipShape == TipShape.Heart ? 1.3f : 1f), 0.6f, rate);
        rumbleCut.Tune(38f, 0.7f, rate);
    }

    /// <summary>Fuel that burns in the pipe: a thump, a crack and a short boom.</summary>
    public void Pop(float at, float size)
    {
        popSteps = (int)(0.3f * rate / Running.Step);
        bangs.Add(at, size * 2.4f);
        cracks.Add(at, size * Lerp(1f, 2.5f, dice.Unit()));
    }

    /// <summary>The gain goes on each pulse, not on the output, so that no change of it can click.</summary>
    public void Render(in Running engine, ReadOnlySpan<Firing> firings, float gain, float jet, Span<float> into)
    {
        if (heat < 0f) heat = engine.Load;
        Follow(ref heat, engine.Load, 0.6f, Running.Step / rate);
        foreach (Firing firing in firings) Release(engine, firing, gain);

        Span<float> wave = stackalloc float[Running.Step], pops = stackalloc float[Running.Step];
        ShapePulses(engine, wave);
        ShapePops(pops);
        pipes.Carry(wave, pops);
        Radiate(engine, wave, jet, into);
    }

    // Each header is a quarter-wave pipe. Its echoes are written with the pulse, so eight cylinders cost no more than one.
    void Release(in Running engine, Firing firing, float gain)
    {
        float perMetre = rate / Lerp(520f, 620f, heat), header = pack.Headers[firing.Cylinder];
        bool second = pack.OnSecondBank[firing.Cylinder];
        float at = firing.At + (header + (second ? pack.SecondBankMetres : 0f)) * perMetre;
        float body = gain * firing.Strength * (second ? pack.SecondBankGain : 1f);

        // A strong pulse steepens on its way into a shock front: the rasp under load. A turbine eats some of it, and an idle has none.
        float hardness = (1f - engine.Idling) * Lerp(0.15f, 1f, engine.Load) * Lerp(0.5f, 1.3f, engine.Rev);
        hardness *= 1f + engine.Bite + 0.5f * engine.Cam + 0.4f * engine.Tuning + 0.5f * engine.Nitro;
        float edge = body * Min(firing.Strength, 1.5f) * 0.16f * pack.Rasp * hardness * (Parts.HasTurbo ? 0.7f : 1f);
        edge *= (1f + 0.6f * (int)Parts.Muffler) * Max(0f, 1f + 0.2f * pack.Variation * dice.Bell());

        // Neighbours in the firing order share a pipe, so every other pulse is fuller: the growl below the note.
        uneven.Add(at, body * unevenness * (firing.Place % 2 == 0 ? 1f : -1f) * (firing.Place % 4 < 2 ? 1f : 0.4f));

        float reflection = Parts.HasTurbo ? -0.3f : -0.42f;
        for (int echo = 0; echo < Echoes; echo++, at += 2f * header * perMetre, body *= reflection, edge *= reflection)
        {
            bodies.Add(at, body);
            edges.Add(at, edge);
        }
    }

    void ShapePulses(in Running engine, Span<float> wave)
    {
        Span<float> fronts = stackalloc float[Running.Step];
        Span<float> growl = stackalloc float[Running.Step];
        bodies.Take(wave);
        edges.Take(fronts);
        uneven.Take(growl);

        // Blow-down takes neither a fixed time nor a fixed angle, but something between.
        float slow = Sqrt(3000f / engine.Rpm), ms = 1000f / rate;
        float rise = Lag(pack.RiseMs * slow * Lerp(1.5f, 1f, engine.Load), ms), decay = Lag(pack.DecayMs * slow, ms);
        float breath = 0.3f * pack.Breath * white * Lerp(0.7f, 1f, engine.Load);
        for (int i = 0; i < wave.Length; i++)
        {
            body1 += (wave[i] + Tiny - body1) * rise;
            body2 += (body1 - body2) * rise;
            body3 += (body2 - body3) * decay;
            growl1 += (growl[i] + Tiny - growl1) * growlPole;
            growl2 += (growl1 - growl2) * growlPole;
            edge1 += (fronts[i] + Tiny - edge1) * frontRise;
            edge2 += (edge1 - edge2) * frontRise;
            edge3 += (edge2 - edge3) * frontDecay;
            mean += (body3 - mean) * meanPole;
            eddy += (dice.White() * Positive(body3 - 0.6f * mean) * breath - eddy) * eddyPole;
            wave[i] = body3 + growl2 + edge3 + eddy - mean;
        }
    }

    void ShapePops(Span<float> pops)
    {
        if (popSteps <= 0) return;
        popSteps--;
        Span<float> bursts = stackalloc float[Running.Step];
        bangs.Take(pops);
        cracks.Take(bursts);
        float ms = 1000f / rate, thump = Lag(0.9f, ms), fade = Lag(6f, ms), linger = Lag(26f, ms), dull = Pole(260f, rate);
        float bright = Pole(Parts.Muffler switch { Muffler.Stock => 900f, Muffler.Race => 2000f, _ => 3500f }, rate);
        for (int i = 0; i < pops.Length; i++)
        {
            bang1 += (pops[i] + Tiny - bang1) * thump;
            bang2 += (bang1 - bang2) * thump;
            crack += (bursts[i] + Tiny - crack) * fade;
            crackLow += (dice.White() * white * crack - crackLow) * bright;
            boom += (bursts[i] + Tiny - boom) * linger;
            boomLow += (dice.White() * white * 28f * boom - boomLow) * dull;
            pops[i] = bang2 + crackLow + boomLow;
        }
    }

    // A pipe's mouth radiates low notes poorly, and the gas leaving it hisses in time with the pulses.
    // The chest is a lift that follows one order, so that the note keeps its root where a muffler would swallow it.
    void Radiate(in Running engine, ReadOnlySpan<float> flow, float jet, Span<float> into)
    {
        float chestHz = Max(75f, engine.Rpm / 60f * pack.ChestOrder);
        float chestDb = pack.ChestDb * (1f - 0.22f * (int)Parts.Muffler);
        float lift = Gain(chestDb * Lerp(0.3f, 1f, Ramp(0f, 0.3f, engine.Rev)) * Lerp(1f, 0.1f, Ramp(200f, 330f, chestHz))) - 1f;
        chest.Tune(chestHz, 1.6f, rate);
        jet *= white * pack.Breath * (Parts.TipShape == TipShape.Round ? 1f : 1.25f);
        for (int i = 0; i < flow.Length; i++)
        {
            nearField += (flow[i] - nearField) * radiationPole;
            float sound = rumbleCut.High(flow[i] - nearField), along = i / (float)Running.Step;
            sound += Lerp(lastLift, lift, along) * chest.Band(sound);
            swell += (Positive(sound) - swell) * swellPole;
            jetLow += (dice.White() * swell * Lerp(lastJet, jet, along) + Tiny - jetLow) * jetPole;
            into[i] += sound + jetBand.Band(jetLow);
        }
        (lastJet, lastLift) = (jet, lift);
    }

    static float Positive(float x) => 0.5f * (x + Abs(x)) + Tiny;
}
