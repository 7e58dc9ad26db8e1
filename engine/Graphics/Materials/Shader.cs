namespace Vantor.Engine;

/// <summary>A program with its manifest, read from a ".shader" text. Each set of its keywords is compiled when it is first drawn.</summary>
public sealed class Shader : Asset
{
    static Dictionary<string, string>? pathsByName;

    // Which of its variants move vertices, and which stand in the world.
    (bool All, uint Some)? shaping, placed;

    internal Shader()
    {
    }

    /// <summary>Values for every uniform of that name that no material or block sets.</summary>
    public static PropertyBlock Globals { get; } = new();

    /// <summary>The name in its manifest, such as "Vantor/Vehicle/Body".</summary>
    public string FullName { get; internal set; } = "";

    /// <summary>The declared properties with their defaults; to be read only.</summary>
    public PropertyBlock Defaults { get; } = new();

    public IReadOnlyList<ShaderId> Keywords => KeywordList;
    public int Queue { get; internal set; } = RenderQueue.Opaque;
    public RenderState State { get; internal set; } = new();

    internal List<ShaderId> KeywordList { get; } = [];
    internal Dictionary<string, string> Tags { get; } = [];
    internal ShaderSource Source { get; } = new();
    internal Dictionary<uint, GpuProgram?> Programs { get; } = [];

    /// <summary>Variants that another thread compiles.</summary>
    internal Dictionary<uint, Task<GpuProgram.Linked>> Coming { get; } = [];

    /// <summary>The vertices stay where the mesh has them. The tag KeepsShape says so, and lists keywords for which it does not hold.</summary>
    internal bool KeepsShape(uint variant) => Holds("KeepsShape", variant, ref shaping);

    /// <summary>The mesh stands round the eye, wherever that is, as a sky does. The tag RoundEye says so in the same way.</summary>
    internal bool IsRoundEye(uint variant) => Holds("RoundEye", variant, ref placed);

    /// <summary>Its text has a fault, so the stand-in draws in its place.</summary>
    internal bool IsBroken { get; set; }

    /// <summary>The shader with this name in its manifest, or at this asset path; null when there is none.</summary>
    public static Shader? Find(string name)
    {
        if (Assets.Load<Shader>(name) is { } atPath) return atPath;
        if (pathsByName?.ContainsKey(name) != true)
            pathsByName =
                LoadAll().DistinctBy(shader => shader.FullName).ToDictionary(shader => shader.FullName, shader => shader.AssetPath!);
        return Assets.Load<Shader>(pathsByName.GetValueOrDefault(name));
    }

    public static Shader[] LoadAll() => [.. Assets.PathsIn("", ".shader").Select(Assets.Load<Shader>).OfType<Shader>()];

    public static void SetGlobalKeyword(ShaderId keyword, bool on) => keyword.IsGlobalKeywordOn = on;

    public static bool IsGlobalKeywordOn(ShaderId keyword) => keyword.IsGlobalKeywordOn;

    /// <summary>The GLSL of one variant as a driver gets it, with the way back from its complaints to the author's lines.</summary>
    public (string Vertex, string Fragment) Compose(IEnumerable<ShaderId> keywords) =>
        (Source.Compose(ShaderStage.Vertex, keywords), Source.Compose(ShaderStage.Fragment, keywords));

    /// <summary>Logs a compiler's complaints, each under the file and line that it means.</summary>
    public void Report(string complaints) => Source.Report(complaints, this + ".shader");

    /// <summary>The tag's value, or "".</summary>
    public string Tag(string name) => Tags.GetValueOrDefault(name, "");

    bool Holds(string tag, uint variant, ref (bool All, uint Some)? exceptions)
    {
        (bool all, uint some) = exceptions ??= FindExceptions(tag);
        return !all && (variant & some) == 0;
    }

    (bool All, uint Some) FindExceptions(string tag)
    {
        string[] words = Tag(tag).Split(' ');
        uint some = 0;
        foreach (var (bit, keyword) in KeywordList.Index())
            if (words.Contains(keyword.Name)) some |= 1u << bit;
        return (words is [""], some);
    }
}
