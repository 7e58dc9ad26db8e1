/*
 * Stands in for the race track in cutscene tests, with plain arithmetic in place of a road and
 * fields that a test can read afterwards. The placing methods lead from road position to path to
 * world pose and end in PlaceActorAt, which moves the node and notes the speed. Lights and ticks
 * have no effect.
 */
using Vantor.Cutscenes;
using Vantor.Track;

namespace Vantor.Tests;

/// <summary>A straight road along z with one site, "yard", 10 m to its left. Only the player has a car.</summary>
sealed class FlatWorld : ICutsceneWorld
{
    public readonly Node Car = new("Car");
    public float Speed, Throttle;
    public int Ends;

    public RaceTrack Road => null;

    /// <summary>
    /// Null for everyone but the player, so steps with other actors meet a missing car.
    /// </summary>
    public Node ActorTransform(CutsceneActor actor) => actor == CutsceneActor.Player ? Car : null;

    public void PlaceActor(CutsceneActor actor, float along, float lateral, float speed, float throttle01, bool faceBackward) =>
        PlaceActorOnPath(actor, along, lateral, faceBackward ? 180f : 0f, speed, throttle01, 0f);

    public void PlaceActorOnPath(CutsceneActor actor, float along, float lateral, float yaw, float speed, float throttle01, float steer) =>
        PlaceActorAt(actor, new Vector3(lateral, 0f, along), Turn.AboutUp(yaw).Forward, speed, throttle01, steer);

    public void PlaceActorAt(CutsceneActor actor, Vector3 point, Vector3 forward, float speed, float throttle01, float steer)
    {
        ActorTransform(actor)?.SetPose(point, Turn.Look(forward));
        // Noted even when the actor has no node. Throttle changes only through SetActorThrottle.
        Speed = speed;
    }

    public void SetActorLights(CutsceneActor actor, bool on) { }

    public void SetActorThrottle(CutsceneActor actor, float throttle01) => Throttle = throttle01;

    public bool TryRoadFrame(float along, out Vector3 point, out Vector3 tangent, out Vector3 right, out float halfWidth)
    {
        point = Vector3.Forward * along;
        tangent = Vector3.Forward;
        right = Vector3.Right;
        halfWidth = 4f;
        return true;
    }

    /// <summary>
    /// The spot (30, 20) gives the point (20, 0, 20). An unknown site also fills in a pose, but
    /// returns false.
    /// </summary>
    public bool TrySitePose(string site, Vector2 spot, float heading, out Vector3 point, out Vector3 forward)
    {
        (point, forward) = (new Vector3(spot.X - 10f, 0f, spot.Y), Turn.AboutUp(heading).Forward);
        return site == "yard";
    }

    public void Tick() { }

    /// <summary>
    /// Counted, so that a test can tell one ending from several.
    /// </summary>
    public void End() => Ends++;
}
