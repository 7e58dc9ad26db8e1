namespace Vantor.Engine;

/// <summary>
/// All of a draw that a driver makes machine code for: the shader's variant, the state, how vertices lie in memory, and what kinds of
/// textures are read. Written down in one run, it can be done ahead in another.
/// </summary>
/// <param name="Shader">Its path and the keywords that are on.</param>
/// <param name="Ground">What it is drawn on: <see cref="Scene"/>, or <see cref="Screen"/> for the finished picture.</param>
public sealed record PipelineState(string Shader, string Ground, string State, string Layout, string Textures)
{
    public const string Scene = "Scene", Screen = "Screen";

    const string Separator = " | ";

    // What a driver cares about is whether a side is a power of two, and whether there are any smaller levels.
    const int PowerOfTwo = 4, OtherSize = 6;

    public static PipelineState Parse(string line) =>
        line.Split(Separator) is [var shader, var ground, var state, var layout, var textures]
            ? new PipelineState(shader, ground, state, layout, textures)
            : throw new InvalidDataException($"\"{line}\" describes no draw.");

    public override string ToString() => string.Join(Separator, Shader, Ground, State, Layout, Textures);

    internal static PipelineState Of(in DrawItem item, uint variant, in RenderState state, GpuProgram program, bool onScreen)
    {
        Shader shader = item.Material.Shader;
        var keywords = shader.KeywordList.Where((_, bit) => (variant >> bit & 1) != 0);
        var fields = item.Mesh.Layout.Fields.ToArray().Select(field => $"{field.Channel}:{field.Format}:{field.Count}:{field.Stream}");
        return new PipelineState(string.Join(' ', [shader.AssetPath!, .. keywords.Select(keyword => keyword.Name)]), onScreen ? Screen : Scene,
            StateText.Write(state), string.Join(' ', fields), string.Join(' ', program.TexturesOf(item).Select(Describe)));
    }

    /// <summary>One triangle that covers nothing.</summary>
    internal Mesh MakeMesh()
    {
        var mesh = new Mesh();
        mesh.AllocateVertices(new VertexLayout([.. Layout.Split(' ').Select(ReadField)]), 3);
        mesh.SetIndices((ReadOnlySpan<ushort>)[0, 1, 2]);
        if (mesh.Layout.Stride(VertexLayout.InstanceStream) is > 0 and var stride) mesh.SetInstances<byte>(new byte[stride]);
        return mesh;
    }

    internal Material MakeMaterial(Shader shader)
    {
        (RenderState state, int queue) = (new RenderState(), 0);
        foreach (string statement in State.Split("; ", StringSplitOptions.RemoveEmptyEntries))
            StateText.Read(new Statement(nameof(PipelineState), 1, statement.Split(' ')), ref state, ref queue);
        var material = new Material(shader) { State = state };
        foreach (string texture in Textures.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            material.Properties.Set(texture.Split(':')[0], MakeTexture(texture.Split(':')));
        return material;
    }

    static VertexField ReadField(string text) => text.Split(':') is var words
        ? new(Enum.Parse<VertexChannel>(words[0]), Enum.Parse<VertexFormat>(words[1]), byte.Parse(words[2]), byte.Parse(words[3]))
        : default;

    static string Describe((ShaderId Id, Texture Texture) entry)
    {
        Texture texture = entry.Texture;
        string form = texture.IsCube ? "Cube" : texture is RenderTexture target ? target.HoldsDepth ? "Depth" : "Target" : texture.Format.ToString();
        return string.Join(':', entry.Id, form, Side(texture.Width), Side(texture.Height),
            texture.Mips != Mips.None, texture.Filter, texture.WrapU, texture.WrapV);
    }

    static int Side(int pixels) => pixels == 1 ? 1 : BitOperations.IsPow2(pixels) ? PowerOfTwo : OtherSize;

    static Texture MakeTexture(string[] words)
    {
        // Levels that the driver averages would have it make machine code for that too.
        (int width, int height, Mips mips) = (int.Parse(words[2]), int.Parse(words[3]), bool.Parse(words[4]) ? Mips.Authored : Mips.None);
        Texture texture = words[1] switch
        {
            "Cube" => Texture.Cube(width),
            "Depth" => new RenderTexture(width, height) { HoldsDepth = true },
            "Target" => new RenderTexture(width, height),
            var format => new Texture(width, height, Enum.Parse<TextureFormat>(format), mips),
        };
        (texture.Filter, texture.WrapU, texture.WrapV) =
            (Enum.Parse<TextureFilter>(words[5]), Enum.Parse<TextureWrap>(words[6]), Enum.Parse<TextureWrap>(words[7]));
        return texture;
    }
}
