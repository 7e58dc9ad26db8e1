using Vantor.Track;

namespace Vantor.Car.Effects;

/// <summary>What all effects that lie flat on the ground share: where the road is, how high, and whether anybody is looking.</summary>
public static partial class GroundFx
{
    /// <summary>Metres above the ground.</summary>
    public const float BodyShadowLift = 0.006f, WheelShadowLift = 0.01f, GlowLift = 0.012f;
    public const int TyreMarkQueue = 2980, ShadowQueue = 2985, GlowQueue = 2995;

    /// <summary>Metres past the road's edge.</summary>
    public const float EdgeFadeStart = 0.15f, EdgeFadeEnd = 0.75f;

    const float RoadRetryInterval = 1f, MaxFrameOffset = 30f, StaleStep = 10f, CullMargin = 3f;
    const int MaxCullCameras = 4;

    /// <summary>The road at one distance along it.</summary>
    public struct RoadFrame
    {
        public bool valid;
        public float distance;
        public Vector3 center, tangent, right;
        public float halfLeft, halfRight;
    }

    /// <summary>One effect's memory of where on the road it was, which spares it a search of the whole road.</summary>
    public struct RoadLink
    {
        RaceTrack? road;
        float hintDistance, frameOffset;
        bool hasHint;

        public readonly RaceTrack? Road => road;

        public void Reset() => this = default;

        public bool TryGetFrame(Vector3 anchor, out RoadFrame frame)
        {
            if (!road.IsAlive()) (road, hasHint) = (FindRoad(), false);
            return GroundFx.TryGetFrame(road, anchor, ref hintDistance, ref hasHint, ref frameOffset, out frame);
        }
    }

    static readonly Frustum[] CullPlanes = new Frustum[MaxCullCameras];
    static readonly Vector3[] CullEyes = new Vector3[MaxCullCameras];

    /// <summary>Half the height of a view at one metre, which the chase camera's usual lens makes 1.</summary>
    static readonly float[] CullLenses = new float[MaxCullCameras];
    static readonly RayHit[] ProbeHits = new RayHit[16];
    static RaceTrack? sharedRoad;
    static float sharedRoadRetryAt;
    static int cullCameraCount, cullFrame = -1;

    static GroundFx() => GameLoop.Resetting += () => (sharedRoad, sharedRoadRetryAt, cullFrame) = (null, 0f, -1);

    /// <summary>The scene's road. Where there is none, the scene is searched once a second at most.</summary>
    public static RaceTrack? FindRoad()
    {
        if (sharedRoad.IsAlive()) return sharedRoad;
        float now = Time.UnscaledNow;
        if (now < sharedRoadRetryAt && sharedRoadRetryAt <= now + RoadRetryInterval) return null;
        sharedRoadRetryAt = now + RoadRetryInterval;
        return sharedRoad = Scenes.Find<RaceTrack>();
    }

    public static bool TryGetFrame(
        RaceTrack? road, Vector3 anchor, ref float hintDistance, ref bool hasHint, ref float frameOffset, out RoadFrame frame)
    {
        frame = default;
        if (!road.IsAlive()) return false;

        bool hadHint = hasHint;
        hasHint = false;
        (Vector3 nearest, float distance) = (default, 0f);
        bool hintHolds = hadHint && road.GetNearestSplinePointNear(anchor, hintDistance, out nearest, out _, out _, out distance)
            && (nearest - anchor).Flat.Length() <= MathF.Max(MaxFrameOffset, frameOffset + StaleStep);
        if (!hintHolds && !road.GetNearestSplinePoint(anchor, out nearest, out _, out distance)) return false;
        frameOffset = hadHint ? (nearest - anchor).Flat.Length() : 0f;
        if (!road.GetPointAtDistance(distance, out Vector3 center, out Vector3 tangent, out Vector3 right)) return false;

        (hintDistance, hasHint) = (distance, true);
        frame = new RoadFrame { valid = true, distance = distance, center = center, tangent = tangent, right = right };
        road.GetHalfWidthsAtDistance(distance, out frame.halfLeft, out frame.halfRight);
        if (frame.halfLeft + frame.halfRight < 0.5f) frame.halfLeft = frame.halfRight = float.MaxValue;
        return true;
    }

    /// <summary>The metres along the road from a point of its centre line to the place beside another point.</summary>
    public static float PlanarAdvance(Vector3 center, Vector3 tangent, Vector3 point)
    {
        float level = tangent.XZ.LengthSquared();
        return level > 0.05f ? Vector2.Dot((point - center).XZ, tangent.XZ) / level : 0f;
    }

    public static float SampleHeight(RaceTrack? road, in RoadFrame frame, Vector3 point) => SampleHeight(road, frame, point, out _);

    /// <summary>The height of the drawn surface under a point near the frame; beyond the edge, that of the edge.</summary>
    public static float SampleHeight(RaceTrack? road, in RoadFrame frame, Vector3 point, out float pastEdge)
    {
        pastEdge = 0f;
        if (!road.IsAlive()) return frame.center.Y;

        float distance = frame.distance + PlanarAdvance(frame.center, frame.tangent, point);
        if (road.GetPointAtDistance(distance, out Vector3 center, out Vector3 tangent, out Vector3 right))
            distance += PlanarAdvance(center, tangent, point);
        else (center, right) = (frame.center, frame.right);
        if (!road.GetRenderSurfaceHeightAtDistance(distance, out float height)) return frame.center.Y;

        float lateral = Vector2.Dot(right.XZ, (point - center).XZ), onRoad = Maths.Clamp(lateral, -frame.halfLeft, frame.halfRight);
        pastEdge = MathF.Abs(lateral - onRoad);
        return height + onRoad * road.GetCrossSlopeAtDistance(distance);
    }

    public static float EdgeFade(float pastEdge) => Maths.InverseLerp(EdgeFadeEnd, EdgeFadeStart, pastEdge);

    public static bool StandsOnRoad(RaceTrack? road, in RoadFrame frame, Vector3 groundPoint) =>
        MathF.Abs(SampleHeight(road, frame, groundPoint, out float pastEdge) - groundPoint.Y) < 0.5f && pastEdge < 1.5f;

    /// <summary>
    /// As many metres as a point seems to be away from the chase camera, in the view that shows it largest: a long lens brings it near.
    /// 0 without a camera.
    /// </summary>
    public static float ViewMetres(Vector3 point)
    {
        TakeCameras();
        float nearest = cullCameraCount > 0 ? float.MaxValue : 0f;
        for (int i = 0; i < cullCameraCount; i++) nearest = MathF.Min(nearest, Vector3.Distance(CullEyes[i], point) * CullLenses[i]);
        return nearest;
    }

    /// <summary>Never true without a camera, or with too many to ask.</summary>
    public static bool IsOffScreen(Vector3 center, float radius)
    {
        TakeCameras();
        var box = new Bounds(center, Vector3.Zero).Grown(radius + CullMargin);
        for (int i = 0; i < cullCameraCount; i++)
            if (CullPlanes[i].Intersects(box)) return false;
        return cullCameraCount > 0;
    }

    static void TakeCameras()
    {
        if (cullFrame == Time.FrameCount) return;
        cullFrame = Time.FrameCount;
        cullCameraCount = Camera.Running.Count > MaxCullCameras ? -1 : Camera.Running.Count;
        for (int i = 0; i < cullCameraCount; i++)
        {
            Camera camera = Camera.Running[i];
            (CullPlanes[i], CullEyes[i]) = (camera.Frustum, camera.Node.Position);
            CullLenses[i] = MathF.Min(MathF.Tan(camera.fieldOfView / 2f * Maths.Deg2Rad), 1f);
        }
    }

    /// <summary>The nearest fixed ground straight below that is level enough to stand on.</summary>
    public static bool TryProbeGround(Node ignoreRoot, Vector3 origin, float range, out Vector3 point, out Vector3 normal)
    {
        foreach (RayHit hit in ProbeHits.AsSpan(0, Physics.Raycast(origin, Vector3.Down, ProbeHits, range)))
        {
            if (hit.Distance <= 0f || hit.Normal.Y < 0.5f || hit.Collider.IsTrigger || hit.Body != null) continue;
            if (ignoreRoot != null && hit.Collider.Node.IsWithin(ignoreRoot)) continue;
            (point, normal) = (hit.Point, hit.Normal);
            return true;
        }
        (point, normal) = (Vector3.Zero, Vector3.Up);
        return false;
    }

    public static bool TryProbeSurfaceY(Node ignoreRoot, Vector3 point, float originY, float range, out float y)
    {
        bool found = TryProbeGround(ignoreRoot, point.WithY(originY), range, out Vector3 ground, out _);
        y = ground.Y;
        return found;
    }
}
