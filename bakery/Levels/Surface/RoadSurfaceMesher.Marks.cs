namespace Vantor.Bakery.Levels;

public sealed partial class RoadSurfaceMesher
{
    /// <summary>One painted mark of the level; only a belt has an end.</summary>
    public struct MarkSpan
    {
        public RoadMarkKind kind;
        public uint kindHash;

        /// <summary>0 for the whole width of the road.</summary>
        public int side;
        public float along, end;
    }

    /// <summary>Ranges in which crossings break the lines, and the wider ones that they keep free of corner markings.</summary>
    readonly List<Vector2> CrossingGaps = new(4), CrossingClear = new(4);

    /// <summary>The marks of the level being built.</summary>
    public static List<MarkSpan> Marks => LevelScope.State<List<MarkSpan>>();

    public static void Cut(List<Vector2> pieces, List<Vector2> gaps, float margin)
    {
        foreach (Vector2 gap in gaps) Laps.CutOut(pieces, gap.X - margin, gap.Y + margin);
        Laps.SortPieces(pieces);
    }

    public bool InCrossingClear(float a0, float a1) => CrossingClear.Exists(clear => a1 > clear.X && a0 < clear.Y);

    void CutCrossings(List<Vector2> pieces) => Cut(pieces, CrossingGaps, 0f);

    /// <summary>The copy of a distance, on any lap, that lies nearest to this sector.</summary>
    float NearAlong(float a) => Laps.Near(a, (sectorStart + sectorEnd) / 2f, ctx.loop ? ctx.total : 0f);

    void GatherCrossingGaps()
    {
        foreach (MarkSpan mark in Marks)
        {
            if (mark.kind is not { shape: RoadMarkShape.Crossing } kind) continue;
            float stopLines = kind.stopLineDepth > 0f ? kind.stopLineDepth + kind.stopLineBack : 0f;
            AddIfNear(CrossingGaps, NearAlong(mark.along), kind.length / 2f + MathF.Max(kind.cutLines, 0f));
            AddIfNear(CrossingClear, NearAlong(mark.along), kind.length / 2f + stopLines + MathF.Max(kind.cutAids, 0f));
        }
    }

    void AddIfNear(List<Vector2> ranges, float middle, float half)
    {
        if (middle + half < Stations[0].along || middle - half > Stations[^1].along) return;
        ranges.Add(new Vector2(middle - half, middle + half));
    }
}
