/*
 * Spaces lamps along a tunnel and builds a body, a lens, a glow and a pool of light for each.
 * TunnelLampRow picks the distances and TunnelLampCentre the positions; the mesh and the public
 * list of positions both go through them, so the two agree. The stations around the span must be
 * gathered before a centre is asked for.
 */
namespace Vantor.Bakery.Levels;

// The lamps under a tunnel's roof, each with its glow and the pool that it throws on the road.
public sealed partial class StructureMesher
{
    /// <summary>The value of a structure's lamps that leaves it dark.</summary>
    public const int NoLamps = 2;

    const float PoolLift = 0.05f;
    const int PoolColumns = 6;

    /// <summary>The middles of all tunnel lamps of the level.</summary>
    public static List<Vector3> TunnelLampPositions(LevelGeometry g, RoadSurfaceContext ctx, StructureStyle style, EdgeStyle edges)
    {
        List<Vector3> lamps = [];
        if (style == null || edges == null) return lamps;
        var mesher = new StructureMesher(g, ctx, style, edges, 0f, 0f);
        foreach (StructureSpans.Span span in StructureSpans.All.Where(span => span.kind == StructureKind.Tunnel && span.lamps != NoLamps))
        {
            // AddRange runs the lazy query at once, before the next span's GatherAround replaces
            // the stations that it reads.
            if (mesher.GatherAround(span)) lamps.AddRange(mesher.TunnelLampRow(span).Select(along => mesher.TunnelLampCentre(along, out _)));
        }
        return lamps;
    }

    void TunnelLamps(in StructureSpans.Span span)
    {
        foreach (float along in TunnelLampRow(span)) TunnelLamp(span, along);
    }

    /// <summary>The distances of a tunnel's lamps: as many as fit between its portals, around its middle.</summary>
    float[] TunnelLampRow(in StructureSpans.Span span)
    {
        float spacing = MathF.Max(style.lampSpacing, 2f), clear = style.portalDepth + style.lampSize.Z / 2f;
        float room = span.end - span.start - 2f * clear;
        if (room < 0f) return [];
        // A span from 100 to 140, a portal depth of 1.5, a lamp 1 m long and a spacing of 10 leave
        // a room of 36: four lamps, at 105, 115, 125 and 135. A room of exactly 0 still gets one.
        int count = (int)(room / spacing) + 1;
        float first = (span.start + span.end) / 2f - spacing * (count - 1) / 2f;
        return [.. Enumerable.Range(0, count).Select(i => first + spacing * i)];
    }

    Vector3 TunnelLampCentre(float along, out Station s)
    {
        s = At(along);
        // A low arch pulls the lamp below lampHeight: a crown of 6 and a lamp 0.2 high allow at
        // most 5.65.
        return s.center + s.normal * MathF.Min(style.lampHeight, ProfileAt(s).Crown - style.lampSize.Y - 0.15f);
    }

    void TunnelLamp(in StructureSpans.Span span, float along)
    {
        owner = along;
        Vector3 centre = TunnelLampCentre(along, out var s), up = s.normal, size = style.lampSize;
        Vector3 ahead = s.forward, aside = Vector3.Cross(up, ahead).Normalized();
        BoxNoTop(Sub.TunnelLampBody, centre, aside, up, ahead, size);
        // The lens reaches from 0.45 to 0.65 of the body's height below its centre. The body ends
        // at 0.5, so the lens's open top is hidden inside it.
        BoxNoTop(Sub.TunnelLampLens, centre - up * (0.55f * size.Y), aside, up, ahead, size * new Vector3(0.9f, 0.2f, 0.8f));

        int glow = vertices.Count;
        // The four corners share one position and differ just in their texture coordinates, so the
        // quad has no area of its own in the mesh.
        foreach (var corner in (ReadOnlySpan<Vector2>)[new(-0.5f, -0.5f), new(0.5f, -0.5f), new(0.5f, 0.5f), new(-0.5f, 0.5f)])
            Vert(centre - up * (0.7f * size.Y), -up, corner, new(style.glowSize, 0f));
        TriRaw(Sub.Glow, glow, glow + 1, glow + 2);
        TriRaw(Sub.Glow, glow, glow + 2, glow + 3);
        TunnelPool(span, along);
    }

    void BoxNoTop(Sub sub, Vector3 centre, Vector3 x, Vector3 y, Vector3 z, Vector3 size)
    {
        Vector3 bottom = centre - y * (size.Y / 2f), rise = y * size.Y, w = x * (size.X / 2f), d = z * (size.Z / 2f);
        Vector3[] q = [bottom - w - d, bottom + w - d, bottom + w + d, bottom - w + d];
        void Side(Vector3 normal, Vector3 a, Vector3 b, Vector3 c, Vector3 e) =>
            Face4(sub, normal, new(a, new(0f, 0f)), new(b, new(1f, 0f)), new(c, new(1f, 1f)), new(e, new(0f, 1f)));

        Side(-y, q[0], q[1], q[2], q[3]);
        for (int k = 0; k < 4; k++)
        {
            Vector3 a = q[k], b = q[(k + 1) % 4];
            // The normal runs from the middle of the bottom to the middle of the edge, hence
            // outward on each side.
            Side(((a + b) / 2f - bottom).Normalized(), a, b, b + rise, a + rise);
        }
    }

    /// <summary>A strip that lies on the banked road, cut off at the gutters and at the portals.</summary>
    void TunnelPool(in StructureSpans.Span span, float along)
    {
        Vector2 size = style.poolSize;
        if (style.tunnelPool == null || size.X <= 0f || size.Y <= 0f) return;

        int previous = -1;
        float from = MathF.Max(along - size.Y / 2f, span.start - style.portalDepth);
        foreach (float row in Rows(from, MathF.Min(along + size.Y / 2f, span.end + style.portalDepth)))
        {
            var s = At(row);
            float left = MathF.Max(-size.X / 2f, -s.wl - edges.gutterSetback), right = MathF.Min(size.X / 2f, s.wr + edges.gutterSetback);
            int first = vertices.Count;
            for (int i = 0; i <= PoolColumns; i++)
            {
                float x = Maths.Lerp(left, right, (float)i / PoolColumns);
                // Measured against the whole pool, so a strip cut off at the gutter shows part of
                // the picture instead of squeezing it: x = -2 in a width of 6 gives 0.17.
                Vert(s.center + s.across * x + s.normal * PoolLift, s.normal, new(x / size.X + 0.5f, (row - along) / size.Y + 0.5f), default);
            }
            // The first row has none before it and adds just vertices; each later row is joined to
            // the previous one and reuses its vertices.
            for (int i = 0; previous >= 0 && i < PoolColumns; i++)
                Quad(Sub.Pool, previous + i, previous + i + 1, first + i, first + i + 1, Vector3.Up);
            previous = first;
        }
    }
}
