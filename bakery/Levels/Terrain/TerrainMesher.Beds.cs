/*
 * Shapes the ground where strips with a bed cross it, and lines up the terrain's rows and columns
 * with the bed edges. Beds blends a height towards the beds that reach its point, measuring
 * relative ones against GroundBeforeBeds. BedRows gives the distances at which extra rows are
 * wanted, while SnapToBeds moves a row's columns onto the crossings that BedCrossings finds. All
 * this reads the shared StripSpans lists, so they must be filled first.
 */
namespace Vantor.Bakery.Levels;

// The beds that paths and tracks cut into the ground. Points here are (along, lateral), not x and z.
public sealed partial class TerrainMesher
{
    const float BedSpread = 6f;         // a bed's sides reach at most this far beyond its strip
    const float DefaultBatter = 1.5f;
    const float BedEndInset = 0.01f;
    const float BedRowGap = 0.25f;
    const float SquareToRoad = 0.26f;   // the along share of a direction within 15 degrees of square

    /// <summary>
    /// No style, an unknown kind or a batter of zero or less gives the default. The batter is the
    /// sideways run per metre of height difference.
    /// </summary>
    float BatterOf(int kind) => stripStyle?.kinds.ElementAtOrDefault(kind).batter is > 0 and float batter ? batter : DefaultBatter;

    /// <param name="local">The distance on the strip's own lap.</param>
    bool BedNear(in StripSpans.Strip strip, int side, float along, out float local)
    {
        local = Near(along, (strip.alongMin + strip.alongMax) / 2);
        return strip.HasBed && strip.side == side && local >= strip.alongMin - BedSpread && local <= strip.alongMax + BedSpread;
    }

    /// <summary>
    /// Applies no bed, so that Beds measures a strip's centre against uncut ground.
    /// </summary>
    float GroundBeforeBeds(int side, float along, float x)
    {
        var s = At(along);
        var p = SideProfile(s, side);
        return Pads(s, Junctions(s.Plan(side, x), ProfileHeight(p, x), side), side, p, x) + SculptAt(side, along, x, p.seatX, out _);
    }

    float Beds(float height, int side, float along, in Profile p, float x)
    {
        // Nothing at the seat and growing over Shoulder, so a bed can't pull the ground off the
        // seat.
        float ramp = Maths.SmoothStep((x - p.seatX) / Shoulder);
        if (ramp <= 0) return height;

        foreach (var strip in StripSpans.All)
        {
            if (!BedNear(strip, side, along, out float local) || !StripSpans.Owns(strip, local, x)) continue;

            float outside = StripSpans.Nearest(strip, local, x, out int k, out float t);
            StripSpans.Section a = StripSpans.Sections[k], b = StripSpans.Sections[k + 1];
            float fade = Maths.Lerp(a.fade, b.fade, t);
            // Spares far points the costly ground lookup below; reach never exceeds BedSpread, so
            // they would get no weight.
            if (outside > fade + BedSpread) continue;

            var centre = Vector2.Lerp(a.Centre, b.Centre, t);
            // A relative bed moves from the ground here towards that at the strip's centre:
            // heights 5 and 3 with a bed of 0.5 and a sink of 0.2 give 3.8. Adding along - local
            // brings the centre back to the caller's lap.
            float bed = strip.absolute
                ? Maths.Lerp(a.height, b.height, t)
                : Maths.Lerp(height, GroundBeforeBeds(side, along - local + centre.X, centre.Y), strip.bed) - strip.sink;
            // A fade of 0.5 and a bed 2 m lower at a batter of 1.5 reach 3.5 m, and halfway out
            // the weight is 0.5.
            float reach = MathF.Min(fade + MathF.Abs(bed - height) * BatterOf(strip.kind), BedSpread);
            float weight = outside <= 0 ? 1 : reach <= 0.001f ? 0 : 1 - Maths.SmoothStep(outside / reach);
            height = Maths.Lerp(height, bed, weight * ramp * Maths.Lerp(a.tip, b.tip, t));
        }
        return height;
    }

    /// <summary>Rows at the open ends of beds, and at both edges where a bed runs square to the road.</summary>
    List<float> BedRows()
    {
        List<float> rows = [], steepEdges = [];
        foreach (var strip in StripSpans.All.Where(strip => strip.HasBed && strip.count >= 2))
        {
            for (int i = 0; i < strip.count; i++)
            {
                var section = StripSpans.Sections[strip.first + i];
                float along = Near(section.along, SectorMiddle);
                if (along < run.Start - StripSpans.Reach(section) || along > run.End + StripSpans.Reach(section)) continue;

                var direction = section.tangent.Normalized();
                float half = section.half * MathF.Abs(direction.Y);
                float inset = (i == 0 ? BedEndInset : -BedEndInset) * Maths.Sign(direction.X);
                // These are the two corners of the end, moved just inside the strip. A row exactly
                // on the far end would miss the bed, as CrossBedEdge leaves out the upper limit.
                if (strip.EndsOpenAt(i)) rows.AddRange(along - half + inset, along + half + inset);
                // Such edges run nearly parallel to the rows, so moving columns can't follow them.
                // A zero tangent would otherwise pass as square.
                if (direction != Vector2.Zero && MathF.Abs(direction.X) < SquareToRoad) steepEdges.AddRange(along - half, along + half);
            }
        }

        float last = float.MinValue;
        foreach (float edge in steepEdges.Order())
        {
            // Edges at 10, 10.1 and 10.3 leave rows at 10 and 10.3.
            if (edge >= last + BedRowGap) rows.Add(last = edge);
        }
        return rows;
    }

    /// <summary>Moves a row's columns so that both edges of a bed fall on one.</summary>
    void SnapToBeds(Span<float> xs, int side, float along, float end)
    {
        if (StripSpans.All.Count == 0) return;

        float[] crossings = [.. StripSpans.All.SelectMany(strip => BedCrossings(strip, side, along)).Order()];
        if (crossings.Length < 2) return;
        // Just the two crossings nearest the road are used; the row is counted as having dropped
        // the others.
        if (crossings.Length > 2) report.BedDropped++;

        float inner = crossings[0], outer = crossings[1], limit = end - ColumnClear;
        if (outer <= xs[1] + ColumnClear || inner >= limit) return;

        // The inner edge goes to column 3, or column 1 stands in for it when there is no room
        // between. The outer edge takes column 5 unless it lies past the limit.
        int column = inner < xs[1] + ColumnClear ? 1 : 3;
        Spread(xs, 1, column, inner);
        if (outer <= limit)
        {
            Spread(xs, column, 5, outer);
            column = 5;
        }
        Spread(xs, column, Columns - 1, end);
        report.BedClamped += MathF.Max(xs[1] - inner, 0) + MathF.Max(outer - limit, 0);
    }

    /// <summary>The laterals at which the outline of a strip's bed crosses a row.</summary>
    List<float> BedCrossings(StripSpans.Strip strip, int side, float along)
    {
        List<float> crossings = [];
        if (!BedNear(strip, side, along, out float local)) return crossings;

        for (int i = 0; i < strip.count; i++)
        {
            var (left, right) = EdgesOf(i);
            // An open end closes the outline with a line across the strip.
            if (strip.EndsOpenAt(i)) CrossBedEdge(left, right);
            if (i + 1 == strip.count) break;
            CrossBedEdge(left, EdgesOf(i + 1).left);
            CrossBedEdge(right, EdgesOf(i + 1).right);
        }
        return crossings;

        (Vector2 left, Vector2 right) EdgesOf(int i)
        {
            var section = StripSpans.Sections[strip.first + i];
            var across = section.tangent.NormalizedOr(Vector2.UnitX).Perpendicular * section.half;
            return (section.Centre - across, section.Centre + across);
        }

        void CrossBedEdge(Vector2 p, Vector2 q)
        {
            // An edge parallel to the row would divide by almost zero. The half-open range counts
            // a shared corner once: for edges 4-6 and 6-9, a row at 6 meets the second.
            if (MathF.Abs(q.X - p.X) < 0.00001f || local < MathF.Min(p.X, q.X) || local >= MathF.Max(p.X, q.X)) return;
            crossings.Add(Maths.Remap(local, p.X, q.X, p.Y, q.Y));
        }
    }
}
