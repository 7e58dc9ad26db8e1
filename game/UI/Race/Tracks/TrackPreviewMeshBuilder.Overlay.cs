/*
 * Builds a flat ribbon that highlights a stretch of a track's line, with a disc at its start.
 * BuildStageOverlay fits the whole track to a PreviewSpace, cuts out the stretch with SpanOf and
 * then works in model space, so the line width and the lifts are fractions of the track's longer
 * side. It returns null for a track without extent or a stretch of fewer than three points.
 */
namespace Vantor.UI.Race;

public static partial class TrackPreviewMeshBuilder
{
    const float RibbonLift = 0.004f, MarkLift = 0.008f, MarkRadiusShare = 0.62f;
    const int MarkSides = 12;

    static readonly Vector2 MarkUv = new(-1f, 0f);

    /// <summary>Leads from a track's own space into the model's, whose larger side is 1 and whose base lies at height 0.</summary>
    public readonly record struct PreviewSpace(Vector2 Center, float Scale, float MinY, float SkirtDepth, float HeightScale)
    {
        public static bool TryCreate(IReadOnlyList<Vector3>? points, float skirtDepth, float heightScale, out PreviewSpace space)
        {
            space = default;
            if (points is not { Count: > 1 }) return false;
            var box = Bounds.Around([.. points]);
            float span = MathF.Max(box.Size.X, box.Size.Z);
            if (span <= 0.001f) return false;
            // One scale serves both axes to keep the proportions: a track of 400 by 250 becomes 1
            // by 0.625.
            space = new PreviewSpace(box.Center.XZ, 1f / span, box.Min.Y, skirtDepth, MathF.Max(heightScale, 0f));
            return true;
        }

        /// <summary>
        /// The lowest point lands at SkirtDepth, and a HeightScale of 0 flattens all others to it.
        /// </summary>
        public Vector3 ToPreview(Vector3 local) =>
            ((local.XZ - Center) * Scale).AtHeight(SkirtDepth + HeightScale * Scale * (local.Y - MinY));

        public Vector2 ToPreviewDirection(Vector3 local) => local.XZ.LengthSquared() > 1e-10f ? Vector2.Normalize(local.XZ) : Vector2.Zero;
    }

    /// <summary>The highlight of a span of the line, with a disc where it starts. A span that is not on the line means all of it.</summary>
    public static Mesh? BuildStageOverlay(
        IReadOnlyList<Vector3>? points, int start, int end, bool reverse, Color line, Color marks, float lineWidth,
        float skirtDepth = DefaultSkirtDepth, float heightScale = 1f)
    {
        if (!PreviewSpace.TryCreate(points, skirtDepth, heightScale, out PreviewSpace space)) return null;
        List<Vector3> span = [.. SpanOf(points!, start, end)!.Select(space.ToPreview)];
        if (span.Count < 3) return null;
        // Turned before the mesh is built, so that span[0], where the disc goes, is the start in
        // the direction of travel.
        if (reverse) span.Reverse();

        var mesh = new MeshBuilder();
        float along = 0f;    // line widths
        for (int i = 0; i < span.Count; i++)
        {
            Vector3 before = span[Math.Max(i - 1, 0)], after = span[Math.Min(i + 1, span.Count - 1)];
            // The direction runs between both neighbours, which smooths the bends; an end point
            // stands in for its own missing neighbour.
            Vector3 side = Perp(space.ToPreviewDirection(after - before)).AtHeight(0f) * lineWidth / 2f;
            Vector3 centre = span[i] + Vector3.Up * RibbonLift;
            along += Vector3.Distance(before, span[i]) / lineWidth;
            mesh.AddVertex(centre + side, uv: new(0f, along), color: line);
            mesh.AddVertex(centre - side, uv: new(1f, along), color: line);
            // Point i owns vertices 2i and 2i + 1, so at i = 3 the quad joins 4 and 5 to 6 and 7.
            if (i > 0) mesh.AddQuad(2 * i - 2, 2 * i, 2 * i + 1, 2 * i - 1);
        }

        int Mark(Vector2 offset) =>
            mesh.AddVertex(span[0] + (offset * MarkRadiusShare * lineWidth).AtHeight(MarkLift), uv: MarkUv, color: marks);
        int Corner(int index) => Mark(Vector2.FromAngle(360f * index / MarkSides));
        for (int i = 0; i < MarkSides; i++) mesh.AddTriangle(Mark(Vector2.Zero), Corner(i + 1), Corner(i));
        return mesh.ToMesh("TrackStageOverlay");
    }

    /// <summary>
    /// Both ends are included. Of 10 points, 7 to 2 gives 7, 8, 9, 1, 2, leaving out 0 at the seam.
    /// </summary>
    static IEnumerable<Vector3>? SpanOf(IReadOnlyList<Vector3> points, int start, int end)
    {
        if (Math.Min(start, end) < 0 || Math.Max(start, end) >= points.Count) return points;

        // A closed line's first point repeats its last.
        return end >= start ? points.Take(start..(end + 1)) : points.Skip(start).Concat(points.Take(1..(end + 1)));
    }
}
