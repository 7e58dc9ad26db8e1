/*
 * Turns the notes of one part into strikes and mixes them block by block. The constructor groups
 * notes that can share a take, renders each take once through Voice, sorts the strikes by frame
 * and measures their loudness to find the calibration gain. Play then adds the sounding strikes
 * into a block and sends it through amplifier, filter, chorus and fade. Position, filter memory,
 * cutoff, gain and sway carry over from block to block, so Play has to be called with frames that
 * follow on without gaps.
 */
using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Bakery.Music.Synthesis;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Bakery.Music;

/// <summary>One part of the mix: its rendered takes, brought to the loudness that the text asks for, through its own effects.</summary>
public sealed class Track
{
    const int Cell = Rate / 100;
    const float ZeroLevel = -20;        // LUFS of a part at level 0, before the master
    const float AmpLevel = -18;         // and of what enters an amplifier at drive 1
    public const float Open = 20000;    // a cutoff at which the filter is left out

    readonly record struct Strike(int Frame, int Held, Stereo Samples, float[] Energy, float Gain, float Pan);

    /// <summary>
    /// Strikes holds the whole part in order of time; sounding holds those begun but not yet
    /// finished, and next is the index of the first one not begun.
    /// </summary>
    readonly List<Strike> strikes = [], sounding = [];
    readonly Amp amp;
    readonly Chorus chorus;
    readonly float calibration = 1;
    readonly int releaseFrames;
    Filter left, right;
    float cutoff = Open, gain, swayed;
    int next, quietFrames;

    public string Name { get; }
    public Sound Sound { get; }
    public IEnumerable<int> StrikeFrames => strikes.Select(strike => strike.Frame);

    /// <summary>
    /// Needs at least one note, because the measuring takes a maximum over the strikes.
    /// </summary>
    public Track(Song song, string name, IEnumerable<Note> notes)
    {
        (Name, Sound) = (name, song.Parts[name]);
        // A drum's take ends by itself; 1 rather than 0 keeps the division in Release defined.
        releaseFrames = Sound.IsDrum ? 1 : Frames(Sound.release);
        // Seeding from the letters of the name gives a part the same variants and timing on each
        // run.
        var random = new Random(name.Sum(letter => letter));
        // Only the last step is shortened by the gate: 4 steps at .92 are held for 3.92 steps,
        // while a drum gets all 4.
        float Held(Note note) => (note.Steps - 1 + (Sound.IsDrum ? 1 : Sound.gate)) * song.StepSeconds;
        // Grouping reads all notes before the first group comes out, so the draws for variants
        // precede those for velocity and timing.
        foreach (var alike in notes.Index().GroupBy(entry => TakeOf(entry.Item, Held(entry.Item), random)))
        {
            // The take is rendered for the longest note of its group; shorter ones play the
            // beginning and are released in the mix.
            float seconds = alike.Max(entry => Held(entry.Item)) + (Sound.IsDrum ? 0 : Sound.release);
            var samples = new Voice(Sound, alike.Key, seconds, song.StepSeconds).Render();
            var energy = Loudness.Cells(samples.Left, samples.Right, Cell);
            foreach (var (index, note) in alike)
            {
                float velocity = note.Velocity * (1 + (Sound.model == Model.Kick ? 0 : .06f) * random.Signed());
                double step = note.Step + (note.Step % 2 == 1 ? song.Swing : 0);
                // Lateness and human timing can be negative, and a strike must not begin before
                // frame 0.
                int frame = Math.Max(0, Frames(step * song.StepSeconds + note.Late + Sound.loose * random.Signed()));
                // Scatter goes by the note's place in the whole part, not in its group: even
                // places go left, odd ones right.
                float pan = Math.Clamp(Sound.pan + Sound.scatter * (index % 2 * 2 - 1), -1, 1);
                int held = Sound.IsDrum ? samples.Length : Frames(Held(note));
                strikes.Add(new Strike(frame, held, samples, energy, Pow(velocity, 1.5f), pan));
            }
        }
        // Play, the amplifier's trial and its starting frame all rely on this order.
        strikes.Sort((a, b) => a.Frame - b.Frame);
        float played = Loudness.OfBothSides(Sound.IsDrum ? HitPower() : PlayingPower(song));
        if (Sound.amp > 0)
        {
            // The part is first brought to AmpLevel, so the same amp setting distorts a quiet and
            // a loud part alike. The trial runs through an amplifier of its own, and playback
            // starts with a fresh one.
            float drive = Sound.amp * Gain(AmpLevel - played);
            (amp, played) = (new Amp(drive), Loudness.OfBothSides(PlayingPower(song, new Amp(drive))));
        }
        // A part measured at -26 LUFS with level 0 gets 6 dB, a gain of about 2.
        calibration = Gain(ZeroLevel + Sound.level - played);
        if (Sound.chorus > 0 || Sound.wow > 0) chorus = new Chorus(Sound);
    }

    /// <summary>Short notes come in three variants, so that repeats do not rattle like a machine.</summary>
    Take TakeOf(Note note, float held, Random random)
    {
        const int Variants = 3;
        bool varies = Sound.IsDrum
            ? Sound.model != Model.Kick && Sound.decay < .2f
            : held < .4f && (Sound.unison > 1 || Sound.model == Model.String);
        // Where force does not change the rendering, all velocities share one take; the strike's
        // gain still follows the velocity.
        bool feelsForce = Sound.model == Model.Analog ? Sound.sweep > 0 : Sound.model != Model.Metal;
        // A riser's shape depends on its length, so each number of steps needs its own take.
        // Variants itself, being outside 0 to 2, marks a take that does not vary.
        int variant = Sound.model == Model.Riser ? (int)note.Steps : varies ? random.Next(Variants) : Variants;
        return new Take(note.Pitch, note.From, !feelsForce ? 1 : note.Velocity switch { < .6f => .6f, < .83f => .85f, _ => 1 }, variant);
    }

    float Release(in Strike strike, int frame)
    {
        // The result is 1 until the held frames are over and then falls as a cube: halfway through
        // the release .125 is left.
        float left = float.ClampNative(1 - (float)(frame - strike.Held) / releaseFrames, 0, 1);
        return left * left * left;
    }

    /// <summary>A drum is measured by the loudest 0.4 s of one full hit.</summary>
    double HitPower()
    {
        const int Window = 40;
        var energies = strikes.Select(strike => strike.Energy).Distinct();
        // The divisor is the full window even for a shorter hit, so a brief tick measures quieter
        // than a long hit of equal peak.
        return energies.Max(energy => Enumerable.Range(0, energy.Length).Max(i => energy.Skip(i).Take(Window).Sum())) / (Window * Cell);
    }

    /// <summary>Other parts are measured by their louder bars. Unrelated notes add their energies, so no trial mix is needed.</summary>
    double PlayingPower(Song song)
    {
        int barFrames = Frames(Song.Bar * song.StepSeconds);
        var bars = new double[strikes.Max(strike => strike.Frame + strike.Samples.Length) / barFrames + 2];
        foreach (var strike in strikes)
            for (int cell = 0, at = Cell / 2; cell < strike.Energy.Length; cell++, at += Cell)
                bars[(strike.Frame + at) / barFrames] += strike.Energy[cell] * Pow(strike.Gain * Release(strike, at), 2);
        return LouderBars(bars) / barFrames;
    }

    /// <summary>The same behind an amplifier, which has to hear the part as a whole. Its first bars tell enough.</summary>
    double PlayingPower(Song song, Amp amp)
    {
        const int Bars = 24;
        // Counting from the first strike keeps a long rest at the start from filling the trial
        // with silence.
        int barFrames = Frames(Song.Bar * song.StepSeconds), start = strikes[0].Frame;
        var whole = new Stereo(Bars * barFrames);
        foreach (var strike in strikes.TakeWhile(strike => strike.Frame < start + whole.Length)) Add(strike, whole, start);
        amp.Process(whole);
        return LouderBars([.. Loudness.Cells(whole.Left, whole.Right, barFrames).Select(energy => (double)energy)]) / barFrames;
    }

    static double LouderBars(double[] bars)
    {
        // Bars more than 20 dB below the loudest count as rests. Of 9 bars that remain, index 6
        // picks the third loudest, so one extreme bar does not set the level.
        double silence = bars.Max() / 100;
        var played = bars.Where(energy => energy > silence).Order().ToList();
        return played[played.Count * 2 / 3];
    }

    /// <summary>Fills the block, or answers false if the part is silent. Pump is 1 where the kick has just struck.</summary>
    public bool Play(Stereo block, int frame, float wantedCutoff, float wantedGain, float[] pump)
    {
        while (next < strikes.Count && strikes[next].Frame < frame + block.Length) sounding.Add(strikes[next++]);
        // The part runs on for about 25 ms after its last note so that the effects can ring out.
        // With blocks of 512 frames that is two more blocks; the third reaches 1536, over 1200,
        // and is silent.
        quietFrames = sounding.Count > 0 ? 0 : quietFrames + block.Length;
        if (quietFrames > Rate / 40 || next == 0)
        {
            (cutoff, gain) = (wantedCutoff, wantedGain * calibration);
            return false;
        }
        // Add only sums, so old content has to go first. A silent answer leaves the block as it
        // was.
        block.Clear();
        // Going backwards lets RemoveAt shift only entries that have been handled.
        for (int n = sounding.Count - 1; n >= 0; n--)
            if (!Add(sounding[n], block, frame)) sounding.RemoveAt(n);
        amp?.Process(block);
        Sweep(block, wantedCutoff);
        chorus?.Process(block, frame);
        Fade(block, frame, wantedGain * calibration, pump);
        return true;
    }

    /// <summary>Answers whether the note sounds on after this block.</summary>
    bool Add(in Strike strike, Stereo block, int frame)
    {
        // At most one of the two is above 0: a strike at 1000 in a block at 900 starts at offset
        // 100, and in a block at 1412 it goes on from its own frame 412.
        int from = Math.Max(0, frame - strike.Frame), to = Math.Max(0, strike.Frame - frame);
        int end = Math.Min(strike.Samples.Length, strike.Held + releaseFrames);
        int count = Math.Min(end - from, block.Length - to), held = Math.Clamp(strike.Held - from, 0, count);
        // Equal power: both sides get 1 in the middle, and 1.41 and 0 at the far left.
        float toLeft = strike.Gain * Sqrt(1 - strike.Pan), toRight = strike.Gain * Sqrt(1 + strike.Pan);
        Span<float> takeLeft = strike.Samples.Left.AsSpan(from, count), takeRight = strike.Samples.Right.AsSpan(from, count);
        Span<float> outLeft = block.Left.AsSpan(to, count), outRight = block.Right.AsSpan(to, count);
        // The held frames share one gain and go through the fast loop; only the release needs a
        // gain per frame.
        AddScaled(takeLeft[..held], outLeft, toLeft);
        AddScaled(takeRight[..held], outRight, toRight);
        for (int i = held; i < count; i++)
        {
            float release = Release(strike, from + i);
            outLeft[i] += takeLeft[i] * toLeft * release;
            outRight[i] += takeRight[i] * toRight * release;
        }
        return from + count < end;
    }

    void Sweep(Stereo block, float wanted)
    {
        // Each block covers 60 % of the remaining distance in octaves, so a jump from 16000 to
        // 1000 Hz first reaches about 3030. Both values must be above 0.
        cutoff *= Pow(wanted / cutoff, .6f);
        if (cutoff > Open * .98f) return;
        left.Sweep(cutoff, 1.1f);
        right.TuneLike(left);
        for (int i = 0; i < block.Length; i++) (block.Left[i], block.Right[i]) = (left.Low(block.Left[i]), right.Low(block.Right[i]));
    }

    void Fade(Stereo block, int frame, float wanted, float[] pump)
    {
        // With a duck of 6 dB the depth is about .5, so a pump of 1 halves the level.
        float sway = Sound.sway * (float)Math.Sin(Math.Tau * 2.7 * frame / Rate), depth = 1 - Gain(-Sound.duck);
        // Whole vectors are read and written, so the block's length must be a multiple of the
        // vector size and pump at least as long.
        for (int i = 0; i < block.Length; i += Vector<float>.Count)
        {
            var done = (Vector<float>.Indices + new Vector<float>(i)) / block.Length;
            // Gain and sway move in a straight line from the last block's values to the new ones;
            // a step between blocks would click.
            var level = (new Vector<float>(gain) + done * (wanted - gain)) * (Vector<float>.One - new Vector<float>(pump, i) * depth);
            var side = level * (new Vector<float>(swayed) + done * (sway - swayed));
            (new Vector<float>(block.Left, i) * (level - side)).CopyTo(block.Left, i);
            (new Vector<float>(block.Right, i) * (level + side)).CopyTo(block.Right, i);
        }
        (gain, swayed) = (wanted, sway);
    }
}
