/*
 * Lays small roads node by node and meshes what stands beside them, so that tests can compare the
 * triangles with numbers worked out by hand. A test calls Straight or Lay, which refill Data.nodes
 * and end in Rebuild; until then Layout is null and the properties that read it fail. Extra spans
 * go into static lists that belong to the scope opened with the object. Ground and Edges then
 * build new meshes from whatever the data and those lists hold at that moment.
 */
using Vantor.Bakery.Levels;

namespace Vantor.Tests.Roadside;

/// <summary>A small level with the default styles and empty planners, for tests of what stands beside the road.</summary>
public abstract class RoadsideTest : SceneTest
{
    protected const float HalfWidth = 3.5f, NodeGap = 10f, SectorLength = 60f;

    protected readonly LevelData Data = new() { terrainStyle = new(), edgeStyle = new(), roadStyle = new(), structureStyle = new() };

    /// <summary>
    /// Opened by a field initialiser, so it is already in place when the constructor of a derived
    /// class runs and adds spans.
    /// </summary>
    readonly LevelScope scope = LevelScope.Open();

    protected LevelLayout Layout { get; private set; }
    protected LevelGeometry Geometry => Layout.Geometry;
    protected RoadSurfaceContext Context => Layout.Context;
    protected List<SectorBuild> Sectors => Layout.Sectors;
    protected IEnumerable<int> AllSectors => Enumerable.Range(0, Sectors.Count);

    public override void Dispose()
    {
        scope.Dispose();
        base.Dispose();
    }

    protected static Material NewMaterial(string name = "") => new(null) { Name = name };

    protected static Vector3[][] Triangles(Mesh mesh, int submesh)
    {
        var positions = mesh.ReadPositions();
        return [.. mesh.ReadIndices(submesh).Select(i => positions[i]).Chunk(3)];
    }

    /// <summary>
    /// Not normalised: the length is twice the area of the triangle, and Y is positive where the
    /// triangle faces up.
    /// </summary>
    protected static Vector3 Front(Vector3[] triangle) => Vector3.Cross(triangle[1] - triangle[0], triangle[2] - triangle[0]);

    /// <summary>The height of the first triangle over a point; none where there is a hole.</summary>
    protected static float? HeightOf(IEnumerable<Vector3[]> triangles, float x, float z) =>
        triangles.Select(t => PlanTriangles.OnTriangle(new(x, z), t[0], t[1], t[2], out float y) ? y : (float?)null)
            .FirstOrDefault(y => y != null);

    /// <summary>A level road from the origin along +z, so that z is the distance along it and x the lateral.</summary>
    protected void Straight(float length = 180, Func<float, RoadNode, RoadNode> dress = null) => Lay([(length, 0)], dress);

    /// <summary>Legs of a length and the degrees that they turn to the right.</summary>
    protected void Lay((float length, float turn)[] legs, Func<float, RoadNode, RoadNode> dress = null, bool loop = false)
    {
        Data.closedLoop = loop;
        Data.nodes.Clear();
        var (position, heading) = (Vector3.Zero, 0f);
        foreach (var (length, turn) in legs)
        {
            // Spreads the turn evenly over the steps: 180 degrees over 50 m make five steps of 36
            // degrees.
            float turnPerNode = turn * NodeGap / length;
            for (int i = 0; i < length / NodeGap; i++)
            {
                AddNode();
                // Steps along the chord of the bend, hence the heading halfway through the turn.
                // The position is kept apart from the node, so a dress that moves its node does
                // not shift the ones after it.
                position += Turn.AboutUp(heading + turnPerNode / 2) * Vector3.Forward * NodeGap;
                heading += turnPerNode;
            }
        }
        // A loop is closed by its first node; an open road needs one more node to end its last
        // leg.
        if (!loop) AddNode();
        Rebuild();

        void AddNode()
        {
            float along = Data.nodes.Count * NodeGap;
            var node = new RoadNode { id = Data.nodes.Count, position = position, sectorStart = along % SectorLength == 0 };
            node.widthLeft = HalfWidth;
            node.widthRight = HalfWidth;
            node.outerLeft = 30;
            node.outerRight = 30;
            Data.nodes.Add(dress?.Invoke(along, node) ?? node);
        }
    }

    /// <summary>
    /// To be called again after a direct change to Data.nodes, so that the layout is made from the
    /// changed nodes.
    /// </summary>
    protected void Rebuild() => Layout = new LevelLayout(Data);

    protected Mesh GroundOf(int sector, out TerrainReport report)
    {
        var mesh = new Mesh();
        report = TerrainMesher.Build(Geometry, Context, Data, sector, Sectors[sector], mesh);
        return mesh;
    }

    protected Mesh EdgesOf(int sector)
    {
        var mesh = new Mesh();
        EdgeMesher.Build(Geometry, Context, Data.edgeStyle, Data.roadStyle, sector, mesh);
        return mesh;
    }

    protected Vector3[][] Ground(int submesh = 0) => [.. AllSectors.SelectMany(sector => Triangles(GroundOf(sector, out _), submesh))];

    protected Vector3[][] Edges(EdgeMesher.Sub sub) => [.. AllSectors.SelectMany(sector => Triangles(EdgesOf(sector), (int)sub))];
}
