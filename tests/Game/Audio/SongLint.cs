/*
 * Compares the notes of an arranged song with its chords, key and section plan and describes each
 * suspect in a line of text. Faults chains four checks: settings that do not fill their bars, the
 * form the radio needs, each part's tune by itself, and pairs of parts that sound together. They
 * share a table that turns a step of the song into its section and the step inside it. The notes
 * must come sorted by step, since the last one is taken as the latest and the search for clashes
 * stops at the first late starter.
 */
using Vantor.Bakery.Music;
using static System.MathF;

namespace Vantor.Tests;

/// <summary>Finds wrong notes in an arranged song without rendering it.</summary>
public sealed class SongLint(Song song, List<Note> notes)
{
    /// <summary>
    /// One entry for each step in playing order, so a section played twice is listed twice. After a
    /// first section of 64 steps, entry 70 is step 6 of the second.
    /// </summary>
    readonly (Section Section, int Step)[] places =
        [.. song.Order.SelectMany(section => Enumerable.Range(0, section.Steps).Select(step => (section, step)))];

    Chord ChordAt(float step)
    {
        // A note held over the end, or settled two steps later, can ask for a step past the last;
        // it gets the final one.
        var (section, inside) = places[Math.Min((int)step, places.Length - 1)];
        var chords = song.Progressions[section["chords"]];
        // A progression holds one chord for each step and starts over when it is shorter than its
        // section.
        return chords[inside % chords.Count];
    }

    /// <summary>
    /// Key and chords are written without the section's shift, so it is taken off before comparing:
    /// pitch 62 under a shift of 2 is judged as 60.
    /// </summary>
    int Unshifted(Note note) => note.Pitch - places[(int)note.Step].Section.Number("shift");
    string Name(Note note) => $"{note.Part} {Pitches.Name(Unshifted(note))}";
    string Place(float step) => $"{places[(int)step].Section.Name} bar {places[(int)step].Step / Song.Bar + 1}";

    /// <summary>A note struck just before a change and held over it belongs to the new chord.</summary>
    float SettledStep(Note note) => note.Steps > 2 ? note.Step + 2 : note.Step;

    /// <summary>
    /// A section that is played again yields the same texts, since a place is named by section and
    /// bar; Distinct keeps one of each.
    /// </summary>
    public IEnumerable<string> Faults() => Fit().Concat(Form()).Concat(Tunes()).Concat(Clashes()).Distinct();

    IEnumerable<string> Fit()
    {
        foreach (var section in song.Order)
            foreach (var (what, value) in section.Settings)
            {
                // The length in steps of a progression or a tune. Other settings count as 1, which
                // fits any section.
                int steps = what == "chords" ? song.Progressions[value].Count
                    : song.Parts.ContainsKey(what) && song.TuneOf(value) is { } tune ? tune.Sum(note => note.Steps) : 1;
                // Either length may be a multiple of the other. In 64 steps a tune of 32 repeats
                // and one of 128 is cut evenly, but 48 is reported.
                if (section.Steps % steps != 0 && steps % section.Steps != 0)
                    yield return $"{section.Name}: {what}={value} does not fit its bars";
            }
    }

    /// <summary>The radio fades into the next race song over the last 3.5 s. A race ends after about a minute, which the song has to rise to.</summary>
    IEnumerable<string> Form()
    {
        // A sting has no form to keep. Other songs need the right length, and race songs alone
        // must meet the rest.
        if (song.Use == SongUse.Sting) yield break;
        if (song.Seconds is < 120 or > 180) yield return "it does not last two to three minutes";
        if (song.Use != SongUse.Race) yield break;
        if (notes.First(note => note.Written).Step * song.StepSeconds > 8) yield return "no tune in the first 8 s";
        if (new[] { 45, 56 }.Any(second => !places[(int)(second / song.StepSeconds)].Section.Name.StartsWith("chorus")))
            yield return "no chorus towards the finish";
        if (song.Seconds - notes[^1].Step * song.StepSeconds < 3.5f) yield return "the last hit falls into the cross-fade";
    }

    IEnumerable<string> Tunes()
    {
        foreach (var line in notes.Where(note => note.Written).GroupBy(note => note.Part).Select(part => part.ToList()))
            foreach (var (index, note) in line.Index())
            {
                // The next note counts only if it starts where this one ends. After a rest there
                // is neither a resolution nor a leap.
                var next = line.ElementAtOrDefault(index + 1) is { } after && after.Step == note.End ? after : null;
                int pitch = Unshifted(note);
                // The chord is looked up anew at each step, so a note held over a change is judged
                // against both chords.
                int wrong = Enumerable.Range((int)note.Step, (int)note.Steps).Count(step => ChordAt(step).Rejects(pitch));
                bool resolves = next != null && Math.Abs(next.Pitch - note.Pitch) <= 2;
                bool onBeat = note.Step % 8 == 0 && ChordAt(note.Step).Rejects(pitch);
                string what = $"{Place(note.Step)}: {Name(note)}";
                // A clash of three steps passes if the line then moves by at most two semitones,
                // and is reported otherwise. On a multiple of eight steps, an unresolved clash of
                // any length is reported.
                if (wrong > (resolves ? 3 : 2) || onBeat && !resolves)
                    yield return $"{what} rubs against {ChordAt(SettledStep(note)).Name}";
                // A note outside key and chord passes only as a short step of at most two steps'
                // length that resolves.
                if (!song.Key.Has(pitch) && !ChordAt(SettledStep(note)).Has(pitch) && !(resolves && note.Steps <= 2))
                    yield return $"{what} is in neither key nor chord";
                if (note.Pitch is < 26 or > 98) yield return $"{what} is out of range";
                // A wide leap is allowed onto the first step of a four-bar group.
                if (next != null && Math.Abs(next.Pitch - note.Pitch) > 12 && next.Step % (4 * Song.Bar) != 0)
                    yield return $"{what} leaps more than an octave";
            }
    }

    /// <summary>Two parts that grind against each other for long enough to be heard as a wrong note, and thirds or seconds below C3.</summary>
    IEnumerable<string> Clashes()
    {
        const float RubSeconds = .41f;
        // Converts the time into steps. At .125 s a step both values are 3.28; at .1 s a rub needs
        // 4.1 steps, while the minimum stays at 4.
        float rubSteps = RubSeconds / song.StepSeconds, least = Min(rubSteps, 4);
        var held = notes.Where(note => note.Pitch > 0 && note.Steps >= least).ToList();
        // Each pair is met once, earlier note first. Notes that start too late to overlap by the
        // minimum end the search, which holds only because starts ascend.
        foreach (var (index, first) in held.Index())
            foreach (var second in held.Skip(index + 1).TakeWhile(other => other.Step <= first.End - least))
            {
                int apart = Math.Abs(first.Pitch - second.Pitch);
                // A semitone grinds in any pair; an octave more does so only between a written and
                // an unwritten note.
                bool grinds = apart == 1 || apart == 13 && first.Written != second.Written;
                bool rubs = grinds && first.Part != second.Part && Min(first.End, second.End) - second.Step >= rubSteps;
                // One to four semitones apart with the lower note under 48. This applies within a
                // part as well, and a unison is left out.
                bool muddy = apart is > 0 and < 5 && Math.Min(first.Pitch, second.Pitch) < 48;
                if (rubs || muddy) yield return $"{Place(second.Step)}: {Name(first)} clashes with {Name(second)}";
            }
    }
}
