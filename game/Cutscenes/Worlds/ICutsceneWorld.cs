using Vantor.Track;

namespace Vantor.Cutscenes;

/// <summary>
/// Where a scene plays: its road, its sites and the cars that act. "Along" is metres ahead of the world's mark, "lateral" metres to
/// the right, and angles turn to the right. A placement holds for one frame. A missing car, site or road does nothing, or answers false.
/// </summary>
public interface ICutsceneWorld
{
    RaceTrack? Road { get; }

    Node? ActorTransform(CutsceneActor actor);

    void PlaceActor(CutsceneActor actor, float along, float lateral, float speed, float throttle01, bool faceBackward);

    /// <param name="parkedSteer">The angle that the front wheels show while the car stands.</param>
    void PlaceActorOnPath(CutsceneActor actor, float along, float lateral, float yawDegrees, float speed, float throttle01,
        float parkedSteer = float.NaN);

    void PlaceActorAt(CutsceneActor actor, Vector3 point, Vector3 forward, float speed, float throttle01, float parkedSteer = float.NaN);

    void SetActorLights(CutsceneActor actor, bool on);

    /// <summary>An engine load that holds between placements.</summary>
    void SetActorThrottle(CutsceneActor actor, float throttle01);

    bool TryRoadFrame(float along, out Vector3 point, out Vector3 tangent, out Vector3 right, out float halfWidth);

    /// <param name="spot">Metres to the site's right, and ahead of it.</param>
    bool TrySitePose(string site, Vector2 spot, float heading, out Vector3 point, out Vector3 forward);

    bool TryKeepLeft(Vector3 near, Vector3 travel, out Vector3 point, out Vector3 forward) =>
        KeepLeftLane.Snap(Road, near, travel, out point, out forward);

    bool TryRoadAt(Vector3 point, out float lateral, out float halfWidth) =>
        CutscenePoseRules.TryRoadAt(Road, point, out _, out lateral, out halfWidth);

    /// <summary>Once a frame, after the steps: holds the cars that none of them placed.</summary>
    void Tick();

    /// <summary>Takes away what the world staged. A second call does nothing.</summary>
    void End();
}
