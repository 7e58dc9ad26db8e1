/*
 * Turns stretches of the route, given as fractions from 0 to 1, into strokes on a mesh.
 * AddPolyline does the drawing for the other methods: it clamps the range, thins the points and
 * ignores an empty range, so callers may pass ranges that have shrunk to nothing. AddRoute splits
 * the line at the tunnels, and the casing methods lay wider strokes that belong beneath it. Within
 * a method the order of calls is the order of layers.
 */
using System.Runtime.InteropServices;
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

/// <summary>Strokes along the ribbon's line, between two of its fractions.</summary>
public static class RouteRibbonMesh
{
    // Points closer together, or closer to a straight line, are not worth their triangles.
    const float ShortestStepPixels = 4f, SmallestBendPixels = 0.25f;

    /// <summary>
    /// Shared by the strokes and cleared at the start of each one, so two strokes must not be built
    /// at the same time.
    /// </summary>
    static readonly List<Vector2> Span = new(RouteRibbonBuilder.RenderPointCount);

    /// <param name="beyond">How far the stroke reaches past both ends.</param>
    public static void AddPolyline(
        UiMesh mesh, RouteRibbonData data, float width, Color color, float start, float end, float beyond = 0f)
    {
        (start, end) = (Maths.Clamp01(start), Maths.Clamp01(end));
        if (data is not { Points.Length: >= 2 } || start >= end) return;
        float step = ShortestStepPixels * mesh.PixelSize;
        Vector2 last = data.EvaluatePosition(end);
        Span.Clear();
        Span.Add(data.EvaluatePosition(start));
        // The index needs no bound of its own: the last point has progress 1 and the end is
        // clamped to at most 1, so the loop stops there at the latest.
        for (int i = data.FindSegment(start, out _) + 1; data.Points[i].SourceProgress01 < end; i++)
        {
            Vector2 point = data.Points[i].Position;
            // Height stands in for distance, which works because the points rise steadily with
            // progress. The second test keeps half a step clear before the end, so that the
            // closing piece does not become a sliver with an erratic direction.
            if (point.Y - Span[^1].Y < step || last.Y - point.Y < step / 2f) continue;
            // When the previous point lies almost on the straight line to the new one, the new one
            // replaces it. The count check protects the first point, which must stay exactly at
            // the start.
            if (Span.Count > 1 && BendAt(Span[^1], Span[^2], point) < SmallestBendPixels * mesh.PixelSize) Span[^1] = point;
            else Span.Add(point);
        }
        Span.Add(last);
        Span[0] += beyond * (Span[0] - Span[1]).Normalized();
        // With just two points the first has already moved here, but along the same line, so the
        // direction is still right.
        Span[^1] += beyond * (Span[^1] - Span[^2]).Normalized();
        mesh.Stroke(CollectionsMarshal.AsSpan(Span), width, color);
    }

    /// <summary>
    /// Gives the distance of the point from the straight line through its neighbours, by projecting
    /// onto that line's normal.
    /// </summary>
    static float BendAt(Vector2 point, Vector2 before, Vector2 after) =>
        MathF.Abs(Vector2.Dot(point - before, (after - before).Normalized().Perpendicular));

    /// <summary>Solid in the open, dashed in tunnels.</summary>
    public static void AddRoute(UiMesh mesh, RouteRibbonData data, RouteRibbonConfig config, Color color, float end)
    {
        // Relies on tunnels sorted by entry. With a tunnel from 0.3 to 0.4 and an end of 0.35, it
        // draws solid to 0.3 and dashes to 0.35; the last call then runs from 0.4 to 0.35 and
        // draws nothing.
        float from = 0f;
        foreach (var (entry, exit) in data.Tunnels)
        {
            AddPolyline(mesh, data, config.RouteWidth, color, from, MathF.Min(entry, end));
            AddDashes(mesh, data, config, color, entry, MathF.Min(exit, end));
            from = exit;
        }
        AddPolyline(mesh, data, config.RouteWidth, color, from, end);
    }

    public static void AddDashes(UiMesh mesh, RouteRibbonData data, RouteRibbonConfig config, Color color, float start, float end)
    {
        // Metres become fractions here: 14 m dashes and 9 m gaps on a 2300 m route repeat every
        // 0.01. The floor of one metre on the period keeps the loop advancing when both lengths
        // are zero. Dashes are counted from the start, so they stay in place while the end moves.
        float length = MathF.Max(1f, data.TotalLength), dash = config.TunnelDashLength / length;
        float period = MathF.Max(1f, config.TunnelDashLength + config.TunnelGapLength) / length;
        for (; start < end; start += period) AddPolyline(mesh, data, config.RouteWidth, color, start, MathF.Min(start + dash, end));
    }

    public static void AddTunnelCasings(UiMesh mesh, RouteRibbonData data, RouteRibbonConfig config)
    {
        foreach (var (entry, exit) in data.Tunnels)
        {
            AddPolyline(mesh, data, config.TunnelCasingWidth, config.TunnelCasingColor, entry, exit);
            // The pale dashes need a dark ground.
            AddPolyline(mesh, data, (config.TunnelCasingWidth + config.RouteWidth) / 2f, config.UnderStrokeColor, entry, exit);
        }
    }

    /// <summary>Wider than the line and edged like it, so that zones are also told by their shape: to some eyes their colour is the line's grey.</summary>
    public static void AddZoneCasings(UiMesh mesh, RouteRibbonData data, RouteRibbonConfig config)
    {
        float edge = config.UnderStrokeEdge;
        for (int i = 0; i < data.Zones.Length; i++)
        {
            // There may be fewer grades than zones; a zone without one takes the ungraded colour.
            Color color = config.ZoneColorFor(i < data.ZoneGrades.Length ? data.ZoneGrades[i] : RouteRibbonWindow.Ungraded);
            (float start, float end) = data.Zones[i];
            // With the default measures the dark stroke is 32 wide under a coloured one of 22, and
            // reaches 5 past both ends, so the edge is equally thick all round.
            AddPolyline(mesh, data, config.ZoneCasingWidth + 2f * edge, config.UnderStrokeColor, start, end, edge);
            AddPolyline(mesh, data, config.ZoneCasingWidth, color, start, end);
        }
    }
}
