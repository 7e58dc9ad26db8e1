using Vantor.Rendering;

namespace Vantor.Race;

// A slide can swing the lens out over the guard rail, which would then lie across the picture as a bare band.
public sealed partial class ChaseCameraController
{
    /// <summary>Metres that the lens is past the road's edge when rails begin to sink, and when they are gone.</summary>
    const float RailsYieldFrom = -0.6f, RailsGoneFrom = 0f;

    void YieldRails() =>
        Roadside.RailsYield = view == CameraView.Chase ? Maths.SmoothRamp(RailsYieldFrom, RailsGoneFrom, PastRoadEdge()) : 0f;

    float PastRoadEdge()
    {
        if (!hasRenderDistance || !road.GetNearestSplinePointNear(Node.Position, renderDistanceAlongSpline, out Vector3 middle, out _,
            out Vector3 right, out float distance, RoadSearchRadius)) return RailsYieldFrom;
        float lateral = Vector3.Dot(Node.Position - middle, right);
        return MathF.Abs(lateral) - road.GetHalfWidthAtDistance(distance, lateral);
    }
}
