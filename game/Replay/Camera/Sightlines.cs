using Vantor.Track;

namespace Vantor.Replay;

/// <summary>
/// Where a replay's camera may stand and what it can see. Trees and houses have no colliders, so it also keeps to the road.
/// </summary>
static class Sightlines
{
    /// <summary>Metres above a car's root at which the cameras aim.</summary>
    public const float TargetHeight = 0.65f;

    const float CameraCollisionRadius = 0.24f, CameraSurfaceClearance = 0.32f, NearestChase = 0.8f, LiftStep = 0.45f;
    const int MostLifts = 5;

    /// <summary>Metres beside the asphalt in which nothing tall grows.</summary>
    const float OpenVerge = 0.6f;
    const float ProbeSpacing = 5f;

    /// <summary>Metres kept from the road's edge, whose wall would push the camera up against the car.</summary>
    const float WallRoom = 1.2f;

    /// <summary>Beside the lens, where nothing has an outline, a car counts as this far ahead.</summary>
    const float LeastDepth = 0.3f;

    /// <summary>In metres, from its root.</summary>
    static readonly Bounds CarBox = new(new Vector3(0f, 0.65f, 0f), new Vector3(1.7f, 1.3f, 4f));

    public static bool IsInside(Vector3 position) => Physics.OverlapsAny(position, CameraCollisionRadius);

    public static Vector3 Lifted(Vector3 position)
    {
        for (int lift = 0; lift < MostLifts && IsInside(position); lift++) position.Y += LiftStep;
        return position;
    }

    /// <param name="ignoredMetres">What stands this near to the target does not count.</param>
    public static bool IsClear(Vector3 eye, Vector3 target, float ignoredMetres)
    {
        float reach = Vector3.Distance(eye, target) - ignoredMetres;
        return reach <= 0f || !Physics.Raycast(eye, Vector3.Normalize(target - eye), out _, reach);
    }

    /// <summary>Whether the line between two points, each with its distance along the road, stays above the road all the way.</summary>
    public static bool KeepsToRoad(RaceTrack road, Vector3 eye, float eyeDistance, Vector3 target, float targetDistance)
    {
        int stretches = Maths.CeilToInt(MathF.Abs(targetDistance - eyeDistance) / ProbeSpacing);
        for (int i = 1; i < stretches; i++)
        {
            float share = (float)i / stretches, distance = road.AdvanceRaceDistance(Maths.Lerp(eyeDistance, targetDistance, share), 0f);
            if (!road.GetPointAtDistance(distance, out Vector3 centre, out _, out Vector3 right)) return false;
            Vector3 offset = Vector3.Lerp(eye, target, share) - centre;
            float room = road.GetHalfWidthAtDistance(distance, Maths.Sign(Vector3.Dot(offset, right))) + OpenVerge;
            if (offset.Flat.Length() > room || offset.Y < 0f) return false;
        }
        return true;
    }

    /// <summary>The place nearest to the wanted one that is over the road and has nothing solid between it and the target.</summary>
    public static Vector3 Protect(RaceTrack road, Vector3 target, float targetDistance, Vector3 wanted)
    {
        float hint = road.AdvanceRaceDistance(targetDistance, 0f);
        if (road.GetNearestSplinePointNear(wanted, hint, out Vector3 centre, out _, out Vector3 right, out float distance))
        {
            float lateral = Vector3.Dot(wanted - centre, right), side = Maths.Sign(lateral);
            wanted -= right * side * MathF.Max(MathF.Abs(lateral) + WallRoom - road.GetHalfWidthAtDistance(distance, side), 0f);
        }

        (Vector3 direction, float reach) = ((wanted - target).Normalized(), Vector3.Distance(target, wanted));
        if (reach > 0.001f && Physics.SphereCast(target, CameraCollisionRadius, direction, out RayHit hit, reach))
            wanted = target + direction * Maths.Clamp(hit.Distance - CameraSurfaceClearance, NearestChase, reach);
        return Lifted(wanted);
    }

    /// <returns>The share of the watched car's outline that another hides.</returns>
    public static float HiddenShare(Vector3 eye, Node watched, Node other)
    {
        if (Vector3.DistanceSquared(eye, other.Position) > Vector3.DistanceSquared(eye, watched.Position)) return 0f;
        Quaternion toEye = Turn.Look(watched.Position - eye).Inverted();
        Rect outline = OutlineOf(watched, eye, toEye);
        Vector2 hidden = outline.Intersection(OutlineOf(other, eye, toEye)).Size / outline.Size;
        return hidden.X * hidden.Y;
    }

    static Rect OutlineOf(Node car, Vector3 eye, Quaternion toEye)
    {
        (var least, var most) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        for (int i = 0; i < 8; i++)
        {
            Vector3 corner = toEye * (car.PointToWorld(CarBox.Corner(i)) - eye);
            Vector2 seen = corner.XY / MathF.Max(corner.Z, LeastDepth);
            (least, most) = (Vector2.Min(least, seen), Vector2.Max(most, seen));
        }
        return Rect.FromMinMax(least, most);
    }
}
