using Vantor.Car.Look;
using Vantor.Data;
using Vantor.Environment;
using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>Starts races without any menu, for the makers and their tools. It is the root of the scene "Drive".</summary>
public sealed partial class FreeDrive : Component
{
    internal const string SceneName = "Drive";

    [Authored] GameManager manager;
    [Authored] ChaseCameraController chaseCamera;

    DriveSetup lastSpawned;

    public DriveSetup Setup { get; private set; }
    public GameManager Manager => manager;
    public CarController_V2 Car => manager.PlayerCar;
    public RaceTrack Road => manager.Track;
    public ChaseCameraController ChaseCamera => chaseCamera;
    public float Progress => FinishLineTrigger.Instance.RaceProgress;
    public float StageSeconds => FinishLineTrigger.Instance.RunElapsed;
    public bool IsUnderWay => FinishLineTrigger.IsRunUnderWay;

    /// <summary>Why the drive that was last asked for did not start; null when it did.</summary>
    public string Failure { get; private set; }

    /// <summary>Replaces the running scene with a drive, and steps it until the cars are there.</summary>
    /// <exception cref="UsageException">Its road or car cannot be loaded.</exception>
    public static FreeDrive Open(DriveSetup setup)
    {
        Scenes.Load(SceneName);
        FreeDrive drive = Scenes.Find<FreeDrive>() ?? throw new UsageException($"The scene \"{SceneName}\" is damaged.");
        drive.Start(setup);
        while (drive.manager.SpawnInProgress) GameLoop.Advance();
        return drive.Failure == null ? drive : throw new UsageException($"{drive.Failure} Run \"./tool content --full\".");
    }

    /// <summary>When its road or car cannot be loaded, the drive before it comes back.</summary>
    public void Start(DriveSetup setup)
    {
        (Setup, Failure, pausedByPlayer, AudioListener.Paused) = (setup, null, false, false);
        SelectionState.SelectedTrack = setup.Track;
        SelectionState.SelectedStage = setup.Stage;
        StoryRaceContext.Begin(setup.ToRace());
        StoryRaceContext.DebugConditions = setup.Conditions;
        manager.SpawnAndBeginRace();
    }

    /// <summary>Lets the simple driver take the wheel and sets off without the countdown.</summary>
    /// <param name="cornerBias">0 takes corners on grip, 1 in a full slide.</param>
    public void StartAutopilot(float cornerBias)
    {
        Car.Node.Add(new SimpleDriver { cornerBias = cornerBias });
        manager.StartAtOnce();
    }

    /// <summary>Changes the hour or the weather under way.</summary>
    public void ChangeConditions(TrackConditions conditions)
    {
        if (Road == null) return;
        lastSpawned = Setup = Setup with { Conditions = conditions };
        StoryRaceContext.DebugConditions = conditions;
        TrackConditionApplier.Apply(Road, conditions);
        StreetLightPoolDraper.DrapeAllUnder(Road);
        manager.FitCameraToTrack();
        foreach (CarController_V2 car in Scenes.FindAll<CarController_V2>(Search.All))
        {
            car.SetWetness(conditions.IsRaining ? 1f : 0f);
            car.Node.Get<CarVisuals>()?.SetHeadlightsOn(conditions.LightsOn);
        }
    }

    protected override void OnEnable()
    {
        manager.ContentSpawned += TuneCar;
        manager.RaceStartFailed += GoBack;
        manager.StateChanged += ShowResult;
    }

    protected override void OnDisable()
    {
        manager.ContentSpawned -= TuneCar;
        manager.RaceStartFailed -= GoBack;
        manager.StateChanged -= ShowResult;
    }

    void TuneCar()
    {
        lastSpawned = Setup;
        Car.ApplyCompetitiveUpgrades(CarUpgradePlan.For(Setup.Car).InstalledAt(PlayerEntry.StreetTuneStage), []);
    }

    void GoBack()
    {
        (string failure, DriveSetup before) = (manager.StartFailure, lastSpawned);
        lastSpawned = null;
        if (before != null) Start(before);
        Failure = failure;
    }
}
