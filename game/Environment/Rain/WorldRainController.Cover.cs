/*
 * Keeps cover01, which goes from 0 in the open to 1 under a roof. UpdateCover looks for a roof at
 * intervals, first in the road's covered spans and then with a ray upward, and fades towards the
 * last answer in between. TryFindOnRoad remembers in coverHint how far along the road the camera
 * is, which shortens the next search and also serves the splashes.
 */
using Vantor.Car.Effects;

namespace Vantor.Environment;

// Whether the camera has a roof over it: one of the road's covered spans, or anything that a ray upward hits.
public sealed partial class WorldRainController
{
    const float CoverSampleInterval = 0.2f;
    const float CoverRoadMargin = 3f, CoverRoofHeight = 6.5f;

    /// <summary>A camera this far from the road is not looked for again until it has moved by the second distance.</summary>
    const float FarFromRoad = 30f, FarCameraStep = 10f;

    [Authored] float coverRayLength = 25f, coverFadeSpeed = 3f;

    float cover01, coverTimer;
    bool covered;
    float? coverHint;
    Vector3? farCameraPosition;
    JumpWatch jump;

    void UpdateCover(Vector3 eye, float dt)
    {
        bool isCut = jump.HasJumped(eye);
        // After a jump of the camera the old answer belongs to another place, so it looks at once
        // and takes the new value without a fade.
        if ((coverTimer -= dt) <= 0f || isCut)
        {
            coverTimer = CoverSampleInterval;
            covered = IsUnderCoveredSpan(eye) || Physics.Raycast(eye, Vector3.Up, out _, coverRayLength, groundMask);
        }
        float wanted = covered ? 1f : 0f;
        cover01 = isCut ? wanted : Maths.MoveTowards(cover01, wanted, coverFadeSpeed * dt);
    }

    bool IsUnderCoveredSpan(Vector3 eye)
    {
        if (!road.IsAlive() || coveredSpans.Length == 0) return false;
        // Spares the search of the road while a far camera has moved less than 10.
        if (farCameraPosition is { } far && Vector3.Distance(far, eye) < FarCameraStep) return false;
        if (!TryFindOnRoad(eye, out var point, out float distance)) return false;

        float aside = (eye - point).XZ.Length(), raw = road.RawDistance(distance);
        farCameraPosition = aside > FarFromRoad ? eye : null;
        road.GetHalfWidthsAtDistance(distance, out float left, out float right);
        // Beside the road by more than its wider half and 3, or 6.5 above it, the camera is
        // outside the roof or over it.
        if (aside > Math.Max(left, right) + CoverRoadMargin || eye.Y - point.Y >= CoverRoofHeight) return false;
        // Spans stand in pairs of start and end: with 100, 180, 400, 450, a raw distance of 150 is
        // covered.
        for (int i = 0; i + 1 < coveredSpans.Length; i += 2)
            if (raw >= coveredSpans[i] && raw <= coveredSpans[i + 1]) return true;
        return false;
    }

    bool TryFindOnRoad(Vector3 eye, out Vector3 point, out float distance)
    {
        // The search near the hint counts only if it ends within 30 of the road; otherwise the
        // whole road is searched and its results replace the first ones.
        bool found = coverHint is { } hint && road.GetNearestSplinePointNear(eye, hint, out point, out _, out _, out distance)
            && (eye - point).XZ.Length() <= FarFromRoad || road.GetNearestSplinePoint(eye, out point, out _, out distance);
        coverHint = found ? distance : null;
        return found;
    }
}
