namespace Vantor.Engine;

/// <summary>A shader with values. A loaded material is shared by all who load it: change a <see cref="Copy"/>.</summary>
public sealed class Material : Asset
{
    [Stored] readonly PropertyBlock properties = new();
    [Stored] readonly List<ShaderId> keywords = [];
    [Stored] readonly Dictionary<string, string> tags = [];
    [Stored] Shader? shader;
    [Stored] RenderState? state;
    [Stored] int? queue;

    /// <param name="shader">Null draws as the stand-in.</param>
    public Material(Shader? shader)
    {
        Shader = shader!;
        Name = Shader.Name;
    }

    Material()
    {
    }

    public Shader Shader
    {
        get => shader ?? StandIn.Shader;
        set
        {
            // The stand-in has no path, and so no place in an asset file.
            shader = value == StandIn.Shader ? null : value;
            properties.Fallback = Shader.Defaults;
        }
    }

    /// <summary>Its values; what is not set reads as the shader's default.</summary>
    public PropertyBlock Properties => properties;

    public int Queue { get => queue ?? Shader.Queue; set => queue = value; }
    public RenderState State { get => state ?? Shader.State; set => state = value; }

    /// <summary>Set where the shader pulls vertices from their places; a copy is without.</summary>
    public VertexPull? Pull { get; set; }

    /// <summary>The renderer whose private copy this is.</summary>
    internal Renderer? Owner { get; set; }

    /// <summary>Whether the shader declares this property.</summary>
    public bool Has(ShaderId property) => Shader.Defaults.Has(property);

    public bool IsKeywordOn(ShaderId keyword) => keywords.Contains(keyword);

    public void SetKeyword(ShaderId keyword, bool on)
    {
        keywords.Remove(keyword);
        if (on) keywords.Add(keyword);
    }

    /// <summary>The material's own tag, else the shader's, else "".</summary>
    public string Tag(string name) => tags.GetValueOrDefault(name) ?? Shader.Tag(name);

    public void SetTag(string name, string value) => tags[name] = value;

    /// <summary>An independent material of the same name and values.</summary>
    public Material Copy()
    {
        var copy = new Material(shader) { Name = Name, state = state, queue = queue };
        copy.properties.Merge(properties);
        copy.keywords.AddRange(keywords);
        foreach ((string name, string value) in tags) copy.tags[name] = value;
        return copy;
    }

    protected internal override void OnLoaded() => properties.Fallback = Shader.Defaults;

    /// <summary>One bit for each of the shader's keywords that is on, here or globally.</summary>
    internal uint Variant()
    {
        uint variant = 0;
        List<ShaderId> declared = Shader.KeywordList;
        for (int i = 0; i < declared.Count; i++)
            if (declared[i].IsGlobalKeywordOn || keywords.Contains(declared[i])) variant |= 1u << i;
        return variant;
    }
}
