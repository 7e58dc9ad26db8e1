/*
 * Draws the plaque of a corner note in layers: ground, tinted lower band, dividing line, rim and,
 * on top, the arrow. SetCorner and Clear only change the stored corner, and BuildMesh draws from
 * it, or nothing while there is none.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

/// <summary>A dark plaque, framed in the corner's colour, with the arrow of its turn. It is drawn to the size of its rect.</summary>
public sealed class CornerNoteCardGraphic : Graphic
{
    // On a card of the large size.
    const float BandHeight = 66f, RimWidth = 6f, ArrowSize = 160f, ArrowHeight = 150f;

    static readonly Vector4 Cut = new(34f, 12f, 34f, 12f);
    static readonly Color Ground = Color.FromRgb(0x0A1628, 0.9f);

    [Authored] SpriteSheet atlas;

    (int Direction, CornerNoteShape Shape, int Grade)? corner;

    public void SetCorner(int turnDirection, CornerNoteShape cornerShape, int cornerGrade) =>
        Change(ref corner, (turnDirection, cornerShape, cornerGrade));

    public void Clear() => Change(ref corner, null);

    protected override void BuildMesh(UiMesh mesh)
    {
        if (corner is not var (direction, shape, grade)) return;
        Rect card = Rect.Local;
        // Measures are given for a card 240 wide and shrink with it: at 160 the scale is two
        // thirds, so the band is 44 high and the rim 4 wide.
        float scale = card.Width / CornerNoteArt.PrimarySize, bandTop = card.Y + BandHeight * scale;
        Color tint = CornerNoteArt.SeverityColor(shape, grade);
        // Both pieces are cut from one outline at the same height, so they meet without a gap.
        Convex outline = Convex.Cut(card, Cut * scale), plaque = outline.Above(bandTop), band = outline.Below(bandTop);
        mesh.FillHard(plaque.Points, Ground);
        mesh.FillHard(band.Points, Color.Lerp(Ground, tint, 0.16f));
        mesh.Stroke([new(card.XMin, bandTop), new(card.XMax, bandTop)], 4f * scale, tint);
        mesh.Rim(outline.Points, RimWidth * scale, tint);

        // Without a sprite the plaque stands finished, only without its arrow.
        if (atlas?.Find(CornerNoteArt.TurnCell(shape, grade)) is not { } arrow) return;
        // The sprites bend right, so a left turn is mirrored by reading the texture backwards: X
        // 0.25 with width 0.125 becomes X 0.375 with width -0.125.
        Rect uv = direction < 0 ? arrow.Uv with { X = arrow.Uv.XMax, Width = -arrow.Uv.Width } : arrow.Uv;
        var centre = new Vector2(card.Center.X, card.Y + ArrowHeight * scale);
        mesh.Use(null, arrow.Texture);
        mesh.AddRect(Engine.Rect.FromCenter(centre, new Vector2(ArrowSize * scale)), CornerNoteArt.Ink, uv);
    }
}
