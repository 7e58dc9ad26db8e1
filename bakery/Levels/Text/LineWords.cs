using System.Globalization;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Hands out the words of one line of a level text: plain words in order, key=value options by key. Whatever is missing or
/// malformed is reported and stood in for, so that reading goes on and finds the next fault too.
/// </summary>
public sealed class LineWords
{
    readonly LevelSource source;
    readonly List<string> plain = [], asked = [];
    readonly OrderedDictionary<string, string> options = [];

    public LineWords(Statement statement, LevelSource source)
    {
        (this.source, Keyword, Line) = (source, statement.Keyword, statement.Line);
        foreach (string word in statement.Arguments)
        {
            if (word.Split('=', 2) is not [var key, var value]) plain.Add(word);
            else if (!options.TryAdd(key, value)) Fault($"\"{key}\" is given twice", "keep one of the two");
        }
    }

    public string Keyword { get; }
    public int Line { get; }
    public bool Faulty { get; private set; }
    public bool HasWord => plain.Count > 0;

    /// <summary>A well-formed line of this kind, which faults point to.</summary>
    public string Example { get; init; }

    public void Fault(string problem, string remedy)
    {
        Faulty = true;
        source.Fault(Line, problem, remedy);
    }

    /// <summary>The next plain word; none when the line has run out.</summary>
    public string Word(string meaning)
    {
        if (!HasWord)
        {
            Fault($"{meaning} is missing", $"write it like: {Example}");
            return null;
        }
        string word = plain[0];
        plain.RemoveAt(0);
        return word;
    }

    public bool Flag(string name)
    {
        asked.Add(name);
        return plain.Remove(name);
    }

    public string Option(string key)
    {
        asked.Add(key);
        return options.Remove(key, out string value) ? value : null;
    }

    /// <summary>A number that must be given.</summary>
    public float Number(string key, float min, float max)
    {
        if (!options.ContainsKey(key)) Fault($"{key}= is missing", $"write it like: {Example}");
        return Number(key, min, max, fallback: min);
    }

    public float Number(string key, float min, float max, float fallback) => AsNumber(Option(key), key, min, max) ?? fallback;

    public float? AsNumber(string word, string meaning, float min, float max)
    {
        if (word == null) return null;
        if (!float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out float number) || !float.IsFinite(number))
            Fault($"{meaning} is \"{word}\", not a number", $"write a number from {min} to {max}");
        else if (number < min || number > max) Fault($"{meaning} is {word}", $"keep it from {min} to {max}");
        else return number;
        return null;
    }

    /// <summary>The place of a word among the choices.</summary>
    public int? AsChoice(string word, string meaning, params string[] choices)
    {
        if (word == null) return null;
        if (Array.IndexOf(choices, word) is >= 0 and int index) return index;
        Fault($"{meaning} cannot be \"{word}\"", Suggest(word, choices));
        return null;
    }

    public int Side() => AsChoice(Word("the side"), "the side", "L", "R") == 0 ? Sides.Left : Sides.Right;

    /// <summary>Reports the words that nothing asked for.</summary>
    public void Finish()
    {
        foreach (string word in plain) Fault($"\"{word}\" is one word too many", $"write it like: {Example}");
        foreach (string key in options.Keys) Fault($"{Keyword} takes no \"{key}=\"", Suggest(key, asked));
    }

    /// <summary>The known word that a slip of the hand would explain, or else the list of them.</summary>
    public static string Suggest(string word, IEnumerable<string> known)
    {
        const int mostSlips = 2, longestList = 24;
        string[] choices = [.. known.Distinct()];
        if (choices.Length == 0) return "leave it out";
        string nearest = choices.MinBy(choice => (EditDistance(word, choice), Math.Abs(word.Length - choice.Length)));
        bool slipped = EditDistance(word, nearest) <= Math.Min(mostSlips, word.Length / 2) || choices.Length > longestList;
        return slipped ? $"did you mean \"{nearest}\"?" : $"use one of: {string.Join(", ", choices)}";
    }

    static int EditDistance(string a, string b)
    {
        int[] row = [.. Enumerable.Range(0, b.Length + 1)];
        foreach (char letter in a)
        {
            int diagonal = row[0]++;
            for (int j = 1; j <= b.Length; j++)
                (diagonal, row[j]) = (row[j], Math.Min(Math.Min(row[j], row[j - 1]) + 1, diagonal + (letter == b[j - 1] ? 0 : 1)));
        }
        return row[^1];
    }
}
