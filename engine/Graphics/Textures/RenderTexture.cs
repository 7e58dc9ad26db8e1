namespace Vantor.Engine;

/// <summary>A texture that cameras draw into, with depth and stencil. It lives on the graphics card only.</summary>
public sealed class RenderTexture(int width, int height) : Texture(new Int2(width, height))
{
    internal int Samples { get; init; } = 1;

    /// <summary>Shaders read its depth, and it has no colour.</summary>
    internal bool HoldsDepth { get; init; }
}
