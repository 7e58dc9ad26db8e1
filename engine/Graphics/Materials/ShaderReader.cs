/*
 * Turns shader text into a Shader. Parse cuts the text at the first section line: the statements
 * before it go one by one to ReadManifest, the rest to ReadCode, which appends line after line to
 * the current stage and comes back to itself through Include. One reader serves one shader, and
 * its methods write into the same shader field. Break logs a fault and marks the shader broken
 * without throwing, so reading goes on and later faults are reported too.
 */
namespace Vantor.Engine;

/// <summary>Reads a ".shader" text: the manifest, then GLSL in the sections #common, #vertex and #fragment.</summary>
internal sealed class ShaderReader(string file)
{
    readonly Shader shader = new();
    /// <summary>
    /// Keyed by stage as well as full path, so the vertex and the fragment section can each include
    /// the same file.
    /// </summary>
    readonly HashSet<(ShaderStage, string)> included = [];

    public static Shader Read(string path) => Parse(Assets.ShortName(path), File.ReadAllText(path));

    public static Shader Parse(string file, string text)
    {
        var reader = new ShaderReader(file);
        string[] lines = text.ReplaceLineEndings("\n").Split('\n');
        // Without a section line this is the whole text; ReadCode then has nothing to read.
        int manifestLength = lines.TakeWhile(line => SectionOf(line) == null).Count();
        reader.shader.FullName = Path.ChangeExtension(file, null);
        foreach (Statement statement in Statement.Split(file, string.Join('\n', lines[..manifestLength]))) reader.ReadManifest(statement);
        reader.ReadCode(file, lines, manifestLength, ShaderStage.Common);
        // Code that "like" brought in counts as well, so a shader that inherits both stages needs
        // no sections of its own.
        if (!reader.shader.Source.HasCode(ShaderStage.Vertex) || !reader.shader.Source.HasCode(ShaderStage.Fragment))
            reader.Break(file, lines.Length, "expected a #vertex and a #fragment section");
        return reader.shader;
    }

    /// <summary>
    /// Blanks after the word are ignored, but an indented line does not start a section.
    /// </summary>
    static ShaderStage? SectionOf(string line) => line.TrimEnd() switch
    {
        "#common" => ShaderStage.Common,
        "#vertex" => ShaderStage.Vertex,
        "#fragment" => ShaderStage.Fragment,
        _ => null,
    };

    void ReadManifest(Statement statement)
    {
        switch (statement.Words)
        {
            case ["shader", var name]: shader.FullName = name; break;
            case ["like", var path]: Inherit(statement, path); break;
            case ["define", _, ..]: shader.Source.Declarations.Add($"#define {statement.From(1)}"); break;
            case ["keywords", .. var names]: AddKeywords(names); break;
            case ["tag", var name, var value]: shader.Tags[name] = value; break;
            case ["float" or "vector" or "color" or "texture" or "cube", var name, ..]: Declare(statement, name); break;
            default:
                (RenderState state, int queue) = (shader.State, shader.Queue);
                if (!StateText.Read(statement, ref state, ref queue))
                    Break(file, statement.Line, $"expected shader, like, define, keywords, tag, a property or {StateText.Known}");
                (shader.State, shader.Queue) = (state, queue);
                break;
        }
    }

    /// <summary>
    /// Source, defaults, keywords and tags are added to what is there, while state and queue are
    /// replaced. Statements after "like" therefore adjust the inherited values, and state set
    /// before it is lost.
    /// </summary>
    void Inherit(Statement statement, string path)
    {
        if (Assets.Load<Shader>(path) is not { } other)
        {
            Break(file, statement.Line, $"no shader \"{path}\"");
            return;
        }
        shader.Source.CopyFrom(other.Source);
        shader.Defaults.Merge(other.Defaults);
        AddKeywords(other.Keywords.Select(keyword => keyword.Name));
        foreach ((string name, string value) in other.Tags) shader.Tags[name] = value;
        (shader.State, shader.Queue, shader.IsBroken) = (other.State, other.Queue, other.IsBroken);
    }

    /// <summary>
    /// ShaderId.Of gives one object per name, so Except can compare references. It also drops names
    /// repeated within the new ones.
    /// </summary>
    void AddKeywords(IEnumerable<string> names) => shader.KeywordList.AddRange([.. names.Select(ShaderId.Of).Except(shader.KeywordList)]);

    void Declare(Statement statement, string declared)
    {
        // For "weights[4]" the default is stored under "weights", while the uniform line keeps the
        // size.
        string name = declared.Split('[')[0], kind = statement.Keyword;
        string type = kind switch { "float" => "float", "texture" => "sampler2D", "cube" => "samplerCube", _ => "vec4" };
        // An inherited property already brought its uniform line along; here only its default
        // changes.
        if (!shader.Defaults.Has(name)) shader.Source.Declarations.Add($"uniform {type} {declared};");
        // Set before any value is read, so a property with no value, or an unreadable one, still
        // has a default.
        shader.Defaults.Set(name, kind == "color" ? Vector4.One : Vector4.Zero);
        if (kind == "texture") shader.Defaults.Set(name, Texture.White);
        if (statement.Words.Length > 2) StateText.ReadValue(statement, firstWord: 2, name, shader.Defaults);
    }

    void ReadCode(string inFile, string[] lines, int first, ShaderStage stage)
    {
        // An included file has no section line at its start to mark the place, so it is done here.
        if (first == 0) shader.Source.MarkPlace(stage, inFile, 1);
        for (int i = first; i < lines.Length; i++)
        {
            string[] words = lines[i].TrimStart().StartsWith('#') ? ValueText.Words(lines[i]) : [];
            // The stage is this call's own copy: a section line in an included file does not
            // change the stage of the including one.
            if (SectionOf(lines[i]) is { } section) stage = section;
            else if (words is ["#include", var path, ..]) Include(path.Trim('"'), stage, inFile, i + 1);
            else if (words is ["#pragma", "keywords", .. var names]) AddKeywords(names);
            else
            {
                shader.Source.Append(stage, lines[i]);
                continue;
            }
            shader.Source.MarkPlace(stage, inFile, i + 2);
        }
    }

    // Looked for beside the including file, then from the content folder; each file counts once in a stage.
    void Include(string name, ShaderStage stage, string inFile, int line)
    {
        string? found = Assets.Locate(Path.Combine(Path.GetDirectoryName(inFile) ?? "", name)) ?? Assets.Locate(name);
        if (found == null)
        {
            Break(inFile, line, $"no file \"{name}\" to include");
            return;
        }
        found = Path.GetFullPath(found);
        // The file is noted before it is read, so one that includes itself ends here. Common code
        // is part of both stages, so a file included there is not repeated.
        if (!included.Contains((ShaderStage.Common, found)) && included.Add((stage, found)))
            ReadCode(Assets.ShortName(found), File.ReadAllLines(found), 0, stage);
    }

    void Break(string inFile, int line, string text)
    {
        Log.Fault(inFile, line, text);
        shader.IsBroken = true;
    }
}
