namespace Vantor.Engine.UI;

/// <summary>The canvas's own materials.</summary>
public static class UiMaterials
{
    /// <summary>Vertex colour alone: reading even a white texture costs much in software.</summary>
    public static Material Plain => field ??= Create("Plain");

    public static Material Picture => field ??= Create("Picture");

    /// <summary>For pictures whose colours are already multiplied by their opacity, as those of a camera are.</summary>
    public static Material Rendered => field ??= Create("Rendered");

    internal static Material Glow => field ??= Create("Glow");
    internal static Material Stencil => field ??= Create("Stencil");

    internal static Material For(Texture? texture) => texture == null ? Plain : texture is RenderTexture ? Rendered : Picture;

    static Material Create(string shader) => new(Assets.Load<Shader>("Shaders/UI/" + shader));
}
