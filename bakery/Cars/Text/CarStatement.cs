using System.Globalization;

namespace Vantor.Bakery.Cars;

/// <summary>One line of a car text: a key, then values and named options. It notes which words were read, to catch misspellings.</summary>
public sealed class CarStatement(CarText text, int line, string key, string[] words)
{
    readonly bool[] read = new bool[words.Length];

    public string Key => key;
    public int Count => words.Length;

    /// <summary>The "in" lines that follow this one.</summary>
    public List<CarStatement> Inner { get; } = [];

    public string FirstUnreadWord => words.Where((_, index) => !read[index]).FirstOrDefault();

    public CarTextException Error(string problem) => new(line, problem);

    public string Word(int index)
    {
        if (index >= words.Length) throw Error($"'{key}' needs more values");
        read[index] = true;
        return words[index];
    }

    /// <summary>A plain number, or a station with an optional offset.</summary>
    public double Number(int index) => Parse(Word(index));

    public bool Has(string name) => Find(name) >= 0;

    public string Word(string name, string fallback) => Find(name) is >= 0 and var index ? Word(index + 1) : fallback;

    public double Number(string name, double fallback) => Find(name) is >= 0 and var index ? Number(index + 1) : fallback;

    /// <summary>The numbers after a name; those left out at the end keep their fallback.</summary>
    public double[] Numbers(string name, params double[] fallback) => Find(name) is >= 0 and var at ? Numbers(at + 1, fallback) : fallback;

    public double[] Numbers(int first, params double[] fallback)
    {
        double[] values = [.. fallback];
        for (int i = 0; i < values.Length && first + i < words.Length && TryParse(words[first + i], out _); i++)
            values[i] = Number(first + i);
        return values;
    }

    /// <summary>Pairs of station and value, such as "N .6 F .7".</summary>
    public List<(double At, double Value)> Stations(int first)
    {
        var pairs = new List<(double, double)>();
        for (int i = first; i + 1 < words.Length && TryParse(words[i], out _); i += 2) pairs.Add((Number(i), Number(i + 1)));
        if (pairs.Count == 0) throw Error($"'{key}' needs pairs of station and value");
        return pairs;
    }

    public Profile Profile(string name, double fallback) =>
        Find(name) is >= 0 and var at ? new Profile(Stations(at + 1)) : new([(0, fallback)]);

    /// <summary>All words of the form "a,b" or "a,b,c", in order.</summary>
    public List<double[]> Points()
    {
        var places = Enumerable.Range(0, words.Length).Where(index => words[index].Contains(','));
        return [.. places.Select(index => Word(index).Split(',').Select(Parse).ToArray())];
    }

    public Color Colour(string hex) => Color.TryParse("#" + hex, out var colour) ? colour : throw Error($"'{hex}' is no colour");

    public Finish FinishNamed(string name) => Finish.Named(name) ?? throw Error($"'{name}' is no finish");

    public Finish FinishOr(string name, Finish fallback) => Word(name, null) is { } word ? FinishNamed(word) : fallback;

    int Find(string name)
    {
        int index = Array.LastIndexOf(words, name);
        if (index >= 0) read[index] = true;
        return index;
    }

    double Parse(string word) => TryParse(word, out double value) ? value : throw Error($"'{word}' is no number or station");

    bool TryParse(string word, out double value)
    {
        value = 0;
        double station = 0;
        bool atStation = word.Length > 0 && text.Stations.TryGetValue(word[0], out station);
        var offset = word.AsSpan(atStation ? 1 : 0);
        bool stationAlone = atStation && offset.IsEmpty;
        if (!stationAlone && !double.TryParse(offset, NumberStyles.Float, CultureInfo.InvariantCulture, out value)) return false;
        value += station;
        return double.IsFinite(value);
    }
}
