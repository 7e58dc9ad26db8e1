namespace Vantor.Bakery.Levels;

public sealed partial class RoadSurfaceMesher
{
    /// <summary>Metres of road taken in beyond each end of the sector, for whatever straddles its seams.</summary>
    public const float Reach = 14f;

    /// <summary>A cross-section of the road as the asphalt and the paint see it.</summary>
    public struct Station
    {
        public Vector3 center, across, normal;
        public float left, right;
        public float laneL, laneR;
        public float wear, patches;     // factors
        public int centerLine;
        public float along;
        public float mask;              // 1 in a corner
        public int kindL, kindR;
        public float apronL, apronR;
    }

    /// <summary>Degrees that the drawn road may turn at once; more would show as corners in its lines.</summary>
    const float MostTurn = 1.5f;

    readonly List<Station> Stations = new(256);

    /// <summary>Where the asphalt and its paint fold: at every station, and between them in bends.</summary>
    readonly List<float> Folds = new(512);
    int own0, own1;
    float sectorStart, sectorEnd;

    public static Vector3 Surface(in Station s, float x) => s.center + s.across * x;

    public static Vector3 EdgeOf(in Station s, int side) => Surface(s, side < 0 ? -s.left : s.right);

    /// <summary>The middle of a side's edge line.</summary>
    float OuterX(in Station s, int side) => side < 0 ? style.outerLineInset - s.left : s.right - style.outerLineInset;

    void GatherStations(LevelGeometry g, int first, int count)
    {
        int behind = Math.Min(g.SamplesWithin(first, -1, Reach), g.SampleCount / 2);
        int ahead = Math.Min(g.SamplesWithin(g.Wrap(first + count - 1), 1, Reach), g.SampleCount / 2);
        for (int i = first - behind; i < first + count + ahead; i++)
        {
            // Stations beyond the seam of a loop belong to the lap before or after.
            float along = ctx.along[g.Wrap(i)] + MathF.Floor((float)i / g.SampleCount) * ctx.total;
            if (Stations.Count > 0 && along <= Stations[^1].along) along = MathF.BitIncrement(Stations[^1].along + 0.0001f);
            Stations.Add(StationOf(g.Sample(g.Wrap(i)), along));
            AddFolds();
        }
        (own0, own1) = (behind, behind + count - 1);
        (sectorStart, sectorEnd) = (Stations[own0].along, Stations[own1].along);
    }

    void AddFolds()
    {
        Station after = Stations[^1], before = Stations.Count > 1 ? Stations[^2] : after;
        float turn = float.RadiansToDegrees(MathF.Abs(RoadFrame.Turn(Flat(before.across), Flat(after.across))));
        int steps = Maths.CeilToInt(turn / MostTurn);
        for (int i = 1; i < steps; i++) Folds.Add(Maths.Lerp(before.along, after.along, (float)i / steps));
        Folds.Add(after.along);
    }

    Station StationOf(in RoadSample sample, float along) => new()
    {
        center = sample.position,
        across = RoadFrame.Across(sample),
        normal = RoadFrame.Normal(sample),
        left = sample.widthLeft,
        right = sample.widthRight,
        laneL = style.LaneWeight(sample.widthLeft, sample.laneLeft),
        laneR = style.LaneWeight(sample.widthRight, sample.laneRight),
        wear = MathF.Max(0f, 1f + sample.paintWear),
        patches = MathF.Max(0f, 1f + sample.patches),
        centerLine = sample.centerLine,
        along = along,
        mask = ctx.CornerMask(along, style.centerCornerBlend),
        kindL = sample.edgeLeft,
        kindR = sample.edgeRight,
        apronL = sample.apronLeft,
        apronR = sample.apronRight,
    };

    /// <summary>The road between its stations; edge kinds and aprons are not carried there.</summary>
    public Station At(float along)
    {
        if (along <= Stations[0].along) return Stations[0];
        if (along >= Stations[^1].along) return Stations[^1];

        var (a, b, f) = Around(along);
        Vector3 across = RoadFrame.LerpAcross(a.across, b.across, f);
        return new Station
        {
            center = Vector3.Lerp(a.center, b.center, f) + across * Bow(a, b, f),
            across = across,
            normal = Vector3.Lerp(a.normal, b.normal, f).Normalized(),
            left = Maths.Lerp(a.left, b.left, f),
            right = Maths.Lerp(a.right, b.right, f),
            laneL = Maths.Lerp(a.laneL, b.laneL, f),
            laneR = Maths.Lerp(a.laneR, b.laneR, f),
            wear = Maths.Lerp(a.wear, b.wear, f),
            patches = Maths.Lerp(a.patches, b.patches, f),
            mask = Maths.Lerp(a.mask, b.mask, f),
            centerLine = a.centerLine,
            along = along,
        };
    }

    /// <summary>How far to the right of the straight line between two stations the road runs there.</summary>
    static float Bow(in Station a, in Station b, float f)
    {
        Vector2 onward = (b.center - a.center).XZ;
        return f * (1f - f) * (f * Vector2.Dot(onward, b.across.XZ) - (1f - f) * Vector2.Dot(onward, a.across.XZ));
    }

    /// <summary>A point of the asphalt's edge as it is meshed: on the straight line between two stations.</summary>
    public Vector3 MainEdge(int side, float a)
    {
        var (before, after, f) = Around(a);
        return Vector3.Lerp(EdgeOf(before, side), EdgeOf(after, side), f);
    }

    (Station before, Station after, float share) Around(float along)
    {
        int low = 0, high = Stations.Count - 1;
        while (high - low >= 2)
        {
            int middle = (low + high) / 2;
            (low, high) = along >= Stations[middle].along ? (middle, high) : (low, middle);
        }
        return (Stations[low], Stations[high], Maths.InverseLerp(Stations[low].along, Stations[high].along, along));
    }
}
