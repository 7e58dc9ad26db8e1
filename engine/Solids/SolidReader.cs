using System.Collections.Immutable;
using System.Text.RegularExpressions;

namespace Vantor.Engine;

/// <summary>Turns the text of a solid into a template. The format is described in docs/solids.md.</summary>
public sealed partial class SolidReader
{
    /// <summary>The ending of files that only exist to be included.</summary>
    public const string LibraryEnding = ".shapes";

    const int DeepestNesting = 40;
    const int MostCopies = 1000;
    const int MostStatements = 100_000;
    const int MostFaces = 500_000;
    const string Keywords = "box, cylinder, sphere, quad, disc, flat, lathe, extrude, tube, sweep, loft, surface, group, node, point, "
        + "mirror, around, repeat, if, let, material, use, define, include";

    readonly Func<string, string?> readFile;
    readonly Dictionary<string, SolidWord> ownWords;
    readonly Dictionary<Node, SolidBuilder> builders = [];
    readonly HashSet<Statement> faulty = [];
    int depth, statements, faces;

    SolidReader(Func<string, string?> readFile, Dictionary<string, SolidWord> ownWords) =>
        (this.readFile, this.ownWords) = (readFile, ownWords);

    /// <summary>Each fault is logged with its line, and the solid then gets a magenta block that nobody can overlook.</summary>
    /// <param name="readFile">Gives the text of an included file, or null.</param>
    /// <param name="ownWords">Keywords that the calling recipe adds.</param>
    public static Template Read(string file, string text, Func<string, string?> readFile, Dictionary<string, SolidWord>? ownWords = null)
    {
        var reader = new SolidReader(readFile, ownWords ?? []);
        Node root = Node.Dormant(Path.GetFileNameWithoutExtension(file));
        reader.RunAll(SolidLine.Parse(file, text), new Scope(root));
        if (reader.faulty.Count > 0) StandIn.AddTo(root);
        foreach ((Node node, SolidBuilder builder) in reader.builders) builder.AddTo(node);
        return new Template(root);
    }

    SolidBuilder BuilderOf(Node node) => builders.TryGetValue(node, out SolidBuilder? builder) ? builder : builders[node] = new();

    Scope RunAll(List<SolidLine> lines, Scope scope)
    {
        depth++;
        foreach (SolidLine line in lines.TakeWhile(_ => statements <= MostStatements))
        {
            try
            {
                CheckLimits();
                scope = Run(line, scope);
            }
            catch (FormatException expected)
            {
                if (faulty.Add(line.Statement)) line.Statement.Fault($"{line.Statement.Keyword}: expected {expected.Message}");
            }
        }
        depth--;
        return scope;
    }

    void CheckLimits()
    {
        if (++statements <= MostStatements && depth <= DeepestNesting && faces <= MostFaces) return;
        statements = MostStatements + 1;
        throw new FormatException($"at most {DeepestNesting} levels, {MostStatements} statements and {MostFaces} faces in a solid");
    }

    Scope Run(SolidLine line, Scope scope)
    {
        string keyword = line.Statement.Keyword;
        bool hasBlock = keyword is "group" or "node" or "mirror" or "around" or "repeat" or "if" or "define" or "loft" or "surface";
        if (hasBlock && line.Below.Count == 0) throw new FormatException("indented lines below it");
        var words = new SolidArguments(hasBlock ? line.Statement.Arguments : line.ContinuedArguments, scope.LookUp);
        switch (keyword)
        {
            case "let": scope = Let(words, scope); break;
            case "material": scope = DefineMaterial(words, scope); break;
            case "use": scope = Use(words, scope); break;
            case "define": scope = Define(words, line, scope); break;
            case "include": scope = Include(words.Word("a path"), scope); break;
            case "point": AddNode(words, scope); break;
            case "node": RunAll(line.Below, AddNode(words, scope)); break;
            case "group": RunAll(line.Below, scope.Enter(words)); break;
            case "if" or "mirror" or "around" or "repeat": RunCopies(line, words, scope); break;
            case var name when scope.Definitions.TryGetValue(name, out Definition? definition): Call(definition, words, scope); break;
            case var name when ownWords.TryGetValue(name, out SolidWord? word): RunOwn(word, words, scope.Enter(words)); break;
            default: AddShape(line, words, scope); break;
        }
        words.Finish();
        return scope;
    }

    static Scope Let(SolidArguments words, Scope scope)
    {
        foreach (string name in words.OptionNames)
        {
            scope = scope.With(name, words.Option(name, 0f));
            words.LookUp = scope.LookUp;
        }
        return scope;
    }

    // Of several names it takes the one that "pick" counts to, round and round.
    static Scope Use(SolidArguments words, Scope scope)
    {
        List<SolidMaterial> named = [scope.FindMaterial(words.Word("the name of a material"))];
        while (words.HasMore) named.Add(scope.FindMaterial(words.Word("the name of a material")));
        return scope with { Material = named[Maths.Wrap((int)MathF.Floor(words.Option("pick", 0f)), named.Count)] };
    }

    void RunOwn(SolidWord word, SolidArguments words, Scope scope)
    {
        if (word(words, new SolidSite(scope.Node, scope.Place, scope.Material)) is { } shape)
            BuilderOf(scope.Node).Add(shape.Transformed(scope.Place), scope.Material, scope.Crease);
    }

    static Scope DefineMaterial(SolidArguments words, Scope scope)
    {
        string name = words.Word("a name");
        var material = new SolidMaterial(Color.White);
        while (words.HasMore)
        {
            string word = words.Word("a colour or a path");
            if (Color.TryParse(word, out Color color)) material = material with { Color = color };
            else if (!word.StartsWith('#') && Assets.Load<Material>(word) is { } asset) material = material with { Material = asset };
            else throw new FormatException($"a colour such as #59D9FF or the path of a material, not '{word}'");
        }
        return scope with { Materials = scope.Materials.SetItem(name, material), Material = material };
    }

    static Scope Define(SolidArguments words, SolidLine line, Scope scope)
    {
        var definition = new Definition(line.Below, words.OptionNames.ToDictionary(name => name, name => words.Option(name, 0f)));
        return scope with { Definitions = scope.Definitions.SetItem(words.Word("a name"), definition) };
    }

    void Call(Definition definition, SolidArguments words, Scope scope)
    {
        scope = scope.Enter(words);
        foreach ((string name, float usual) in definition.Parameters) scope = scope.With(name, words.Option(name, usual));
        RunAll(definition.Lines, scope);
    }

    Scope Include(string path, Scope scope)
    {
        string file = path + LibraryEnding;
        string? text = Path.IsPathRooted(file) || file.Contains("..") ? null : readFile(file);
        return RunAll(SolidLine.Parse(file, text ?? throw new FormatException($"the file {file} in the content folder")), scope);
    }

    // A node takes the place and the turn; any scale or mirroring stays in the faces, so that nodes are always plain to handle.
    static Scope AddNode(SolidArguments words, Scope scope)
    {
        string ValueOf(Match placeholder) => $"{new SolidExpression(placeholder.Groups[1].Value, words.LookUp).Evaluate()[0]}";
        bool hidden = words.Flag("hidden");
        string name = Placeholder().Replace(words.Word("a name"), ValueOf);
        scope = scope.Enter(words);
        var node = new Node(name, scope.Node) { Active = !hidden };
        node.SetLocalPose(scope.Place.Translation, Turn.Look(scope.Place.Z.AsVector3(), scope.Place.Y.AsVector3()));
        Matrix4x4 rest = scope.Place with { Translation = Vector3.Zero };
        return scope with { Node = node, Place = rest * Matrix4x4.CreateFromQuaternion(node.LocalRotation.Inverted()) };
    }

    void RunCopies(SolidLine line, SolidArguments words, Scope scope)
    {
        if (line.Statement.Keyword == "if")
        {
            if (words.Number("a condition") != 0f) RunAll(line.Below, scope);
            return;
        }
        scope = scope.Enter(words);
        string counter = words.Text("as") ?? (line.Statement.Keyword == "mirror" ? "side" : "i");
        foreach ((int index, Matrix4x4 place) in Copies(line.Statement.Keyword, words).Index())
            RunAll(line.Below, scope.With(counter, index) with { Place = place * scope.Place });
    }

    static IEnumerable<Matrix4x4> Copies(string keyword, SolidArguments words)
    {
        if (keyword == "mirror")
            return [Matrix4x4.Identity, Matrix4x4.CreateScale(Vector3.One - 2f * SolidArguments.Axis(words.Word("an axis")))];
        int count = SolidArguments.Whole(words.Number("a number of copies"), 0, MostCopies, "the copies");
        if (keyword == "repeat")
        {
            Vector3 step = words.OptionRow("step", 3) is { } row ? new(row) : Vector3.Zero;
            return Enumerable.Range(0, count).Select(i => Matrix4x4.CreateTranslation(step * i));
        }
        Vector3 axis = SolidArguments.Axis(words.Text("axis") ?? "y");
        float degrees = words.Option("step", 360f / Math.Max(count, 1));
        return Enumerable.Range(0, count).Select(i => Matrix4x4.CreateFromQuaternion(Turn.About(axis, degrees * i)));
    }

    [GeneratedRegex("{([^}]*)}")]
    private static partial Regex Placeholder();

    sealed record Definition(List<SolidLine> Lines, Dictionary<string, float> Parameters);

    /// <summary>What holds for a line. A block works on a copy, so what it sets ends with it.</summary>
    sealed record Scope(Node Node)
    {
        public Matrix4x4 Place { get; init; } = Matrix4x4.Identity;
        public SolidMaterial Material { get; init; } = new(Color.White);
        public float Crease { get; init; } = SolidBuilder.UsualCrease;
        public ImmutableDictionary<string, float> Numbers { get; init; } = [];
        public ImmutableDictionary<string, SolidMaterial> Materials { get; init; } = [];
        public ImmutableDictionary<string, Definition> Definitions { get; init; } = [];

        public float? LookUp(string name) => Numbers.TryGetValue(name, out float value) ? value : null;

        public Scope With(string name, float value) => this with { Numbers = Numbers.SetItem(name, value) };

        public SolidMaterial FindMaterial(string name) => Materials.TryGetValue(name, out SolidMaterial material)
            ? material
            : throw new FormatException($"one of the materials named above ({string.Join(", ", Materials.Keys.Order())}), not '{name}'");

        /// <summary>Applies the options that every shape and block has.</summary>
        public Scope Enter(SolidArguments words) => this with
        {
            Place = words.Placement() * Place,
            Material = words.Text("use") is { } name ? FindMaterial(name) : Material,
            Crease = words.Option("crease", Crease),
        };
    }
}
