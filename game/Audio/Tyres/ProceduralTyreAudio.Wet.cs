using Vantor.Car.Effects;
using Vantor.Engine.Signal;
using Vantor.Environment;

namespace Vantor.Audio;

// On water rubber hisses where it would squeal.
public sealed partial class ProceduralTyreAudio
{
    const float HissHz = 2300f, HissQ = 0.6f, HissLevel = 0.13f, SquealOnWater = 0.15f;

    static readonly float HissGain = HissLevel * MathF.Sqrt(AudioSystem.SampleRate * HissQ / (MathF.PI * HissHz));

    volatile float wetness;
    GroundFx.RoadLink roadLink;

    // The mixer's alone. At the start all wheels spin at once: hissing alike, the cars of a grid would be one blast.
    Filter hiss;
    Dice dice = new((uint)Chance.Source.Next());
    float wetShare;

    void ReadRoad() => wetness = WorldRainController.WetUnder(liveCar, Node.Position, ref roadLink);

    void Moisten(Span<float> samples, int channels)
    {
        float wanted = wetness, change = (wanted - wetShare) * channels / samples.Length;
        if (wanted == 0f && wetShare == 0f) return;
        hiss.Tune(HissHz, HissQ, AudioSystem.SampleRate);
        for (int first = 0; first < samples.Length; first += channels)
        {
            wetShare += change;
            float water = wetShare * HissGain * hiss.Band(dice.White()), rubber = Maths.Lerp(1f, SquealOnWater, wetShare);
            foreach (ref float sample in samples.Slice(first, channels)) sample = sample * rubber + water;
        }
        wetShare = wanted;
    }
}
