namespace Vantor.UI;

/// <summary>The size that all screens are laid out for; a canvas is at least this large.</summary>
public static class CanvasReference
{
    public static readonly Vector2 Size = new(1080f, 2160f);
}
