/*
 * Sets up a workshop session from the launched race config and takes it down again. BeginSession
 * chooses the course and lets LaunchFault refuse a bad launch before config is set, so a refusal
 * leaves no active session. SetOut then creates the course, cargo and HUD, and BeginRoundTrip or
 * BeginOneWay places the sites and measures the legs. Faults found after that point go into
 * stagingFault, and PrepareAttempt is called either way. EndSession puts the camera framing and
 * road direction back, destroys what was made and clears the fields.
 */
using Vantor.Race;
using Vantor.UI.Framework;
using Vantor.UI.Hud;

namespace Vantor.Story;

// Setting a job's course, cargo and HUD out, and taking them down again.
public sealed partial class PartsRunDirector
{
    ChaseCameraController? rig;
    SiteShot shot;
    Chauffeur chauffeur;
    SiteRoutes routes;
    /// <summary>
    /// Null for a round trip; IsOneWay tests nothing else.
    /// </summary>
    OneWayLeg oneWay;
    (float DistanceScale, float HeightOffset)? savedFraming;
    bool originalReversed;

    /// <summary>For the next run that is no career job; each session puts them back.</summary>
    public static PartsRunStart PendingStart { get; set; }
    public static string PendingCourseId { get; set; } = JobCourseTable.VuzezadPartsRun;

    public PartsRunStart StartMode { get; private set; }
    public bool IsOneWay => oneWay != null;
    public float OutboundLegMetres { get; private set; }
    public float ReturnLegMetres { get; private set; }

    public void EndSession()
    {
        // A second call does nothing, so OnContentSpawned and OnDisable can call this without
        // asking whether a session runs.
        if (!SessionActive) return;
        MapCareerEvents.AbortAttempt(config);
        StopFlow();
        // A routine that is still waiting finds its version outdated and ends by itself.
        AttemptVersion++;
        shot?.ReleaseShot();
        RestoreFraming();
        RacingHudScreenView.ScriptedPresentationActive = false;
        foreach (Component made in (Component[])[Cargo, hud, Course]) made.OrNull()?.Node.Destroy();
        // Has to come before the fields are cleared, since it writes to config and uses road and
        // car.
        SetDirection(originalReversed);
        config = null!;
        car = null!;
        road = null!;
        rig = null;
        Course = null!;
        Cargo = null!;
        feed = null!;
        hud = null!;
        shot = null!;
        chauffeur = null!;
        routes = null!;
        oneWay = null!;
        targetSite = null!;
        Phase = PartsRunPhase.Inactive;
        clockOut = false;
        HasResult = false;
        stagingFault = null;
    }

    /// <summary>
    /// An id in the config wins, then the collect course, then the default for a parts run; the
    /// pending id counts only for a job that is none of these. It is reset on every call, used or
    /// not, so it cannot carry over to a later launch.
    /// </summary>
    static string TakeCourseId(RaceConfig active)
    {
        (string pending, PendingCourseId) = (PendingCourseId, JobCourseTable.VuzezadPartsRun);
        if (!string.IsNullOrEmpty(active.JobCourseId)) return active.JobCourseId;
        if (active.IsCollectJob) return JobCourseTable.VuzezadCollect;
        return active.IsPartsRunJob || string.IsNullOrEmpty(pending) ? JobCourseTable.VuzezadPartsRun : pending;
    }

    void BeginSession(RaceConfig active)
    {
        string courseId = TakeCourseId(active);
        // The row may be null here. LaunchFault refuses a null row or HUD template, which is what
        // allows the null-forgiving marks further down.
        JobCourseTable.TryResolve(courseId, out JobCourse? row);
        var hudTemplate = Assets.Load<Template>(PartsRunHud.HudPath);
        if (LaunchFault(active, courseId, row, hudTemplate) is { } refused)
        {
            Fail(refused);
            return;
        }

        // From here SessionActive is true, and EndSession has to undo whatever follows.
        config = active;
        car = game.PlayerCar;
        road = game.Track;
        // Must be read before BeginOneWay, which turns the road forward.
        originalReversed = road.DriveReversed;
        Retries = 0;
        (StartMode, PendingStart) = (active.IsCareerJob || row!.IsOneWay ? PartsRunStart.FullJob : PendingStart, PartsRunStart.FullJob);
        FinishLineTrigger.Instance.HoldDistanceFinish(0f);
        SetOut(row!, hudTemplate!);
        // A cargo fault stops the chain, so no site is placed for a load that could not bind.
        stagingFault = CargoFault() ?? (row!.IsOneWay ? BeginOneWay(row) : BeginRoundTrip());
        PrepareAttempt(StartMode);
        if (Phase == PartsRunPhase.Aborted) return;
        Log.Info($"[PartsRun] {Course.CourseId} ({Course.JobKind}{(IsOneWay ? ", one way" : "")}): {StartMode}, "
            + $"outbound {OutboundLegMetres:F0} m, return {ReturnLegMetres:F0} m. '{ConsoleName} stats' prints the readout.");
    }

    /// <summary>
    /// Returns null when the launch may go on. The order matters: the row and its prefab are known
    /// to exist before later tests read their track, kind and loaner.
    /// </summary>
    string? LaunchFault(RaceConfig active, string courseId, JobCourse? row, Template? hudTemplate)
    {
        if (game.PlayerCar == null || game.Track == null) return "no spawned truck or road";
        if (row == null || !row.TryPayloadKind(out WorkshopJobKind kind))
            return $"course {courseId} is not a workshop row in {JobCourseTable.ResourcePath}";
        if (row.CoursePrefab is not { PayloadPrefab: not null } course || hudTemplate == null)
            return $"missing course prefab for {courseId}, its payload, or the HUD prefab";
        if (row.Track == null || row.Track.Id != active.Track?.Id) return "course track does not match the launched track";
        if (kind != course.JobKind) return "course row kind and prefab job kind disagree";
        // A course without a loaner is refused even if the launch has none either, though the two
        // nulls would match.
        return course.Loaner == null || course.Loaner != active.LoanerCar ? "the launched loaner is not this job's truck" : null;
    }

    void SetOut(JobCourse row, Template hudTemplate)
    {
        Course = row.coursePrefab.Instantiate<PartsRunCourse>(road.Node)!;
        Cargo = Course.PayloadPrefab.Instantiate<WorkshopPayload>(car.Node)!;
        hud = hudTemplate.Instantiate<PartsRunHud>(Scenes.Find<MenuUIManager>()?.Node)!;
        (Course.Node.Name, hud.Node.Name) = ("PartsRunSites", "PartsRunHud");
        Cargo?.Node.Name = "WorkshopCargo";
        // Stays null when there is no cargo, and CargoFault then reports it.
        feed = Cargo?.Node.Get<PartsRunVehicleFeed>()!;

        rig = GameManager.GameplayCamera;
        // Gets the methods rather than their values, because target and width change with the
        // phase.
        shot = new SiteShot(rig, ShotTarget, ShotWidth);
        (chauffeur, routes) = (new Chauffeur(this, car, shot, hud), new SiteRoutes(road, Course));
        ApplyFraming();
        hud.Bind(RequestRetry, RequestRestart, RequestExit);
        hud.BindBars(Cargo, rig?.Node.Get<Camera>());
    }

    string? CargoFault()
    {
        if (feed == null || !feed.Bind(car, car.Rigidbody, Cargo)) return "cargo rig could not bind to the truck";
        return Cargo.Kind == Course.JobKind ? null : "course job kind and payload disagree";
    }

    /// <returns>What is wrong with the course.</returns>
    string? BeginRoundTrip()
    {
        const string Fault = "site placement invalid: a leg is shorter than the course minimum or a site is unauthored";
        if (Course is not { Garage: { IsAuthored: true } garage, Supplier: { IsAuthored: true } supplier }) return Fault;
        // Only a flatbed needs a cargo pose at the supplier. Both sites have to be seated on the
        // road before the legs between them are measured.
        if ((Flatbed != null && supplier.CargoPose == null) || !garage.SeatOnRoad(road) || !supplier.SeatOnRoad(road)) return Fault;
        if (!Course.TryLeg(road, garage, supplier, Course.OutboundReversed, out _, out _, out float outbound)) return Fault;
        // The way back swaps the sites and flips the direction. The lengths are stored only after
        // both legs pass, so a fault never leaves one of them half updated.
        if (!Course.TryLeg(road, supplier, garage, !Course.OutboundReversed, out _, out _, out float back)) return Fault;
        (OutboundLegMetres, ReturnLegMetres) = (outbound, back);
        return null;
    }

    /// <returns>What is wrong with the course.</returns>
    string? BeginOneWay(JobCourse row)
    {
        // A one-way leg is resolved on the road's forward direction, so the road is turned before
        // any place is looked up.
        SetDirection(reversed: false);
        string trackId = config.Track.Id;
        if (JobPlaces.Load(trackId) is not { } places) return $"no baked job places for {trackId} (run the track rebake)";
        if (!places.TryPlace(row.PlaceA, out JobPlace? start)) return $"place {row.PlaceA} is not baked on {trackId}";
        oneWay = OneWayLeg.Resolve(road, places, start, row, config.JobDropId, Course.ReleaseOffset)!;
        if (oneWay == null) return OneWayLeg.UnknownEnd(row, config.JobDropId);

        // The same two site rigs serve a one-way job: the garage rig moves to place A, the
        // supplier rig to the drop or, without one, to place B.
        Course.Garage?.Place(road, start);
        if (oneWay.Drop != null) Course.Supplier?.Place(road, oneWay.Drop);
        else Course.Supplier?.Place(road, oneWay.PlaceB);
        if (Course is not { Garage: { IsAuthored: true, DeparturePose: not null }, Supplier.IsAuthored: true })
            return "one-way course rigs are unauthored (place A needs a departure mark)";
        if (oneWay.LengthFault(Course.MinimumLeg) is { } fault) return "one-way " + fault;
        (config.JobLegMetres, OutboundLegMetres, ReturnLegMetres) = (oneWay.Metres, 0f, oneWay.Metres);
        return null;
    }

    void SetDirection(bool reversed)
    {
        // The config is written even if the road already runs this way; the car and the HUD route
        // are renewed only after a real turn.
        config.ReverseDirection = reversed;
        if (!road.IsAlive() || road.DriveReversed == reversed) return;
        road.DriveReversed = reversed;
        car.OrNull()?.SetRoad(road);
        // At teardown another race may already be active, and its HUD route must be left alone.
        if (config == StoryRaceContext.Active) RacingHudScreenView.Current.OrNull()?.RebindRoute();
    }

    void ApplyFraming()
    {
        if (rig == null) return;
        savedFraming = (rig.ContextDistanceScale, rig.ContextHeightOffset);
        (rig.ContextDistanceScale, rig.ContextHeightOffset) = (Course.CameraDistanceScale, Course.CameraHeightOffset);
    }

    void RestoreFraming()
    {
        // The saved values are dropped even if the camera is gone, so they cannot be put on a
        // later one.
        if (savedFraming is { } saved && rig.IsAlive()) (rig.ContextDistanceScale, rig.ContextHeightOffset) = saved;
        savedFraming = null;
    }
}
