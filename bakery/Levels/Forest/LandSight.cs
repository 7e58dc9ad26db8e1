using Vantor.Environment;
using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>Looks out over the land from every cell of the road: which tiles and trees show above its horizons, and how much sun.</summary>
public sealed class LandSight(Roadside roadside, LandGrid land, int[] tileAt)
{
    /// <summary>Well above the race camera, so that a tile is drawn before it can come into view.</summary>
    const float EyeHeight = 7f;
    const float TallestTree = 26f, EyeGap = 22f;
    const int Headings = 200;

    /// <summary>A sector's trees stand up to this far behind its rim.</summary>
    const float SectorReach = 25f;

    readonly LevelGeometry g = roadside.Layout.Geometry;

    public LevelVisibility Table(Mountainside mountainside, float groveReach, float treeReach, ParallelOptions threads)
    {
        int targets = mountainside.SectorTarget(g.Sectors.Count), words = (targets + 31) / 32, cells = g.SegmentCount;
        int[] sectorOf = [.. Enumerable.Range(0, g.SampleCount).Select(roadside.SectorOf)];
        int[] eyes = [.. Enumerable.Range(0, cells).DistinctBy(node => (int)(g.Distance(g.SegmentStart(node)) / EyeGap)), cells];
        uint[][] fromEye = new uint[eyes.Length][];
        Parallel.For(0, eyes.Length, threads, eye =>
        {
            uint[] seen = fromEye[eye] = new uint[words];
            Survey(EyeAt(eyes[eye], EyeHeight), eye % 2 * 0.5f, (index, away) =>
            {
                VisibilityBaker.SetBit(seen, 0, tileAt[index]);
                if (away < groveReach) VisibilityBaker.SetBit(seen, 0, mountainside.GroveTarget(tileAt[index]));
                if (away < treeReach && land.roadDistance[index] < SectorReach)
                    VisibilityBaker.SetBit(seen, 0, mountainside.SectorTarget(sectorOf[land.nearestSample[index]]));
            });
        });

        // A cell sees what the eyes before and after it see.
        uint[] bits = [.. Enumerable.Range(0, cells).Select(cell => Array.FindLastIndex(eyes, node => node <= cell))
            .SelectMany(eye => fromEye[eye].Zip(fromEye[eye + 1], (before, after) => before | after))];
        return new LevelVisibility { cellCount = cells, targetCount = targets, wordsPerCell = words, bits = bits };
    }

    /// <summary>
    /// The free share of a few rays round each sun, from the driver's height over the land and the roadside's trees; none under a roof.
    /// </summary>
    public void CoverSun(LevelSunCover table, FoliageBuild trees, ParallelOptions threads)
    {
        const float DriverHeight = 1.5f, Disc = 0.035f;
        float[] canopy = [.. land.heights.Select((height, index) => height + (land.roadDistance[index] > SectorReach ? 10f : 0f))];
        foreach (var tree in trees.sectors.SelectMany(sector => sector))
        {
            ref float top = ref canopy[land.IndexNear(tree.position.XZ)];
            top = Math.Max(top, tree.position.Y + 0.7f * trees.models[tree.variant].height * tree.scale);
        }
        bool[] roofed = [.. Enumerable.Range(0, table.cellCount)
            .Select(cell => StructureSpans.Covered(Sides.Left, g.Distance(g.SegmentStart(cell)), 0f))];
        Vector3[] offsets = [Vector3.Zero, Vector3.Up, Vector3.Down, new(0.7f, 0f, -0.7f), new(-0.7f, 0f, 0.7f)];
        Parallel.For(0, table.cover.Length, threads, entry =>
        {
            var (cell, sun) = Math.DivRem(entry, table.directions.Length);
            int free = offsets.Count(offset => IsOpen(canopy, EyeAt(cell, DriverHeight), table.directions[sun] + offset * Disc));
            table.cover[entry] = (byte)(roofed[cell] || roofed[(cell + 1) % roofed.Length] ? 0 : 255 * free / offsets.Length);
        });
    }

    Vector3 EyeAt(int node, float height) =>
        g.Sample(node < g.SegmentCount ? g.SegmentStart(node) : g.Wrap(g.SampleCount)).position + Vector3.Up * height;

    float Step(float away) => Math.Max(land.Spacing, 0.035f * away);

    bool IsOpen(float[] canopy, Vector3 eye, Vector3 direction)
    {
        for (float away = land.Spacing; land.Area.Contains((eye + direction * away).XZ) && away < land.Area.Width; away += Step(away))
            if (land.Sample(canopy, (eye + direction * away).XZ) > eye.Y + direction.Y * away) return false;
        return true;
    }

    /// <param name="stagger">A share of the gap between two headings: neighbouring eyes look between each other's rays.</param>
    void Survey(Vector3 eye, float stagger, Action<int, float> see)
    {
        for (int heading = 0; heading < Headings; heading++) Sweep(eye, Vector2.FromAngle(360f * (heading + stagger) / Headings), see);
    }

    void Sweep(Vector3 eye, Vector2 direction, Action<int, float> see)
    {
        float horizon = float.MinValue;
        var area = land.Area;
        for (float away = 1f; area.Contains(eye.XZ + direction * away); away += Step(away))
        {
            int index = land.IndexNear(eye.XZ + direction * away);
            float rise = land.heights[index] - eye.Y;
            if ((rise + TallestTree) / away > horizon) see(index, away);

            // Close by, the nearest point of the grid may lie well off the ray.
            if (away > 2f * land.Spacing) horizon = Math.Max(horizon, rise / away);
        }
    }
}
