using Vantor.Environment;

namespace Vantor.Places;

/// <summary>The dark stage on which a road's model turns while it is picked or a run is studied.</summary>
public sealed class TrackSelectionArea : MenuArea
{
    const float ModelRadius = 0.9f, OrthographicDistance = 2.25f;

    [Authored(Optional = true)] Node? previewPivot;
    [Authored] float previewScale = 1f;

    public float PreviewScale => MathF.Max(previewScale, 0.01f);

    /// <summary>Where the screen hangs its model; unless one is authored, where that just fits the view.</summary>
    public Node? PreviewPivot => previewPivot ??= AreaCamera is { } camera
        ? PreRaceArea.PivotBefore(this, "TrackPreviewPivot", camera.orthographic ? OrthographicDistance : FittingDistance(camera))
        : null;

    static float FittingDistance(Camera camera) => ModelRadius / MathF.Sin(camera.fieldOfView / 2f * Maths.Deg2Rad);
}
