/*
 * Checks the levels that ship, one run for each key of LevelDraft, for holes beside the road and
 * for gaps between sectors. The layout and the spans are worked out from the draft inside a scope
 * of their own. The crack test shoots rays at the meshes of the baked level, placed by that
 * layout, so bake and draft must agree; the seam test builds the ground anew.
 */
using Vantor.Bakery.Levels;
using Vantor.Track;

namespace Vantor.Tests.Roadside;

public class ShippedRoadsideTests : SceneTest
{
    const float EyeHeight = 2.5f, EyeBehind = 8f;

    public static TheoryData<string> Levels => [.. LevelDraft.Keys];

    /// <summary>Sweeps rays over the joints between asphalt, gutter, wall and ground: each must end on the front of something.</summary>
    [Theory]
    [MemberData(nameof(Levels))]
    public void No_crack_shows_beside_the_road_in_either_direction(string key)
    {
        const float besideRoad = 1.2f, onKerb = 0.75f;
        using var scope = LevelScope.Open();
        var layout = LevelDraft.Of(key).Layout;
        // Comes before the sweep because the test for kerbed reads the structures from the static
        // span list.
        SpanPlanning.Fill(layout);
        var world = SolidPartsOf(Assets.Load<LevelGame>(LevelTrack.GameResource(key)));
        List<string> cracks = [];
        for (float along = 0; along < layout.Length; along += 0.45f)
        {
            // Beyond the kerb of a bridge lies its valley, and beyond that of a tunnel its lining.
            bool kerbed = StructureSpans.All.Any(span => span.kind != StructureKind.Gallery && along > span.start - 8 && along < span.end + 8);
            foreach (var (side, direction) in new[] { (-1, -1), (-1, 1), (1, -1), (1, 1) })
            {
                // The eye hangs over the middle of the road, 8 m before the point in the direction
                // of view, so each joint is seen at a slant from both ways.
                Vector3 eye = layout.Point(along - direction * EyeBehind) + Vector3.Up * EyeHeight, edge = layout.Point(along, side);
                var outward = (edge - layout.Point(along)).Flat.Normalized();
                for (float beyond = -0.1f; beyond < (kerbed ? onKerb : besideRoad); beyond += 0.03f)
                {
                    var ray = edge + outward * beyond + Vector3.Down * 0.4f - eye;

                    // Rounding can let one ray slip between two triangles that share an edge.
                    if (world.Raycast(eye, ray, 3, out _) || world.Raycast(eye, ray + outward * 0.001f, 3, out _)) continue;
                    // One entry is enough for a place, side and direction: the first miss ends
                    // this fan of rays, which keeps the list readable.
                    cracks.Add($"{along:0.0} m, side {side}, {beyond:0.00} m out");
                    break;
                }
            }
        }
        Assert.True(cracks.Count == 0, $"{cracks.Count} cracks: {string.Join("; ", cracks.Take(40))}");
    }

    [Theory]
    [MemberData(nameof(Levels))]
    public void The_ground_of_each_sector_meets_that_of_the_next(string key)
    {
        using var scope = LevelScope.Open();
        var layout = LevelDraft.Of(key).Layout;
        SpanPlanning.Fill(layout);
        var grounds = layout.Sectors.Select((record, sector) =>
        {
            var mesh = new Mesh();
            TerrainMesher.Build(layout.Geometry, layout.Context, layout.Data, sector, record, mesh);
            return mesh.ReadPositions();
        }).ToArray();

        Assert.All(Enumerable.Range(0, grounds.Length), sector =>
        {
            // A row has Columns points on either side of the road, so twice that many make the
            // whole first row. The modulo lets the last sector meet the first, as on a closed lap.
            var firstRow = grounds[(sector + 1) % grounds.Length][..(2 * TerrainMesher.Columns)];
            Assert.InRange(firstRow.Max(point => grounds[sector].Min(other => Vector3.Distance(point, other))), 0, 0.005f);
        });
    }

    static TriangleTree SolidPartsOf(LevelGame level)
    {
        LevelGame.Part[] solid = [LevelGame.Part.Asphalt, LevelGame.Part.Retaining, LevelGame.Part.Ground, LevelGame.Part.Bores];
        List<Vector3> positions = [];
        List<int> indices = [];
        foreach (var mesh in level.groupMeshes.Where((_, i) => solid.Contains((LevelGame.Part)(i % LevelGame.Parts))))
        {
            // The indices must be added before the positions, as their offset is the count of
            // points so far. After a first mesh of 100 points, index 0 of the second becomes 100.
            indices.AddRange(mesh.ReadTriangles().Select(index => index + positions.Count));
            positions.AddRange(mesh.ReadPositions());
        }
        return new TriangleTree([.. positions], [.. indices]);
    }
}
