/*
 * Builds guard rails as a folded beam or as two tubes, together with their ends. BuildRails takes
 * each rail span of a side, sweeps its section along the cuts of the span, adds curls where a beam
 * ends freely, and then calls for posts and delineators. RailEnd is the one place that says how
 * far a rail has sunk or swung out, and the posts use it too. Rows and rings are joined by index
 * arithmetic, so the number and order of vertices that BeamRow, CurlRow and the ring loops append
 * must match what the joins expect.
 */
namespace Vantor.Bakery.Levels;

// Guard rails: the beam or the tubes, and how they end.
public sealed partial class EdgeMesher
{
    const int CurlSteps = 8, RingSides = 6;
    const int CurlRowVertices = 6;

    /// <summary>How far a rail has sunk and swung outward on the way to its end.</summary>
    readonly record struct RailOffset(float Drop, float Flare);

    void BuildRails(int side)
    {
        foreach (var span in spans.All(EdgeSpans.Cat.Rail, side))
        {
            if (style.shape == RailShape.TwinTube) Tubes(span, side);
            else WBeam(span, side);

            // A curl is a single piece at the span's end, so the run that owns that point builds
            // it whole.
            if (CurlEnd(span, -1) && Owns(span.start)) Curl(span.start, side, -1);
            if (CurlEnd(span, 1) && Owns(span.end)) Curl(span.end, side, 1);
            Posts(span, side);
            Delineators(span, side);
        }
    }

    /// <summary>
    /// A rail that ends in front of a wall swings into it; one that runs into a wall's own end or a cutting is buried; one that ends in
    /// the open is curled or turned down.
    /// </summary>
    RailOffset RailEnd(in EdgeSpans.Span span, int side, float along)
    {
        // 0 along the full rail, rising to 1 at the span's very end.
        float fade = 1 - spans.Weight(span, along);
        if (!EdgeSpans.OpensRail(EdgeSpans.NearEndKind(span, along)))
        {
            float reach = fade > 0 && style.shape == RailShape.WBeam ? WallBehind(side, EdgeSpans.NearEnd(span, along)) : 0;
            // The swing grows with the square, so the beam leaves its line without a kink: for a
            // reach of 0.5, half the fade gives 0.125. Without a wall to hide it, the rail sinks
            // evenly until its top is 5 cm below the road's edge.
            return reach > 0 ? new(0, fade * fade * reach) : new(-fade * (style.BeamTop + 0.05f), 0);
        }
        if (style.shape != RailShape.WBeam || style.railEnd != RailEndStyle.TurnDown) return default;
        // At the end the beam's lower edge lies 2 cm under the level of the road's edge, and the
        // beam has swung out by endFlare.
        return new(-fade * fade * (style.BeamBottom + 0.02f), fade * fade * style.endFlare);
    }

    /// <summary>How far out the whole beam is inside the wall there; 0 without a wall that hides it.</summary>
    float WallBehind(int side, float along) =>
        spans.Find(EdgeSpans.Cat.Wall, side, along, out var wall) && spans.Weight(wall, along) > 0.999f && WallAt(wall, side, along).height > style.BeamTop
            ? style.wallFootSetback + style.wallBatter * style.BeamTop + 0.1f
            : 0;

    /// <param name="dir">-1 for the span's start, +1 for its end.</param>
    static bool EndsFreely(in EdgeSpans.Span span, int dir) =>
        dir < 0 ? !span.openStart && EdgeSpans.OpensRail(span.before) : !span.openEnd && EdgeSpans.OpensRail(span.after);

    bool CurlEnd(in EdgeSpans.Span span, int dir) =>
        style is { shape: RailShape.WBeam, railEnd: RailEndStyle.Curl } && EndsFreely(span, dir);

    /// <summary>The beam's cross-section as (outward, up) points, with normals that face the road.</summary>
    (Vector2 point, Vector2 normal)[] BeamProfile()
    {
        Vector2[] shape = style.beamProfile is { Length: >= 2 } ? style.beamProfile : [new(0, 0), new(1, 0)];
        // In the style a point's X runs up the beam and its Y towards the road; here the first
        // number counts outward, hence the minus sign.
        Vector2[] points = [.. shape.Select(p => new Vector2(-p.Y, style.BeamBottom + p.X * style.beamThickness))];
        // The slope at a point is taken between its two neighbours, which rounds the shading over
        // the folds; the first and last point use the one neighbour they have.
        return [.. points.Select((point, i) => (point, NormalOf(points[Math.Min(i + 1, points.Length - 1)] - points[Math.Max(i - 1, 0)])))];

        // The sign makes the normal face the road whether the profile is listed upward or
        // downward.
        static Vector2 NormalOf(Vector2 tangent) => tangent.Perpendicular.Normalized() * Maths.Sign(tangent.Y);
    }

    void WBeam(in EdgeSpans.Span span, int side)
    {
        var cuts = SpanCuts(span);
        if (cuts.Count == 0) return;
        // A cut where the flattening begins keeps the folds whole up to there; otherwise they
        // would fade over the entire stretch from the cut before.
        if (CurlEnd(span, -1)) AddCut(span.start + style.curlFlatten);
        if (CurlEnd(span, 1)) AddCut(span.end - style.curlFlatten);

        var profile = BeamProfile();
        int previous = -1;
        foreach (float along in cuts)
        {
            var s = At(along);
            int row = BeamRow(s, side, profile, RailEnd(span, side, along), Flatness(span, along));
            if (previous >= 0)
            {
                // A row holds the profile's n vertices, then n and n + 1 for the top and n + 2 and
                // n + 3 for the back. The offsets here depend on that order in BeamRow.
                for (int i = 0; i + 1 < profile.Length; i++) Join(Sub.Rail, previous + i, row + i, -s.Out(side));
                Join(Sub.Rail, previous + profile.Length, row + profile.Length, Vector3.Up);
                Join(Sub.Rail, previous + profile.Length + 2, row + profile.Length + 2, s.Out(side));
            }
            previous = row;
        }

        void AddCut(float along)
        {
            // A cut on or beyond the span's ends would make an empty or reversed strip, so it is
            // dropped; the others go in where the list stays ascending.
            if (along > cuts[0] + Hair && along < cuts[^1] - Hair) cuts.Insert(cuts.FindIndex(cut => cut > along), along);
        }
    }

    /// <summary>Towards a curled end the folds flatten out, so that the beam meets the curl as a sheet.</summary>
    float Flatness(in EdgeSpans.Span span, float along)
    {
        // An end without a curl counts as endlessly far away and gives 0. With a curlFlatten of
        // 0.5, a point 0.1 from a curled end gives 0.8.
        float fromStart = CurlEnd(span, -1) ? along - span.start : float.MaxValue;
        float toCurl = MathF.Min(fromStart, CurlEnd(span, 1) ? span.end - along : float.MaxValue);
        return 1 - Maths.InverseLerp(0, MathF.Max(style.curlFlatten, 0.01f), toCurl);
    }

    /// <summary>The face, then two vertices for the top and two for the back.</summary>
    int BeamRow(in Station s, int side, (Vector2 point, Vector2 normal)[] profile, RailOffset offset, float flatness)
    {
        Vector3 outward = s.Out(side), origin = s.Edge(side) + outward * offset.Flare + Vector3.Up * offset.Drop;
        int first = builder.VertexCount;
        foreach (var (point, normal) in profile)
        {
            // As the folds shrink to the plane of the road's edge, the normals turn straight to
            // the road with them.
            var facing = Vector2.Lerp(normal, Vector2.Left, flatness).Normalized();
            var uv = new Vector2(s.along, (point.Y + offset.Drop) / style.BeamTop);
            Vert(Place(point.X * (1 - flatness), point.Y), outward * facing.X + Vector3.Up * facing.Y, uv);
        }

        // The depth narrows to the curl's sheet thickness, so the two meet without a step.
        float back = Maths.Lerp(style.beamDepth, style.curlSheet, flatness);
        Vert(Place(profile[^1].point.X * (1 - flatness), style.BeamTop), Vector3.Up, new(s.along, 1));
        // The upper back edge needs two vertices, one with the top's normal and one with the
        // back's, to stay sharp.
        Copy(Vert(Place(back, style.BeamTop), Vector3.Up, new(s.along, 1)), outward);
        Vert(Place(back, style.BeamBottom), outward, new(s.along, (style.BeamBottom + offset.Drop) / style.BeamTop));
        return first;

        Vector3 Place(float depth, float height) => origin + outward * depth + Vector3.Up * height;
    }

    /// <summary>The beam runs on in a half circle away from the road, and a little way back behind itself.</summary>
    void Curl(float along, int side, int dir)
    {
        var s = At(along);
        Vector3 outward = s.Out(side), onward = s.forward.Flat.Normalized() * dir;
        // The sheet may not be thicker than the radius, or its inside would pass through the axis.
        float radius = MathF.Max(style.curlRadius, 0.02f), sheet = Maths.Clamp(style.curlSheet, 0.005f, radius);
        // One radius out from the road's edge, so that the half circle starts at the edge itself,
        // where the flattened beam arrives.
        var axis = s.Edge(side) + outward * radius;

        int row = -1;
        for (int step = 0; step <= CurlSteps + 1; step++)
        {
            // Steps 0 to 8 turn by 22.5 degrees each, from facing the road to facing away. The
            // extra step keeps the last angle and only moves back by curlReturn.
            float angle = Math.Min(step, CurlSteps) * Maths.Pi / CurlSteps;
            float straight = step > CurlSteps ? MathF.Max(style.curlReturn, 0) : 0;
            var radial = onward * MathF.Sin(angle) - outward * MathF.Cos(angle);
            // The texture runs on by the length of the arc, so it is not squeezed in the curl.
            row = CurlRow(axis + radial * radius - onward * straight, radial, sheet, along + dir * (radius * angle + straight));
            if (step == 0) continue;

            // Holds only as long as CurlRow appends exactly CurlRowVertices and nothing is added
            // between rows.
            int previous = row - CurlRowVertices;
            Join(Sub.Rail, previous, row, builder.Normals[previous] + radial);
            Join(Sub.Rail, previous + 2, row + 2, -builder.Normals[previous] - radial);
            Join(Sub.Rail, previous + 4, row + 4, Vector3.Up);
        }
        // Closes the sheet's cut edge. The four corners are copied, so that they can face back
        // along the rail and the edge stays sharp.
        Quad(Sub.Rail, Copy(row, -onward), Copy(row + 1, -onward), Copy(row + 2, -onward), Copy(row + 3, -onward), -onward);
    }

    /// <summary>Two vertices each for the outside, the inside and the top.</summary>
    int CurlRow(Vector3 outer, Vector3 radial, float sheet, float u)
    {
        Vector3 inner = outer - radial * sheet, low = Vector3.Up * style.BeamBottom, high = Vector3.Up * style.BeamTop;
        Vector2 uvLow = new(u, style.BeamBottom / style.BeamTop), uvHigh = new(u, 1);
        int first = Vert(outer + low, radial, uvLow);
        Vert(outer + high, radial, uvHigh);
        Vert(inner + low, -radial, uvLow);
        Vert(inner + high, -radial, uvHigh);
        // The upper vertices of outside and inside again, now facing up; they become 4 and 5 of
        // the row, which Curl joins as the top.
        Copy(first + 1, Vector3.Up);
        Copy(first + 3, Vector3.Up);
        return first;
    }

    void Tubes(in EdgeSpans.Span span, int side)
    {
        // Moved in by one radius, so the two tubes together fill the height from BeamBottom to
        // BeamTop.
        Tube(span, side, style.BeamBottom + style.tubeRadius);
        Tube(span, side, style.BeamTop - style.tubeRadius);
    }

    void Tube(in EdgeSpans.Span span, int side, float height)
    {
        var cuts = SpanCuts(span);
        int previous = -1;
        foreach (float along in cuts)
        {
            var s = At(along);
            Vector3 outward = s.Out(side), edge = s.Edge(side);
            // The tube touches the road face of the posts, which stands at postSetback. Only the
            // drop is used, because RailEnd gives a rail of tubes no flare.
            var axis = edge + outward * (style.postSetback - style.tubeRadius) + Vector3.Up * (height + RailEnd(span, side, along).Drop);
            int ring = builder.VertexCount;
            for (int k = 0; k < RingSides; k++)
            {
                var radial = RingDirection(k, outward, Vector3.Up);
                var point = axis + radial * style.tubeRadius;
                Vert(point, radial, new(along * 0.1f, (point.Y - edge.Y) / style.BeamTop));
            }
            if (previous >= 0) JoinRings(previous, ring);
            previous = ring;

            var uv = new Vector2(along * 0.1f, height / style.BeamTop);
            // Compares for equality, so the cuts must contain the span's ends unchanged. An open
            // end gets no cap.
            if (along == span.start && !span.openStart) TubeCap(ring, axis, -s.forward, uv);
            if (along == span.end && !span.openEnd) TubeCap(ring, axis, s.forward, uv);
        }
    }

    /// <summary>
    /// Gives a circle only if the two directions are unit vectors at right angles; k = 0 is the
    /// first, and each step turns 60 degrees towards the second.
    /// </summary>
    static Vector3 RingDirection(int k, Vector3 first, Vector3 quarterOn) =>
        first * MathF.Cos(k * Maths.Tau / RingSides) + quarterOn * MathF.Sin(k * Maths.Tau / RingSides);

    void JoinRings(int previous, int ring)
    {
        for (int k = 0; k < RingSides; k++)
        {
            int next = (k + 1) % RingSides;
            // The two rings must start in the same direction, since vertex k is joined to vertex
            // k. The sum of two neighbouring normals points out through the face between them.
            Quad(Sub.Rail, previous + k, previous + next, ring + k, ring + next, builder.Normals[ring + k] + builder.Normals[ring + next]);
        }
    }

    void TubeCap(int ring, Vector3 axis, Vector3 normal, Vector2 uv)
    {
        int centre = Vert(axis, normal, uv);
        // The ring is copied right behind the centre, where Fan looks for it, and with the cap's
        // own normal, so that the rim stays sharp.
        for (int k = 0; k < RingSides; k++) Copy(ring + k, normal);
        Fan(Sub.Rail, centre, normal);
    }

    /// <summary>Fills the ring whose vertices follow its centre's.</summary>
    void Fan(Sub sub, int centre, Vector3 facing)
    {
        // The remainder closes the ring: the last triangle uses centre + 6 and centre + 1.
        for (int k = 0; k < RingSides; k++) Tri(sub, centre, centre + 1 + k, centre + 1 + (k + 1) % RingSides, facing);
    }
}
