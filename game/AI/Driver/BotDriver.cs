using Vantor.Race;
using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

/// <summary>
/// Drives an opponent's car through the same inputs as the player has. This file holds its life and the order of a step; every
/// stage of it lives in a file named after its concern.
/// </summary>
public sealed partial class BotDriver : Component
{
    public const float MinimumRaceSpeed = 7f;

    const float NoLimit = float.PositiveInfinity;

    CarController_V2 car;
    RaceTrackData trackData;
    BotTraffic traffic;

    /// <summary>For tuning: 1 has drivers configured from now on slide through every corner, 0 through none.</summary>
    public static int DriftChoiceOverride { get; set; } = -1;

    public BotDriverDefinition Profile { get; private set; }
    public CarController_V2 Car => car;

    /// <summary>The car under which the race knows this driver.</summary>
    public CarController_V2 LegacyCar { get; private set; }
    public RaceDifficultyProfile Difficulty { get; private set; }
    public RaceTrackData TrackData => trackData;
    public float Skill { get; private set; } = 0.5f;

    /// <summary>It leads a drift battle: it drives for show, and neither races nor fires nitro.</summary>
    public bool IsDriftLead { get; private set; }
    public bool IsFrozen { get; private set; } = true;
    public bool IsActive => IsRunning && car is { IsRunning: true };
    public string DisplayName => Profile?.DisplayName ?? Node.Name;

    public int ActiveCorner { get; private set; } = -1;
    public float TargetSpeed { get; private set; }
    public float TargetLateral { get; private set; }
    public float DesiredSlideAngle { get; private set; }
    public bool SafetyIntervention { get; private set; }

    /// <summary>Metres right of the driver's own line, to which other cars move him.</summary>
    public float TacticalOffset => traffic.TacticalOffset;
    public float TrafficSpeedCap => traffic.Now.SpeedCap;
    public float RivalAheadGap => traffic.Now.AheadGap;
    public float ChaserGap => traffic.Now.ChaserGap;

    /// <summary>Out of another car's wake and on the way past it.</summary>
    public bool IsPassing => traffic.IsPassing;

    internal DriftLeadSettings Settings { get; private set; }
    internal CornerStrategy Strategy { get; private set; }
    internal CornerMistakes Mistakes { get; private set; }
    internal int Seed { get; private set; }

    protected override int Order => HookOrder.Input;

    bool IsConfigured => car.IsAlive() && trackData?.Road.IsAlive() == true && Profile != null;
    IReadOnlyList<CornerAnalyzer.CornerInfo> Corners => trackData.Corners;

    /// <summary>Leaves the driver waiting for the start, with the car held.</summary>
    public void Configure(BotDriverDefinition driver, RaceTrackData data, CarController_V2 shell, CarController_V2 physicsCar,
        RaceDifficultyProfile? difficulty, int seedSalt)
    {
        Profile = driver;
        trackData = data;
        LegacyCar = shell;
        car = physicsCar;
        Difficulty = difficulty ?? RaceDifficultyProfile.ForTier(0.5f, RaceScriptShape.None);
        (Skill, Pressure01) = (Clamp01(Difficulty.Difficulty), 0f);
        Seed = seedSalt + ((driver?.seed ?? 1) ^ (data?.TrackSeed ?? 0));
        Settings = DriftLeadSettings.Load();
        IsDriftLead = StoryRaceContext.Active is { IsDriftBattle: true };
        PaceScript = IsDriftLead ? null : new RacePaceScript(Difficulty, trackData, car);
        NitroPilot = IsDriftLead ? null : new RivalNitroPilot(Difficulty, data, car, Seed);
        ResetBand();
        ForgetPlayer();
        ConfigureLead();
        if (!IsConfigured)
        {
            Log.Error("[BotDriver] Incomplete V2 configuration.");
            Enabled = false;
            return;
        }

        Strategy = IsDriftLead
            ? CornerStrategy.ForDriftLead(trackData, Settings, Seed, LeadDriftSkill)
            : CornerStrategy.ForRace(trackData, driver!, Difficulty, Seed, Skill);
        ResetCornerMistakes();
        traffic = new BotTraffic(this);
        ResetPathFilters();
        car.CatchUpPowerMultiplier = car.ExternalPaceMultiplier = 1f;
        car.MindsTraffic = true;
        car.SetFrozen(true);
    }

    public void SetRaceActive(bool active)
    {
        IsFrozen = !active;
        ResetPathFilters();
        car.OrNull()?.SetFrozen(IsFrozen);
    }

    /// <summary>For a car that was moved by hand: nothing of its way so far counts any more.</summary>
    public void ResetPathFilters()
    {
        if (IsConfigured) ResetPredictivePlan();
        safetyHoldTimer = 0f;
        heading = default;
    }

    protected override void OnEnable()
    {
        FinishLineTrigger.RunStarted += StartRun;
        FinishLineTrigger.RunFinished += EndRun;
        SchedulerSlot = BotPredictionScheduler.Acquire(this);
    }

    protected override void OnDisable()
    {
        FinishLineTrigger.RunStarted -= StartRun;
        FinishLineTrigger.RunFinished -= EndRun;
        BotPredictionScheduler.Release(SchedulerSlot, this);
        SchedulerSlot = -1;
        StopCar(freeze: true);
    }

    protected override void OnPhysicsStep()
    {
        if (!IsConfigured) return;
        if (IsFrozen) Hold();
        else if (DriftPilotActive) ApplyDriftPilot(Time.Step);
        else Drive(Time.Step);
    }

    void Hold()
    {
        car.SetSteeringInput(0f);
        car.SetDriveInputs(0f, 1f);
    }

    void Drive(float dt)
    {
        UpdateIncidents(dt);
        traffic.Step(ownLine, catchUpAssist01, Mistakes.Kind == CornerMistake.RunWide, dt);
        UpdatePace(dt);
        UpdatePressure(dt);
        UpdateRendezvousCap(dt);
        ActiveCorner = trackData.CornerIndexAt(car.RoadDistance, 0f);
        AdvanceZoneCursor(car.RoadDistance);
        (TargetSpeed, SafetyIntervention) = (ComputeTargetSpeed(), false);
        // The solver would plan its way out of a scrape that the story wants.
        if (!Predictive.enabled || ScrapeApproaching || !ApplyPredictiveDrift(dt)) FollowLine(dt);
        LogDriving(dt);
    }

    void StartRun()
    {
        if (!IsConfigured) return;
        ResetCornerMistakes();
        traffic = new BotTraffic(this);
        car.BeginNitroRace();
        SetRaceActive(true);
        PaceScript?.BeginRace();
        NitroPilot?.Reset();
    }

    void EndRun()
    {
        IsFrozen = true;
        ForgetPlayer();
        ResetBand();
        car.OrNull()?.EndNitroRace();
        StopCar(freeze: !RaceEndingDirector.ClaimsField);
    }

    void StopCar(bool freeze)
    {
        if (!car.IsAlive()) return;
        car.CatchUpPowerMultiplier = car.ExternalPaceMultiplier = 1f;
        car.ExternalDrivePowerMultiplier = ModeDrivePowerMultiplier;
        car.SetSteeringInput(0f);
        car.SetSlideCommit(0f);
        car.SetDriveInputs(0f, freeze ? 1f : 0f);
        if (freeze) car.SetFrozen(true);
    }
}
