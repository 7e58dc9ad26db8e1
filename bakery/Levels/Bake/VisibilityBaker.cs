/*
 * Bakes a table of bits, one row per road segment and one bit per target, that tells what can be
 * seen from where. The constructor lays out walls, their grid and the targets; SeeFromEveryCell
 * then casts fans of rays from the borders between segments, in parallel, and joins the rows of
 * each segment's two borders. Walls are seen when a ray stops at them, the other targets when one
 * of their points lies within what the rays reached. Wall numbers and target numbers are positions
 * in their arrays, so the order of both matters.
 */
using System.Diagnostics;
using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Works out which sectors can be seen from each segment of the road. It looks in plan only: the forest edge on either
/// side and the walls of a tunnel are taken to hide whatever lies behind them.
/// </summary>
public sealed partial class VisibilityBaker
{
    /// <summary>
    /// Three eyes across the road at each of a cell's two borders make six.
    /// </summary>
    const int EyesPerCell = 6, LeastRays = 8;
    const float GridCell = 16f;
    const float BoreEyeClearance = 0.3f;

    /// <summary>The road samples inside one tunnel and, for each, the distances from the centre line to its walls.</summary>
    public readonly record struct Bore(int[] samples, float[] left, float[] right);

    /// <summary>A piece of wall: of a sector side (<c>target</c>) or of a tunnel (<c>bore</c>); the other number is -1.</summary>
    public readonly record struct WallSegment(Vector2 a, Vector2 b, int target, int bore);

    /// <summary>Something to be seen: its points and a circle around them.</summary>
    public readonly record struct Target(Vector2 center, float radius, Vector2[] points);

    readonly LevelGeometry g;
    readonly WallSegment[] walls;
    readonly SegmentGrid wallGrid;
    readonly Target[] targets;
    /// <summary>
    /// The number of the tunnel around each sample, or -1 in the open.
    /// </summary>
    readonly int[] boreOf;
    readonly float[] boreHalf;
    readonly Vector2[] directions;
    readonly int words;
    readonly uint[] bits;

    VisibilityBaker(LevelGeometry geometry, IReadOnlyList<Bore> bores, IReadOnlyList<Vector2>[] extraRoadPoints)
    {
        g = geometry;
        boreOf = [.. Enumerable.Repeat(-1, g.SampleCount)];
        boreHalf = new float[g.SampleCount];
        MarkBores(bores);

        // Of two walls at equal distance CastFan keeps the lower number, so a roadside wall wins
        // over a tunnel wall, and its sector side counts as seen.
        walls = [.. RoadsideWalls(), .. bores.SelectMany(BoreWalls)];
        wallGrid = new SegmentGrid([.. walls.Select(wall => (wall.a, wall.b))], GridCell);
        targets = [.. Enumerable.Range(0, g.Sectors.Count).SelectMany(sector => TargetsOf(sector, extraRoadPoints))];
        directions = RayDirections(Math.Max(g.Settings.raysPerEye, LeastRays));
        // Rounded up to whole words: 32 targets need one, 33 need two.
        words = (targets.Length + 31) / 32;
        bits = new uint[words * g.SegmentCount];
    }

    /// <param name="extraRoadPoints">Per sector, further points that count as its road: side roads, for instance.</param>
    public static LevelVisibility Bake(
        LevelGeometry g, string levelHash, IReadOnlyList<Bore> bores = null, IReadOnlyList<Vector2>[] extraRoadPoints = null)
    {
        var clock = Stopwatch.StartNew();
        var baker = new VisibilityBaker(g, bores ?? [], extraRoadPoints ?? []);
        baker.SeeFromEveryCell();

        // An open road has one more border than it has segments, its far end; a loop closes on its
        // first border.
        int pathPoints = g.Loop || g.SampleCount == 0 ? g.SegmentCount : g.SegmentCount + 1;
        return new LevelVisibility
        {
            bits = baker.bits,
            cellCount = g.SegmentCount,
            targetCount = baker.targets.Length,
            wordsPerCell = baker.words,
            cellPath = [.. Enumerable.Range(0, pathPoints).Select(border => g.Sample(baker.BorderSample(border)).position)],
            levelHash = levelHash,
            loop = g.Loop,
            bakeSeconds = (float)clock.Elapsed.TotalSeconds,
            eyes = EyesPerCell * g.SegmentCount,
        };
    }

    /// <summary>
    /// The circle lets SeeFrom reject a far target without testing its points. An empty target gets
    /// radius 0 and is never seen by its points.
    /// </summary>
    public static Target MakeTarget(IEnumerable<Vector2> points)
    {
        Vector2[] copy = [.. points];
        if (copy.Length == 0) return new Target(default, 0, copy);

        var center = copy.Aggregate(Vector2.Add) / copy.Length;
        return new Target(center, copy.Max(point => Vector2.Distance(point, center)), copy);
    }

    /// <summary>
    /// Target 37 is bit 5 of the row's second word.
    /// </summary>
    public static void SetBit(uint[] bits, int rowStart, int target) => bits[rowStart + target / 32] |= 1u << target % 32;

    static bool HasBit(uint[] bits, int rowStart, int target) => (bits[rowStart + target / 32] >> target % 32 & 1) != 0;

    /// <summary>A cell sees what the eyes on its two borders see; neighbours share a border, so each is looked from once.</summary>
    void SeeFromEveryCell()
    {
        int cells = g.SegmentCount;
        if (cells == 0) return;

        int borders = g.Loop ? cells : cells + 1;
        // Each border writes only its own row, so the threads need no lock.
        var seen = new uint[borders * words];
        Parallel.For(0, borders, () => new EyeBuffers(directions.Length), (border, _, buffers) =>
        {
            SeeFrom(BorderSample(border), buffers, seen, border * words);
            return buffers;
        }, _ => { });

        // The second operand is the same word in the next border's row. On a loop the last cell
        // wraps round to the first row; on an open road the extra row keeps the index from
        // wrapping.
        for (int i = 0; i < bits.Length; i++) bits[i] = seen[i] | seen[(i + words) % seen.Length];
    }

    int BorderSample(int border) => border < g.SegmentCount ? g.SegmentStart(border) : g.SampleCount - 1;

    void SeeFrom(int sample, EyeBuffers buffers, uint[] seen, int rowStart)
    {
        float tolerance = g.Settings.seenTolerance;
        float lateral = g.Settings.eyeLateral;
        // Keeps the side eyes inside the nearer tunnel wall; beyond it, their rays would start
        // outside the tunnel.
        if (boreOf[sample] >= 0) lateral = MathF.Min(lateral, boreHalf[sample] - BoreEyeClearance);

        for (int side = -1; side <= 1; side++)
        {
            var eye = Beside(sample, side * lateral);
            // The fan overwrites the buffers, so both checks below must be done before the next
            // eye is cast. Passing the eye's tunnel makes the walls of other tunnels count for
            // nothing.
            CastFan(eye, walls, wallGrid, directions, g.Settings.rayReach, buffers, boreOf[sample]);
            foreach (int wall in buffers.hitSegment)
            {
                if (wall >= 0 && walls[wall].target >= 0) SetBit(seen, rowStart, walls[wall].target);
            }
            for (int t = 0; t < targets.Length; t++)
            {
                // The target's nearest possible point is compared with the longest ray; bits
                // already set by an earlier eye are skipped as well.
                bool outOfReach = Vector2.Distance(eye, targets[t].center) - targets[t].radius > buffers.maxHit + tolerance;
                if (outOfReach || HasBit(seen, rowStart, t)) continue;
                if (Sees(eye, targets[t].points, buffers, tolerance)) SetBit(seen, rowStart, t);
            }
        }
    }

    Vector2 Beside(int sample, float lateral)
    {
        var at = g.Sample(sample);
        return at.Plan + new Vector2(at.right.X, at.right.Z) * lateral;
    }

    void MarkBores(IReadOnlyList<Bore> bores)
    {
        foreach (var (number, bore) in bores.Index())
        {
            foreach (var (i, sample) in bore.samples.Index())
            {
                boreOf[sample] = number;
                // The smaller side is kept because the eyes move equally far to the left and
                // right.
                boreHalf[sample] = MathF.Min(bore.left[i], bore.right[i]);
            }
        }
    }

    IEnumerable<WallSegment> RoadsideWalls()
    {
        // On an open road Next is negative at the last sample, which ends the walls there; on a
        // loop the last piece leads back to the start.
        for (int i = 0; i < g.SampleCount && g.Next(i) >= 0; i++)
        {
            int firstTarget = LevelVisibility.TargetsPerSector * g.SectorOfSegment(g.SegmentOf(i));
            yield return new(g.WallPlan(i, -1), g.WallPlan(g.Next(i), -1), firstTarget + (int)SectorPart.WallLeft, -1);
            yield return new(g.WallPlan(i, 1), g.WallPlan(g.Next(i), 1), firstTarget + (int)SectorPart.WallRight, -1);
        }
    }

    IEnumerable<WallSegment> BoreWalls(Bore bore, int number)
    {
        for (int i = 0; i + 1 < bore.samples.Length; i++)
        {
            int here = bore.samples[i], next = bore.samples[i + 1];
            // With target -1 a tunnel wall stops rays but marks nothing as seen.
            yield return new(Beside(here, -bore.left[i]), Beside(next, -bore.left[i + 1]), -1, number);
            yield return new(Beside(here, bore.right[i]), Beside(next, bore.right[i + 1]), -1, number);
        }
    }

    /// <summary>Road, left and right ribbons, and the two walls, which have no points: rays find them.</summary>
    Target[] TargetsOf(int sector, IReadOnlyList<Vector2>[] extraRoadPoints)
    {
        g.SectorSamples(sector, out int first, out int count);
        int[] samples = [.. Enumerable.Range(first, count).Select(g.Wrap)];
        var layers = Enumerable.Range(1, Math.Max(g.Settings.ribbonLayers, 0));
        var road = samples.SelectMany(i => new[] { Beside(i, 0), Beside(i, -g.Sample(i).widthLeft), Beside(i, g.Sample(i).widthRight) });
        var extra = extraRoadPoints.ElementAtOrDefault(sector) ?? [];
        // The order must match SectorPart, and the length TargetsPerSector, since RoadsideWalls
        // computes target numbers from them. The two empty targets hold the places of the walls.
        return [MakeTarget(road.Concat(extra)), Ribbons(-1), Ribbons(1), MakeTarget([]), MakeTarget([])];

        Target Ribbons(int side) => MakeTarget(samples.SelectMany(i => layers.Select(k => Beside(i, side * g.RibbonLateral(i, side, k)))));
    }
}
