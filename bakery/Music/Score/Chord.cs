/*
 * Reads chord symbols and spreads them into playable pitches. Parse looks up the quality's
 * intervals, which the other members compare by pitch class, so octaves and roots outside 0 to 11
 * don't matter. Voice tries each chord tone in one or two octaves and keeps the cheapest
 * combination.
 */
namespace Vantor.Bakery.Music;

/// <summary>A chord symbol. Its intervals stand in the order in which a voicing needs them.</summary>
public sealed record Chord(string Name, int Root, int Bass, int[] Intervals)
{
    /// <summary>
    /// The first interval must stay the third, or the note replacing it, because Third reads it
    /// there. Triads need the root second, for the doubling in Voice.
    /// </summary>
    static readonly Dictionary<string, int[]> Qualities = new()
    {
        [""] = [4, 0, 7], ["m"] = [3, 0, 7], ["sus2"] = [2, 0, 7], ["sus4"] = [5, 0, 7],
        ["add9"] = [4, 2, 7, 0], ["madd9"] = [3, 2, 7, 0], ["6"] = [4, 9, 7, 0], ["m6"] = [3, 9, 7, 0], ["69"] = [4, 9, 2, 7, 0],
        ["7"] = [4, 10, 7, 0], ["m7"] = [3, 10, 7, 0], ["maj7"] = [4, 11, 7, 0], ["7sus4"] = [5, 10, 7, 0],
        ["9"] = [4, 10, 2, 7, 0], ["m9"] = [3, 10, 2, 7, 0], ["maj9"] = [4, 11, 2, 7, 0], ["9sus4"] = [5, 10, 2, 7, 0],
        ["13"] = [4, 10, 9, 2, 0], ["m11"] = [3, 10, 5, 7, 0], ["7b9"] = [4, 10, 1, 7, 0], ["7b13"] = [4, 10, 8, 0],
        ["m7b5"] = [3, 10, 6, 0], ["dim7"] = [3, 9, 6, 0],
    };

    public static Chord Parse(string text)
    {
        // Without a slash both ends are the same text, so the bass is the root; "Am7/G" has root 9
        // and bass 7.
        var halves = text.Split('/');
        int root = Pitches.ReadClass(halves[0], out var quality);
        if (!Qualities.TryGetValue(quality, out var intervals)) throw new FormatException($"the chord {text} is not known");
        return new Chord(text, root, Pitches.ReadClass(halves[^1], out _), intervals);
    }

    public int Third => Intervals[0];
    /// <summary>
    /// Beside a flat thirteenth the octave replaces the fifth, a semitone below it.
    /// </summary>
    public int Fifth => Intervals.Contains(6) ? 6 : Intervals.Contains(8) ? 12 : 7;
    public bool Has(int pitch) => Intervals.Contains(Pitches.Class(pitch - Root)) || Pitches.Class(pitch - Bass) == 0;

    /// <summary>Whether a held note sounds wrong here: a semitone above a chord tone, or the other kind of third or seventh.</summary>
    public bool Rejects(int pitch) => !Has(pitch) && (Has(pitch - 1) || (Pitches.Class(pitch - Root), Has(pitch + 1)) is (3 or 10, true));

    /// <summary>The voicing that moves least from the one before, stays in its register and avoids pitches that would rub.</summary>
    public int[] Voice(int voices, int lowest, int[] before, HashSet<int> rubbing)
    {
        const int Register = 19;
        IEnumerable<int[]> candidates = [[]];
        for (int voice = 0; voice < voices; voice++)
        {
            // A triad's fourth and fifth voices double the root and the fifth, never the third.
            int doubled = Intervals.Length == 3 && voice >= 3 ? voice - 2 : voice % Intervals.Length;
            int first = Pitches.AtOrAbove(lowest, Root + Intervals[doubled]);
            // From lowest 48, G may be 55 or 67, but A only 57, as 69 passes the register's top at
            // 67.
            int[] places = first + 12 <= lowest + Register ? [first, first + 12] : [first];
            candidates = candidates.SelectMany(chosen => places.Select(int[] (place) => [.. chosen, place]));
        }
        int[] best = [.. candidates.Select(chosen => chosen.Order().ToArray()).MinBy(Cost).Distinct()];
        int[] clean = [.. best.Except(rubbing)];
        // Rubbing notes are dropped only from chords of more than three pitches, and only if two
        // remain, so the result can be shorter than voices.
        return best.Length > 3 && clean.Length >= 2 ? clean : best;

        // Needs sorted pitches, for the gaps and the top voice. Going from 48, 52, 55 to 48, 53,
        // 57 costs 0 + 1 + 2, and 2 more for the top.
        double Cost(int[] pitches)
        {
            double cost = 1.5 * Math.Abs(pitches.Average() - lowest - Register / 2.0);
            if (before != null) cost += pitches.Sum(pitch => before.Min(old => Math.Abs(pitch - old))) + Math.Abs(pitches[^1] - before[^1]);
            for (int i = 1; i < pitches.Length; i++)
                cost += (pitches[i] - pitches[i - 1]) switch
                {
                    0 => 30,
                    1 when pitches[i] < 60 => 60,
                    1 => 14,
                    2 when pitches[i] < 57 => 12,
                    > 7 => 5,
                    _ => 0,
                };
            return cost + 12 * pitches.Count(rubbing.Contains) + 20 * pitches.Count(pitch => pitches.Contains(pitch + 13));
        }
    }
}
