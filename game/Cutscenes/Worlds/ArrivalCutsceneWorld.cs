/*
 * Runs the staged arrival set as a cutscene world, in which only Rival1 can be moved. Placements
 * along the path are turned into a point and a direction, and all of them end in PlaceActorAt,
 * which drives the car and remembers the pose. Tick then repeats that pose in frames without a
 * placement, but only while a throttle is held. Placements of other actors do nothing, though
 * lights also work on the parked player car.
 */
using Vantor.Car;
using Vantor.Car.Preview;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Cutscenes;

/// <summary>
/// A set away from any race, with a road and a camera of its own. Rival1 pulls up at its mark, from which "along" counts;
/// the Player is a parked car.
/// </summary>
public sealed partial class ArrivalCutsceneWorld : Component, ICutsceneWorld
{
    const float HalfWidthOffRoad = 5f;

    CarController_V2 car, playerCar;
    ScriptedDisplayDrive? drive;
    CurvedLeg path;
    Node? site;
    Vector3 lastPoint, lastForward;
    /// <summary>
    /// NaN stands for a placement that gave no parked steering angle.
    /// </summary>
    float lastSteer = float.NaN, heldThrottle;
    /// <summary>
    /// Negative until the first placement, which keeps HoldPose from driving the car to an unset
    /// pose.
    /// </summary>
    int lastPoseFrame = -1;
    bool lightsWarned;

    public RaceTrack? Road { get; private set; }

    public Node? ActorTransform(CutsceneActor actor) => CarOf(actor)?.Node;

    public void PlaceActor(CutsceneActor actor, float along, float lateral, float speed, float throttle01, bool faceBackward) =>
        PlaceActorOnPath(actor, along, lateral, faceBackward ? 180f : 0f, speed, throttle01);

    public void PlaceActorOnPath(CutsceneActor actor, float along, float lateral, float yawDegrees, float speed, float throttle01,
        float parkedSteer = float.NaN)
    {
        // "along" 0 is the path's end. On a path of 30 metres, -10 samples it at 20, while 5 gives
        // s = 35 and within = 30: the car stands 5 metres straight on from the end.
        float s = path.Length + along, within = Math.Clamp(s, 0f, path.Length);
        Vector3 direction = CutscenePoseRules.Flat(path.LegTangent(s));
        Vector3 point = path.SampleLeg(within) + direction * (s - within) + Vector3.Cross(Vector3.Up, direction) * lateral;
        PlaceActorAt(actor, point, Turn.AboutUp(yawDegrees) * direction, speed, throttle01, parkedSteer);
    }

    public void PlaceActorAt(CutsceneActor actor, Vector3 point, Vector3 forward, float speed, float throttle01,
        float parkedSteer = float.NaN)
    {
        if (actor != CutsceneActor.Rival1 || !drive.IsAlive()) return;
        lastPoint = point;
        lastForward = forward;
        lastSteer = parkedSteer;
        lastPoseFrame = Time.FrameCount;
        // The held throttle is a floor: held at 0.6, a placement with 0.2 still drives at 0.6.
        drive.Drive(point, forward, speed, Math.Max(heldThrottle, throttle01), parkedSteer);
    }

    public void SetActorLights(CutsceneActor actor, bool on)
    {
        if (CarOf(actor) is { } lit)
        {
            PreviewCarStaging.InitializePhotoLights(lit, on, 1f);
            return;
        }
        if (!lightsWarned)
            Log.Info($"[Cutscene] Lights step on {actor} does nothing: the arrival set stages only Rival1 and a parked player car.");
        lightsWarned = true;
    }

    public void SetActorThrottle(CutsceneActor actor, float throttle01)
    {
        if (actor != CutsceneActor.Rival1) return;
        // Once the held throttle is zero, Tick no longer drives the car, so the drop to zero is
        // sent here by one last pose. If a placement was already made this frame, HoldPose sends
        // nothing.
        bool lifts = heldThrottle > 0f && throttle01 <= 0f;
        heldThrottle = Maths.Clamp01(throttle01);
        if (lifts) HoldPose();
    }

    public void Tick()
    {
        if (heldThrottle > 0f) HoldPose();
    }

    /// <summary>
    /// The axes are those of the mark, not of the road, so the frame runs straight on and exists at
    /// any "along". The road only supplies the width, with 5 metres to each side where it has none
    /// to give.
    /// </summary>
    public bool TryRoadFrame(float along, out Vector3 point, out Vector3 tangent, out Vector3 right, out float halfWidth)
    {
        (point, tangent, right) = (carMark.Position + carMark.Forward * along, carMark.Forward, carMark.Right);
        if (!((ICutsceneWorld)this).TryRoadAt(point, out _, out halfWidth)) halfWidth = HalfWidthOffRoad;
        return true;
    }

    /// <summary>
    /// Only the site that the set was built on is known; another name passes null and answers
    /// false.
    /// </summary>
    public bool TrySitePose(string name, Vector2 spot, float heading, out Vector3 point, out Vector3 forward) =>
        CutscenePoseRules.TrySitePose(name == siteName ? site : null, spot, heading, out point, out forward);

    CarController_V2? CarOf(CutsceneActor actor) => actor switch
    {
        CutsceneActor.Player => playerCar.OrNull(),
        CutsceneActor.Rival1 => car.OrNull(),
        _ => null,
    };

    void HoldPose()
    {
        // A placement made this frame wins. Otherwise the car is driven at its old pose with speed
        // 0, and PlaceActorAt adds the held throttle.
        if (lastPoseFrame >= 0 && lastPoseFrame != Time.FrameCount)
            PlaceActorAt(CutsceneActor.Rival1, lastPoint, lastForward, 0f, 0f, lastSteer);
    }
}
