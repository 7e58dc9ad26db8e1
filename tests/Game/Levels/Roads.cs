/*
 * Makes the roads that level tests work on, either from level text or directly from points. Lay
 * and Bake parse text and fail the test at once if it has faults; Through and Straight fill a
 * LevelData without any text. Sampled and Tree carry such results further, to sampled geometry and
 * to one triangle tree over several meshes.
 */
using Vantor.Bakery.Levels;

namespace Vantor.Tests.Levels;

/// <summary>Small roads for the tests of the level build.</summary>
static class Roads
{
    /// <summary>Two straights of 200 m, 40 m apart, joined by right-hand hairpins.</summary>
    public const string Oval = """
        level "Oval" loop
        anchor 0 0 0
        leg out   straight 100 g=4
        leg far   right r=20 a=180
        leg back  straight 200 g=-4
        leg near  right r=20 a=180
        leg home  straight 100 g=4

        """;

    /// <summary>
    /// The closing newline lets more level text be joined on directly.
    /// </summary>
    public const string Styled = "style road=Pass ribbon=Pass edge=Pass terrain=Pass face=Pass structure=Pass placement=Pass sky=Pass\n";

    public static LevelLayout Lay(string text)
    {
        LevelSource source = LevelReader.Read("Test", text);
        Assert.Empty(source.Faults);
        return new LevelLayout(source.Data);
    }

    /// <summary>An open road through these points, 6 m wide with 10 m of roadside.</summary>
    public static LevelData Through(IEnumerable<Vector3> points)
    {
        var data = new LevelData { closedLoop = false };
        var plain = new RoadNode { widthLeft = 3f, widthRight = 3f, outerLeft = 10f, outerRight = 10f };
        // Each node is a copy of plain, with an id drawn from the data so that no two share one.
        foreach (Vector3 point in points) data.nodes.Add(plain with { id = data.NewNodeId(), position = point });
        return data;
    }

    /// <summary>
    /// Nodes stand 10 m apart along z, so 4 nodes make a road of 30 m.
    /// </summary>
    public static LevelData Straight(int nodes) => Through(Enumerable.Range(0, nodes).Select(n => new Vector3(0f, 0f, 10f * n)));

    public static LevelGeometry Sampled(LevelData data)
    {
        var geometry = new LevelGeometry(data);
        geometry.RebuildAll();
        return geometry;
    }

    public static TriangleTree Tree(IEnumerable<(Mesh Mesh, int[] Triangles)> parts)
    {
        List<Vector3> points = [];
        List<int> indices = [];
        foreach (var (mesh, triangles) in parts)
        {
            // Indices go in before the points, while points.Count is still the number of vertices
            // of the earlier meshes. After a first mesh of 8 vertices, index 0 of the second
            // becomes 8; swapping the two lines would shift it too far.
            indices.AddRange(triangles.Select(index => index + points.Count));
            points.AddRange(mesh.ReadPositions());
        }
        return new TriangleTree([.. points], [.. indices]);
    }

    public static LevelBaker Bake(string text, LevelBuild earlier = null, int workers = -1)
    {
        var draft = new LevelDraft("Test", text, _ => null);
        Assert.Empty(draft.Faults);
        return LevelBaker.Bake(draft.Source, draft.Layout, earlier, workers);
    }
}
