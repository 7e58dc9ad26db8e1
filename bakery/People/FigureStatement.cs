namespace Vantor.Bakery.People;

/// <summary>A mistake in a figure's text, with the place where it stands.</summary>
sealed class FigureFault(string file, int line, string text) : Exception(text)
{
    public FigureFault(FigureStatement statement, string text) : this(statement.File, statement.Line, text)
    {
    }

    public string File => file;
    public int Line => line;
}

/// <summary>One statement: a verb, plain words, points and name=value options.</summary>
sealed record FigureStatement(string File, int Line, string Verb)
{
    const string ShapeOptions = "line round cast edge tone alpha as in";
    const string LockOptions = "root peak tip sharp split from tone line cast grown";

    // Verbs without a row ("use", "let", "piece") take names of the author's choosing. All take "if".
    static readonly Dictionary<string, string> KnownOptions = new()
    {
        ["person"] = "mirror moods",
        ["stranger"] = "mirror",
        ["logo"] = "mirror",
        ["with"] = "",
        ["color"] = "",
        ["on"] = "",
        ["window"] = "",
        ["into"] = "",
        ["light"] = "",
        ["glow"] = "",
        ["frame"] = "at turn scale",
        ["pose"] = "chest hips lean sway",
        ["look"] = "aside down",
        ["shape"] = ShapeOptions,
        ["tube"] = ShapeOptions,
        ["shade"] = "tone",
        ["fold"] = "line peak reach tone",
        ["paint"] = "line alpha",
        ["band"] = "line alpha dash",
        ["gleam"] = "peak alpha",
        ["ink"] = "color peak alpha",
        ["hair"] = "lit shine roots",
        ["lock"] = LockOptions,
        ["locks"] = LockOptions + " stray",
    };

    public readonly List<string> Words = [], Points = [];
    public readonly Dictionary<string, string> Options = [];

    /// <summary>A line that starts with a point or an option goes on with the statement above it.</summary>
    public static List<FigureStatement> Read(string file, string text)
    {
        var all = new List<FigureStatement>();
        foreach (Statement line in Statement.Split(file, text))
        {
            bool goesOn = line.Keyword.Contains(',') || line.Keyword.Contains('=');
            if (!goesOn) all.Add(new(file, line.Line, line.Keyword));
            if (all.Count == 0) throw new FigureFault(file, line.Line, "expected a verb");
            foreach (string word in goesOn ? line.Words : line.Arguments) all[^1].Take(word, line.Line);
        }
        return all;
    }

    void Take(string word, int line)
    {
        if (word.Split('=') is not [var name, var value])
        {
            (word.Contains(',') ? Points : Words).Add(word);
            return;
        }
        if (name != "if" && KnownOptions.TryGetValue(Verb, out string known) && !known.Split(' ').Contains(name))
            throw new FigureFault(File, line, $"{Verb} has no option \"{name}\"");
        Options[name] = value;
    }
}
