namespace Vantor.Replay;

// How each kind of shot frames the car.
public sealed partial class ReplayCameraController
{
    const float TvFrameWidth = 7f, TvMinFov = 10f, TvMaxFov = 85f, TvLeadSeconds = 0.06f, TvMostLead = 2f, TvZoomRate = 6f;
    const float ChaseFullSpeed = 45f, ChaseHeight = 2.15f, ChaseLookAhead = 8f, ChaseFollowRate = 8f, ChaseTurnRate = 10f, BonnetZoomRate = 6f;

    /// <summary>How far towards the picture's side the car may slide.</summary>
    const float FrameShare = 0.55f;

    Pose directed = new(Vector3.Zero, Quaternion.Identity, 70f);

    readonly record struct Pose(Vector3 Position, Quaternion Rotation, float Fov);

    public bool TryGetDirectedPose(out Vector3 position, out Quaternion rotation, out float fov)
    {
        (position, rotation, fov) = directed;
        return cameraComponent != null;
    }

    static Vector3 AimPoint(ReplayActor actor) => actor.Node.Position + Vector3.Up * Sightlines.TargetHeight;

    static Quaternion Look(Vector3 from, Vector3 to) =>
        Vector3.DistanceSquared(from, to) < 0.001f ? Quaternion.Identity : Turn.Look(to - from);

    Pose Direct(ReplayActor actor, float dt)
    {
        if (CurrentShot != ReplayCameraShot.Bonnet) return KeepInFrame(CarMounted ? Chase(actor, dt) : Tv(actor, dt), AimPoint(actor));
        actor.GetGameplayFrontCameraPose(out Vector3 position, out Quaternion rotation);
        // Revs drop in an instant as a gear is changed, and the picture must not jump with them.
        return new(position, rotation, Maths.Lerp(directed.Fov, actor.GameplayFrontFieldOfView, Blend(BonnetZoomRate, dt)));
    }

    Pose Tv(ReplayActor actor, float dt)
    {
        (Vector3 eye, Vector3 target) = (stations[currentStation].Position, AimPoint(actor));
        float halfHeight = TvFrameWidth / 2f / cameraComponent.Aspect, away = MathF.Max(Vector3.Distance(eye, target), 1f);
        float fov = Maths.Clamp(2f * MathF.Atan(halfHeight / away) * Maths.Rad2Deg, TvMinFov, TvMaxFov);
        Vector3 lead = actor.Node.Forward * Maths.Clamp(actor.Speed * TvLeadSeconds, 0f, TvMostLead);
        // The zoom eases after a car that drives away. One that comes near would be cut off meanwhile.
        return new(eye, Look(eye, target + lead), MathF.Max(fov, Maths.Lerp(directed.Fov, fov, Blend(TvZoomRate, dt))));
    }

    Pose Chase(ReplayActor actor, float dt)
    {
        (Vector3 target, Vector3 forward) = (AimPoint(actor), actor.Node.Forward);
        float pace = Maths.Clamp01(actor.Speed / ChaseFullSpeed), follow = Blend(ChaseFollowRate, dt);
        Vector3 wanted = target - forward * Maths.Lerp(4.2f, 6.2f, pace) + Vector3.Up * ChaseHeight;
        // A new shot begins where the camera comes to ride, or the car would shoot away from it.
        if (cutPending) wanted -= actor.Velocity / ChaseFollowRate;
        // Protected after the blend, which would otherwise cut through what the wanted place avoids.
        Vector3 eye = Sightlines.Protect(road, target, actor.CurrentDistance, Vector3.Lerp(directed.Position, wanted, follow));
        Quaternion turn = Turn.Slerp(directed.Rotation, Look(eye, target + forward * ChaseLookAhead), Blend(ChaseTurnRate, dt));
        return new(eye, turn, Maths.Lerp(directed.Fov, Maths.Lerp(72f, 86f, pace), follow));
    }

    float Blend(float rate, float dt) => cutPending ? 1f : Smooth.Factor(rate, dt);

    /// <summary>The picture is narrow: a camera that looks ahead of a sliding car must give way before it loses it.</summary>
    Pose KeepInFrame(Pose pose, Vector3 target)
    {
        float room = MathF.Atan(MathF.Tan(pose.Fov / 2f * Maths.Deg2Rad) * cameraComponent.Aspect * FrameShare) * Maths.Rad2Deg;
        float aside = Maths.DeltaAngle(Turn.Heading(pose.Rotation.Forward), Turn.Heading(target - pose.Position));
        return pose with { Rotation = Turn.AboutUp(aside - Maths.ClampSigned(aside, room)) * pose.Rotation };
    }
}
