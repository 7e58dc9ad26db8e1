/*
 * Places the listener's node once a frame, after the cameras have moved, so that it does not lag a
 * frame behind them. The sources are tried in order: the replay director's pose, the chase camera,
 * the top menu camera and last the player's car. If none applies, the listener stays where it was.
 */
using Vantor.Race;
using Vantor.Replay;

namespace Vantor.Audio;

/// <summary>Keeps the listener at the followed car in a race, and at the lens in a staged shot or a menu.</summary>
public sealed class RaceAudioListenerFollower : Component
{
    [Authored(Optional = true)] public Node orientationSource;

    ChaseCameraController rig;

    protected override int Order => HookOrder.AfterCameras;

    protected override void OnCreate() => Node.GetOrAdd<AudioListener>();

    protected override void OnLateFrame()
    {
        if (LastRaceReplayManager.Instance?.CameraDirector is { } director
            && director.TryGetListenerPose(out var position, out var rotation))
        {
            Node.SetPose(position, rotation);
            return;
        }

        // The rig is kept until it dies, and only then looked up again.
        rig = rig.OrNull() ?? orientationSource?.FindInParents<ChaseCameraController>() ?? GameManager.GameplayCamera!;
        if (rig is { IsRunning: true, ListenAtLens: true }) ListenAt(rig.Node, rig.Node);
        else if (rig is { IsRunning: true } && rig.Target.IsAlive()) ListenAt(rig.Target, rig.Node);
        else if (MenuCamera() is { } lens) ListenAt(lens.Node, lens.Node);
        else if (GameManager.Instance?.PlayerCar is { } car) ListenAt(car.Node, orientationSource.OrNull() ?? car.Node);
    }

    Camera? MenuCamera()
    {
        Camera? top = null;
        // The greatest depth wins, and among equals the later one in the list. The rig's own
        // camera is passed over.
        for (int i = 0; i < Camera.Running.Count; i++)
            if (Camera.Running[i] is { Target: null } camera && camera.Node != rig?.Node && camera.depth >= (top?.depth ?? int.MinValue))
                top = camera;
        return top;
    }

    /// <summary>
    /// Place and facing may differ: in a race sounds are measured from the car but panned as the
    /// camera looks.
    /// </summary>
    void ListenAt(Node place, Node facing) => Node.SetPose(place.Position, facing.Rotation);
}
