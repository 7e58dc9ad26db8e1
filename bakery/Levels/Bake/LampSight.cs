using Vantor.Environment;
using Vantor.Track;
using Part = Vantor.Track.LevelGame.Part;

namespace Vantor.Bakery.Levels;

/// <summary>Finds which lamps can be seen from each cell of the road, past its hills, walls, woods and houses.</summary>
public static class LampSight
{
    /// <summary>Low, as from the bonnet: a road mirrors no lamp that only just shows over a hedge.</summary>
    const float EyeHeight = 1.3f;

    const float Reach = 250f;

    /// <summary>The share of the way to a lamp that must be free: it may touch what it hangs on.</summary>
    const float FreeWay = 0.97f;

    /// <summary>From the lamp to places in its glow, which shows past a post or a flag.</summary>
    static readonly Vector3[] Glow = [new(0f, 1.5f, 0f), new(1.5f, 0f, 0f), new(-1.5f, 0f, 0f), new(0f, 0f, 1.5f), new(0f, 0f, -1.5f)];

    static readonly Part[] Hiding = [Part.Ground, Part.Retaining, Part.Trim, Part.Faces, Part.Bores, Part.Ribbons];

    public static LevelVisibility Table(LevelGeometry g, LevelGame game, TreeCrowns crowns, ParallelOptions threads)
    {
        Vector3[] corners =
        [
            .. from part in Hiding
               from mesh in game.groupMeshes.Where((_, index) => index % LevelGame.Parts == (int)part)
               let points = mesh.ReadPositions()
               from index in mesh.ReadTriangles()
               select points[index],
        ];
        var land = new TriangleTree(corners, [.. Enumerable.Range(0, corners.Length)]);
        var houses = new BuildingSolids(game.buildings);
        int lamps = game.lightPoints.Length, words = (lamps + 31) / 32, cells = g.SegmentCount;
        var table = new LevelVisibility { cellCount = cells, targetCount = lamps, wordsPerCell = words, bits = new uint[cells * words] };
        Parallel.For(0, cells, threads, cell =>
        {
            // Both ends must see it: a streak takes a moment to go.
            int start = g.SegmentStart(cell);
            Vector3[] eyes = [EyeAt(start), EyeAt(start + g.SegmentSampleCount(cell))];
            var trees = crowns.Near(eyes[0], Reach);
            foreach (var (lamp, light) in game.lightPoints.Index())
                if (eyes.All(eye => Sees(eye, light.position, trees))) VisibilityBaker.SetBit(table.bits, cell * words, lamp);
        });
        return table;

        Vector3 EyeAt(int sample) => g.Sample(g.Wrap(sample)).position + Vector3.Up * EyeHeight;

        bool Sees(Vector3 eye, Vector3 lamp, TreeField.Placement[] trees) => Vector3.Distance(eye, lamp) < Reach
            && !land.Raycast(eye, lamp - eye, FreeWay, out _, Faces.Both)
            && !Glow.All(offset => crowns.Hide(trees, eye, lamp + offset) || houses.Blocks(eye, lamp + offset));
    }
}
