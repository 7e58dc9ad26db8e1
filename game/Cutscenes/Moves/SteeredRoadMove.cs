/*
 * Moves an actor along the road, each pose worked out from age alone with no state between ticks.
 * MoveCurves gives the share of the way and its rate, from which come the speed, LateralAt's place
 * across the road and YawAt's heading.
 */
namespace Vantor.Cutscenes;

/// <summary>A move along the road with its lane change in a window of its own. It may wait first, and may drive away.</summary>
sealed class SteeredRoadMove(ICutsceneWorld world, CutsceneStep step) : CarMove(world, step)
{
    const float LongestDrive = 4f;    // times its seconds; by then nobody sees a car that drives away

    public override bool DrivesOn => Step.driveAway;

    float Span => Step.toAlong - Step.fromAlong;
    float Shift => Step.toLateral - Step.fromLateral;

    public override bool Tick(float age, float dt)
    {
        if (age < Step.StartHold)
        {
            float steer = Math.Abs(Shift) > LaneChangeMin ? Maths.Sign(Shift) * PullOutSteer : float.NaN;
            World.PlaceActorOnPath(Step.actor, Step.fromAlong, LateralAt(0f), 0f, 0f, 0f, steer);
            return false;
        }
        // Driving away, u runs on to 4 and the car passes toAlong at its cruising rate, though
        // Tick reports the end from 1 on. Otherwise it stops at 1.
        float u = Math.Min((age - Step.StartHold) / Duration, DrivesOn ? LongestDrive : 1f);
        float share = Step.driveAway ? MoveCurves.EaseInThenCruise(u, out float rate) : MoveCurves.DriveStop(u, Step.Seconds, out rate);
        float speed = rate * Math.Abs(Span) / Duration, load = u < 1f ? LoadAt(speed) : 0f;
        if (load == 0f && Step.driveAway) load = DriveAwayLoad;
        World.PlaceActorOnPath(Step.actor, Step.fromAlong + share * Span, LateralAt(share), YawAt(share), speed, load);
        return u >= 1f;
    }

    public override void Settle() => World.PlaceActorOnPath(Step.actor, Step.toAlong, Step.toLateral, 0f, 0f, 0f);

    float LateralAt(float share)
    {
        // The window may be given in either order. From 0.4 to 0.8, a share of 0.6 has made half
        // the shift. The least width avoids a division by zero.
        float from = Math.Min(Step.LateralFrom, Step.LateralTo), width = Math.Max(Math.Abs(Step.LateralTo - Step.LateralFrom), 0.001f);
        return Step.fromLateral + Shift * Maths.SmoothStep((share - from) / width);
    }

    float YawAt(float share)
    {
        // The heading comes from the sideways change between one FacingWindow behind and one
        // ahead; with almost no span that window would grow without bound.
        if (Math.Abs(Span) < 0.01f) return 0f;
        float window = FacingWindow / Math.Abs(Span);
        return MathF.Atan2(LateralAt(share + window) - LateralAt(share - window), 2f * FacingWindow * Maths.Sign(Span)) * Maths.Rad2Deg;
    }
}
