/*
 * Builds a bridge as one cross-section repeated along the road, closed by abutments and held up by
 * piers. BuildBridge writes the same pairs of vertices at each row and joins them to the row
 * before, while the abutments and piers are made of separate flat faces. All of it goes into the
 * mesher's shared vertex and triangle lists. Each triangle takes the current value of owner, by
 * which Keep later picks the sector's share, so owner must be set before faces are added.
 */
namespace Vantor.Bakery.Levels;

// What carries the road over a valley: kerbs and girders along the deck, a wall at either end, and piers between.
public sealed partial class StructureMesher
{
    /// <summary>
    /// Girder and Pier both limit the beam's width by GirderShare, so that the piers stay wide
    /// enough for the beams.
    /// </summary>
    const float ShortestBridge = 2f, GirderShare = 0.6f;

    /// <summary>The point so far out from the road's middle: on the banked surface up to its edge, and level beyond.</summary>
    static Vector3 Level(in Station s, int side, float x, float dy) => Edge(s, side) + Out(s, side) * (x - s.Width(side)) + Vector3.Up * dy;

    void BuildBridge(in StructureSpans.Span span)
    {
        if (span.end - span.start < ShortestBridge) return;
        float girder = MathF.Max(span.girderDepth, 0.3f), girderBottom = style.slabDepth + girder;
        // Depths count down from the road, and the footing reaches at least 0.5 below the girders.
        // With a slab of 0.4 and a girder of 0.3, the girders end at 0.7 and the footing at 1.2 or
        // deeper.
        float footing = MathF.Max(span.depth, girderBottom + 0.5f), previousAlong = 0f;
        int previous = -1, pairs = 0;
        foreach (float along in Rows(span.start, span.end))
        {
            var s = At(along);
            // Taken before the row's vertices are added, as the quads below count from it.
            int row = vertices.Count;
            Kerb(s, Sides.Left);
            Kerb(s, Sides.Right);
            Vector3 left = Level(s, Sides.Left, s.wl + edges.openPad, -style.slabDepth), right = Level(s, Sides.Right, s.wr + edges.openPad, -style.slabDepth);
            Pair(s, Vector3.Down, left, right, 0f, Vector3.Distance(left, right));
            Girder(s, Sides.Left, left, right, girder);
            Girder(s, Sides.Right, left, right, girder);
            // Each row must write the same pairs in the same order, since they are joined by
            // position: six for each kerb, one for the deck's underside and three for each girder,
            // 19 in all.
            pairs = (vertices.Count - row) / 2;
            if (previous >= 0)
            {
                // The middle between the rows decides the owner, so a slice goes to one sector
                // whole.
                owner = (previousAlong + along) / 2f;
                // Steps by two because each pair is a strip of its own; nothing joins one pair to
                // the next, which keeps the edges between them sharp.
                for (int j = 0; j < pairs * 2; j += 2)
                    Quad(Sub.Bridge, previous + j, previous + j + 1, row + j, row + j + 1, vertices[row + j].Normal);
            }
            (previous, previousAlong) = (row, along);
        }
        Abutment(span.start, -1, footing);
        Abutment(span.end, 1, footing);
        // Piers divide the span evenly: three stand at 1/4, 1/2 and 3/4 of it, and none are built
        // for 0.
        for (int j = 1; j <= span.piers; j++) Pier(Maths.Lerp(span.start, span.end, j / (span.piers + 1f)), girderBottom, footing);
    }

    /// <summary>One edge of a strip that runs along the bridge.</summary>
    void Pair(in Station s, Vector3 normal, Vector3 a, Vector3 b, float va, float vb)
    {
        Vert(a, normal, new(s.along, va), default);
        Vert(b, normal, new(s.along, vb), default);
    }

    /// <summary>
    /// A band over the asphalt's edge, which elsewhere crumbles into grass; then the kerb's inner face and top, the outer face down to
    /// the fascia's lower edge, and back up to the deck.
    /// </summary>
    void Kerb(Station s, int side)
    {
        // Raises the band slightly so that it does not lie in the same plane as the asphalt and
        // flicker.
        const float overAsphalt = 0.005f;
        Vector3 outward = Out(s, side);
        float inner = s.Width(side) + edges.openPad, outer = inner + style.curbWidth, rise = style.curbRise, fascia = style.fasciaDepth;
        Vector3 At(float x, float dy) => Level(s, side, x, dy);

        Pair(s, Vector3.Up, At(s.Width(side), overAsphalt), At(inner, overAsphalt), 0f, edges.openPad);
        Pair(s, -outward, At(inner, 0f), At(inner, rise), 0f, rise);
        Pair(s, Vector3.Up, At(inner, rise), At(outer, rise), 0f, style.curbWidth);
        Pair(s, outward, At(outer, rise), At(outer, -fascia), rise, rise + fascia);
        Pair(s, Vector3.Down, At(outer, -fascia), At(inner, -fascia), 0f, style.curbWidth);
        Pair(s, -outward, At(inner, -fascia), At(inner, -style.slabDepth), 0f, fascia - style.slabDepth);
    }

    /// <summary>A beam under the middle of one lane, hung from the deck's underside.</summary>
    void Girder(in Station s, int side, Vector3 deckLeft, Vector3 deckRight, float depth)
    {
        // Both middle and half carry the sign of the side, so outer is the face further from the
        // road's middle. For a lane 4 wide and a girder 1 wide, the beam runs from 1.5 to 2.5 out.
        float width = MathF.Min(style.girderWidth, GirderShare * s.Width(side)), middle = s.Width(side) * side / 2f, half = width / 2f * side;
        // These must match the places of the two deck corners that BuildBridge passes in, or the
        // beam's top would leave the underside of a banked deck.
        float from = -(s.wl + edges.openPad), to = s.wr + edges.openPad;
        Vector3 outward = Out(s, side), down = Vector3.Down * depth, outer = Under(s, middle + half), inner = Under(s, middle - half);
        Pair(s, outward, outer, outer + down, 0f, depth);
        Pair(s, Vector3.Down, outer + down, inner + down, 0f, width);
        Pair(s, -outward, inner + down, inner, depth, 0f);

        Vector3 Under(in Station at, float x) =>
            (at.center + at.across * x).WithY(Maths.Lerp(deckLeft.Y, deckRight.Y, Maths.InverseLerp(from, to, x)));
    }

    void Wall(Vector3 a, Vector3 b, float bottom, float topA, float topB, float u, Vector3 normal)
    {
        // Measured in plan, so a sloping top does not stretch the texture; v counts up from the
        // wall's bottom.
        float length = Vector3.Distance(a.Flat, b.Flat);
        Face4(Sub.Bridge, normal, new(a.WithY(bottom), new(u, 0f)), new(b.WithY(bottom), new(u + length, 0f)),
            new(b.WithY(topB), new(u + length, topB - bottom)), new(a.WithY(topA), new(u, topA - bottom)));
    }

    /// <param name="dir">-1 at the bridge's start and 1 at its end.</param>
    void Abutment(float along, int dir, float depth)
    {
        // The wall stops a little below the road so that it does not show through the surface, and
        // reaches a little past the kerb's outer face.
        const float underRoad = 0.03f, besideKerb = 0.2f;
        owner = along;
        var s = At(along);
        // Points off the bridge at either end, against the road's direction at the start and along
        // it at the end.
        Vector3 away = s.forward * dir, thick = away.Flat * style.abutmentThickness, across = Flat(s.across);
        float reach = edges.openPad + style.curbWidth + besideKerb, bottom = s.center.Y - depth;
        Vector3 left = Level(s, Sides.Left, s.wl + reach, style.curbRise), right = Level(s, Sides.Right, s.wr + reach, style.curbRise);
        Vector3 roadLeft = Edge(s, Sides.Left), roadRight = Edge(s, Sides.Right);
        float topLeft = roadLeft.Y - underRoad, topRight = roadRight.Y - underRoad;

        // The first face looks under the bridge, and the second, moved by the wall's thickness,
        // looks the other way.
        foreach (var (shift, normal) in (ReadOnlySpan<(Vector3, Vector3)>)[(default, -away), (thick, away)])
        {
            // Where the second and third walls begin in the texture, so that it runs on across all
            // three.
            float u1 = Vector3.Distance(left.Flat, roadLeft.Flat), u2 = u1 + Vector3.Distance(roadLeft.Flat, roadRight.Flat);
            Wall(left + shift, roadLeft + shift, bottom, topLeft, topLeft, 0f, normal);
            Wall(roadLeft + shift, roadRight + shift, bottom, topLeft, topRight, u1, normal);
            Wall(roadRight + shift, right + shift, bottom, topRight, topRight, u2, normal);
        }
        // The two ends rise to the kerb's top, higher than the long faces, because the shoulder
        // blocks fill the difference.
        Wall(left, left + thick, bottom, left.Y, left.Y, 0f, -across);
        Wall(right, right + thick, bottom, right.Y, right.Y, 0f, across);
        Shoulder(Level(s, Sides.Left, s.wl + edges.openPad, 0f), left, topLeft);
        Shoulder(Level(s, Sides.Right, s.wr + edges.openPad, 0f), right, topRight);

        // The block on top of the wall, beside the road.
        void Shoulder(Vector3 kerb, Vector3 corner, float low)
        {
            Vector3 inner = kerb.WithY(corner.Y);
            Face4(Sub.Bridge, Vector3.Up, new(inner, new(0f, 0f)), new(corner, new(1f, 0f)), new(corner + thick, new(1f, style.abutmentThickness)),
                new(inner + thick, new(0f, style.abutmentThickness)));
            Wall(inner, corner, low, corner.Y, corner.Y, 0f, -away);
            Wall(inner + thick, corner + thick, low, corner.Y, corner.Y, 0f, away);
        }
    }

    void Pier(float along, float girderBottom, float depth)
    {
        const float besideGirder = 0.15f, intoGirder = 0.05f;
        owner = along;
        var s = At(along);
        // Reaches past the girder's outer face: for a lane 4 wide and a girder 1 wide, 2 + 0.5 +
        // 0.15 = 2.65, with the girder ending at 2.5.
        float Reach(float width) => width / 2f + MathF.Min(style.girderWidth, GirderShare * width) / 2f + besideGirder;

        Vector3 across = Flat(s.across), half = s.forward * (style.pierThickness / 2f);
        Vector3 left = s.center - across * Reach(s.wl), right = s.center + across * Reach(s.wr);
        Vector3[] corners = [left - half, right - half, right + half, left + half];
        // The top ends slightly inside the girders, so no gap shows there; only the four sides are
        // built.
        float top = s.center.Y - girderBottom + intoGirder, bottom = s.center.Y - depth;
        for (int k = 0; k < 4; k++)
        {
            // The cross product may point into the pier, depending on which way round the corners
            // run, so it is turned away from the centre below.
            Vector3 a = corners[k], b = corners[(k + 1) % 4], normal = Vector3.Cross(Vector3.Up, b - a).Normalized();
            Wall(a, b, bottom, top, top, 0f, Vector3.Dot(normal, (a + b) / 2f - s.center) < 0f ? -normal : normal);
        }
    }
}
