using Vantor.Car.Effects;
using Vantor.Race;
using Vantor.Track;

namespace Vantor.Replay;

public enum ReplayCameraShot { TV, Chase, Bonnet }

/// <summary>Directs a replay: it cuts between cameras by the road, behind the watched car and on its bonnet.</summary>
public sealed partial class ReplayCameraController : Component
{
    const float BlockedFallbackSeconds = 0.5f, SeekCutSeconds = 0.5f;

    /// <summary>Of the film. A shorter one would be a flash between two others.</summary>
    const float LeastShotSeconds = 1.2f;

    /// <summary>What stands this near to the car, such as the rail that it scrapes, does not count as hiding it.</summary>
    const float OwnSurroundings = 2.5f;

    /// <summary>Metres; the usual near plane would cut the bonnet open.</summary>
    const float BonnetNearPlane = 0.15f;

    /// <summary>In the automatic mode, every so many stations are passed by in favour of a camera on the car.</summary>
    const int ShotCycle = 3;

    LastRaceReplayManager manager;
    RaceTrack road;
    Camera cameraComponent;
    ReplayStations stations;
    JumpWatch jump;
    ReplayCameraShot? currentShot;
    int currentStation = -1, blockedStation = -1;
    bool cutPending = true;
    float lastPlaybackTime, shotSeconds, blockedSeconds, usualNearPlane;

    public ReplayCameraShot CurrentShot => currentShot ?? ReplayCameraShot.TV;

    public bool CarMounted => CurrentShot != ReplayCameraShot.TV;

    protected override int Order => HookOrder.Cameras;

    public void Bind(LastRaceReplayManager playback, RaceTrack? raced)
    {
        (manager, road, cameraComponent) = (playback, raced!, Node.Get<Camera>()!);
        directed = new Pose(Node.Position, Node.Rotation, cameraComponent?.fieldOfView ?? directed.Fov);
        stations = road == null ? null! : new ReplayStations(road, playback.TargetActor!.Driven);
        dissolved.Clear();
        Cut();
    }

    public void Cut()
    {
        cutPending = true;
        blockedSeconds = 0f;
        blockedStation = -1;
        currentShot = null;
        currentStation = -1;
    }

    /// <summary>A shot from the car is heard from the car.</summary>
    public bool TryGetListenerPose(out Vector3 position, out Quaternion rotation)
    {
        (position, rotation) = (Node.Position, Node.Rotation);
        if (cameraComponent == null || manager is not { PlaybackActive: true }) return false;
        if (!PoseOverridden && CarMounted && manager.TargetActor is { } actor) position = actor.Node.Position;
        return true;
    }

    protected override void OnEnable() => usualNearPlane = Node.Get<Camera>()?.near ?? 0f;

    protected override void OnDisable()
    {
        cameraComponent?.near = usualNearPlane;
        dissolved.Clear();
        ClearPoseSource();
        ChaseCameraController.EndRush();
    }

    protected override void OnLateFrame()
    {
        if (manager?.TargetActor.OrNull() is not { } actor || !road.IsAlive() || cameraComponent == null) return;
        // The camera keeps the film's time, too, and stands still in a pause.
        float dt = MathF.Abs(manager.PlaybackTime - lastPlaybackTime);
        if (jump.HasJumped(actor.Node.Position) || dt > SeekCutSeconds) Cut();
        lastPlaybackTime = manager.PlaybackTime;

        // After a jump, a station that the car has all but reached would be a flash before the next, which so begins early.
        float distance = stations.OnFirstLap(actor.CurrentDistance);
        int station = stations.IndexAt(currentStation < 0 ? distance + actor.Speed * LeastShotSeconds : distance);
        if (station == currentStation - 1) station = currentStation;
        ReplayCameraShot shot = ChooseShot(actor, station, dt);
        cutPending |= shot != currentShot || (shot == ReplayCameraShot.TV && station != currentStation);
        (currentShot, currentStation) = (shot, station);
        shotSeconds = cutPending ? 0f : shotSeconds + dt;

        directed = Direct(actor, dt);
        cutPending = false;
        ShowDirectedPose();
        // Through a long lens nothing near is in the picture, and far signs would flicker on their boards.
        cameraComponent.near = shot == ReplayCameraShot.Bonnet ? BonnetNearPlane : usualNearPlane * cameraComponent.Zoom;
        ClearSight(actor);
        if (CarMounted && !PoseOverridden) ChaseCameraController.ShowRush(actor.SpeedKmh);
        else ChaseCameraController.EndRush();
    }

    ReplayCameraShot ChooseShot(ReplayActor actor, int station, float dt) => manager.CameraMode switch
    {
        ReplayCameraMode.Bonnet => ReplayCameraShot.Bonnet,
        ReplayCameraMode.Auto when station % ShotCycle == ShotCycle - 1 =>
            station / ShotCycle % 2 == 1 ? ReplayCameraShot.Bonnet : ReplayCameraShot.Chase,
        ReplayCameraMode.Auto or ReplayCameraMode.TV when station >= 0 && KeepWatchFrom(station, actor, dt) => ReplayCameraShot.TV,
        _ => ReplayCameraShot.Chase,
    };

    /// <summary>A station takes over once it sees the car, and is given up for good when it has lost it for a moment.</summary>
    bool KeepWatchFrom(int index, ReplayActor actor, float dt)
    {
        if (index == blockedStation) return false;
        (float distance, Vector3 eye) = stations[index];
        (Vector3 target, float carDistance) = (AimPoint(actor), stations.OnFirstLap(actor.CurrentDistance));
        bool sees = Sightlines.IsClear(eye, target, OwnSurroundings)
            && Sightlines.KeepsToRoad(road, eye, distance, target, carDistance) && !IsHidden(actor, eye);
        bool mayChange = shotSeconds >= LeastShotSeconds && distance - carDistance >= actor.Speed * LeastShotSeconds;
        if (sees && currentShot == ReplayCameraShot.Chase) return mayChange;
        if (sees) blockedSeconds = 0f;
        if (sees || currentShot != ReplayCameraShot.TV || index != currentStation) return sees;

        blockedSeconds += dt;
        if (blockedSeconds >= BlockedFallbackSeconds && mayChange) blockedStation = index;
        return blockedStation != index;
    }
}
