/*
 * Runs the published Unicode cases for bidirectional text, grapheme clusters and line breaks
 * through the project's own algorithms. Cases reads a JSON file lazily from the user's cache, and
 * BreakCases, Words and Codes turn its rows into code points and expected answers. Each comparison
 * goes to Judge, which tallies it under a verdict and keeps the unexcused differences. Conclude
 * has to come last, since it alone turns that tally into a pass or a failure.
 */
using System.Text.Json;
using Vantor.Localization.Shaping;
using Xunit.Abstractions;

namespace Vantor.Tests.Localization;

/// <summary>Unicode's own cases, as fetched by scripts/text-cases. They are those of 16.0; our data is 17.0.</summary>
public sealed class UnicodeConformanceTests(ITestOutputHelper output) : SceneTest
{
    /// <summary>
    /// BidiTest gives class names instead of characters, so one character speaks for each class. A
    /// name that is not listed here throws.
    /// </summary>
    static readonly Dictionary<string, int> OfClass = new()
    {
        ["L"] = 'A', ["R"] = 0x5D0, ["AL"] = 0x627, ["EN"] = '1', ["ES"] = '+', ["ET"] = '$', ["AN"] = 0x660, ["CS"] = ',', ["NSM"] = 0x300,
        ["BN"] = 0xAD, ["B"] = 0x2029, ["S"] = '\t', ["WS"] = ' ', ["ON"] = '!', ["LRE"] = 0x202A, ["RLE"] = 0x202B, ["PDF"] = 0x202C,
        ["LRO"] = 0x202D, ["RLO"] = 0x202E, ["LRI"] = 0x2066, ["RLI"] = 0x2067, ["FSI"] = 0x2068, ["PDI"] = 0x2069,
    };

    readonly List<string> failures = [];
    readonly Dictionary<string, int> counts = [];

    [Fact]
    public void DirectionsOfClasses()
    {
        foreach (JsonElement row in Cases("BidiTest"))
        {
            int[] text = [.. Words(row, "input").Select(name => OfClass[name])];
            int directions = int.Parse(row.GetProperty("bitset").GetString());
            // The file's bits are turned into the engine's numbers: 1 means automatic (2), 2
            // left-to-right (0) and 4 right-to-left (1). A bitset of 7 thus makes three checks
            // from one row.
            foreach (var (bit, direction) in ((int, int)[])[(1, 2), (2, 0), (4, 1)])
                if ((directions & bit) != 0) CheckLevels(text, direction, Words(row, "levels"), Words(row, "reorder"));
        }
        Conclude(least: 770_000);
    }

    [Fact]
    public void DirectionsOfCharacters()
    {
        foreach (JsonElement row in Cases("BidiCharacterTest"))
        {
            // This file already numbers its directions as the engine does, so the value passes
            // straight through.
            int direction = int.Parse(row.GetProperty("direction").GetString());
            CheckLevels(Codes(Words(row, "codepointSequence")), direction, Words(row, "resolvedLevelList"), Words(row, "indexList"));
        }
        Conclude(least: 91_707);
    }

    [Fact]
    public void GraphemeClusters()
    {
        var breaker = new GraphemeBreaker(UnicodeData.Provider);
        // The excuse is handed over for each text with that character, but it counts only where
        // the answers differ.
        foreach (var (line, text, expected) in BreakCases("auxiliary/GraphemeBreakTest"))
            Judge(breaker.GetBreakOpportunities(text).SequenceEqual(expected), () => line, text.Contains(0x2701) ? "U+2701 is no picture in 17.0" : null);
        Conclude(least: 1_093);
    }

    [Fact]
    public void LineBreaks()
    {
        var breaker = new LineBreakAlgorithm();
        foreach (var (line, text, expected) in BreakCases("auxiliary/LineBreakTest"))
        {
            // The cases know only break or no break, so optional and mandatory breaks count alike.
            bool[] found = [.. breaker.GetBreakOpportunities(text).Select(type => type != LineBreakType.None)];
            Judge(found.SequenceEqual(expected), () => line, LineExcuse(text));
        }
        Conclude(least: 16_672);
    }

    /// <summary>
    /// The first arm takes texts that open with a hyphen and end in the Hebrew letter alef; the
    /// second looks for the newer hyphen class anywhere in the text.
    /// </summary>
    static string LineExcuse(int[] text) => text switch
    {
        ['-', .., 0x5D0] => "since 17.0 a hyphen that opens a word holds on to a Hebrew letter too",
        _ => text.Any(UnicodeData.Provider.IsUnambiguousHyphen) ? "class HH is new in 17.0" : null,
    };

    void CheckLevels(int[] text, int direction, string[] levels, string[] order)
    {
        byte[] found = new BidiEngine().Process(text, direction).levels;
        // An "x" marks a character that the rules remove, which has neither a level nor a place.
        // Reordering therefore works on the kept ones alone, and kept[place] leads back to the
        // index in the text. With levels "x 1 1", kept is [1, 2], visual is [1, 0] and the order
        // reads 2 1.
        int[] kept = [.. Enumerable.Range(0, text.Length).Where(i => levels[i] != "x")];
        var visual = new int[kept.Length];
        BidiEngine.ReorderLine([.. kept.Select(i => found[i])], 0, kept.Length - 1, visual);
        bool agrees = kept.All(i => found[i] == int.Parse(levels[i]))
            && visual.Select(place => kept[place]).SequenceEqual(order.Select(int.Parse));
        Judge(agrees, () => $"{string.Join(' ', text.Select(code => $"{code:X4}"))}; {direction}", excuse: null);
    }

    /// <summary>
    /// Agreement wins over an excuse. The description is a function because it is needed only for a
    /// failure, while the cases run into the hundreds of thousands.
    /// </summary>
    void Judge(bool agrees, Func<string> describe, string excuse)
    {
        string verdict = agrees ? "agree" : excuse ?? "differ";
        counts[verdict] = counts.GetValueOrDefault(verdict) + 1;
        if (!agrees && excuse == null) failures.Add(describe());
    }

    void Conclude(int least)
    {
        output.WriteLine(string.Join(", ", counts));
        Assert.True(failures.Count == 0, $"{failures.Count} differ:\n" + string.Join('\n', failures.Take(12)));
        // Excused cases count towards the minimum too. Without it, a truncated or empty file would
        // pass unnoticed.
        Assert.InRange(counts.Values.Sum(), least, int.MaxValue);
    }

    /// <summary>
    /// As an iterator it does nothing until enumerated, so a missing file fails at the first step
    /// of the loop. The document is disposed when the loop ends, and rows must not be used after
    /// that.
    /// </summary>
    static IEnumerable<JsonElement> Cases(string file)
    {
        string home = System.Environment.GetFolderPath(System.Environment.SpecialFolder.UserProfile);
        string path = Path.Combine(home, ".cache", "vantor", "unicode-cases", file + ".json");
        Assert.True(File.Exists(path), "Run scripts/text-cases first.");
        using var cases = JsonDocument.Parse(File.ReadAllBytes(path));
        // The root property has the file's name without its folder: "auxiliary/LineBreakTest"
        // holds "LineBreakTest".
        foreach (JsonElement row in cases.RootElement.GetProperty(Path.GetFileName(file)).EnumerateArray()) yield return row;
    }

    /// <summary>
    /// In "÷ 0061 × 0062 ÷" the words of one character are marks and the longer ones are code
    /// points. That gives breaks true, false, true: one more than there are characters, as both
    /// ends count.
    /// </summary>
    static IEnumerable<(string Line, int[] Text, bool[] Breaks)> BreakCases(string file) =>
        from row in Cases(file)
        let words = row.GetString().Split(' ')
        let breaks = words.Where(word => word.Length == 1).Select(mark => mark == "÷").ToArray()
        select (row.GetString(), Codes(words.Where(word => word.Length > 1)), breaks);

    /// <summary>
    /// A missing property gives an empty array, and a value may be a JSON array or one string split
    /// at spaces.
    /// </summary>
    static string[] Words(JsonElement row, string name) => !row.TryGetProperty(name, out JsonElement value) ? []
        : value.ValueKind == JsonValueKind.Array ? [.. value.EnumerateArray().Select(word => word.GetString())]
        : value.GetString().Split(' ', StringSplitOptions.RemoveEmptyEntries);

    static int[] Codes(IEnumerable<string> words) => [.. words.Select(word => Convert.ToInt32(word, 16))];
}
