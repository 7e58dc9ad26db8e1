/*
 * Processes one mixer group a block at a time. Other code adds interleaved left and right samples
 * to Pairs, then PassOn runs the effect and low-pass over them in place and adds the result to the
 * send target and the given output. Set only stores targets in volatile fields, which PassOn picks
 * up at its next block. Pairs is not emptied here, so it must be cleared between blocks, and a bus
 * must be passed on after those that feed it.
 */
using Vantor.Engine.Signal;

namespace Vantor.Engine;

/// <summary>One group of the mixer at work: its effect, its low-pass, its send, then its fader.</summary>
internal sealed class Bus(AudioMixerGroup group)
{
    const float OffDb = -80f, LowPassQ = 0.7f;
    const int RingOutBlocks = 3 * AudioSystem.SampleRate / AudioSystem.BlockFrames;

    readonly Leveller? leveller = group.effect == AudioGroupEffect.Leveller ? new(AudioSystem.SampleRate) : null;
    readonly Widener? widener = group.effect == AudioGroupEffect.Widener ? new(AudioSystem.SampleRate) : null;
    volatile float wantedGain = GainOf(group.decibels), wantedSend, cutoff = StereoFilter.OpenHz;
    StereoFilter lowPass;
    float gain = GainOf(group.decibels), send;
    int blocksUnfed = RingOutBlocks;

    public AudioMixerGroup Group => group;
    public float[] Pairs { get; } = new float[AudioSystem.BlockFrames * AudioSystem.Channels];
    public Reverb? Reverb { get; } = group.effect == AudioGroupEffect.Reverb ? new(AudioSystem.SampleRate) : null;
    public Bus? Parent { get; set; }
    public Bus? SendTarget { get; set; }

    public bool Set(string parameter, float value)
    {
        if (!float.IsFinite(value)) return false;
        // Offsets the group's own level: -3 on a group at -6 dB gives -9 dB.
        if (parameter == group.volumeParameter) wantedGain = GainOf(value + group.decibels);
        else if (parameter == group.sendParameter) wantedSend = GainOf(value);
        else if (parameter == group.cutoffParameter) cutoff = value;
        else return false;
        return true;
    }

    public void PassOn(Span<float> output)
    {
        if (Reverb != null) Reverberate(Reverb);
        if (leveller != null) Level(leveller);
        if (widener != null) Widen(widener);
        if (group.cutoffParameter != "") lowPass.LowPass(Pairs, cutoff, LowPassQ);
        if (SendTarget != null && (send > 0f || wantedSend > 0f)) Add(SendTarget.Pairs, ref send, wantedSend);
        Add(output, ref gain, wantedGain);
    }

    /// <summary>
    /// Exact zero at -80 dB or below, where the formula would leave 0.0001, lets PassOn skip the
    /// send.
    /// </summary>
    static float GainOf(float db) => db <= OffDb ? 0f : Dsp.Gain(db);

    void Reverberate(Reverb reverb)
    {
        // Silent input still runs the reverb until three seconds of blocks have passed, so its
        // tail is heard; one nonzero sample restarts the count.
        blocksUnfed = Pairs.AsSpan().ContainsAnyExcept(0f) ? 0 : Math.Min(blocksUnfed + 1, RingOutBlocks);
        if (blocksUnfed == RingOutBlocks) return;
        for (int i = 0; i < Pairs.Length; i += 2) (Pairs[i], Pairs[i + 1]) = reverb.Step(0.5f * (Pairs[i] + Pairs[i + 1]));
    }

    void Level(Leveller holder)
    {
        for (int i = 0; i < Pairs.Length; i += 2)
        {
            float held = holder.GainFor(Pairs[i], Pairs[i + 1]);
            Pairs[i] *= held;
            Pairs[i + 1] *= held;
        }
    }

    void Widen(Widener spread)
    {
        for (int i = 0; i < Pairs.Length; i += 2)
        {
            float side = spread.SideOf(Pairs[i], Pairs[i + 1]);
            Pairs[i] += side;
            Pairs[i + 1] -= side;
        }
    }

    void Add(Span<float> output, ref float level, float wanted)
    {
        // Spreads the gain change evenly over the block, since a jump would click.
        float now = level, change = (wanted - level) / AudioSystem.BlockFrames;
        for (int i = 0; i < Pairs.Length; i += 2)
        {
            now += change;
            output[i] += Pairs[i] * now;
            output[i + 1] += Pairs[i + 1] * now;
        }
        level = wanted;
    }
}
