using Vantor.Car.Look;
using Vantor.Environment;
using Vantor.Race;
using Vantor.Story;
using Vantor.Track;
using Vantor.UI.Framework;
using Vantor.UI.Hud;
using Vantor.UI.Online;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>Runs races under their HUD but without the navigator, so that a tool or a test can start, move and end them at will.</summary>
public sealed partial class TestDrive : Component
{
    public DriveSetup Setup { get; private set; }
    public GameManager Manager { get; } = GameManager.Instance;
    public CarController_V2 Car => Manager.PlayerCar;
    public RaceTrack Road => Manager.Track;
    public ChaseCameraController ChaseCamera => GameManager.GameplayCamera;
    public float Progress => FinishLineTrigger.Instance.RaceProgress;
    public float StageSeconds => FinishLineTrigger.Instance.RunElapsed;
    public bool IsUnderWay => FinishLineTrigger.IsRunUnderWay;

    /// <summary>Replaces the running scene with a drive, and steps it until the cars are there.</summary>
    /// <exception cref="UsageException">Its road or car cannot be loaded.</exception>
    public static TestDrive Open(DriveSetup setup, Action<RaceConfig> change = null)
    {
        Scenes.Load(DriveSetup.SceneName);
        TestDrive drive = new Node(nameof(TestDrive), GameManager.Instance.Node.Parent).Add<TestDrive>();
        Scenes.Find<MenuUIManager>().Show(typeof(RacingHudScreenView), SlideDirection.Down, immediate: true);
        drive.Start(setup, change);
        while (drive.Manager.SpawnInProgress) GameLoop.Advance();
        return drive.Manager.StartFailure is { } failure ? throw new UsageException($"{failure} Run \"./tool content --full\".") : drive;
    }

    /// <summary>A race against the record boards, alone, in the car as everyone gets it there.</summary>
    public static TestDrive OpenRecords(DriveSetup setup, GameMode mode)
    {
        TestDrive drive = Open(setup);
        StoryRaceContext.Clear();
        (RecordsRaceContext.Active, SelectionState.SelectedGameMode, SelectionState.SelectedCar) = (true, mode, setup.Car);
        drive.Manager.SpawnAndBeginRace();
        while (drive.Manager.SpawnInProgress) GameLoop.Advance();
        return drive;
    }

    public void Start(DriveSetup setup, Action<RaceConfig> change = null)
    {
        RaceConfig race = setup.ToRace();
        change?.Invoke(race);
        Start(setup, race);
    }

    public void Start(DriveSetup setup, RaceConfig race)
    {
        Setup = setup;
        setup.Begin(race);
    }

    /// <summary>Lets the simple driver take the wheel and sets off without the countdown.</summary>
    /// <param name="cornerBias">0 takes corners on grip, 1 in a full slide.</param>
    public void StartAutopilot(float cornerBias)
    {
        Car.Node.Add(new SimpleDriver { cornerBias = cornerBias });
        Manager.StartAtOnce();
    }

    /// <summary>Changes the hour or the weather under way.</summary>
    public void ChangeConditions(TrackConditions conditions)
    {
        if (Road == null) return;
        Setup = Setup with { Conditions = conditions };
        StoryRaceContext.DebugConditions = conditions;
        TrackConditionApplier.Apply(Road, conditions);
        StreetLightPoolDraper.DrapeAllUnder(Road);
        Manager.FitCameraToTrack();
        foreach (CarController_V2 car in Scenes.FindAll<CarController_V2>(Search.All))
        {
            car.SetWetness(conditions.IsRaining ? 1f : 0f);
            car.Node.Get<CarVisuals>()?.SetHeadlightsOn(conditions.LightsOn);
        }
    }

    protected override void OnEnable() => Manager.StateChanged += ShowResult;

    protected override void OnDisable() => Manager.StateChanged -= ShowResult;
}
