namespace Vantor.Engine;

/// <summary>The surface that the game is drawn on, in pixels from the lower left.</summary>
public static class Screen
{
    /// <summary>Set by the window; without one, by whoever takes the picture.</summary>
    public static Int2 Size { get; set; } = new(540, 1080);

    public static int Width => Size.X;
    public static int Height => Size.Y;

    /// <summary>A window has no notches: all of it is safe.</summary>
    public static Rect SafeArea => new(0, 0, Width, Height);
}
