using Vantor.Race;
using Vantor.Rendering;
using Vantor.Track;
using Vantor.UI.Hud;
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>
/// Runs a workshop job: out of the garage, to the supplier and back with the load, or loaded from one place to another.
/// A session lasts as long as the truck; each try within it is an attempt, and a routine of an older attempt ends by itself.
/// </summary>
public sealed partial class PartsRunDirector : RaceService<PartsRunDirector>
{
    const float PassedWindowMetres = 80f;

    GameManager game;
    RaceConfig config;
    CarController_V2 car;
    RaceTrack road;
    PartsRunVehicleFeed feed;
    PartsRunHud hud;
    PartsRunLegProgress leg;
    bool kickPending, clockOut;

    public PartsRunPhase Phase { get; private set; }
    public bool SessionActive => config != null;
    public PartsRunCourse Course { get; private set; }
    public WorkshopPayload Cargo { get; private set; }
    public float OutboundSeconds { get; private set; }
    public float ReturnSeconds { get; private set; }

    /// <summary>The leg that is being driven, in stations of the driven direction.</summary>
    public float LegStopStation { get; private set; }
    public float LegLength { get; private set; }
    public float RemainingMetres { get; private set; }

    /// <summary>What the loaded leg may take; 0 for a job without a clock.</summary>
    public float ClockSeconds => IsOneWay ? config.JobClockSeconds : 0f;

    bool IsDriving => Phase is PartsRunPhase.Outbound or PartsRunPhase.ReturnDrive;
    CargoRig? Parts => Cargo as CargoRig;
    FlatbedPayload? Flatbed => Cargo as FlatbedPayload;

    protected override void OnEnable()
    {
        game = GameManager.Instance;
        game?.ContentSpawned += OnContentSpawned;
        game?.RacePreparationStarted += EndSession;
    }

    protected override void OnDisable()
    {
        game?.ContentSpawned -= OnContentSpawned;
        game?.RacePreparationStarted -= EndSession;
        EndSession();
    }

    protected override void OnPhysicsStep()
    {
        if (!IsDriving || !car.IsAlive() || !road.IsAlive()) return;
        if (Phase == PartsRunPhase.ReturnDrive && Cargo.Lost)
        {
            StartFlow(Loss(AttemptVersion));
            return;
        }
        KickOnceFree();
        (float station, float speed) = (car.RoadDistance, car.ActualSpeed);
        bool counted = leg.Step(station, car.TeleportRevision, speed, road.SplineLength, road.ClosedLoop, Time.Step, out _);
        RemainingMetres = PartsRunRouteMath.Remaining(station, LegStopStation, road.SplineLength, road.ClosedLoop, PassedWindowMetres);
        float lead = PartsRunRouteMath.ArrivalLead(speed, Course.ArrivalDeceleration, Course.MinimumApproach);
        if (!counted || leg.Distance < LegLength / 2f || RemainingMetres > lead) return;
        Log.Info($"[PartsRun] arrival takes over {RemainingMetres:F0} m before the stop at {speed:F1} m/s (lead {lead:F0} m)");
        StartFlow(Arrival(AttemptVersion, atStore: Phase == PartsRunPhase.Outbound));
    }

    protected override void OnFrame()
    {
        if (SessionActive && (config != StoryRaceContext.Active || !car.IsAlive() || !road.IsAlive())) EndSession();
        // The results light the truck at night.
        if (Phase is PartsRunPhase.GarageApproach or PartsRunPhase.Failed) FakeLightManager.ExpectLooseLight();
        if (!IsDriving) return;
        hud.SetDistance(RemainingMetres);
        if (Phase == PartsRunPhase.Outbound)
        {
            OutboundSeconds += Time.Frame;
            return;
        }
        ReturnSeconds += Time.Frame;
        RefreshCargoHud();
        hud.SetRisk(Cargo.RiskCue);
        clockOut = ClockSeconds > 0f && ReturnSeconds >= ClockSeconds;
        if (clockOut) StartFlow(Loss(AttemptVersion));
    }

    void OnContentSpawned()
    {
        EndSession();
        if (StoryRaceContext.Active is { IsWorkshopJob: true } active) BeginSession(active);
    }

    // A truck that was held until now rolls on at the speed at which it was seen to arrive.
    void KickOnceFree()
    {
        Body body = car.Rigidbody;
        if (!kickPending || body.IsKinematic || body.Frozen != FrozenAxes.None) return;
        kickPending = false;
        // A truck's first gear is too short for that speed, and would howl.
        if (car.GetCoupledRpmForGear(car.Gear, Course.ReleaseSpeed) >= car.UpshiftRpm) car.ShiftUp();
        if (Vector3.Dot(body.Velocity, car.Node.Forward) >= Course.ReleaseSpeed) return;
        body.Velocity = car.Node.Forward * Course.ReleaseSpeed;
        Cargo.Sampler.Invalidate();
    }

    void BeginOutbound()
    {
        if (IsOneWay)
        {
            BeginReturnDrive();
            return;
        }
        (Phase, RacingHudScreenView.ScriptedPresentationActive, kickPending) = (PartsRunPhase.Outbound, false, true);
        hud.ShowObjective(Course.OutboundObjective, showCargo: false);
        hud.SetDistance(LegLength);
    }

    void BeginReturnDrive()
    {
        (Phase, RacingHudScreenView.ScriptedPresentationActive, kickPending) = (PartsRunPhase.ReturnDrive, false, true);
        ShowReturnHud();
        // Boxes that are tied down feel gravity alone.
        feed.SetMode(tiedDown && Parts != null ? CargoFeedMode.Settling : CargoFeedMode.Driving);
        hud.SetBarsShown(true);
    }

    void ShowReturnHud()
    {
        hud.ShowObjective(Course.ReturnObjective, showCargo: true);
        hud.SetDistance(LegLength);
        RefreshCargoHud();
    }

    void RefreshCargoHud()
    {
        if (Flatbed is { } flatbed) hud.SetStrapCount(flatbed.IntactCount, flatbed.StrapCount);
        if (Parts is not { } parts) return;
        hud.SetBoxCount(parts.Count);
        for (int i = 0; i < parts.Count; i++) hud.SetBox(i, parts.Health(i), parts.BoxOut(i));
    }
}
