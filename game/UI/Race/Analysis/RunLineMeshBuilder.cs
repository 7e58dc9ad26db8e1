/*
 * Builds one mesh that holds a run's ribbon and the gems over its incidents, and paints it. Build
 * turns the samples into points, lays two vertices on each point for the ribbon, adds six for each
 * marked incident, and ends with Paint. The vertices of a pair or a gem share one position and
 * differ in their Offset, which the shader needs to give them width. Paint can be called again
 * with another lens without building anew, as it relies on the same order of vertices.
 */
using Vantor.Race;
using static Vantor.UI.Race.TrackPreviewMeshBuilder;

namespace Vantor.UI.Race;

/// <summary>
/// Lays a run on the model of its road: a ribbon where the car drove, and a gem over each incident. The shader widens both.
/// </summary>
public static partial class RunLineMeshBuilder
{
    public const string LineShaderResourcePath = "Shaders/RunAnalysisLine";
    public const float DefaultHalfWidth = 0.00945f, DefaultMarkerSize = 0.011475f, DefaultLift = 0.004f;

    const float LateralReach = 0.85f, LateralLimit = 1.15f, BreakDistance = 0.04f, MarkerFloat = 1.6f;

    static readonly Vector3[] MarkerTips =
        [new(0f, 1.3f, 0f), new(0f, -1.3f, 0f), Vector3.Right, Vector3.Left, Vector3.Forward, Vector3.Back];
    /// <summary>
    /// Eight faces of three corners each. The numbers index MarkerTips: 0 is the top, 1 the bottom,
    /// 2 to 5 the sides.
    /// </summary>
    static readonly int[] MarkerTriangles = [0, 4, 2, 0, 2, 5, 0, 5, 3, 0, 3, 4, 1, 2, 4, 1, 5, 2, 1, 3, 5, 1, 4, 3];

    /// <summary>
    /// Has to match the fields of Vertex in order and size: three floats, two floats, three floats,
    /// four bytes.
    /// </summary>
    static readonly VertexLayout Layout = new(
        new(VertexChannel.Position, VertexFormat.Float, 3), new(VertexChannel.Uv0, VertexFormat.Float, 2),
        new(VertexChannel.Uv1, VertexFormat.Float, 3), new(VertexChannel.Color, VertexFormat.UNorm8, 4));

    /// <param name="Place">The share of the run, then 0 on the ribbon and 1 on a marker.</param>
    record struct Vertex(Vector3 Position, Vector2 Place, Vector3 Offset, Color32 Color = default);

    public static Material? CreateLineMaterial()
    {
        if (Shader.Find(LineShaderResourcePath) is { } shader) return new Material(shader);
        Log.Error($"[RunLineMeshBuilder] Shader not found at {LineShaderResourcePath}.");
        return null;
    }

    public static float Flat(Vector3 vector) => vector.XZ.Length();

    public static Vector3 SamplePoint(in PreviewSpace space, in RunAnalysisSample sample, float lift)
    {
        // At the edge, a lateral of 1, the point lies at 85% of the half width. The limit of 1.15
        // brings it to 97.75%, so a car far off the road is still drawn within it.
        float aside = Maths.ClampSigned(sample.Lateral01, LateralLimit) * LateralReach * DefaultLineWidth / 2f;
        return space.ToPreview(sample.RoadLocal) + (space.ToPreviewDirection(sample.RightLocal) * aside).AtHeight(lift);
    }

    public static Mesh? Build(RunAnalysisData run, PreviewSpace space, RunLens lens)
    {
        // Two samples are the least that make a line, and the shares of the run below divide by
        // the count less one.
        if (run is not { Samples.Count: > 1 }) return null;
        Vector3[] points = [.. run.Samples.Select(sample => SamplePoint(space, sample, DefaultLift))];
        var vertices = new List<Vertex>(2 * points.Length + MarkerTips.Length * run.Events.Count);
        var triangles = new List<int>(6 * points.Length + MarkerTriangles.Length * run.Events.Count);
        // The ribbon has to come first: its triangles count vertices from 0, and Paint hands out
        // the ribbon's colours before those of the markers.
        AddRibbon(vertices, triangles, points);
        foreach (RunEvent incident in Marked(run))
            AddOctahedron(vertices, triangles, points[incident.SampleIndex], incident.SampleIndex / (points.Length - 1f));

        var mesh = new Mesh { Name = "RunMapLine" };
        mesh.SetVertices<Vertex>(Layout, [.. vertices]);
        mesh.SetIndices([.. triangles]);
        mesh.SetSubMeshes(new SubMesh(0, triangles.Count));
        var box = Bounds.Around(points);
        // The points alone make too small a box, since the shader moves the vertices away from
        // them. Four marker sizes on each side keep the widened line from being culled at the edge
        // of the picture.
        mesh.Bounds = new Bounds(box.Center, box.Size + new Vector3(8f * DefaultMarkerSize));
        Paint(mesh, run, lens);
        return mesh;
    }

    /// <summary>
    /// Writes the colours into the existing vertices. The run must be the one that the mesh was
    /// built from, or colours land on the wrong samples.
    /// </summary>
    public static void Paint(Mesh? mesh, RunAnalysisData run, RunLens lens)
    {
        if (mesh == null || run == null) return;
        IEnumerable<Color> ribbon = SampleColors(run, lens).SelectMany(color => Enumerable.Repeat(color, 2));
        // One colour for each tip of a gem, in the order in which AddOctahedron added them.
        IEnumerable<Color> markers = Marked(run).SelectMany(incident => Enumerable.Repeat(EventColor(incident.Kind), MarkerTips.Length));
        Span<Vertex> vertices = mesh.EditVertices<Vertex>(0, mesh.VertexCount);
        foreach ((int i, Color color) in ribbon.Concat(markers).Take(vertices.Length).Index()) vertices[i].Color = color;
    }

    /// <summary>
    /// Build and Paint both go through this filter, so they meet the same incidents in the same
    /// order. It also keeps out incidents beyond the samples, for which there is no point to stand
    /// on.
    /// </summary>
    static IEnumerable<RunEvent> Marked(RunAnalysisData run) => run.Events.Where(incident => incident.LiesIn(0, run.Samples.Count - 1));

    // Where the car was put somewhere else, the ribbon breaks.
    static void AddRibbon(List<Vertex> vertices, List<int> triangles, Vector3[] points)
    {
        // True if point i and the one after it both exist and lie close enough together on the
        // flat. It is false for -1 and for the last point, so callers need no checks at the ends.
        bool Joined(int i) => i >= 0 && i + 1 < points.Length && Flat(points[i + 1] - points[i]) <= BreakDistance;

        Vector2 direction = Vector2.UnitY;
        for (int i = 0; i < points.Length; i++)
        {
            // The direction runs from the point before to the point after. At an end or a break
            // the point itself stands in for the missing neighbour, so the ribbon does not twist
            // towards the place the car was moved to.
            Vector2 along = (points[Joined(i) ? i + 1 : i] - points[Joined(i - 1) ? i - 1 : i]).XZ;
            // A car that stands still, or a point cut off on both sides, gives no direction. The
            // last one is kept, as normalizing a zero vector would spoil the offset.
            if (along.LengthSquared() > 1e-12f) direction = Vector2.Normalize(along);
            var left = new Vertex(points[i], new Vector2(i / (points.Length - 1f), 0f), direction.Perpendicular.AtHeight(0f));
            vertices.AddRange(left, left with { Offset = -left.Offset });
            // Two triangles join pair i to pair i + 1: for i = 3 they are 6, 8, 9 and 6, 9, 7.
            if (Joined(i)) triangles.AddRange(2 * i, 2 * i + 2, 2 * i + 3, 2 * i, 2 * i + 3, 2 * i + 1);
        }
    }

    static void AddOctahedron(List<Vertex> vertices, List<int> triangles, Vector3 anchor, float run01)
    {
        int first = vertices.Count;
        // All six tips start from the anchor. Raised by 1.6, the lowest has an offset of 0.3, so
        // the gem floats clear of the line.
        vertices.AddRange(MarkerTips.Select(tip => new Vertex(anchor, new Vector2(run01, 1f), tip + Vector3.Up * MarkerFloat)));
        triangles.AddRange(MarkerTriangles.Select(corner => first + corner));
    }
}
