namespace Vantor.Bakery.Levels;

/// <summary>Where the forest's edge opens: all layers for water, all but the outermost for side roads.</summary>
public static class RibbonGap
{
    public const float WaterReach = 80f;

    public static bool In(int side, bool outer, Vector2 a, Vector2 b) =>
        (!outer && JunctionSpans.InRibbonGap(side, a, b)) || WaterSpans.Covers(a, b);

    public static uint Hash(LevelGeometry g, int sector, int side)
    {
        uint h = JunctionSpans.RibbonGapHash(g, sector, side);
        if (WaterSpans.All.Count == 0) return h;

        g.SectorSamples(sector, out int first, out int count);
        Bounds near = Bounds.Around([.. Enumerable.Range(first, count).Select(i => g.Sample(g.Wrap(i)).position)]).Grown(WaterReach);
        return WaterSpans.GapHash(h, near.Min.XZ, near.Max.XZ);
    }
}
