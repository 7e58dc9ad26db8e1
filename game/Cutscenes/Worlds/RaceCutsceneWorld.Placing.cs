/*
 * Moves the actors of a race cutscene and keeps them where they were put. PlaceActor and
 * PlaceActorOnPath get a road pose from RoadPose, PlaceActorAt takes a free one, and all pass
 * through Drive, which moves the car and stamps the pose with the frame. Tick repeats poses whose
 * stamp is not from this frame. Placements of the player also record the road place and speed from
 * which the race may take over.
 */
using Vantor.Vehicle;

namespace Vantor.Cutscenes;

// Poses the cars, and holds each at its last pose in frames in which no step moves it.
public sealed partial class RaceCutsceneWorld
{
    readonly record struct Pose(Vector3 Point, Vector3 Forward, float ParkedSteer, int Frame);

    readonly record struct RoadPlace(Vector3 Point, Vector3 Forward, float Distance, float Lateral);

    /// <summary>
    /// Null until an actor is first driven, so Tick leaves alone a car that no step has placed.
    /// </summary>
    readonly Pose?[] poses = new Pose?[ActorCount];
    readonly float[] heldThrottle = new float[ActorCount];

    public Node? ActorTransform(CutsceneActor actor) => SlotOf(actor).Car.OrNull()?.Node;

    public void PlaceActor(CutsceneActor actor, float along, float lateral, float speed, float throttle01, bool faceBackward)
    {
        if (RoadPose(SlotOf(actor).Grid, along, lateral, faceBackward ? 180f : 0f) is not { } place) return;
        Drive(actor, place.Point, place.Forward, speed, throttle01, float.NaN);
        // A player's car facing backward is no state to race on from, so the last handoff stands.
        if (actor == CutsceneActor.Player && !faceBackward) RecordHandoff(place.Distance, place.Lateral, speed);
    }

    public void PlaceActorOnPath(CutsceneActor actor, float along, float lateral, float yawDegrees, float speed, float throttle01,
        float parkedSteer = float.NaN)
    {
        if (RoadPose(SlotOf(actor).Grid, along, lateral, yawDegrees) is not { } place) return;
        Drive(actor, place.Point, place.Forward, speed, throttle01, parkedSteer);
        if (actor == CutsceneActor.Player) RecordHandoff(place.Distance, place.Lateral, speed);
    }

    public void PlaceActorAt(CutsceneActor actor, Vector3 point, Vector3 forward, float speed, float throttle01,
        float parkedSteer = float.NaN)
    {
        // The held throttle is a floor: held at 0.5, a call with 0.2 drives at 0.5.
        Drive(actor, point, forward, speed, Math.Max(throttle01, heldThrottle[(int)actor]), parkedSteer);
        // A free point has no road distance of its own, so the nearest place on the road is
        // recorded; with none, the last handoff stands.
        if (actor == CutsceneActor.Player && CutscenePoseRules.TryRoadAt(track, point, out float distance, out float lateral, out _))
            RecordHandoff(distance, lateral, speed);
    }

    public void SetActorThrottle(CutsceneActor actor, float throttle01) => heldThrottle[(int)actor] = Maths.Clamp01(throttle01);

    public void Tick()
    {
        for (int i = 0; i < ActorCount; i++)
        {
            // Calls Drive directly and not a placement method: the speed of 0 would otherwise
            // overwrite the handoff speed that the last step left.
            if (poses[i] is { } pose && pose.Frame != Time.FrameCount)
                Drive((CutsceneActor)i, pose.Point, pose.Forward, 0f, heldThrottle[i], pose.ParkedSteer);
        }
    }

    /// <summary>
    /// Rivals go by their order in the list, Rival1 being the first. With too few, the result is an
    /// empty slot whose null car makes Drive return. Extras count "along" from the player's mark.
    /// </summary>
    Slot SlotOf(CutsceneActor actor) => actor switch
    {
        CutsceneActor.Player => new Slot(player, playerGrid, playerLateral),
        CutsceneActor.Rival1 or CutsceneActor.Rival2 => rivals.ElementAtOrDefault(actor - CutsceneActor.Rival1),
        _ => new Slot(extras[(int)actor].Car, playerGrid, 0f),
    };

    RoadPlace? RoadPose(float grid, float along, float lateral, float yaw)
    {
        if (Road == null) return null;
        float distance = track.AdvanceRaceDistance(grid, along);
        if (!track.GetPointAtDistance(distance, out Vector3 centre, out Vector3 tangent, out Vector3 right)) return null;
        // The lateral is made legal before the point is built, and the adjusted value is returned,
        // so a handoff gets the place where the car really stands.
        lateral =
            CutscenePoseRules.LegalLateral(lateral, track.GetHalfWidthAtDistance(distance, Maths.Sign(lateral)), centre, tangent, right);
        Vector3 point = centre + right * lateral;
        // Without a surface height here, the point keeps the one worked out from the road's
        // centre.
        if (track.GetRenderSurfaceHeightAtDistance(distance, lateral, out float height)) point.Y = height;
        return new RoadPlace(point, Turn.AboutUp(yaw) * tangent, distance, lateral);
    }

    void Drive(CutsceneActor actor, Vector3 point, Vector3 forward, float speed, float throttle01, float parkedSteer)
    {
        CarController_V2 car = SlotOf(actor).Car;
        if (!car.IsAlive()) return;
        speed = Math.Max(speed, 0f);
        // Extras are moved by the display drive attached when they were staged, race cars by their
        // own controller.
        if (extras[(int)actor].Drive is { } drive) drive.Drive(point, forward, speed, throttle01, parkedSteer);
        else car.DriveScripted(point, forward, speed, throttle01, parkedSteer);
        // Stamped even when the call came from Tick, so a held pose is renewed once in each frame.
        poses[(int)actor] = new Pose(point, forward, parkedSteer, Time.FrameCount);
    }
}
