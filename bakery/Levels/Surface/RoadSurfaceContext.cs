namespace Vantor.Bakery.Levels;

/// <summary>A bend of the road. Its four modes are 0 (by severity), 1 (on) or 2 (off).</summary>
public struct RoadCorner
{
    /// <summary>Along distances; the exit is the smaller one when the corner runs over the seam of a loop.</summary>
    public float entry, exit;
    public float severity;          // 0..1
    public int turn;                // +1 to the right
    public float approachGrade;     // positive when the road climbs into the corner
    public int antiSkid, decelBars, guides, dots;
}

/// <summary>The road's shape along its length, shared by all meshers: each sample's distance and curvature, and the corners.</summary>
public sealed class RoadSurfaceContext
{
    public const int ModeOn = 1, ModeOff = 2;

    public float[] along = [];
    public float total;
    public bool loop;
    public List<RoadCorner> corners = [];
    public float peakCurvature;

    /// <summary>Radians a metre, positive to the right.</summary>
    public float[] curvature = [], smooth = [];

    public static float Step(LevelGeometry g, int a, int b) => g.Step(a, b);

    /// <summary>One sample that says off switches a corner's marking off; else one that says on switches it on.</summary>
    public static int Mode(int current, int sample) =>
        current == ModeOff || sample == ModeOff ? ModeOff : current == ModeOn || sample == ModeOn ? ModeOn : 0;

    /// <summary>Mean rise over run of the road behind a sample.</summary>
    public static float Grade(LevelGeometry g, int at, float back)
    {
        int from = at;
        float run = 0f;
        for (int left = g.SamplesWithin(at, -1, back); left > 0; left--)
        {
            run += g.Step(from, g.Wrap(from - 1));
            from = g.Wrap(from - 1);
        }
        return run <= 1f ? 0f : (g.Sample(at).position.Y - g.Sample(from).position.Y) / run;
    }

    public void Build(LevelGeometry g, RoadStyle style, IReadOnlyList<SectorBuild> sectors)
    {
        if (along.Length != g.SampleCount)
            (along, curvature, smooth) = (new float[g.SampleCount], new float[g.SampleCount], new float[g.SampleCount]);
        loop = g.Loop;
        for (int s = 0; s < Math.Min(g.Sectors.Count, sectors.Count); s++) SpreadSector(g, s, sectors[s]);
        for (int i = 0; i < along.Length; i++) curvature[i] = CurvatureAt(g, i);
        for (int i = 0; i < along.Length; i++) smooth[i] = SmoothedAt(g, i, style.curvatureSmoothing);
        peakCurvature = smooth.Select(MathF.Abs).DefaultIfEmpty().Max();
        FindCorners(g, style);
    }

    /// <summary>From a to b, the short way round on a loop.</summary>
    public float Delta(float a, float b)
    {
        if (!loop || total <= 0f) return b - a;
        float shifted = b - a + total / 2f;
        return Math.Clamp(shifted - total * MathF.Floor(shifted / total), 0f, total) - total / 2f;
    }

    /// <summary>1 inside a corner, falling to 0 over a blend length before and after it.</summary>
    public float CornerMask(float at, float blend)
    {
        float mask = 0f;
        foreach (RoadCorner corner in corners)
        {
            if (Delta(corner.entry, corner.exit) < 0f) continue;
            float inside = MathF.Min(Delta(corner.entry, at), Delta(at, corner.exit));
            mask = MathF.Max(mask, Math.Clamp((inside + blend) / MathF.Max(0.01f, blend), 0f, 1f));
        }
        return mask;
    }

    /// <summary>Stretches a sector's plan length over its recorded range, so that an edit leaves other sectors' distances alone.</summary>
    void SpreadSector(LevelGeometry g, int sector, SectorBuild record)
    {
        g.SectorSamples(sector, out int first, out int count);
        float planLength = 0f;
        for (int k = 1; k < count; k++) planLength += g.Step(g.Wrap(first + k - 1), g.Wrap(first + k));
        float scale = planLength > 0.0001f ? (record.alongEnd - record.alongStart) / planLength : 1f;

        bool last = sector == g.Sectors.Count - 1;
        float at = record.alongStart;
        for (int k = 0; k < (last && !loop ? count : count - 1); k++)
        {
            along[first + k] = at;
            at += scale * g.Step(first + k, g.Wrap(first + k + 1));
        }
        if (last) total = record.alongEnd;
    }

    static float CurvatureAt(LevelGeometry g, int i)
    {
        int before = g.Wrap(i - 1), after = g.Wrap(i + 1);
        if (before == i || after == i) return 0f;
        return RoadFrame.Turn(g.Sample(before).forward, g.Sample(after).forward) / MathF.Max(0.01f, g.Step(before, i) + g.Step(i, after));
    }

    float SmoothedAt(LevelGeometry g, int i, float window)
    {
        float sum = curvature[i] * window, weights = window;
        foreach (int direction in Sides.Both)
        {
            float walked = 0f;
            for (int at = i, left = Math.Min(g.SamplesWithin(i, direction, window), g.SampleCount - 1); left > 0; left--)
            {
                int next = g.Wrap(at + direction);
                walked += g.Step(at, next);
                float weight = MathF.Max(0f, window - walked);
                sum += curvature[next] * weight;
                weights += weight;
                at = next;
            }
        }
        return weights > 0f ? sum / weights : 0f;
    }

    void FindCorners(LevelGeometry g, RoadStyle style)
    {
        corners.Clear();
        int Bend(int i) => MathF.Abs(smooth[i % smooth.Length]) <= style.cornerCurvature ? 0 : MathF.Sign(smooth[i % smooth.Length]);

        // Starting on a straight keeps a corner over the seam in one piece.
        int start = loop ? Array.FindIndex(smooth, value => MathF.Abs(value) <= style.cornerCurvature) : 0;
        if (start < 0) return;
        for (int i = start, end = start + smooth.Length; i < end;)
        {
            int count = 1;
            while (i + count < end && Bend(i + count) == Bend(i)) count++;
            if (Bend(i) != 0) AddCorner(g, style, i % smooth.Length, count);
            i += count;
        }
    }

    void AddCorner(LevelGeometry g, RoadStyle style, int first, int count)
    {
        var corner = new RoadCorner { entry = along[first], turn = MathF.Sign(smooth[first]) };
        float turned = 0f;
        for (int k = 0; k < count; k++)
        {
            int i = g.Wrap(first + k);
            ref readonly RoadSample sample = ref g.Sample(i);
            if (g.Next(i) >= 0) turned += MathF.Abs(smooth[i]) * g.Step(i, g.Next(i));
            corner.exit = along[i];
            corner.severity = MathF.Max(corner.severity, style.Severity(smooth[i]));
            corner.antiSkid = Mode(corner.antiSkid, sample.antiSkid);
            corner.decelBars = Mode(corner.decelBars, sample.decelBars);
            corner.guides = Mode(corner.guides, sample.guides);
            corner.dots = Mode(corner.dots, sample.approachDots);
        }
        if (float.RadiansToDegrees(turned) < style.cornerMinTurn) return;
        corners.Add(corner with { approachGrade = Grade(g, first, style.antiSkidLeadIn) });
    }
}
