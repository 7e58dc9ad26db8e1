/*
 * Packs Unicode property tables from text into one binary blob. Pack sorts the lines by the head
 * they stand under and has Entry encode each; Join then writes a header with the offset of every
 * table, followed by the tables themselves. Tables go out in the order of the enum's values, empty
 * ones included, so a change to UnicodeTable changes the layout.
 */
using Vantor.Localization.Shaping;

namespace Vantor.Bakery.Unicode;

/// <summary>Packs a ".unicode" text, lines such as "0041..005A Lu" under heads such as "[GeneralCategory]", into the property blob.</summary>
public sealed class UnicodeRecipe : ContentRecipe
{
    /// <summary>
    /// The header is 8 bytes for magic and version and 8 for each table, so 120 fits 14 tables;
    /// with another count the offsets in Join would be off.
    /// </summary>
    const int Version = 17 << 16, HeaderBytes = 120;

    public override string Ending => ".unicode";
    public override string[] Code => ["bakery/Unicode", "game/Localization/Shaping/Properties"];

    public override void Build(ContentJob job) => job.Write(job.AssetPath, new DataAsset(Pack(job.Text, job.Fault)));

    public static byte[] Pack(string text, Action<int, string> fault)
    {
        var tables = Enum.GetValues<UnicodeTable>().ToDictionary(table => table, _ => new List<byte[]>());
        UnicodeTable current = default;
        foreach (var (index, line) in text.Split('\n', StringSplitOptions.TrimEntries).Index())
        {
            try
            {
                // The dots become a space, so "0041..005A Lu" gives three words. A single code
                // point must be written as a range too, or its value would be read as the range's
                // end.
                if (line.StartsWith('[')) current = Enum.Parse<UnicodeTable>(line.Trim('[', ']'));
                else if (line is [not '#', ..]) tables[current].Add(Entry(current, line.Replace("..", " ").Split(' ')));
            }
            catch (Exception exception) when (exception is FormatException or ArgumentException or IndexOutOfRangeException)
            {
                // A bad line is reported, counted from 1, and left out; packing goes on with the
                // next.
                fault(index + 1, $"expected a table's name, or a range with its values: {exception.Message}");
            }
        }
        return Join(tables.Values);
    }

    static byte[] Join(IEnumerable<List<byte[]>> tables)
    {
        List<byte> header = [.. Word((int)UnicodeDataProvider.Magic), .. Word(Version)], body = [];
        foreach (List<byte[]> entries in tables)
        {
            // The offset is taken before the body grows: the first table starts at 120, and if it
            // is empty its count alone puts the next at 124.
            header.AddRange([.. Word(HeaderBytes + body.Count), .. Word(0)]);
            body.AddRange([.. Word(entries.Count), .. entries.SelectMany(entry => entry)]);
        }
        return [.. header, .. body];
    }

    static byte[] Entry(UnicodeTable table, string[] words)
    {
        // Both ends are parsed for every table, though mirrors and brackets store only the start.
        byte[] start = Hex(words[0]), range = [.. start, .. Hex(words[1])];
        string value = words[2];
        byte[] entry = table switch
        {
            UnicodeTable.Ranges => [.. range, Number<BidiClass>(value), Number<JoiningType>(words[3]), Number<JoiningGroup>(words[4])],
            UnicodeTable.Mirrors => [.. start, .. Hex(value)],
            UnicodeTable.Brackets => [.. start, .. Hex(value), Number<BidiPairedBracketType>(words[3])],
            UnicodeTable.Script => [.. range, Number<UnicodeScript>(value)],
            UnicodeTable.LineBreak => [.. range, Number<LineBreakClass>(value)],
            UnicodeTable.GeneralCategory => [.. range, Number<GeneralCategory>(value)],
            UnicodeTable.EastAsianWidth => [.. range, Number<EastAsianWidth>(value)],
            UnicodeTable.GraphemeBreak => [.. range, Number<GraphemeClusterBreak>(value)],
            UnicodeTable.IndicConjunctBreak => [.. range, Number<IndicConjunctBreak>(value)],
            UnicodeTable.ScriptExtensions => [.. range, (byte)(words.Length - 2), .. words[2..].Select(Number<UnicodeScript>)],
            _ => range,
        };
        // Pads with zeros to whole words, so a general category entry of 4 + 4 + 1 = 9 bytes
        // becomes 12.
        Array.Resize(ref entry, (entry.Length + 3) / 4 * 4);
        return entry;
    }

    /// <summary>
    /// The text must spell names just as the enum does, case included.
    /// </summary>
    static byte Number<T>(string name) where T : struct, Enum => Convert.ToByte(Enum.Parse<T>(name));

    static byte[] Hex(string digits) => Word(Convert.ToInt32(digits, 16));

    static byte[] Word(int value) => BitConverter.GetBytes(value);
}
