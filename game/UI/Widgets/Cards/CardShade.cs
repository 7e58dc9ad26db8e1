/*
 * Builds a grid of vertices over the rectangle and gives each an opacity from Darkness, which the
 * mesh blends between them. Without a SelectionCard above it, or a style on that card, it draws
 * nothing.
 */
namespace Vantor.UI.Widgets;

/// <summary>Darkens a card's picture towards its edges or its top, as the style of the card above it says.</summary>
public sealed class CardShade : Graphic
{
    public enum Kind { Vignette, TopFade }

    const int Steps = 12;

    [Authored] Kind kind;

    protected override void BuildMesh(UiMesh mesh)
    {
        if (Node.FindInParents<SelectionCard>()?.Style is not { } style) return;
        // The top fade changes only with height, so one column is enough.
        int columns = kind == Kind.Vignette ? Steps : 1;
        for (int row = 0; row <= Steps; row++)
        {
            for (int column = 0; column <= columns; column++)
            {
                var share = new Vector2(column / (float)columns, row / (float)Steps);
                int at = mesh.Add(Rect.Local.PointAt(share), style.overlayColor.Faded(Color.A * Darkness(style, share)));
                // A row holds columns + 1 vertices, so with one column the first quad is 0, 1, 3,
                // 2.
                if (row < Steps && column < columns) mesh.AddQuad(at, at + 1, at + columns + 2, at + columns + 1);
            }
        }
    }

    /// <summary>
    /// With the default vignette a side's middle, 0.5 from the centre, ramps to (0.5 - 0.367) /
    /// 0.517, about 0.26, before the curve.
    /// </summary>
    float Darkness(CardStyle style, Vector2 share) => kind == Kind.Vignette
        ? style.vignetteStrength * MathF.Pow(Ramp((share - new Vector2(0.5f)).Length(), style.vignetteInner, style.vignetteSpan),
            style.vignetteCurve)
        : style.topFadeStrength * MathF.Pow(1f - Ramp(1f - share.Y, style.topFadeSolidHeight, style.topFadeSpan), style.topFadeCurve);

    static float Ramp(float value, float start, float span) => Maths.InverseLerp(start, start + span, value);
}
