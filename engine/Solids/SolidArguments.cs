namespace Vantor.Engine;

/// <summary>
/// The words of one statement: values in order, and options written name=value or as a bare name. Whatever does not fit throws a
/// <see cref="FormatException"/> that says what was expected.
/// </summary>
public sealed class SolidArguments
{
    static readonly string[] Flags = ["hidden", "flip", "both", "closed"];

    readonly Queue<string> values = new();
    readonly OrderedDictionary<string, string> options = [];
    readonly SortedSet<string> asked = [];

    public SolidArguments(IEnumerable<string> words, Func<string, float?> lookUp)
    {
        LookUp = lookUp;
        foreach (string word in words)
        {
            if (word.Split('=', 2) is [var name, var value]) options[name] = value;
            else if (Flags.Contains(word)) options[word] = "1";
            else values.Enqueue(word);
        }
    }

    public Func<string, float?> LookUp { get; set; }
    public string[] OptionNames => [.. options.Keys];
    public bool HasMore => values.Count > 0;

    public string Word(string what) => values.TryDequeue(out string? word) ? word : throw new FormatException(what);

    public float Number(string what) => Numbers(Word(what), 1, what)[0];

    public float[] Row(int count, string what) => Numbers(Word(what), count, what);

    /// <summary>The points up to the end or to a word. One more number in a point rounds that corner; round= rounds the others.</summary>
    public Vector3[] Points(int dimensions, int least, bool closed, string? until = null)
    {
        string what = $"at least {least} different points written {(dimensions == 2 ? "x,y" : "x,y,z")}";
        float usualRadius = Option("round", 0f);
        (List<Vector3> points, List<float> radii) = ([], []);
        while (values.TryDequeue(out string? word) && word != until)
        {
            float[] row = Evaluate(word);
            if (row.Length - dimensions is not (0 or 1)) throw new FormatException($"{what}, not '{word}'");
            points.Add(new(row[0], row[1], dimensions == 3 ? row[2] : 0f));
            radii.Add(row.Length > dimensions ? row[^1] : usualRadius);
        }
        Vector3[] line = Outlines.Rounded([.. points], [.. radii], closed);
        return line.Length >= least ? line : throw new FormatException(what);
    }

    public string? Text(string name)
    {
        asked.Add(name);
        return options.GetValueOrDefault(name);
    }

    public bool Flag(string name) => Option(name, 0f) != 0f;

    public float Option(string name, float usual) => OptionRow(name, 1)?[0] ?? usual;

    public int Option(string name, int usual, int least, int most) => Whole(Option(name, usual), least, most, name);

    public float[]? OptionRow(string name, int count) =>
        Text(name) is { } text ? Numbers(text, count, $"{(count == 1 ? "a number" : $"{count} numbers")} for {name}") : null;

    /// <summary>Three numbers; a single one stands for all three.</summary>
    public Vector3 Option(string name, Vector3 usual) =>
        Text(name) is { } text && Evaluate(text) is [var all] ? new(all) : OptionRow(name, 3) is { } row ? new(row) : usual;

    /// <summary>Scales, then turns, then moves.</summary>
    public Matrix4x4 Placement() =>
        Matrix4x4.CreateScale(Option("scale", Vector3.One))
        * Matrix4x4.CreateFromQuaternion(Turn.Euler(OptionRow("turn", 3) is { } angles ? new(angles) : Vector3.Zero))
        * Matrix4x4.CreateTranslation(OptionRow("at", 3) is { } place ? new(place) : Vector3.Zero);

    /// <summary>Complains of any word that nobody has asked for.</summary>
    public void Finish()
    {
        if (values.TryPeek(out string? word)) throw new FormatException($"no more values, not '{word}'");
        if (options.Keys.FirstOrDefault(name => !asked.Contains(name)) is not { } unknown) return;
        string known = asked.Count == 0 ? "no option" : "one of the options " + string.Join(", ", asked);
        throw new FormatException($"{known}, not '{unknown}'");
    }

    public static Vector3 Axis(string name) => name switch
    {
        "x" => Vector3.UnitX,
        "y" => Vector3.UnitY,
        "z" => Vector3.UnitZ,
        _ => throw new FormatException($"the axis x, y or z, not '{name}'"),
    };

    public static int Whole(float value, int least, int most, string what) => value >= least && value <= most && float.IsInteger(value)
        ? (int)value
        : throw new FormatException($"a whole number from {least} to {most} for {what}, not {value}");

    float[] Evaluate(string text) => new SolidExpression(text, LookUp).Evaluate();

    float[] Numbers(string text, int count, string what) =>
        Evaluate(text) is var row && row.Length == count ? row : throw new FormatException($"{what}, not '{text}'");
}
