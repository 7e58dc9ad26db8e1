/*
 * Renders the notes into one stereo buffer, a block at a time. Mix walks the sections in order;
 * for each block Pump and FollowTune set the ducking first, then the tracks play in turn into one
 * shared block, which Send adds to the buses, and Return runs the effects, writes the output and
 * clears the buses. The frame counter, the effects and the ducking carry over from block to block
 * and are not reset, so a mixer serves one call of Mix.
 */
using static System.MathF;
using static Vantor.Bakery.Music.Synthesis;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Bakery.Music;

/// <summary>Plays all tracks block by block, with the sections' automation, into the dry mix, the echo and the reverb.</summary>
public sealed class Mixer(Song song, List<Note> notes)
{
    const int Block = 256;
    const float ReturnDuck = .4f, EchoIntoReverb = .3f, PumpSteps = 2.6f;

    readonly Stereo block = new(Block), dry = new(Block), toEcho = new(Block), toReverb = new(Block);
    readonly Echo echo = new(Frames(song.EchoSteps * song.StepSeconds), song.EchoFeedback);
    readonly Hall reverb = new(song.ReverbSeconds);
    readonly HashSet<int> tuneSteps =
        [.. notes.Where(note => note.Written).SelectMany(note => Enumerable.Range((int)note.Step, (int)note.Steps))];
    readonly float[] pump = new float[Block];
    float tunePlays;
    int frame;

    public Track[] Tracks { get; } = [.. notes.GroupBy(note => note.Part).Select(part => new Track(song, part.Key, part))];

    public Stereo Mix()
    {
        var output = new Stereo(Frames(song.Seconds) / Block * Block);
        int[] kicks = [.. Tracks.FirstOrDefault(track => track.Name == "kick")?.StrikeFrames ?? []];
        int steps = 0;
        foreach (var (index, section) in song.Order.Index())
        {
            // Steps are summed before conversion, so rounding does not pile up. Taking off one
            // block lets the next section start up to a block early but not late.
            int start = frame, end = Frames((steps += section.Steps) * (double)song.StepSeconds) - Block;
            Automation allGain = section.AutomationOf("all.gain") ?? default;
            Automation allOpen = section.AutomationOf("all.open") ?? new(Track.Open, Track.Open);
            // A track's own open lane replaces the one for all, while its gain adds to it. A track
            // that plays a tune here does not yield.
            var lanes = Tracks.Select(track => (track,
                section.AutomationOf(track.Name + ".open") ?? allOpen,
                section.AutomationOf(track.Name + ".gain") ?? default,
                song.TuneOf(section[track.Name]) == null ? track.Sound.yield : 0)).ToArray();
            for (; frame < (index == song.Order.Count - 1 ? output.Length : end); frame += Block)
            {
                // The last section runs on through the tail, where its automation holds its end
                // value.
                float done = Min(1, (float)(frame - start) / (end - start));
                Pump(kicks);
                FollowTune();
                foreach (var (track, open, gain, yield) in lanes)
                {
                    float decibels = allGain.Straight(done) + gain.Straight(done) - yield * tunePlays;
                    if (track.Play(block, frame, open.ByOctaves(done), Gain(decibels), pump)) Send(track);
                }
                Return(output);
            }
        }
        return output;
    }

    void Send(Track track)
    {
        dry.Add(block, 1);
        if (track.Sound.echo > -60) toEcho.Add(block, Gain(track.Sound.echo));
        if (track.Sound.reverb > -60) toReverb.Add(block, Gain(track.Sound.reverb));
    }

    void Return(Stereo output)
    {
        echo.Process(toEcho);
        // The echo feeds the hall before the hall runs and joins its output afterwards, so that
        // both returns are ducked together below.
        toReverb.Add(toEcho, EchoIntoReverb);
        reverb.Process(toReverb, frame);
        toReverb.Add(toEcho, 1);
        float depth = song.Use == SongUse.Race ? ReturnDuck : 0;
        for (int i = 0; i < Block; i++)
        {
            output.Left[frame + i] = dry.Left[i] + toReverb.Left[i] * (1 - depth * pump[i]);
            output.Right[frame + i] = dry.Right[i] + toReverb.Right[i] * (1 - depth * pump[i]);
        }
        dry.Clear();
        toEcho.Clear();
        toReverb.Clear();
    }

    /// <summary>The backing steps back quickly for the tune, and comes forward slowly in its rests.</summary>
    void FollowTune()
    {
        // Rounding to the nearest step makes the backing move half a step ahead of the tune.
        bool plays = tuneSteps.Contains((int)(frame / (song.StepSeconds * Rate) + .5f));
        tunePlays += ((plays ? 1 : 0) - tunePlays) * Block / ((plays ? .06f : .35f) * Rate);
    }

    /// <summary>The side chain, drawn from the kick's notes: down just before each, and back within a few steps.</summary>
    void Pump(int[] kicks)
    {
        const int Lead = Rate / 250;
        float length = Min(PumpSteps * song.StepSeconds, .26f) * Rate;
        Array.Clear(pump);
        // Finds the first kick recent enough to matter; the list must be in rising order, and a
        // miss gives the complement of the insertion point.
        int found = Array.BinarySearch(kicks, frame - (int)length);
        for (int n = found < 0 ? ~found : found; n < kicks.Length && kicks[n] - Lead < frame + Block; n++)
            for (int i = 0; i < Block; i++)
            {
                float since = frame + i - kicks[n], back = Min(1, since / length);
                // 1 is fully down: reached over Lead before the kick, .5 halfway through length
                // and 0 at its end. Frames before the lead come out negative and lose to the 0
                // already there.
                pump[i] = Max(pump[i], since < 0 ? 1 + since / Lead : 1 - back * back * (3 - 2 * back));
            }
    }
}
