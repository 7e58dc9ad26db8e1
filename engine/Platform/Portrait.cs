namespace Vantor.Engine;

/// <summary>Where the game's picture lies in a window of any shape, in pixels from the lower left.</summary>
public readonly record struct Portrait(Int2 Corner, Int2 Size)
{
    const float Widest = 9f / 16f, Narrowest = 9f / 21f;

    /// <summary>What fills the rest of the window.</summary>
    public static readonly Color Ground = new(0.016f, 0.027f, 0.055f);

    public static Portrait In(Int2 window)
    {
        (int width, int height) = (Math.Max(window.X, 1), Math.Max(window.Y, 1));
        Int2 size = Int2.Round(new Vector2(Math.Min(width, height * Widest), Math.Min(height, width / Narrowest)));
        return new Portrait(new Int2((width - size.X) / 2, (height - size.Y) / 2), size);
    }
}
