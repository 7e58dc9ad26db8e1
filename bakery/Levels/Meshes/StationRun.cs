namespace Vantor.Bakery.Levels;

/// <summary>
/// The road samples of a sector and of some road before and after it, with along distances that keep rising across the
/// lap seam. Neighbouring sectors see the same overlap, which is why their meshes meet.
/// </summary>
sealed class StationRun
{
    const float LeastStep = 0.0001f;

    public readonly int[] Samples;
    public readonly float[] Along;

    /// <summary>Where the sector's own samples begin and end within the run.</summary>
    public readonly int OwnFirst, OwnLast;

    readonly LevelGeometry g;
    readonly RoadSurfaceContext ctx;

    public StationRun(LevelGeometry geometry, RoadSurfaceContext context, int first, int count, float reachBack, float reachAhead)
    {
        (g, ctx) = (geometry, context);
        OwnFirst = Math.Min(g.SamplesWithin(first, -1, reachBack), g.SampleCount / 2);
        OwnLast = OwnFirst + count - 1;
        int total = OwnLast + 1 + Math.Min(g.SamplesWithin(g.Wrap(first + count - 1), 1, reachAhead), g.SampleCount / 2);
        Samples = [.. Enumerable.Range(first - OwnFirst, total).Select(g.Wrap)];

        Along = new float[total];
        float lapOffset = ctx.along[Samples[0]] > ctx.along[Samples[OwnFirst]] ? -ctx.total : 0;
        Along[0] = lapOffset + ctx.along[Samples[0]];
        for (int i = 1; i < total; i++)
        {
            if (lapOffset + ctx.along[Samples[i]] < Along[i - 1] - ctx.total / 2) lapOffset += ctx.total;
            float along = lapOffset + ctx.along[Samples[i]];
            Along[i] = along > Along[i - 1] ? along : MathF.Max(Along[i - 1] + LeastStep, MathF.BitIncrement(Along[i - 1]));
        }
    }

    public float Start => Along[OwnFirst];
    public float End => Along[OwnLast];

    /// <summary>Whether the geometry has a road and the context was made for it.</summary>
    public static bool Ready(LevelGeometry g, RoadSurfaceContext ctx) => g?.SampleCount > 1 && g.SampleCount == ctx?.along.Length;

    /// <summary>The last entry of an ascending table that is not beyond the distance; 0 before the table.</summary>
    public static int IndexAt(float[] table, float along)
    {
        int found = Array.BinarySearch(table, along);
        return found >= 0 ? found : Math.Max(~found - 1, 0);
    }

    /// <summary>The two road samples around a distance, which may lie on any lap, and the share of the way between them.</summary>
    public static (int from, int to, float share) Locate(LevelGeometry g, RoadSurfaceContext ctx, float along)
    {
        along = g.Loop && ctx.total > 0 ? Maths.Repeat(along, ctx.total) : Maths.Clamp(along, 0, ctx.along[^1]);
        int from = IndexAt(ctx.along, along), to = g.Next(from);
        if (to < 0) return (from, from, 0);

        float end = to > from ? ctx.along[to] : ctx.along[to] + ctx.total;
        return (from, to, Maths.InverseLerp(ctx.along[from], end, along));
    }

    /// <summary>The station at or before a distance and the share of the way to the next; the share is 0 beyond both ends.</summary>
    public (int index, float share) Locate(float along)
    {
        int index = IndexAt(Along, along);
        return (index, index + 1 < Along.Length ? Maths.InverseLerp(Along[index], Along[index + 1], along) : 0);
    }

    /// <summary>Plans the rails, walls and gutters of the run, as structures and junctions leave them.</summary>
    public void PlanEdges(EdgeStyle style, EdgeSpans into)
    {
        int[] left = [.. Samples.Select(i => g.Sample(i).Edge(-1))], right = [.. Samples.Select(i => g.Sample(i).Edge(1))];
        int count = StructureSpans.Apply(Samples.Length, Along, left, right, out var spanAlong, out var spanL, out var spanR);
        into.Build(count, spanAlong, spanL, spanR, ctx, style);
    }

    /// <summary>Folds the corners within reach of the sector into a hash.</summary>
    public void MixCorners(ref uint h, float reach)
    {
        foreach (var corner in ctx.corners)
        {
            if (ctx.Delta(End, corner.entry) > reach || ctx.Delta(corner.exit, Start) > reach) continue;
            BuildHash.MixF(ref h, corner.entry, corner.exit, corner.turn, corner.severity);
        }
    }
}
