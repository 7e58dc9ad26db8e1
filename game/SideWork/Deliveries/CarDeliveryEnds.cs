using Vantor.Race;
using Vantor.Rendering;
using Vantor.Track;
using Vantor.UI.Framework;
using Vantor.UI.Hud;
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>The two ends of a customer's car's delivery: it drives itself out of one place, and parks itself in the other.</summary>
public sealed partial class CarDeliveryEnds : RaceService<CarDeliveryEnds>
{
    const float ReleaseLane = 2.1f, LaneInset = 1.6f;

    static readonly Chauffeur.Leaving Leaving =
        new(Acceleration: 3f, Deceleration: 6f, ReleaseSpeed: 6f, DriftDegrees: 10f, CornerGrip: 3.2f);

    readonly JobArrivalDrive drive = new();
    GameManager game;
    RaceConfig? config;
    CarController_V2 car;
    RaceTrack road;
    OneWayLeg leg;
    Chauffeur chauffeur;
    PartsRunHud hud;
    SiteShot shot;
    float releaseLateral;
    Vector3 departureForward;
    bool departureBuilt;
    int version;

    public bool Active => config != null;
    public float ReleaseStation => leg?.Release ?? 0f;
    public float LegMetres => leg?.Metres ?? 0f;

    /// <summary>Ends when the player has the car.</summary>
    public IEnumerator RunDeparture()
    {
        if (!Active) yield break;
        int mine = version;
        if (departureBuilt)
        {
            yield return chauffeur.PullOut(drive.Path, departureForward, Leaving, () => version == mine);
            if (version != mine) yield break;
            car.GoOnAt(leg.Release, Leaving.ReleaseSpeed, releaseLateral);
        }
        shot.ReleaseShot();
        RacingHudScreenView.ScriptedPresentationActive = false;
        FinishLineTrigger.Instance.HoldDistanceFinish(leg.Metres);
    }

    public void End()
    {
        version++;
        shot?.ReleaseShot();
        hud.OrNull()?.Node.Destroy();
        if (Active) RacingHudScreenView.ScriptedPresentationActive = false;
        config = null;
        car = null!;
        road = null!;
        leg = null!;
        chauffeur = null!;
        hud = null!;
        shot = null!;
        departureBuilt = arriving = Skipped = OwnsEnding = EndedParked = false;
    }

    protected override void OnEnable()
    {
        game = GameManager.Instance;
        game?.ContentSpawned += OnContentSpawned;
        game?.RacePreparationStarted += End;
    }

    protected override void OnDisable()
    {
        game?.ContentSpawned -= OnContentSpawned;
        game?.RacePreparationStarted -= End;
        End();
    }

    protected override void OnFrame()
    {
        if (arriving) FakeLightManager.ExpectLooseLight();
        if (Active && (config != StoryRaceContext.Active || !car.IsAlive() || !road.IsAlive())) End();
    }

    static bool Fail(string why)
    {
        Log.Error($"[CarDelivery] one-way delivery not staged: {why}.");
        return false;
    }

    void OnContentSpawned()
    {
        End();
        if (StoryRaceContext.Active is { IsOneWayDelivery: true } active && !Begin(active)) End();
    }

    bool Begin(RaceConfig active)
    {
        (car, road) = (game.PlayerCar, game.Track);
        if (car == null || road is not { DriveReversed: false }) return Fail("no car, no road, or a reversed road");
        if (!JobCourseTable.TryResolve(active.JobCourseId, out JobCourse? row)
            || row is not { Kind: JobCourseKind.CarDelivery, IsOneWay: true })
            return Fail($"course {active.JobCourseId} is not a one-way Car Delivery row");
        if (JobPlaces.Load(active.Track?.Id) is not { } places || !places.TryPlace(row.PlaceA, out JobPlace? start))
            return Fail($"place {row.PlaceA} is not baked");
        leg = OneWayLeg.Resolve(road, places, start, row, active.JobDropId, SideJobCourses.ReleaseOffsetMetres)!;
        if (leg == null) return Fail(OneWayLeg.UnknownEnd(row, active.JobDropId));
        if (leg.LengthFault(SideJobCourses.CarMinLegMetres) is { } fault) return Fail(fault);

        hud = Assets.Load<Template>(PartsRunHud.HudPath)!.Instantiate<PartsRunHud>(Scenes.Find<MenuUIManager>()?.Node)!;
        hud.HideAll();
        (config, active.JobLegMetres) = (active, leg.Metres);
        shot = new SiteShot(GameManager.GameplayCamera, () => car.OrNull()?.Node.Position + Vector3.Up * SiteShot.CarHeight,
            () => SiteShot.WidthFor(car));
        chauffeur = new Chauffeur(this, car, shot, hud);
        Stage(start);
        Log.Info($"[CarDelivery] {row.CourseId}: {start.id} to {leg.PlaceB?.id ?? leg.Drop!.id}, leg {leg.Metres:F0} m, "
            + $"clock {active.TargetTime:F0} s");
        return true;
    }

    void Stage(JobPlace start)
    {
        releaseLateral = JobArrivalDrive.ReleaseLateral(road, leg.Release, start.side, ReleaseLane);
        departureForward = JobArrivalDrive.YawForward(road.Node, start.departureYaw);
        // Whatever follows the car along the road begins here too.
        car.TeleportToDistance(leg.Release, Leaving.ReleaseSpeed, releaseLateral);
        departureBuilt = drive.BuildDeparture(
            road, start, leg.Release, releaseLateral, Leaving.CornerGrip, Leaving.Deceleration, Leaving.ReleaseSpeed);
        if (!departureBuilt)
        {
            Log.Warning($"[CarDelivery] the departure from {start.id} could not be built; the car starts on the road.");
            return;
        }
        RacingHudScreenView.ScriptedPresentationActive = true;
        car.DriveScripted(road.Node.PointToWorld(start.departurePosition), departureForward, 0f, 0f, parkedSteer: 0f);
        shot.SetShot(road.Node.PointToWorld(start.cameraPosition));
    }
}
