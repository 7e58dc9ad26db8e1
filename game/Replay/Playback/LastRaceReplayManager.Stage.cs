using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Race;

namespace Vantor.Replay;

// Puts copies of the recorded cars on the road in place of the real ones, borrows the camera, and undoes both.
public sealed partial class LastRaceReplayManager
{
    readonly List<ReplayActor> actors = [];
    readonly List<int> actorCarIndices = [];
    readonly List<Node> hidden = [], spawnedSources = [], parkedCars = [];
    int targetActorIndex;
    ChaseCameraController chaseCamera;
    (Vector3 Position, Quaternion Rotation, float Fov, bool Enabled) savedCamera;

    public ReplayCameraController CameraDirector { get => field.OrNull(); private set; }

    /// <summary>False when there is nothing to show.</summary>
    public bool BeginPlayback()
    {
        if (PlaybackActive) return true;
        if (!HasReplay) return false;
        PlaybackActive = true;
        try
        {
            if (BuildPlayback()) return true;
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
        }
        EndPlayback();
        return false;
    }

    public void EndPlayback()
    {
        if (!PlaybackActive) return;
        PlaybackActive = Playing = false;
        foreach (ReplayActor actor in actors) actor.OrNull()?.Node.Retire();
        actors.Clear();
        actorCarIndices.Clear();

        ReplaySourceBinder.Release(Recording, spawnedSources, parkedCars);
        foreach (Node car in hidden) car.OrNull()?.Active = true;
        hidden.Clear();
        ReturnCamera();
        PlaybackChanged.Raise();
    }

    bool BuildPlayback()
    {
        Hide(GhostCar.Instance?.StageTransform);
        if (Recording.FromFile) ReplaySourceBinder.Bind(Recording, spawnedSources, parkedCars);
        for (int i = 0; i < Recording.Cars.Count; i++)
        {
            if (!Recording.Cars[i].Source.IsAlive()) continue;
            actors.Add(CastActor(Recording.Cars[i]));
            actorCarIndices.Add(i);
        }
        if (actors.Count == 0) return false;

        targetActorIndex = Math.Max(actorCarIndices.IndexOf(Recording.PlayerIndex), 0);
        BorrowCamera();
        (Playing, PlaybackTime, PlaybackSpeed) = (true, 0f, 1f);
        ApplyPlayback(discontinuity: true);
        PlaybackChanged.Raise();
        return true;
    }

    ReplayActor CastActor(ReplayCarRecording car)
    {
        Node source = car.Source.Node;
        Hide(source);
        Node clone = source.Clone(source.Parent);
        clone.Name = source.Name + " [REPLAY]";
        ReplayActor actor = ReplayActor.Configure(clone, car);
        clone.Active = true;
        actor.Activate();
        return actor;
    }

    void Hide(Node car)
    {
        if (car is not { Active: true }) return;
        car.Get<TyreMarkController>()?.WipeMarks();
        car.Active = false;
        hidden.Add(car);
    }

    void BorrowCamera()
    {
        if ((chaseCamera = GameManager.GameplayCamera) is not { Node: var node }) return;
        savedCamera = (node.Position, node.Rotation, node.Get<Camera>().fieldOfView, chaseCamera.Enabled);
        chaseCamera.Enabled = false;
        CameraDirector = node.GetOrAdd<ReplayCameraController>();
        CameraDirector.Enabled = true;
        CameraDirector.Bind(this, GameManager.Instance?.Track);
    }

    void ReturnCamera()
    {
        CameraDirector?.Enabled = false;
        if (chaseCamera.IsAlive())
        {
            chaseCamera.Enabled = savedCamera.Enabled;
            chaseCamera.Node.SetPose(savedCamera.Position, savedCamera.Rotation);
            chaseCamera.Node.Get<Camera>()?.fieldOfView = savedCamera.Fov;
        }
        chaseCamera = null;
    }
}
