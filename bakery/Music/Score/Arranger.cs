/*
 * Plays a song through, section by section, into one list of notes at absolute steps. Add lays a
 * section's tunes first, since Voicings looks at the notes already there to keep chords from
 * grinding against them, then the patterns, then the drums. The start of the section moves on only
 * after all of them. Chord lookups, grids and loops count from the section's start, while stored
 * notes count from the song's. The last voicing of each part outlives its section, so chords lead
 * smoothly across the border.
 */
using System.Text.RegularExpressions;
using static System.MathF;

namespace Vantor.Bakery.Music;

/// <summary>One note to be played. It glides in from the pitch From; Late is in seconds.</summary>
public sealed record Note(string Part, float Step, float Steps, int Pitch, float Velocity)
{
    public int From { get; init; } = Pitch;
    public float Late { get; init; }
    public bool Written { get; init; }
    public float End => Step + Steps;
}

/// <summary>Turns a song's sections into notes: tunes first, then the patterns that follow the chords, then the drums.</summary>
public sealed partial class Arranger(Song song)
{
    const int PushSteps = 2;        // a chord struck this close before a change, and held over it, plays the new chord
    const int TurnSteps = 8 * Song.Bar;
    const float RubSeconds = .25f;  // two notes that grind against each other for as long are heard as a wrong one

    readonly List<Note> notes = [];
    readonly Dictionary<string, int[]> lastVoicing = [];
    Section section;
    List<Chord> chords;
    int start;

    public static List<Note> Arrange(Song song)
    {
        var arranger = new Arranger(song);
        foreach (var section in song.Order) arranger.Add(section);
        return [.. arranger.notes.OrderBy(note => note.Step)];
    }

    int Shift => section.Number("shift");
    /// <summary>
    /// Patterns and drum grids strike nothing from here to the section's end; tunes, hits and the
    /// riser don't heed it.
    /// </summary>
    int GapStart => section.Steps - section.Number("gap");
    /// <summary>
    /// The progression has one entry per step and repeats when the section is longer.
    /// </summary>
    Chord ChordAt(int step) => chords[step % chords.Count];

    void Add(Section next)
    {
        (section, chords) = (next, song.Progressions[next["chords"]]);
        var lines = song.Parts.Keys.Where(part => section[part] != null).Select(part => (part, match: Line().Match(section[part])));
        // False sorts before true, so tunes come first; parts of the same kind keep their order.
        foreach (var (part, match) in lines.OrderBy(line => !song.Tunes.ContainsKey(line.match.Groups["name"].Value)))
        {
            string name = match.Groups["name"].Value;
            // The line's own shift adds to the section's: "lead~-12" plays the tune lead in its
            // second voice, an octave down.
            int shift = Shift + (match.Groups["shift"].Success ? int.Parse(match.Groups["shift"].Value) : 0);
            if (!song.Tunes.TryGetValue(name, out var tune)) AddPattern(part, song.Patterns[name], shift);
            else AddTune(part, tune, shift, match.Groups["second"].Success ? SecondVoice : (pitch, _, _) => pitch);
        }
        AddDrums();
        start += section.Steps;
    }

    /// <summary>
    /// Repeats the tune until the section is full and cuts the last note at its end: 48 steps of
    /// tune in a section of 64 start again at 48 and stop at 64. The tune must hold notes that take
    /// up steps, since only these move the loop on.
    /// </summary>
    void AddTune(string part, List<TuneNote> tune, int shift, Func<int, int, int, int> voice)
    {
        int? before = null;
        for (int step = 0, index = 0; step < section.Steps; step += tune[index++ % tune.Count].Steps)
        {
            var written = tune[index % tune.Count];
            // The voice is chosen at the written pitch, where the chords and key apply, and
            // shifted afterwards.
            int? pitch = written.Pitch == null ? null : voice(written.Pitch.Value, step, written.Steps) + shift;
            if (pitch is { } sounding)
            {
                float velocity = written.Steps >= 3 ? .95f : step % 4 == 0 ? .88f : .78f;
                int from = written.Slides ? sounding - 2 : song.Parts[part].legato > 0 ? before ?? sounding : sounding;
                int steps = Math.Min(written.Steps, section.Steps - step);
                notes.Add(new Note(part, start + step, steps, sounding, velocity) { From = from, Written = true });
            }
            // A rest sets this to null, so a legato part doesn't glide across it.
            before = pitch;
        }
    }

    /// <summary>A third below in passing, and the nearest chord tone from there down where the tune rests on a note.</summary>
    int SecondVoice(int pitch, int step, int steps)
    {
        // A note of more than four steps is judged by the chord two steps in, so one that starts
        // just ahead of a change is fitted to the new chord.
        Chord first = ChordAt(steps > 2 * PushSteps ? step + PushSteps : step), last = ChordAt(step + steps - 1);
        bool rests = steps > 2 || first.Has(pitch);
        // Three to nine semitones down without the tritone; if none fits, the octave below is
        // used. Under a long E over C major, 3 down is no chord tone and 4 down is C, which is
        // taken.
        var below = Enumerable.Range(3, 7).Select(down => pitch - down).Where(lower => lower != pitch - 6);
        return below.FirstOrDefault(lower => rests ? first.Has(lower) && !last.Rejects(lower) : Passes(lower), pitch - 12);

        // A key note gives way where the chord raises it: in C major over an E chord, G is refused
        // because G# is in the chord but not in the key.
        bool Passes(int lower) => first.Has(lower) || song.Key.Has(lower) && !(first.Has(lower + 1) && !song.Key.Has(lower + 1));
    }

    /// <summary>
    /// Reads the grid as strikes, each held by the '-' signs after it, and splits a held strike
    /// wherever the chord changes. Every section begins with no chord before it, so its first bass
    /// note is stated as a root.
    /// </summary>
    void AddPattern(string part, string grid, int shift)
    {
        var sound = song.Parts[part];
        var voicings = Voicings(part, shift);
        Chord before = null;
        for (int step = 0; step < GapStart; step++)
        {
            char sign = grid[step % grid.Length];
            if (sign is '.' or '-') continue;
            int end = step + 1;
            while (end < GapStart && grid[end % grid.Length] == '-') end++;
            for (int from = step, to; from < end; from = to)
            {
                // A strike at 14 held to 20 over a change at 16 looks up its chord at 16 and
                // becomes one note. Struck at 0 and held to 32, it becomes two, 0 to 16 and 16 to
                // 32.
                int source = from == step && end - step > PushSteps ? from + PushSteps : from;
                for (to = source + 1; to < end && ChordAt(to) == ChordAt(source);) to++;
                // A bass states each new chord with its root.
                if (ChordAt(source) != before && sign is '3' or '5' or '7') sign = '1';
                // An approach note belongs to the chord ahead, so it doesn't count as having
                // stated this one.
                if (sign != '>') before = ChordAt(source);
                float velocity = sign switch { 'X' or 'P' => 1, 'o' => .5f, 'x' or 'p' => .85f, _ => from % 4 == 0 ? .92f : from % 2 == 0 ? .84f : .72f };
                int rings = to;
                while (sound.pedal && rings % Song.Bar != 0 && ChordAt(rings) == ChordAt(source)) rings++;
                foreach (var (index, pitch) in PitchesOf(sign, source, sound, voicings[source], shift).Index())
                    notes.Add(new Note(part, start + from, rings - from, pitch, velocity) { Late = index * sound.strum });
            }
        }
    }

    /// <summary>
    /// Gives each step its chord's voicing, before any shift; steps under one chord share an array.
    /// </summary>
    int[][] Voicings(string part, int shift)
    {
        var sound = song.Parts[part];
        var voicings = new int[section.Steps][];
        // Includes notes still ringing from an earlier section. Drums have pitch 0 and so drop
        // out.
        var longNotes = notes.Where(note => note.Pitch >= 48 && note.Steps * song.StepSeconds >= RubSeconds && note.End > start).ToList();
        for (int from = 0, to; from < section.Steps; from = to)
        {
            for (to = from + 1; to < section.Steps && ChordAt(to) == ChordAt(from);) to++;
            // Notes are stored shifted and voicings aren't, so the shift is taken off before they
            // are compared.
            var rubbing = longNotes.SelectMany(note => Rubbing(note, start + from, start + to)).Select(pitch => pitch - shift);
            lastVoicing[part] = ChordAt(from).Voice(sound.voices, sound.lowest, lastVoicing.GetValueOrDefault(part), [.. rubbing]);
            Array.Fill(voicings, lastVoicing[part], from, to - from);
        }
        return voicings;
    }

    /// <summary>What would grind against a note between two steps: its semitones, and its minor ninths if they can be heard to.</summary>
    int[] Rubbing(Note note, int from, int to) => (Min(note.End, to) - Max(note.Step, from)) switch
    {
        var steps when steps * song.StepSeconds >= RubSeconds => [note.Pitch - 13, note.Pitch - 1, note.Pitch + 1, note.Pitch + 13],
        var steps when steps > (note.Written ? 0 : PushSteps) => [note.Pitch - 1, note.Pitch + 1],
        _ => [],
    };

    IEnumerable<int> PitchesOf(char sign, int step, Sound sound, int[] voicing, int shift)
    {
        var chord = ChordAt(step);
        // The section's shift is applied before the octave is chosen, so the bass stays at or
        // above the lowest pitch: from 36, a C shifted by -1 gives 47, not 35. The line's own
        // shift is added after and may leave that range.
        int Bass(Chord of) => Pitches.AtOrAbove(sound.lowest, of.Bass + Shift) + shift - Shift;
        int Above(int interval) => Pitches.AtOrAbove(Bass(chord) + 1, chord.Root + interval + shift);
        int Approach(int target)
        {
            // Comes from above when the target is lower than three semitones over the present
            // bass, otherwise from below. In C major, from C 36 to F 41 it plays 40; to G 43 the
            // near note 42 is in neither chord nor key, so it plays 41.
            int side = target < Bass(chord) + 3 ? 1 : -1, near = target + side - shift;
            return target + (chord.Has(near) || song.Key.Has(near) && !chord.Has(near + side) ? side : 2 * side);
        }
        return sign switch
        {
            'X' or 'x' or 'o' => voicing.Select(pitch => pitch + shift),
            >= 'a' and <= 'h' => [voicing[(sign - 'a') % voicing.Length] + 12 * ((sign - 'a') / voicing.Length) + shift],
            'P' or 'p' => [Bass(chord), Bass(chord) + chord.Fifth, Bass(chord) + 12],
            '1' => [Bass(chord)],
            '3' => [Above(chord.Third)],
            '5' => [Above(chord.Fifth)],
            '7' => [Above(chord.Has(chord.Root + 10) || chord.Third == 3 ? 10 : chord.Fifth)],
            '8' => [Bass(chord) + 12],
            '>' => [Approach(Bass(ChordAt(step + PushSteps)))],
            _ => throw new FormatException($"{song.Id}: the sign {sign} is not known in a pattern"),
        };
    }

    void AddDrums()
    {
        var grids = new Dictionary<string, char[]>();
        // Lays a beat so that it ends at the given step: 16 signs ending at 128 cover 112 to 127.
        // '_' keeps what lies beneath, while '.' silences it.
        void Lay(string beat, int end)
        {
            foreach (var (piece, grid) in song.Beats[beat])
            {
                if (!grids.ContainsKey(piece)) grids[piece] = new char[section.Steps];
                for (int i = Math.Max(0, grid.Length - end); i < grid.Length; i++)
                    if (grid[i] != '_' && end - grid.Length + i < section.Steps) grids[piece][end - grid.Length + i] = grid[i];
            }
        }

        foreach (var beat in section.List("drums"))
            foreach (var (piece, grid) in song.Beats[beat])
                grids[piece] = [.. Enumerable.Range(0, section.Steps).Select(step => grid[step % grid.Length])];
        // Stops short of the section's end, which is left to the fill; fills are laid last and
        // win.
        foreach (var beat in section.List("turn"))
            for (int end = TurnSteps; end < section.Steps; end += TurnSteps) Lay(beat, end);
        foreach (var beat in section.List("fill")) Lay(beat, section.Steps);

        foreach (var (piece, grid) in grids)
            for (int step = 0; step < GapStart; step++)
            {
                float velocity = grid[step] switch
                {
                    'X' => 1,
                    'x' => .8f,
                    'o' => .45f,
                    'r' => .65f,
                    >= '1' and <= '9' => (grid[step] - '0' + 1) / 10f,
                    _ => 0,
                };
                if (velocity > 0) notes.Add(new Note(piece, start + step, 1, 0, velocity));
                // 'r' strikes twice, half a step apart.
                if (grid[step] == 'r') notes.Add(new Note(piece, start + step + .5f, 1, 0, velocity));
            }

        foreach (var piece in section.List("hit")) notes.Add(new Note(piece, start, 1, 0, 1));
        if (section.List("hit").Contains("crash") && section["turn"] != null)
            for (int step = TurnSteps; step < section.Steps; step += TurnSteps) notes.Add(new Note("crash", start + step, 1, 0, .8f));
        int rise = section.Number("rise") * Song.Bar;
        if (rise > 0) notes.Add(new Note("riser", start + section.Steps - rise, rise, 0, 1));
    }

    [GeneratedRegex(@"^(?<name>\w+)(?<second>~)?(?<shift>[+-]\d+)?$")]
    internal static partial Regex Line();
}
