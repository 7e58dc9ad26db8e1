namespace Vantor.UI.Widgets;

// For finding a point's offsets: put the rect where it should be seen, switch "calibrate" on, and log them.
public sealed partial class WorldAnchoredPoint
{
    public enum CalibrateInto { Metres, Pixels }

    [Authored] bool calibrate;
    [Authored] CalibrateInto calibrateInto;

    string? blockedReason;

    public void LogOffsets() =>
        Log.Info($"[WorldAnchoredPoint] {Node.Name}: world offset {worldOffset:F3} ({offsetSpace}), ui offset {uiOffset:F1} px");

    /// <summary>Says once for each reason why the point does not move; none clears the reason.</summary>
    public void ReportBlocked(string reason)
    {
        if (reason != null && reason != blockedReason) Log.Warning($"[WorldAnchoredPoint] {Node.Name} is holding still: {reason}.");
        blockedReason = reason;
    }

    void Calibrate(UiRect parent)
    {
        current = null;
        if (calibrateInto == CalibrateInto.Pixels)
        {
            uiOffset = Self.LocalPosition - Project(parent)?.Point ?? uiOffset;
            return;
        }

        if (ResolveAnchor() is not { } anchor || ProjectionCamera is not { } camera) return;
        if (camera.WorldToScreen(anchor.Position).Z is not (> 0f and var depth)) return;
        var offset = RectStageSolver.WorldPoint(camera, parent.LocalToScreen(Self.LocalPosition - uiOffset), depth) - anchor.Position;
        worldOffset = offsetSpace == OffsetSpace.Anchor ? anchor.Rotation.Inverted() * offset : offset;
    }
}
