/*
 * Turns the centre line of a pass into a mesh and works out how that mesh should stand when first
 * shown. Build and TryGetStartPose both send the raw points through NormalizePoints, so with the
 * same depth and height scale their results share one space. Build then lays the ribbon, hangs
 * walls from its edges and rounds both ends, all in one MeshBuilder. Fewer than two distinct
 * points give null, false or a yaw of zero.
 */
namespace Vantor.UI.Race;

/// <summary>Makes the small model of a pass for the menus: its road as a ribbon, standing on walls that drop to a common base.</summary>
public static partial class TrackPreviewMeshBuilder
{
    public const string FadeShaderResourcePath = "Shaders/TrackPreviewFade", OverlayShaderResourcePath = "Shaders/TrackStageOverlay";
    public const float DefaultLineWidth = 0.03375f, DefaultSkirtDepth = 0.12f;

    // A join widens to keep the ribbon's width, but no further than by the inverse of this.
    const float LeastMitre = 0.35f;

    static readonly Vector2 RoadUv = new(0f, 1f), WallTopUv = new(1f, 1f), WallFootUv = new(1f, 0f);

    public static Material? CreateFadeMaterial() => CreateMaterial(FadeShaderResourcePath);

    public static Material? CreateOverlayMaterial() => CreateMaterial(OverlayShaderResourcePath);

    public static Mesh? Build(
        IReadOnlyList<Vector3>? points, float lineWidth = DefaultLineWidth, float skirtDepth = DefaultSkirtDepth, float heightScale = 1f,
        int capSegments = 10)
    {
        if (NormalizePoints(points, skirtDepth, heightScale) is not { } line) return null;
        float half = MathF.Max(lineWidth / 2f, 0.0005f);
        Vector3[] left = [.. line.Select((_, i) => MitredOffset(line, i, half))];

        var mesh = new MeshBuilder();
        for (int i = 0; i < line.Count; i++)
        {
            // Point i owns vertices 2i on the left and 2i + 1 on the right. The quad indices count
            // on that, so nothing may be added to the builder before this loop. For i = 1 the quad
            // is 0, 2, 3, 1.
            mesh.AddVertex(line[i] + left[i], uv: RoadUv);
            mesh.AddVertex(line[i] - left[i], uv: RoadUv);
            if (i > 0) mesh.AddQuad(2 * i - 2, 2 * i, 2 * i + 1, 2 * i - 1);
        }
        for (int i = 1; i < line.Count; i++)
        {
            // The left wall runs backwards and the right one forwards, because AddWallQuad faces
            // right of its direction and both must look away from the road.
            AddWallQuad(mesh, line[i] + left[i], line[i - 1] + left[i - 1]);
            AddWallQuad(mesh, line[i - 1] - left[i - 1], line[i] - left[i]);
        }
        int segments = Math.Clamp(capSegments, 2, 32);
        AddCap(mesh, line[0], -SegmentDirection(line[0], line[1]), left[0].Length(), segments);
        AddCap(mesh, line[^1], SegmentDirection(line[^2], line[^1]), left[^1].Length(), segments);
        return mesh.ToMesh("TrackPreviewMesh");
    }

    /// <summary>
    /// The pose is in the mesh's space, so pass the depth and scale that Build was given. The
    /// forward is level even where the road climbs; on failure the outputs are the origin and
    /// Vector3.Forward.
    /// </summary>
    public static bool TryGetStartPose(
        IReadOnlyList<Vector3>? points, out Vector3 position, out Vector3 forward, float skirtDepth, float heightScale)
    {
        List<Vector3>? line = NormalizePoints(points, skirtDepth, heightScale);
        (position, forward) = line == null ? (Vector3.Zero, Vector3.Forward) : (line[0], SegmentDirection(line[0], line[1]).AtHeight(0f));
        return line != null;
    }

    /// <summary>The turn that puts the road's start on the far side of the model.</summary>
    public static float ComputeStartAwayYaw(IReadOnlyList<Vector3>? points, Bounds model)
    {
        if (!TryGetStartPose(points, out Vector3 start, out _, DefaultSkirtDepth, 1f)) return 0f;
        Vector3 outwards = (start - model.Center).Flat;
        // A start heading of 30 degrees gives 150, and one of 200 gives -20, which wraps to 340. A
        // start almost above or below the centre has no usable heading.
        return outwards.LengthSquared() < 1e-6f ? 0f : Maths.Repeat(180f - Turn.Heading(outwards), 360f);
    }

    static Material? CreateMaterial(string path)
    {
        if (Shader.Find(path) is { } shader) return new Material(shader);
        Log.Error($"[TrackPreviewMeshBuilder] Shader not found at {path}.");
        return null;
    }

    static List<Vector3>? NormalizePoints(IReadOnlyList<Vector3>? points, float skirtDepth, float heightScale)
    {
        if (!PreviewSpace.TryCreate(points, skirtDepth, heightScale, out PreviewSpace space)) return null;
        List<Vector3> kept = [];
        foreach (Vector3 point in points!.Select(space.ToPreview))
        {
            // The test is against the last point kept, so tiny steps still add up. It looks at the
            // plan alone, since a step straight up has no direction there. Kept neighbours lie at
            // least 0.0001 apart, which is enough for SegmentDirection not to need its fallback.
            if (kept.Count == 0 || (point - kept[^1]).XZ.LengthSquared() >= 1e-8f) kept.Add(point);
        }
        return kept.Count < 2 ? null : kept;
    }

    static Vector2 SegmentDirection(Vector3 from, Vector3 to) =>
        (to - from).XZ is var step && step.LengthSquared() > 1e-10f ? Vector2.Normalize(step) : Vector2.UnitY;

    static Vector2 Perp(Vector2 direction) => new(-direction.Y, direction.X);

    /// <summary>
    /// Sets the offset square to the average of the directions before and after the point. Dividing
    /// by the cosine of half the turn keeps the width: a right angle gives 0.707, so the offset is
    /// 1.41 times half. LeastMitre stops this at about 2.86 times, for turns beyond about 139
    /// degrees.
    /// </summary>
    static Vector3 MitredOffset(List<Vector3> line, int at, float half)
    {
        Vector2 entering = at == 0 ? SegmentDirection(line[0], line[1]) : SegmentDirection(line[at - 1], line[at]);
        Vector2 through = entering + (at < line.Count - 1 ? SegmentDirection(line[at], line[at + 1]) : entering);
        Vector2 mitre = Perp(through.LengthSquared() < 1e-6f ? entering : Vector2.Normalize(through));
        return (mitre * half / Maths.Clamp(Vector2.Dot(mitre, Perp(entering)), LeastMitre, 1f)).AtHeight(0f);
    }

    // The wall faces to the right of the way from its first point to its second.
    static void AddWallQuad(MeshBuilder mesh, Vector3 from, Vector3 to) => mesh.AddQuad(
        mesh.AddVertex(from, uv: WallTopUv), mesh.AddVertex(to, uv: WallTopUv),
        mesh.AddVertex(to.WithY(0f), uv: WallFootUv), mesh.AddVertex(from.WithY(0f), uv: WallFootUv));

    /// <summary>
    /// Fans half a disc around the end. Rim starts beside it at step 0, points straight outwards
    /// halfway and finishes on the other side. The walls run from the later rim point to the
    /// earlier so that they face out.
    /// </summary>
    static void AddCap(MeshBuilder mesh, Vector3 end, Vector2 outwards, float radius, int segments)
    {
        Vector3 Rim(int step)
        {
            (float sine, float cosine) = MathF.SinCos(Maths.Pi * step / segments);
            return end + ((Perp(outwards) * cosine + outwards * sine) * radius).AtHeight(0f);
        }

        int centre = mesh.AddVertex(end, uv: RoadUv);
        for (int i = 0; i < segments; i++)
        {
            mesh.AddTriangle(centre, mesh.AddVertex(Rim(i), uv: RoadUv), mesh.AddVertex(Rim(i + 1), uv: RoadUv));
            AddWallQuad(mesh, Rim(i + 1), Rim(i));
        }
    }
}
