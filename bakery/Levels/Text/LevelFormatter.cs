/*
 * Rewrites a level text row by row. Format has Split part each line into words and a comment,
 * gathers neighbouring rows with the same first word into a block, and lets Align pad that block
 * on its own. The RoadCourse passed in decides the names that plain distances get. Nothing is
 * validated here: a line with an unknown keyword only has its spacing evened out.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Vantor.Bakery.Levels;

/// <summary>Tidies a level text without changing its meaning: like lines get columns, and plain distances become places on legs.</summary>
public static partial class LevelFormatter
{
    sealed record Row(string[] Words, string Comment)
    {
        public string Keyword => Words.FirstOrDefault();
    }

    /// <summary>How many leading words of a kind of line stand in columns.</summary>
    static readonly Dictionary<string, int> Columns = new() { ["leg"] = 5, ["side"] = 3, ["profile"] = 2, ["stage"] = 2 };

    public static string Format(string text, RoadCourse course)
    {
        Row[] rows = [.. text.TrimEnd().Split('\n').Select(line => Split(line, course))];
        List<string> lines = [];
        for (int first = 0; first < rows.Length;)
        {
            // TakeWhile starts at the very row it compares with, so a block holds at least one row
            // and the loop moves on. Blank and comment-only rows share the null keyword and form
            // blocks too.
            Row[] block = [.. rows.Skip(first).TakeWhile(row => row.Keyword == rows[first].Keyword)];
            lines.AddRange(Align(block));
            first += block.Length;
        }
        return string.Join('\n', lines) + "\n";
    }

    static Row Split(string line, RoadCourse course)
    {
        line = line.Trim();
        // After the first word only a # standing alone opens a comment, so low=#F0C8A0:0.5 stays a
        // word; at the start of a line any # does.
        Match[] words = line.StartsWith('#') ? [] : [.. Word().Matches(line).TakeWhile(word => word.Value != "#")];
        string comment = line[(words.Length == 0 ? 0 : words[^1].Index + words[^1].Length)..].Trim();
        List<string> tidy = [.. words.Select(word => word.Value.Contains('"') ? word.Value : NamePlaces(word.Value, course))];

        // A straight has one figure where a bend has two; the gap keeps the grades in one column.
        if (tidy is ["leg", _, "straight", _, _, ..]) tidy.Insert(4, "");
        return new Row([.. tidy], comment);
    }

    static string NamePlaces(string word, RoadCourse course) =>
        PlainDistance().Replace(word, match => course.NameOf(float.Parse(match.Groups[1].Value, CultureInfo.InvariantCulture)));

    static IEnumerable<string> Align(Row[] block)
    {
        int columns = Columns.GetValueOrDefault(block[0].Keyword ?? "");
        int[] widths =
            [.. Enumerable.Range(0, columns).Select(column => block.Max(row => row.Words.ElementAtOrDefault(column)?.Length ?? 0))];
        string[] statements =
            [.. block
                .Select(row => string.Join(' ', row.Words.Select((word, k) => word.PadRight(widths.ElementAtOrDefault(k)))).TrimEnd())];
        // When the longest statement has 20 characters, the block's comments start after 22; rows
        // without words keep theirs at the margin.
        int commentColumn = block[0].Keyword == null ? 0 : statements.Max(statement => statement.Length) + 2;
        return block.Zip(statements, (row, statement) => (statement.PadRight(commentColumn) + row.Comment).TrimEnd());
    }

    [GeneratedRegex("""(?:"[^"]*"|[^\s"])+""")]
    private static partial Regex Word();

    [GeneratedRegex(@"@(\d+(?:\.\d+)?)")]
    private static partial Regex PlainDistance();
}
