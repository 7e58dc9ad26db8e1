namespace Vantor.UI.Widgets;

public enum PlateShape { Cut, Leaning, Round }

/// <summary>
/// The surface that menus are built of: a fill in two tones with cut corners, a rim, a slanted pane of light, a shadow or a glow.
/// Any of these may be clear, so that it also serves as a bare frame, a gradient or a halo. Below a control it brightens under the mouse
/// and darkens under a press, unless it has no cut corners and so is no more than a ground.
/// </summary>
public sealed class Plate : Graphic, ITouchLit
{
    const int RoundPoints = 64;
    const float PaneStart = 0.16f, PaneWidth = 0.3f, PaneGap = 18f, PaneStripe = 14f, PaneLean = Text.Lean * 1.6f;
    const float ShadowSize = 44f, ShadowDrop = 12f;

    const float OverLight = 0.15f, PressedShade = 0.24f, PaleShade = 0.06f, Pale = 0.6f, TouchedRim = 0.7f;

    static readonly Color PaneColor = Color.FromRgb(0xBFEFFF), ShadowColor = Color.FromRgb(0x00040C);

    [Authored] PlateShape shape;

    // Clockwise from the top left; a leaning plate cuts both its sharp corners by the first.
    [Authored] Vector4 cut;
    [Authored] Color top, bottom;

    // For a ground that lies against another: where two soft edges meet, a line of what is behind them shines through.
    [Authored] bool hard;

    // The share of the height, from above, at which the top tone gives way with a hard edge; 0 blends the two.
    [Authored] float step;
    [Authored] Color rim;
    [Authored] float rimWidth = 3f;
    [Authored] float pane, shadow;    // opacities
    [Authored] Color halo;
    [Authored] float haloSize = 32f;

    bool over, pressed;

    public PlateShape Shape { get => shape; set => Change(ref shape, value); }
    public Vector4 Cut { get => cut; set => Change(ref cut, value); }
    public Color Top { get => top; set => Change(ref top, value); }
    public Color Bottom { get => bottom; set => Change(ref bottom, value); }
    public Color Rim { get => rim; set => Change(ref rim, value); }
    public float RimWidth { get => rimWidth; set => Change(ref rimWidth, value); }
    public Color Halo { get => halo; set => Change(ref halo, value); }

    void ITouchLit.ShowTouch(bool over, bool pressed)
    {
        if (cut != Vector4.Zero) _ = Change(ref this.over, over) | Change(ref this.pressed, pressed);
    }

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
            mesh.Rim(points, rimWidth, LitRim * Color);
            return;
        }

        var outline = shape == PlateShape.Cut ? Convex.Cut(rect, cut) : Convex.Leaning(rect, cut.X);
        AddBehind(mesh, outline.Points);
        AddFill(mesh, outline, rect);
        if (pane > 0f) AddPane(mesh, outline, rect);
        mesh.Rim(outline.Points, rimWidth, LitRim * Color);
    }

    Color LitRim => (over || pressed) && !IsPale(bottom * Color) ? Color.Lerp(rim, PaneColor, TouchedRim).WithAlpha(rim.A) : rim;

    static bool IsPale(Color tone) => Math.Min(tone.R, Math.Min(tone.G, tone.B)) > Pale;

    // A pale plate cannot grow brighter, so it dims a little instead.
    Color Lit(Color tone) =>
        pressed ? tone.Brightened(1f - PressedShade)
        : !over ? tone
        : IsPale(tone) ? tone.Brightened(1f - PaleShade)
        : Color.Lerp(tone, Color.White, OverLight).WithAlpha(tone.A);

    Shade Blend(Rect rect) => new(Lit(bottom * Color), Lit(top * Color), rect.YMin, rect.YMax);

    void AddBehind(UiMesh mesh, ReadOnlySpan<Vector2> outline)
    {
        mesh.Halo(outline, ShadowSize, ShadowColor.WithAlpha(shadow * Color.A), ShadowDrop);
        mesh.Halo(outline, haloSize, halo * Color);
    }

    void AddFill(UiMesh mesh, in Convex outline, Rect rect)
    {
        if (step <= 0f)
        {
            if (hard) mesh.FillHard(outline.Points, Blend(rect));
            else mesh.Fill(outline.Points, Blend(rect));
            return;
        }
        var upper = outline.Above(rect.YMax - step * rect.Height);
        mesh.Fill(outline.Points, Lit(bottom * Color));
        mesh.Fill(upper.Points, Lit(top * Color));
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
