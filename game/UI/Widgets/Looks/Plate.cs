using Vantor.Engine.UI;

namespace Vantor.UI.Widgets;

public enum PlateShape { Cut, Leaning, Round }

/// <summary>
/// The surface that menus are built of: a fill in two tones with cut corners, a rim, a slanted pane of light, a shadow or a glow.
/// Any of these may be clear, so that it also serves as a bare frame, a gradient or a halo.
/// </summary>
public sealed class Plate : Graphic
{
    const int RoundPoints = 64;
    const float PaneStart = 0.16f, PaneWidth = 0.3f, PaneGap = 18f, PaneStripe = 14f, PaneLean = Text.Lean * 1.6f;
    const float ShadowSize = 44f, ShadowDrop = 12f;

    static readonly Color PaneColor = Color.FromRgb(0xBFEFFF), ShadowColor = Color.FromRgb(0x00040C);

    [Authored] PlateShape shape;

    // Clockwise from the top left; a leaning plate cuts both its sharp corners by the first.
    [Authored] Vector4 cut;
    [Authored] Color top, bottom;

    // The share of the height, from above, at which the top tone gives way with a hard edge; 0 blends the two.
    [Authored] float step;
    [Authored] Color rim;
    [Authored] float rimWidth = 3f;
    [Authored] float pane, shadow;    // opacities
    [Authored] Color halo;
    [Authored] float haloSize = 32f;

    public Vector4 Cut { get => cut; set => Change(ref cut, value); }
    public Color Top { get => top; set => Change(ref top, value); }
    public Color Bottom { get => bottom; set => Change(ref bottom, value); }
    public Color Rim { get => rim; set => Change(ref rim, value); }
    public float RimWidth { get => rimWidth; set => Change(ref rimWidth, value); }
    public Color Halo { get => halo; set => Change(ref halo, value); }

    protected override void BuildMesh(UiMesh mesh)
    {
        var rect = Rect.Local;
        if (rect.Width <= 0f || rect.Height <= 0f) return;
        if (shape == PlateShape.Round)
        {
            Span<Vector2> points = stackalloc Vector2[RoundPoints];
            SmoothShapes.Ellipse(rect, points);
            AddBehind(mesh, points);
            mesh.Fill(points, Blend(rect));
            mesh.Rim(points, rimWidth, rim * Color);
            return;
        }

        var outline = shape == PlateShape.Cut ? Convex.Cut(rect, cut) : Convex.Leaning(rect, cut.X);
        AddBehind(mesh, outline.Points);
        AddFill(mesh, outline, rect);
        if (pane > 0f) AddPane(mesh, outline, rect);
        mesh.Rim(outline.Points, rimWidth, rim * Color);
    }

    Shade Blend(Rect rect) => new(bottom * Color, top * Color, rect.YMin, rect.YMax);

    void AddBehind(UiMesh mesh, ReadOnlySpan<Vector2> outline)
    {
        mesh.Halo(outline, ShadowSize, ShadowColor.WithAlpha(shadow * Color.A), ShadowDrop);
        mesh.Halo(outline, haloSize, halo * Color);
    }

    void AddFill(UiMesh mesh, in Convex outline, Rect rect)
    {
        if (step <= 0f)
        {
            mesh.Fill(outline.Points, Blend(rect));
            return;
        }
        var upper = outline.Above(rect.YMax - step * rect.Height);
        mesh.Fill(outline.Points, bottom * Color);
        mesh.Fill(upper.Points, top * Color);
    }

    void AddPane(UiMesh mesh, in Convex outline, Rect rect)
    {
        var foot = rect.PointAt(new Vector2(PaneStart, 0f));
        var wide = outline.Strip(foot, rect.Width * PaneWidth, PaneLean);
        var narrow = outline.Strip(foot + new Vector2(rect.Width * PaneWidth + PaneGap, 0f), PaneStripe, PaneLean);

        // So faint an edge shows no steps.
        mesh.FillHard(wide.Points, PaneColor.WithAlpha(pane * Color.A));
        mesh.FillHard(narrow.Points, PaneColor.WithAlpha(pane * Color.A));
    }
}
