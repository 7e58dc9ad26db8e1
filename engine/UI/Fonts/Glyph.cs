namespace Vantor.Engine.UI;

/// <summary>One character in a font's atlas. Lengths are texels, of which the font's point size make one em.</summary>
public sealed class Glyph
{
    public Font Font = null!;
    public int Code;
    public float Advance;

    /// <summary>From the pen on the baseline to the box's left and top edge.</summary>
    public float BearingX, BearingY;

    /// <summary>The box on its page, from the lower left and without the padding around it; no width for a space.</summary>
    public int Page, X, Y, Width, Height;

    public Texture Atlas => Font.Pages[Page];

    /// <summary>The box around the pen, grown by a margin.</summary>
    public Rect Box(float margin = 0f) => new Rect(BearingX, BearingY - Height, Width, Height).Grown(margin);

    /// <summary>The texture coordinates of <see cref="Box"/>.</summary>
    public Rect Uv(float margin = 0f)
    {
        var texels = new Rect(X, Y, Width, Height).Grown(margin);
        return new Rect(texels.Min / Font.PageSize, texels.Size / Font.PageSize);
    }
}
