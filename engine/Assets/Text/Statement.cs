using System.Text.RegularExpressions;

namespace Vantor.Engine;

/// <summary>
/// One line of a line-based format, split into words. Quotes hold a word with spaces together, and a "#" that opens the line
/// or stands before a space begins a comment, so that "#59D9FF" is a word.
/// </summary>
public sealed partial record Statement(string File, int Line, string[] Words)
{
    public string Keyword => Words[0];
    public string[] Arguments => Words[1..];

    /// <summary>All words from this one on, as one text.</summary>
    public string From(int word) => string.Join(' ', Words.Skip(word));

    public void Fault(string text) => Log.Fault(File, Line, text);

    /// <summary>The statements of a text; empty lines give none.</summary>
    public static IEnumerable<Statement> Split(string file, string text) => text.Split('\n')
        .Select((line, index) => new Statement(file, index + 1, WordsOf(line)))
        .Where(statement => statement.Words.Length > 0);

    static string[] WordsOf(string line) => line.TrimStart().StartsWith('#')
        ? []
        : [.. Word().Matches(line).TakeWhile(match => match.Value != "#").Select(match => match.Value.Replace("\"", ""))];

    [GeneratedRegex("""(?:"[^"]*"|[^\s"])+""")]
    private static partial Regex Word();
}
