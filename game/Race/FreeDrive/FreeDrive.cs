using Vantor.Data;
using Vantor.Environment;
using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>The player alone on the road against a clock, one stage leading into the next. It is the root of the scene "Drive".</summary>
public sealed partial class FreeDrive : Component
{
    internal const string SceneName = "Drive";

    /// <summary>Traffic keeps left.</summary>
    const float StartLane = -1.4f;

    [Authored] GameManager manager;
    [Authored] ChaseCameraController chaseCamera;

    float lastDistance;

    /// <summary>Raised at a start and when the road leads into the next stage.</summary>
    public event Action StageBegan;

    /// <summary>Raised with the stage's time, before the next one begins.</summary>
    public event Action<float> StageFinished;

    public DriveSetup Setup { get; private set; }
    public CarController_V2 Car => manager.PlayerCar;
    public RaceTrack Road => manager.Track;
    public ChaseCameraController ChaseCamera => chaseCamera;

    /// <summary>Metres of the stage behind the car; negative before its start line.</summary>
    public float Progress { get; private set; }
    public float StageSeconds { get; private set; }

    /// <summary>False while the car waits on the line for the player's thumb.</summary>
    public bool IsUnderWay => Car is { ControlsFrozen: false };

    /// <summary>Replaces the running scene with a drive.</summary>
    /// <exception cref="UsageException">Its road or car cannot be loaded.</exception>
    public static FreeDrive Open(DriveSetup setup)
    {
        Scenes.Load(SceneName);
        FreeDrive drive = Scenes.Find<FreeDrive>() ?? throw new UsageException($"The scene \"{SceneName}\" is damaged.");
        if (drive.Start(setup)) return drive;
        throw new UsageException($"{setup.Track.Id} or the car {setup.Car.Id} cannot be loaded. Run \"./tool content --full\".");
    }

    /// <summary>Stands the car on the stage's start line. A road that stays the same is kept.</summary>
    /// <returns>False when the road or the car cannot be loaded; the running drive then goes on.</returns>
    public bool Start(DriveSetup setup)
    {
        if (setup.Car.Model == null) return false;
        bool sameTrack = setup.Track == Setup?.Track;
        RaceTrack road = sameTrack ? Road : SpawnRoad(setup.Track);
        if (road == null) return false;
        if (!sameTrack) StartRoutine(UnloadAfterFirstPicture());

        // A new car even on a restart: it comes without the last run's heat, smoke and gear.
        Car?.Node.DestroyNow();
        StoryRaceContext.DebugConditions = setup.Conditions;
        CarController_V2 car = CarSpawner.Spawn(setup.Car, setup.Track, road);
        Setup = setup;
        ConfigureStage(road);
        CarSpawner.PlaceAtStart(car, road.RaceStartDistance, StartLane);
        manager.Adopt(car, road);
        manager.CurrentState = GameState.Racing;
        ChangeConditions(setup.Conditions);
        (Progress, StageSeconds, lastDistance) = (0f, 0f, road.RaceStartDistance);
        StageBegan.Raise();
        return true;
    }

    /// <summary>Lets the simple driver take the wheel and sets off.</summary>
    /// <param name="cornerBias">0 takes corners on grip, 1 in a full slide.</param>
    public void StartAutopilot(float cornerBias)
    {
        Car.Node.Add(new SimpleDriver { cornerBias = cornerBias });
        Car.SetFrozen(false);
    }

    /// <summary>Changes the hour or the weather under way.</summary>
    public void ChangeConditions(TrackConditions conditions)
    {
        Setup = Setup with { Conditions = conditions };
        StoryRaceContext.DebugConditions = conditions;
        TrackConditionApplier.Apply(Road, conditions);
        StreetLightPoolDraper.DrapeAllUnder(Road);
        CarSpawner.ApplyConditions(Car, conditions);
        Camera camera = chaseCamera.Node.Get<Camera>();
        (camera.far, camera.background) = (Road.CameraFarPlane, EnvironmentAtmosphereSettings.Active?.fogColor ?? Color.Black);
    }

    protected override void OnPhysicsStep()
    {
        if (!IsUnderWay && UISteeringJoystick.IsPressed) Car?.SetFrozen(false);
        if (!IsUnderWay) return;
        Progress += Road.SignedDistanceDelta(lastDistance, Car.RoadDistance);
        lastDistance = Car.RoadDistance;
        StageSeconds += Time.Step;
        if (Progress >= Road.RaceLength) FinishStage();
    }

    // By then the old road is gone and the new one's pictures are on the graphics card, and the car still waits on the line.
    static IEnumerator UnloadAfterFirstPicture()
    {
        yield return null;
        yield return null;
        Assets.UnloadUnused();
    }

    RaceTrack SpawnRoad(TrackDefinition track)
    {
        RaceTrack road = track.Spawn();
        if (road == null || Road == null) return road;
        TrackConditionApplier.Forget(Road);
        Road.Node.DestroyNow();
        return road;
    }

    void ConfigureStage(RaceTrack road) =>
        road.ConfigureRaceStage(Setup.Stage.StartControlPointIndex, Setup.Stage.EndControlPointIndex, useFullLoop: false);

    // The line is crossed within a step: what lies beyond it belongs to the next stage.
    void FinishStage()
    {
        float beyond = Progress - Road.RaceLength, secondsBeyond = MathF.Min(beyond / MathF.Max(Car.ActualSpeed, 1f), Time.Step);
        StageFinished.Raise(StageSeconds - secondsBeyond);
        Setup = Setup.WithFollowingStage();
        ConfigureStage(Road);
        (Progress, StageSeconds) = (beyond, secondsBeyond);
        StageBegan.Raise();
    }
}
