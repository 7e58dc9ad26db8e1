/*
 * Moves an actor between two places on the road with MoveCurves.DriveStop, working out each pose
 * from age and keeping only the last distance along, from which it gets the speed. A lane change
 * is spread over the whole drive.
 */
namespace Vantor.Cutscenes;

/// <summary>Drives from one place on the road to another, and stops there.</summary>
sealed class RoadMove(ICutsceneWorld world, CutsceneStep step) : CarMove(world, step)
{
    const float SidewaysAlong = 0.5f;

    float? previousAlong;

    public override bool Tick(float age, float dt)
    {
        float u = Maths.Clamp01(age / Duration), share = Maths.Clamp01(MoveCurves.DriveStop(u, Step.Seconds, out _));
        float span = Step.toAlong - Step.fromAlong, shift = Step.toLateral - Step.fromLateral;
        bool changesLane = Math.Abs(shift) > LaneChangeMin;
        float along = Step.fromAlong + span * share, lateral = Step.fromLateral + shift * (changesLane ? Maths.SmoothStep(share) : share);
        // The first tick has no earlier place and so counts as no movement.
        float speed = SpeedOf(Math.Abs(along - (previousAlong ?? along)), dt), load = u < 1f ? LoadAt(speed) : 0f;
        previousAlong = along;

        if (changesLane && Math.Abs(span) >= SidewaysAlong)
        {
            // The yaw follows the slope of SmoothStep: a shift of 3 over a span of 30 gives about
            // 8.5 degrees halfway. Atan2 points along the travel, so a car that faces against it
            // gets a half turn more.
            bool reverses = Step.faceBackward == span > 0f;
            float yaw = MathF.Atan2(6f * share * (1f - share) * shift, span) * Maths.Rad2Deg + (reverses ? 180f : 0f);
            World.PlaceActorOnPath(Step.actor, along, lateral, yaw, speed, load);
        }
        else
        {
            World.PlaceActor(Step.actor, along, lateral, speed, load, Step.faceBackward);
        }
        return u >= 1f;
    }

    public override void Settle() => World.PlaceActor(Step.actor, Step.toAlong, Step.toLateral, 0f, 0f, Step.faceBackward);
}
