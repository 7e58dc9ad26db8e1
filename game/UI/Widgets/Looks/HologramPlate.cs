/*
 * Builds the panel as layers over one eight-cornered outline, each added after the one it should
 * cover: fill, sheen, inner glow, outer glow, edge line, then brackets on a larger frame. The
 * setters go through Change, and BuildMesh reads the fields they write. The layers' alphas are
 * multiplied by the graphic's own opacity, so the whole panel fades together.
 */
namespace Vantor.UI.Widgets;

/// <summary>
/// A see-through panel with cut corners, a glowing edge, and optionally a sheen and brackets. Only its colour's opacity counts.
/// </summary>
public sealed class HologramPlate : Graphic
{
    const int Corners = 8;
    const float Faintest = 0.001f, GlowReach = 14f, SheenAlpha = 0.34f;
    static readonly Color Core = new(0.86f, 0.97f, 1f);

    [Authored] float cut = 16f;
    [Authored] Color fillTop = new(0.1f, 0.26f, 0.44f, 0.94f), fillBottom = new(0.05f, 0.14f, 0.27f, 0.94f), edge = new(0.22f, 0.82f, 1f);
    [Authored] float edgeWidth = 1.5f, glow = 0.45f, sheen;
    [Authored] bool brackets;
    [Authored] float bracketGap = 12f, bracketArm = 44f;

    /// <summary>
    /// The single | runs every Change; || would stop at the first that returned true and leave the
    /// later fields unset.
    /// </summary>
    public void SetGradient(Color top, Color bottom, float sheenAmount) => _ =
        Change(ref fillTop, top) | Change(ref fillBottom, bottom) | Change(ref sheen, sheenAmount);

    public void SetEdge(Color color, float glowAmount) => _ = Change(ref edge, color) | Change(ref glow, glowAmount);

    protected override void BuildMesh(UiMesh mesh)
    {
        var rect = Rect.Local;
        // This also keeps along.X in AddSheen, which equals the width, away from zero before it is
        // divided by.
        if (rect.Width < 2f || rect.Height < 2f) return;

        Span<Vector2> outline = stackalloc Vector2[Corners];
        UiVectorMesh.ChamferedRect(rect, cut, outline);
        mesh.FillHard(outline, new Shade(fillBottom.Faded(Color.A), fillTop.Faded(Color.A), rect.YMin, rect.YMax));
        if (sheen > Faintest) AddSheen(mesh, outline, rect);
        // The glow reaches inwards by 0.18 of the height, at most 16: a height of 50 gives 9.
        UiVectorMesh.AddPolygonBand(mesh, outline, Corners, 0f, -Math.Min(0.18f * rect.Height, 16f), Edge(0.26f), Edge(0f));
        if (glow > Faintest) UiVectorMesh.AddPolygonBand(mesh, outline, Corners, 0f, GlowReach, Edge(glow), Edge(0f));
        UiVectorMesh.AddPolygonBand(mesh, outline, Corners, -edgeWidth, edgeWidth, Edge(1f), Edge(1f));
        if (brackets) AddBrackets(mesh, rect.Grown(bracketGap));
    }

    Color Edge(float alpha) => edge.WithAlpha(alpha * Color.A);

    void AddSheen(UiMesh mesh, ReadOnlySpan<Vector2> outline, Rect rect)
    {
        Vector2 left = rect.PointAt(new Vector2(0f, 0.64f)), along = rect.PointAt(new Vector2(1f, 0.34f)) - left;
        var lit = Convex.Of(outline).Towards(along.Perpendicular.Normalized(), left);
        int first = mesh.VertexCount;
        mesh.FillHard(lit.Points, Color.White);
        // Starts at the sheen's own first vertex, so the fill beneath keeps its colours.
        foreach (ref var vertex in mesh.Vertices[first..])
        {
            // Height above the slanted line. At the rect's left edge the top lies 0.36 of the
            // height above it, which gives 0.72 of the full sheen; at the right edge 0.66 is
            // clamped to 1.
            float above = vertex.Position.Y - left.Y - along.Y * (vertex.Position.X - left.X) / along.X;
            vertex.Color = Color.White.WithAlpha(Maths.Clamp01(above / (0.5f * rect.Height)) * sheen * SheenAlpha * Color.A);
        }
    }

    void AddBrackets(UiMesh mesh, Rect frame)
    {
        float arm = Math.Min(bracketArm, 0.3f * Math.Min(frame.Width, frame.Height));
        foreach (var share in (ReadOnlySpan<Vector2>)[Vector2.Zero, Vector2.UnitX, Vector2.One, Vector2.UnitY])
        {
            // Gives (1, 1) times the arm at the minimum corner and (-1, -1) at the opposite one,
            // so both arms point into the frame.
            Vector2 corner = frame.PointAt(share), inwards = (Vector2.One - 2f * share) * arm;
            ReadOnlySpan<Vector2> path = [corner + inwards.WithY(0f), corner, corner + inwards.WithX(0f)];
            UiVectorMesh.AddPolylineBand(mesh, path, 3, 9f, Edge(0.35f), Edge(0f));
            UiVectorMesh.AddPolylineBand(mesh, path, 3, 3f, Edge(1f), Edge(1f));
            UiVectorMesh.AddPolylineBand(mesh, path, 3, 1.3f, Core.Faded(Color.A), Core.Faded(Color.A));
        }
    }
}
