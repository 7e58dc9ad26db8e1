/*
 * Stages a replay and clears it away again. BeginPlayback hides the real cars, has Join put a copy
 * of each living one on the road, borrows the gameplay camera and applies the first moment of the
 * film. Cars that do not join at once wait in a queue, from which JoinNext takes them frame by
 * frame. EndPlayback undoes all this from the lists kept here, also after a start that failed
 * halfway.
 */
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Race;

namespace Vantor.Replay;

// Puts copies of the recorded cars on the road in place of the real ones, borrows the camera, and undoes both.
public sealed partial class LastRaceReplayManager
{
    readonly List<ReplayActor> actors = [];
    /// <summary>
    /// Runs parallel to actors: the same place in both lists belongs to the same car. The numbers
    /// are indices into the recording's cars and stay in ascending order.
    /// </summary>
    readonly List<int> actorCarIndices = [];
    readonly Queue<int> carsToCome = new();
    readonly List<Node> hidden = [], spawnedSources = [], parkedCars = [];
    int targetActorIndex, joinedInFrame;
    ChaseCameraController? chaseCamera;
    (Vector3 Position, Quaternion Rotation, float Fov, bool Enabled) savedCamera;

    public IReadOnlyList<ReplayActor> Actors => actors;
    public ReplayCameraController? CameraDirector { get => field.OrNull(); private set; }

    /// <summary>False when there is nothing to show.</summary>
    /// <param name="oneByOne">The watched car is there at once and another joins in each frame, so that none is held up.</param>
    public bool BeginPlayback(bool oneByOne = false)
    {
        if (PlaybackActive) return true;
        if (!HasReplay) return false;
        // Set before anything is built, because EndPlayback does nothing while it is false and a
        // failed start would then leave cars hidden.
        PlaybackActive = true;
        try
        {
            if (BuildPlayback(oneByOne)) return true;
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
        PlaybackActive = Playing = Held = false;
        // A paused replay has set the scale to 0, and the game would stand still after it.
        Time.Scale = 1f;
        foreach (ReplayActor actor in actors) actor.OrNull()?.Node.Retire();
        actors.Clear();
        outlasted = null;
        actorCarIndices.Clear();
        carsToCome.Clear();

        ReplaySourceBinder.Release(Recording, spawnedSources, parkedCars);
        foreach (Node car in hidden) car.OrNull()?.Active = true;
        hidden.Clear();
        ReturnCamera();
        PlaybackChanged.Raise();
    }

    bool BuildPlayback(bool oneByOne)
    {
        Hide(GhostCar.Instance?.StageTransform);
        // Has to come before the cars are counted, since a car without a living source is left
        // out.
        if (Recording!.FromFile) ReplaySourceBinder.Bind(Recording, spawnedSources, parkedCars);
        int[] cars = [.. Enumerable.Range(0, Recording.Cars.Count).Where(car => Recording.Cars[car].Source.IsAlive())];
        if (cars.Length == 0) return false;

        // If the player's car is gone, the first living one is watched: with player 2 and cars 0,
        // 1 and 3 alive, that is car 0.
        int watched = cars.Contains(Recording.PlayerIndex) ? Recording.PlayerIndex : cars[0];
        targetActorIndex = 0;
        Join(watched);
        foreach (int car in cars.Where(car => car != watched)) carsToCome.Enqueue(car);
        while (!oneByOne && carsToCome.TryDequeue(out int next)) Join(next);
        BorrowCamera();
        (Playing, PlaybackTime, PlaybackSpeed) = (true, 0f, 1f);
        ApplyPlayback(discontinuity: true);
        PlaybackChanged.Raise();
        return true;
    }

    // They stand in the recording's order, whichever comes first.
    ReplayActor Join(int car)
    {
        joinedInFrame = Time.FrameCount;
        int place = actorCarIndices.Count(other => other < car);
        // Keeps the target on the same car when another is put in at or before its place. With car
        // 2 watched at place 0, car 0 goes in at 0 and moves the target to 1, while car 3 goes in
        // behind and leaves it. The first actor is itself the target, so it must not shift it.
        if (actors.Count > 0 && place <= targetActorIndex) targetActorIndex++;
        actors.Insert(place, CastActor(Recording!.Cars[car]));
        actorCarIndices.Insert(place, car);
        return actors[place];
    }

    void JoinNext()
    {
        // At most one car joins in a frame, and none in the frame in which the last one did.
        if (joinedInFrame == Time.FrameCount || !carsToCome.TryDequeue(out int car)) return;
        // The source may have gone while its car waited; that car is then dropped. A newcomer is
        // put straight at the current time, as it has missed the film so far.
        if (Recording!.Cars[car].Source.IsAlive()) Join(car).Apply(PlaybackTime, discontinuity: true, Pace);
        if (carsToCome.Count == 0) PlaybackChanged.Raise();
    }

    ReplayActor CastActor(ReplayCarRecording car)
    {
        Node source = car.Source!.Node;
        // The source is switched off before it is cloned, because Configure needs a copy that is
        // still inactive.
        Hide(source);

        // The copy takes its wheels as they stand for straight.
        source.Get<CarVisuals>()?.SnapToRest();
        Node clone = source.Clone(source.Parent);
        clone.Name = source.Name + " [REPLAY]";
        ReplayActor actor = ReplayActor.Configure(clone, car);
        clone.Active = true;
        actor.Activate();
        return actor;
    }

    void Hide(Node? car)
    {
        // A car that was already inactive is not listed, so EndPlayback does not switch on what
        // the replay never switched off.
        if (car is not { Active: true }) return;
        car.Get<TyreMarkController>()?.WipeMarks();
        car.Active = false;
        hidden.Add(car);
    }

    void BorrowCamera()
    {
        if ((chaseCamera = GameManager.GameplayCamera) is not { Node: var node }) return;
        savedCamera = (node.Position, node.Rotation, node.Get<Camera>()!.fieldOfView, chaseCamera.Enabled);
        chaseCamera.Enabled = false;
        CameraDirector = node.GetOrAdd<ReplayCameraController>();
        CameraDirector.Enabled = true;
        CameraDirector.Bind(this, GameManager.Instance?.Track);
    }

    void ReturnCamera()
    {
        CameraDirector?.Enabled = false;
        // There is nothing to give back when the start failed before BorrowCamera or no gameplay
        // camera was found.
        if (chaseCamera.IsAlive())
        {
            chaseCamera.Enabled = savedCamera.Enabled;
            chaseCamera.Node.SetPose(savedCamera.Position, savedCamera.Rotation);
            chaseCamera.Node.Get<Camera>()?.fieldOfView = savedCamera.Fov;
        }
        chaseCamera = null;
    }
}
