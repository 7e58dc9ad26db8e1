/*
 * Turns the road's samples into cross-sections and gives one for any distance. Gather fills the
 * shared station list for a stretch, making each entry with StationOn; At blends between two
 * neighbours in that list, and Rows takes from it the distances at which a sweep needs a row.
 * Gather must therefore have succeeded before At is called, and each new call replaces the
 * stretch.
 */
namespace Vantor.Bakery.Levels;

// The road as structures see it: cross-sections at the road's samples, and blended ones between them.
public sealed partial class StructureMesher
{
    /// <summary>One cross-section of the road. Along distances keep rising over the seam of a loop.</summary>
    public struct Station
    {
        public Vector3 center, forward, right, across, normal;
        public float along;
        public float wl, wr;            // half widths
        public float wallL, wallR;      // heights of the retaining walls
        public float edgeL, edgeR;      // where the roadside ends
        public float ribL, ribR;        // where its first forest ribbon stands
        public float dropL, dropR;      // below a guard rail

        public readonly float Width(int side) => side < 0 ? wl : wr;
        public readonly float Wall(int side) => side < 0 ? wallL : wallR;
        public readonly float EdgeOut(int side) => side < 0 ? edgeL : edgeR;
        public readonly float Ribbon(int side) => side < 0 ? ribL : ribR;
    }

    /// <summary>
    /// Kept in order of along, on which the search in At relies.
    /// </summary>
    readonly List<Station> stations = [];

    float GutterRun => edges.GutterRun;

    static Vector3 Flat(Vector3 v) => v.Flat.NormalizedOr(Vector3.Right);

    static Vector3 Edge(in Station s, int side) => s.center + s.across * (side * s.Width(side));

    /// <summary>The level direction away from the road.</summary>
    static Vector3 Out(in Station s, int side) => Flat(s.across) * side;

    /// <summary>Collects the stations that cover a stretch of road; an open road may end within it.</summary>
    bool Gather(float a0, float a1)
    {
        stations.Clear();
        int n = g.SampleCount;
        if (n < 2 || n != ctx.along.Length) return false;

        bool loop = g.Loop && ctx.total > 0f;
        // On a loop the start is wrapped into one lap, and the laps taken off are added back to
        // each station. With a total of 1000 and a0 = -30, from is 970 and lapOffset -1000, so a
        // sample at 970 is stored at -30.
        float from = loop ? Maths.Repeat(a0, ctx.total) : Maths.Clamp(a0, 0f, ctx.along[^1]), lapOffset = loop ? a0 - from : 0f;
        int at = StationRun.IndexAt(ctx.along, from);
        // The count ends the walk after little more than one lap, however far away a1 lies.
        for (int left = n + 2; left > 0; left--)
        {
            float along = ctx.along[at] + lapOffset;
            // Samples that coincide at the seam would otherwise leave At an interval of no length
            // to blend over.
            if (stations.Count > 0) along = MathF.Max(along, stations[^1].along + 0.0001f);
            stations.Add(StationOn(at, along));
            // Tested after adding, so the last station reaches a1 or lies beyond it.
            if (along >= a1) break;

            if (++at < n) continue;
            if (!loop) break;
            at = 0;
            lapOffset += ctx.total;
        }
        return stations.Count > 1;
    }

    Station StationOn(int sample, float along)
    {
        ref readonly RoadSample s = ref g.Sample(sample);
        return new Station
        {
            center = s.position,
            forward = s.forward,
            right = s.right,
            across = RoadFrame.Across(s),
            normal = RoadFrame.Normal(s),
            along = along,
            wl = s.widthLeft,
            wr = s.widthRight,
            wallL = WallHeight(s.wallLeft, Sides.Left, along),
            wallR = WallHeight(s.wallRight, Sides.Right, along),
            edgeL = g.Edge(sample, Sides.Left),
            edgeR = g.Edge(sample, Sides.Right),
            ribL = g.RibbonLateral(sample, Sides.Left, 1),
            ribR = g.RibbonLateral(sample, Sides.Right, 1),
            dropL = s.edgeLeft == (int)EdgeKind.Rail ? edges.SupportHeightOr(s.dropLeft) : 0f,
            dropR = s.edgeRight == (int)EdgeKind.Rail ? edges.SupportHeightOr(s.dropRight) : 0f,
        };
    }

    float WallHeight(float authored, int side, float along) =>
        MathF.Max(edges.WallHeightOr(authored), StructureSpans.MinWall(side, along));

    Station At(float along)
    {
        // Outside the gathered stretch the end station comes back as it is, with its own along and
        // not the one asked for.
        if (along <= stations[0].along) return stations[0];
        if (along >= stations[^1].along) return stations[^1];

        int low = 0, high = stations.Count - 1;
        // Keeps low at or before the distance and high after it. With stations at 0, 10, 20 and
        // 30, a distance of 17 ends between 10 and 20, and t is 0.7.
        while (high - low > 1)
        {
            int middle = (low + high) / 2;
            if (stations[middle].along <= along) low = middle;
            else high = middle;
        }
        Station a = stations[low], b = stations[high];
        float t = Maths.InverseLerp(a.along, b.along, along);
        // Blended directions come out shorter and are normalized again. Drops take the larger
        // value, so the depth is not understated where a rail begins or ends.
        return new Station
        {
            center = Vector3.Lerp(a.center, b.center, t),
            forward = Vector3.Lerp(a.forward, b.forward, t).Normalized(),
            right = Vector3.Lerp(a.right, b.right, t).Normalized(),
            across = RoadFrame.LerpAcross(a.across, b.across, t),
            normal = Vector3.Lerp(a.normal, b.normal, t).Normalized(),
            along = along,
            wl = Maths.Lerp(a.wl, b.wl, t),
            wr = Maths.Lerp(a.wr, b.wr, t),
            wallL = Maths.Lerp(a.wallL, b.wallL, t),
            wallR = Maths.Lerp(a.wallR, b.wallR, t),
            edgeL = Maths.Lerp(a.edgeL, b.edgeL, t),
            edgeR = Maths.Lerp(a.edgeR, b.edgeR, t),
            ribL = Maths.Lerp(a.ribL, b.ribL, t),
            ribR = Maths.Lerp(a.ribR, b.ribR, t),
            dropL = MathF.Max(a.dropL, b.dropL),
            dropR = MathF.Max(a.dropR, b.dropR),
        };
    }

    /// <summary>Where a sweep over a stretch needs a row: at both ends and at every station between them.</summary>
    List<float> Rows(float a0, float a1)
    {
        // Stations within 5 cm of an end are left out, as they would make slivers of faces.
        const float tooNear = 0.05f;
        return [a0, .. stations.Select(station => station.along).Where(along => along > a0 + tooNear && along < a1 - tooNear), a1];
    }
}
