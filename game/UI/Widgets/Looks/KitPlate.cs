namespace Vantor.UI.Widgets;

/// <summary>A badge of glow, fill and rim in one accent colour, which tells that a thing is selected, or how rare it is.</summary>
public sealed class KitPlate : Component
{
    public static readonly Color Navy = Color.FromRgb(0x10273F);

    [Authored(Optional = true)] Graphic glow, fill, rim;

    public void Paint(Color rimColor, float glowStrength, float fillTint)
    {
        rim?.Color = rimColor;
        fill?.Color = Color.Lerp(Navy, rimColor, Maths.Clamp01(fillTint)).WithAlpha(fill.Color.A);
        glow?.Node.Active = glowStrength > 0f;
        glow?.Color = rimColor.WithAlpha(Maths.Clamp01(glowStrength));
    }
}
