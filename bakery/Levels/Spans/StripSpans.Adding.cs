/*
 * Builds strips and finds the one nearest to a point. Both ways of adding open a strip, append its
 * sections to the tail of the shared Sections list and close it, and only closing puts it into
 * All. A strip knows its sections just by first index and count, so it must be closed before the
 * next one opens. Control points already in road coordinates are smoothed and cut off at the first
 * section that does not fit, while world points are projected onto the road and go on in a new
 * strip after a gap.
 */
namespace Vantor.Bakery.Levels;

// From an author's few points, or from a line of points in the world, to runs of sections.
public static partial class StripSpans
{
    public const float Step = 1f, BandClear = 1f, PieceLength = 32f, ResolvedSpacing = 2.5f;

    /// <summary>
    /// Chords per interval between two controls: three controls give 1 + 2 * 16 = 33 dense points.
    /// </summary>
    const int DenseSteps = 16;

    public static float Near(float a, float near) => Laps.Near(a, near, Lap);

    /// <summary>
    /// The strip's extent already includes half width and fade, so the margin counts from the faded
    /// rim.
    /// </summary>
    public static bool Reaches(in Strip s, float a0, float a1, float margin)
    {
        var (start, end) = Laps.Beside(s.alongMin, s.alongMax, a0, a1, Lap);
        return start <= a1 + margin && end >= a0 - margin;
    }

    /// <summary>The strip whose edge is nearest to a point, and whether that edge is within reach.</summary>
    public static bool At(int side, float along, float lateral, float reach, out int strip, out float edge, out int kind)
    {
        (strip, edge, kind) = (-1, float.MaxValue, -1);
        for (int i = 0; i < All.Count; i++)
        {
            Strip s = All[i];
            if (s.side != side || !Reaches(s, along, along, reach)) continue;
            // Negative inside the strip, so where strips overlap the one in which the point lies
            // deepest wins; the fade counts as outside.
            float outside = Nearest(s, Near(along, (s.alongMin + s.alongMax) / 2f), lateral, out _, out _);
            if (outside < edge) (strip, edge, kind) = (i, outside, s.kind);
        }
        // The out values still name the nearest strip found when its edge is beyond reach and the
        // result is false.
        return strip >= 0 && edge <= reach;
    }

    /// <summary>Adds a strip through controls of (along, lateral), as far as it stays on the ground; false when nothing is left.</summary>
    public static bool Add(int record, int kind, int side, IReadOnlyList<Vector2> controls, float width, float fade, float mouthFlare,
        float mouthLength, float tipFade, float bed, float sink, IStripRoad road)
    {
        if (controls is not { Count: >= 2 }) return false;
        var (dense, denseLength) = Densify(controls);
        float length = denseLength[^1];
        if (length < 0.5f) return false;

        Strip strip = Open(kind, side) with { record = record, bed = Maths.Clamp01(bed), sink = sink, absolute = false };
        // A length of 2.4 gives sections at 0, 1, 2 and 2.4. The small subtraction stops a
        // rounding excess, as in 3.00005, from adding a section almost on top of the last.
        for (int i = 0, k = 0; i <= Math.Max(Maths.CeilToInt(length / Step - 0.0001f), 1); i++)
        {
            // Distances only grow, so k carries on from the previous section; it stops at the last
            // chord to keep k + 1 valid.
            float d = MathF.Min(length, i * Step);
            while (k < dense.Count - 2 && denseLength[k + 1] < d) k++;
            Vector2 centre = Vector2.Lerp(dense[k], dense[k + 1], Maths.InverseLerp(denseLength[k], denseLength[k + 1], d));
            // Full flare at the first section, easing to none at mouthLength; the threshold avoids
            // dividing by zero.
            float flare = mouthLength > 0.01f ? (1f - Maths.SmoothStep(d / mouthLength)) * mouthFlare : 0f;
            var section = new Section
            {
                along = centre.X,
                lateral = centre.Y,
                tangent = (dense[k + 1] - dense[k]).NormalizedOr(Vector2.UnitX),
                half = width / 2f + MathF.Max(flare, 0f),
                fade = MathF.Max(fade, 0f),
                tip = tipFade > 0.01f ? Maths.SmoothStep((length - d) / tipFade) : 1f,
                distance = d,
                height = float.NaN,
            };
            // The sections before the first misfit are kept, and clipped records the cut. Without
            // a road nothing is checked.
            strip.clipped = road != null && !Fits(section, strip.side, road);
            if (strip.clipped) break;
            Append(ref strip, section);
        }
        return Close(strip) > 0;
    }

    /// <summary>Adds a bed at the heights of its points, in pieces that each stay within one cell of the road; returns how many.</summary>
    public static int AddResolved(IReadOnlyList<Vector3> points, float width, float fade, int kind, IStripRoad road)
    {
        if (points is not { Count: >= 2 } || road == null) return 0;
        int added = 0;
        foreach (var (side, run) in Runs(points, road))
        {
            Strip strip = Open(kind, side);
            for (int i = 0; i < run.Count; i++)
            {
                // Taken across both neighbours, or one at a run's end; a run of one point falls
                // back to the X axis.
                Vector2 direction = run[Math.Min(i + 1, run.Count - 1)].Centre - run[Math.Max(i - 1, 0)].Centre;
                Section section = run[i] with { half = MathF.Max(width / 2f, 0.05f), fade = MathF.Max(fade, 0f), tip = 1f };
                section.tangent = direction.NormalizedOr(Vector2.UnitX);
                if (!Fits(section, side, road))
                {
                    added += Close(strip);
                    strip = Open(kind, side);
                    continue;
                }
                Append(ref strip, section);
                // Going from 31 to 33 along crosses the cell border at 32, so the section at 33
                // ends this piece. A count of two guarantees that run[i - 1] exists.
                if (strip.count < 2 || MathF.Floor(section.along / PieceLength) == MathF.Floor(run[i - 1].along / PieceLength)) continue;
                added += Close(strip with { joinedEnd = true });
                strip = Open(kind, side) with { joinedStart = true };
                // The shared section is stored in both pieces, so its centre and tangent are the
                // same dividing line for Owns on either side.
                Append(ref strip, section);
            }
            added += Close(strip);
        }
        return added;
    }

    /// <summary>The points in road coordinates, split where they leave the road, change its side or jump along it.</summary>
    static List<(int Side, List<Section> Run)> Runs(IReadOnlyList<Vector3> points, IStripRoad road)
    {
        List<(int Side, List<Section> Run)> runs = [];
        bool running = false;
        for (int i = 0; i < points.Count; i++)
        {
            if (!road.Project(points[i], out float along, out int side, out float lateral))
            {
                running = false;
                continue;
            }
            // Even a finished run's last section serves as reference, which keeps successive runs
            // on the same lap.
            Section last = runs.Count > 0 ? runs[^1].Run[^1] : new Section { along = along };
            float step = i > 0 ? Vector2.Distance(points[i - 1].XZ, points[i].XZ) : 0f;
            (along, side) = (Near(along, last.along), side < 0 ? Sides.Left : Sides.Right);
            // Points 2 m apart in plan may lie up to 6 m apart along the road before the run
            // splits.
            bool joins = running && side == runs[^1].Side && MathF.Abs(along - last.along) <= 3f * MathF.Max(step, 0.01f);
            if (!joins) runs.Add((side, []));
            float distance = joins ? last.distance + step : 0f;
            runs[^1].Run.Add(new Section { along = along, lateral = lateral, height = points[i].Y, distance = distance });
            running = true;
        }
        return runs;
    }

    static (List<Vector2> Dense, List<float> Length) Densify(IReadOnlyList<Vector2> c)
    {
        (List<Vector2> dense, List<float> length) = ([c[0]], [0f]);
        for (int i = 0; i + 1 < c.Count; i++)
        {
            for (int j = 1; j <= DenseSteps; j++)
            {
                // The end controls stand in for their missing neighbours. Starting at j = 1 avoids
                // doubling a control, since t = 1 already lands on the next.
                dense.Add(CatmullRom(c[Math.Max(i - 1, 0)], c[i], c[i + 1], c[Math.Min(i + 2, c.Count - 1)], (float)j / DenseSteps));
                length.Add(length[^1] + Vector2.Distance(dense[^2], dense[^1]));
            }
        }
        return (dense, length);
    }

    static Vector2 CatmullRom(Vector2 p0, Vector2 p1, Vector2 p2, Vector2 p3, float t) =>
        0.5f * (2f * p1 + t * (p2 - p0 + t * (2f * p0 - 5f * p1 + 4f * p2 - p3 + t * (3f * (p1 - p2) + p3 - p0))));

    /// <summary>
    /// With lateral 6, half 1 and fade 0.5 the band must end at 8.5 or beyond.
    /// </summary>
    static bool Fits(in Section s, int side, IStripRoad road) => s.lateral + Reach(s) <= road.BandEnd(side, s.along) - BandClear;

    /// <summary>
    /// The inverted extent lets the first appended section set both limits.
    /// </summary>
    static Strip Open(int kind, int side) => new()
    {
        record = -1,
        kind = kind,
        side = side < 0 ? Sides.Left : Sides.Right,
        first = Sections.Count,
        bed = 1f,
        absolute = true,
        alongMin = float.MaxValue,
        alongMax = float.MinValue,
    };

    static void Append(ref Strip strip, in Section section)
    {
        Sections.Add(section);
        strip.count++;
        strip.alongMin = MathF.Min(strip.alongMin, section.along - Reach(section));
        strip.alongMax = MathF.Max(strip.alongMax, section.along + Reach(section));
    }

    /// <summary>1 when the strip is long enough to be kept.</summary>
    static int Close(in Strip strip)
    {
        if (strip.count >= 2)
        {
            All.Add(strip);
            return 1;
        }
        // A single section spans no segment. Removing it is harmless to other strips only while it
        // is the tail of the list.
        Sections.RemoveRange(strip.first, strip.count);
        // The piece before it was closed last, and must become an open end now that nothing
        // continues it.
        if (strip.joinedStart) All[^1] = All[^1] with { joinedEnd = false };
        return 0;
    }
}
