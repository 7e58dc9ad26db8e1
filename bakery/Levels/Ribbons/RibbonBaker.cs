using Vantor.Environment;

namespace Vantor.Bakery.Levels;

/// <summary>Plans the ribbons' texture so that it runs on without a seam from sector to sector, kept or rebuilt.</summary>
public static class RibbonBaker
{
    /// <summary>For each layer of a sector: where its texture starts, and how many repeats it advances a metre.</summary>
    public readonly record struct Plan(int sector, float[] uStart, float[] uScale);

    /// <summary>One plan for each sector that is flagged for baking.</summary>
    public static List<Plan> PlanSide(LevelGeometry g, RibbonStyle style, IReadOnlyList<SectorBuild> sectors, bool[] bake, int side)
    {
        List<Plan> plans = [];
        int n = sectors.Count, firstKept = Array.IndexOf(bake, false);

        // Starting at a kept sector leaves a run over the seam of a loop in one piece.
        int start = g.Loop ? Math.Max(firstKept, 0) : 0;
        for (int s = start; s < start + n; s++)
        {
            int length = 0;
            while (s + length < start + n && bake[(s + length) % n]) length++;
            if (length > 0) plans.AddRange(PlanRun(g, style, sectors, s % n, length, firstKept < 0, side, g.Settings.ribbonLayers));
            s += length;
        }
        return plans;
    }

    public static List<Plan> PlanRun(LevelGeometry g, RibbonStyle style, IReadOnlyList<SectorBuild> sectors, int s0, int len, bool all,
        int side, int layers)
    {
        RibbonBake Neighbour(int s) =>
            all || (!g.Loop && (s < 0 || s >= sectors.Count)) ? null : sectors[Maths.Wrap(s, sectors.Count)].Ribbon(side);
        float? Kept(RibbonBake bake, float[] values, int k) => bake is { baked: true } && values.Length == layers ? values[k] : null;

        RibbonBake before = Neighbour(s0 - 1), after = Neighbour(s0 + len);
        List<Plan> plans = [.. Enumerable.Range(s0, len).Select(s => new Plan(s % sectors.Count, new float[layers], new float[layers]))];
        for (int k = 0; k < layers; k++)
        {
            float[] lengths = [.. plans.Select(plan => RibbonMesher.LayerLength(g, style, plan.sector, side, k + 1))];
            float u = Kept(before, before?.uEnd, k) ?? 0f;
            float? target = all && g.Loop ? u : Kept(after, after?.uStart, k);
            float scale = ScaleToMeet(u, target, lengths.Sum(), MathF.Max(1f, style.tileMeters));
            for (int w = 0; w < len; w++)
            {
                (plans[w].uStart[k], plans[w].uScale[k]) = (u, scale);
                u += scale * lengths[w];
            }
        }
        return plans;
    }

    /// <summary>The scale nearest to the wanted one that ends a whole number of repeats from the target.</summary>
    static float ScaleToMeet(float start, float? target, float length, float tile)
    {
        if (target is not { } meet || length <= 0.001f) return 1f / tile;
        float end = meet + MathF.Round(start + length / tile - meet);
        return (end > start ? end - start : end + 1f - start) / length;
    }
}
