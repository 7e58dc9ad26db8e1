namespace Vantor.Engine;

/// <summary>A mistake on the command line; its message is all that the user needs to see.</summary>
public sealed class UsageException(string message) : Exception(message);

/// <summary>A command line: plain words, then options such as "--size 540x1080", "-j 4" or "--full".</summary>
public sealed class Arguments
{
    readonly Dictionary<string, string?> options = [];
    HashSet<string> asked = [];

    public Arguments(params string[] line)
    {
        var words = new List<string>();
        for (int i = 0; i < line.Length; i++)
        {
            if (!IsOption(line[i])) words.Add(line[i]);
            else options[line[i].TrimStart('-')] = i + 1 < line.Length && !IsOption(line[i + 1]) ? line[++i] : null;
        }
        Words = [.. words];
    }

    public string[] Words { get; }

    /// <summary>The options that were given and that nobody has asked for: misspelt ones, or of another command.</summary>
    public IEnumerable<string> Unknown => options.Keys.Except(asked);

    public bool Has(string option)
    {
        asked.Add(option);
        return options.ContainsKey(option);
    }

    /// <summary>A copy in which one option has this value.</summary>
    public Arguments With(string option, string value)
    {
        var copy = new Arguments(Words) { asked = asked };
        foreach ((string name, string? given) in options) copy.options[name] = given;
        copy.options[option] = value;
        return copy;
    }

    /// <summary>The option's value as any type that <see cref="ValueText"/> reads.</summary>
    public T Get<T>(string option, T fallback)
    {
        if (!Has(option)) return fallback;
        string? text = options[option];
        Type type = Nullable.GetUnderlyingType(typeof(T)) ?? typeof(T);
        if (type == typeof(Int2)) text = text?.Replace('x', ' ');
        if (text != null && ValueText.Parse(text, type) is T value) return value;
        string expected = type == typeof(Int2) ? "a size such as 540x1080" : ValueText.Describe(type);
        throw new UsageException($"--{option} expects {expected}.");
    }

    static bool IsOption(string word) => word.StartsWith('-') && word.TrimStart('-') is [var first, ..] && char.IsLetter(first);
}
