using static Vantor.Car.Effects.WheelMark;

namespace Vantor.Car.Effects;

/// <summary>Draws all of a car's tyre marks at once: only what the camera sees of them, and the farther the coarser.</summary>
public sealed class TyreMarkRenderer : Renderer
{
    const float MarkWidth = 0.3f, SightMetres = 90f;
    const int MostQuads = CarWheels.Count * MaxSamplesPerWheel;

    /// <summary>A piece is as long as this share of its distance from the camera, but never so long that it cuts through a crest.</summary>
    const float PieceShare = 0.08f, LongestPiece = 2.5f;

    static readonly GroundVertex[] corners = new GroundVertex[MostQuads * 4];
    static readonly ushort[] indices =
        [.. Enumerable.Range(0, MostQuads).SelectMany(quad => new[] { 0, 2, 1, 1, 2, 3 }.Select(corner => (ushort)(quad * 4 + corner)))];

    Mesh mesh;

    /// <summary>One for each wheel, front left first.</summary>
    public WheelMark[] Strips { get; } = [new(), new(), new(), new()];

    public override Bounds WorldBounds => Mesh.NeverCulled;

    /// <summary>The marks as this camera sees them; good until the next call.</summary>
    public Mesh BuildMesh(Camera camera)
    {
        if (mesh == null) (mesh = new Mesh { Name = Node.Name + "_Mesh" }).SetIndices(indices);
        int quads = 0;
        Frustum frustum = camera.Frustum;
        foreach (var strip in Strips) quads = WriteStrip(strip, camera.Node.Position, frustum, quads);
        mesh.SetVertices<GroundVertex>(GroundVertex.Layout, corners.AsSpan(0, quads * 4));
        mesh.SetSubMeshes(new SubMesh(0, quads * 6));
        return mesh;
    }

    protected override void Submit(DrawList list) => SubmitMesh(list, BuildMesh(list.Camera), Matrix4x4.Identity);

    protected override void OnDestroy() => mesh?.Destroy();

    static int WriteStrip(WheelMark strip, Vector3 eye, in Frustum frustum, int quads)
    {
        for (int from = 0, to = 1; to < strip.Count; to++)
        {
            ref readonly MarkSample start = ref strip[from], end = ref strip[to];
            float away = Vector3.Distance(eye, end.Position), length = Vector3.Distance(start.Position, end.Position);
            bool goesOn = to + 1 < strip.Count && !strip[to + 1].StartsSegment;
            if (!end.StartsSegment && goesOn && length < MathF.Min(away * PieceShare, LongestPiece)) continue;
            from = to;
            if (end.StartsSegment || away > SightMetres || !frustum.Intersects(end.Position, length + MarkWidth)) continue;
            WriteEdge(start, quads * 4);
            WriteEdge(end, quads++ * 4 + 2);
        }
        return quads;
    }

    static void WriteEdge(in MarkSample sample, int corner)
    {
        Color32 color = Color.Black.WithAlpha(sample.OpacityAt(Time.Now));
        corners[corner] = new GroundVertex(sample.Position - sample.Side * (MarkWidth / 2f), color, new Vector2(0f, sample.Time));
        corners[corner + 1] = new GroundVertex(sample.Position + sample.Side * (MarkWidth / 2f), color, new Vector2(1f, sample.Time));
    }
}
