using System.Text;
using System.Text.RegularExpressions;

namespace Vantor.Engine;

/// <summary>
/// A software driver fetches each number of a uniform anew for every few pixels, which costs as much as twenty sums. What the vertices hand
/// on is nearly free to read, so shaders with many pixels and few triangles, tagged "Broad", get their uniforms that way.
/// </summary>
internal static partial class UniformRelay
{
    const string Prefix = "via";

    readonly record struct Uniform(int Line, string Type, string Name, int Length);

    public static (string Vertex, string Fragment) Through(string vertex, string fragment)
    {
        string[] lines = fragment.Split('\n');
        HashSet<string> known = [.. Find(vertex.Split('\n')).Select(uniform => uniform.Name)];
        var (outputs, inputs, handingOn) = (new StringBuilder(), new StringBuilder(), new StringBuilder());
        foreach (var (line, type, name, length) in Find(lines).ToList())
        {
            // An array goes in single elements, so that those that no pixel reads take no room.
            string[] elements = length == 0 ? [""] : [.. Enumerable.Range(0, length).Select(static at => $"[{at}]")];
            string[] relayed = [.. elements.Select(at => Prefix + name + at.Trim('[', ']'))];
            string all = string.Join(", ", relayed);
            if (!known.Contains(name)) outputs.Append(length == 0 ? $"uniform {type} {name};\n" : $"uniform {type} {name}[{length}];\n");
            outputs.Append($"flat out {type} {all};\n");
            inputs.Append($"flat in {type} {all};\n#define {name} {(length == 0 ? all : $"{type}[{length}]({all})")}\n");
            foreach (var (element, output) in elements.Zip(relayed)) handingOn.Append($"{output} = {name}{element}; ");
            lines[line] = "";
        }
        return (AfterVersion(vertex, outputs).Replace("void main()", "void place()") + $"void main() {{ place(); {handingOn}}}\n",
            AfterVersion(string.Join('\n', lines), inputs));
    }

    /// <summary>All but those whose declaration hangs on a condition.</summary>
    static IEnumerable<Uniform> Find(string[] lines)
    {
        int conditions = 0;
        for (int line = 0; line < lines.Length; line++)
        {
            if (lines[line].StartsWith("#if")) conditions++;
            if (lines[line].StartsWith("#endif")) conditions--;
            if (conditions > 0 || Declaration().Match(lines[line]) is not { Success: true } match) continue;
            foreach (string[] name in match.Groups[2].Value.Split(',', StringSplitOptions.TrimEntries).Select(name => name.Split('[', ']')))
                yield return new Uniform(line, match.Groups[1].Value, name[0], name.Length > 1 ? int.Parse(name[1]) : 0);
        }
    }

    static string AfterVersion(string source, StringBuilder text) => source.Insert(source.IndexOf('\n') + 1, text.ToString());

    [GeneratedRegex(@"^\s*uniform (float|vec[234]) ([^;]+);")]
    private static partial Regex Declaration();
}
