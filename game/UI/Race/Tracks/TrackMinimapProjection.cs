/*
 * Maps track points on the ground plane around the middle of the unit square, the longer side
 * filling 0.84 of it.
 */
namespace Vantor.UI.Race;

/// <summary>Fits a track's plan into the unit square, with a margin.</summary>
public readonly struct TrackMinimapProjection(Vector2 center, float scale)
{
    public const float PaddingFraction = 0.08f;

    /// <summary>
    /// False for the default that FromLocalPoints returns when the points are too few or have no
    /// extent.
    /// </summary>
    public bool IsValid => scale > 0f;

    public static TrackMinimapProjection FromLocalPoints(IReadOnlyList<Vector3> points) =>
        TrackPreviewMeshBuilder.PreviewSpace.TryCreate(points, 0f, 0f, out var space)
            ? new TrackMinimapProjection(space.Center, (1f - 2f * PaddingFraction) * space.Scale)
            : default;

    public Vector2 Project(Vector3 local) => (local.XZ - center) * scale + new Vector2(0.5f);
}
