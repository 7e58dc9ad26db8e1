/*
 * Places the race gates on the road and keeps their words, visibility and flashes in step with the
 * run. Prepare clears the last race and opens the window in which gates may show; once the content
 * has spawned, Bind finds car and road, chooses between one shared gate and two, and places them.
 * StartRun and FinishRun mark the span in which laps and crossings are followed, frame by frame,
 * in OnLateFrame. Changes of visibility go through ApplyState, which weighs Allowed, the road and
 * the kind of run.
 */
using Vantor.Multiplayer;
using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>
/// Stands the start and finish gates on the road, or one gate that counts the laps, and flashes them as the player passes.
/// </summary>
public sealed partial class RaceGateDirector : RaceService<RaceGateDirector>
{
    /// <summary>
    /// Metres. widthPadding is added on both sides of the road.
    /// </summary>
    [Authored] float startGateLead = 6f, sharedLineTolerance = 12f, widthPadding;

    GameManager game;
    RaceTrack road;
    CarController_V2? car;
    Routine bindRoutine;
    FinishFountains fountains;
    float startGateDistance, finishGateDistance;
    /// <summary>
    /// running spans the run itself, standing says that the gates are out, and parked that they
    /// came down with a road that was switched off and must return with it.
    /// </summary>
    bool sharedLine, running, standing, parked, raceWindow, sceneRequest, arrivals, visible = true;

    /// <summary>On a shared line it is the only gate.</summary>
    public HologramRaceGate? StartGate { get; private set; }
    public HologramRaceGate? FinishGate { get; private set; }

    /// <summary>
    /// A scene request can stand in for the race window, but does not overrule SetVisible or the
    /// filming of the arrivals.
    /// </summary>
    bool Allowed => visible && !arrivals && (raceWindow || sceneRequest);

    /// <summary>As the results will have it.</summary>
    static bool PlayerWon
    {
        // The first mode that applies decides, so the order matters. A ranked qualifier counts as
        // won whatever its result, and in a versus race equal times go to player 2. Without
        // opponents, a new best is the win.
        get
        {
            if (RankedContext.IsActive) return RankedContext.Won || RankedContext.Active!.is_qualifier;
            if (GameManager.IsTwoPlayerRace)
                return OnlineRaceRecord.OpponentResult != MultiplayerRaceResult.Finished && !OnlineRaceRecord.ConnectionLost;
            if (VersusContext.IsActive)
                return VersusContext.Phase == VersusPhase.Complete && VersusContext.Player2Time <= VersusContext.Player1Time;
            if (StoryRaceContext.LastOutcome != RaceOutcome.None) return StoryRaceContext.LastOutcome == RaceOutcome.Win;
            return RaceSession.Instance is { HasOpponents: true, Results: var results }
                ? results is [{ IsPlayer: true }, ..]
                : RunAnalysisRecorder.LastRun is { IsNewBest: true };
        }
    }

    /// <summary>
    /// Without a finish line trigger the course counts as a single lap.
    /// </summary>
    static int TotalLaps => FinishLineTrigger.Instance?.TotalLaps ?? 1;
    static bool Endless => FinishLineTrigger.Instance is { Endless: true };

    public static void PlaceOnRoad(RaceTrack road, HologramRaceGate gate, float distance, float widthPadding)
    {
        // A dead gate or road, or a distance with no road point, leaves the gate as it was.
        if (!gate.IsAlive() || !road.IsAlive() || !road.GetPointAtDistance(distance, out _, out Vector3 tangent, out _)) return;
        road.GetHalfWidthsAtDistance(distance, out float left, out float right);
        // Centres the gate between the edges, not on the road's middle line: 4 m left and 6 m
        // right shift it 1 m to the right.
        FinishStage.MarkSurface(road, new StageMark(0, distance, (right - left) / 2f), out Vector3 middle, out Vector3 up);
        gate.Node.SetPose(middle, Turn.Look(tangent.ProjectOnPlane(up), up));
        gate.SetRoadWidth(left + right + 2f * widthPadding);
        gate.DrapeOnRoad(road);
    }

    public void SetVisible(bool shown)
    {
        visible = shown;
        ApplyState();
    }

    /// <summary>Lets a scene show the gates outside a race.</summary>
    public void SetSceneRequest(bool shown)
    {
        sceneRequest = shown;
        ApplyState();
    }

    public void HideAll()
    {
        standing = false;
        StartGate?.Hide();
        FinishGate?.Hide();
    }

    /// <summary>Binds a frame later, when the other services have settled the laps.</summary>
    public void RequestBind()
    {
        // A second request replaces the one still waiting, so the gates are bound once.
        StopRoutine(bindRoutine);
        if (IsRunning) bindRoutine = StartRoutine(BindNextFrame());
        else Bind();
    }

    protected override void OnEnable()
    {
        // Kept in a field so that OnDisable unsubscribes from this same manager, even when
        // Instance has changed by then.
        game = GameManager.Instance;
        game?.RacePreparationStarted += Prepare;
        game?.ContentSpawned += RequestBind;
        game?.CountdownTick += ClearForCountdown;
        game?.RaceStarted += FlashStart;
        game?.RunEnded += Celebrate;
        game?.StateChanged += CloseWindow;
        FinishLineTrigger.RunStarted += StartRun;
        FinishLineTrigger.RunFinished += FinishRun;
    }

    protected override void OnDisable()
    {
        game?.RacePreparationStarted -= Prepare;
        game?.ContentSpawned -= RequestBind;
        game?.CountdownTick -= ClearForCountdown;
        game?.RaceStarted -= FlashStart;
        game?.RunEnded -= Celebrate;
        game?.StateChanged -= CloseWindow;
        FinishLineTrigger.RunStarted -= StartRun;
        FinishLineTrigger.RunFinished -= FinishRun;
    }

    protected override void OnLateFrame()
    {
        running &= road.IsAlive();
        if (!road.IsAlive() || !road.Node.IsActiveInTree)
        {
            // The flag must outlast the frames in which the road stays off, since HideAll clears
            // standing at once. A destroyed road does not set it.
            parked |= standing && road.IsAlive();
            if (standing) HideAll();
            return;
        }
        if (parked) ApplyState();
        parked = false;
        // Comes before the check of Allowed, which reads the flag set here; after it, the gates
        // could not return when filming ends.
        HideForArrivals();
        if (!Allowed) return;
        if (running && sharedLine && !Endless) UpdateSharedWording();
        TrackCrossings();
        FadeStartWord();
        if (game is { FinishPresentationActive: true }) FadeFinish(sharedLine ? StartGate : FinishGate);
    }

    // The cars are filmed from among the gates, where only pieces of their letters would show.
    void HideForArrivals()
    {
        bool filming = game is { IntroCinematicActive: true };
        if (filming == arrivals) return;
        arrivals = filming;
        ApplyState();
    }

    IEnumerator BindNextFrame()
    {
        yield return null;
        Bind();
    }

    void Bind()
    {
        car = GameManager.Instance?.PlayerCar ?? Scenes.Find<CarController_V2>();
        road = GameManager.Instance?.Track ?? Scenes.Find<RaceTrack>()!;
        // Binding may happen in mid-run. The lap count then starts at 0 and UpdateSharedWording
        // catches up with the laps completed.
        running = FinishLineTrigger.IsRunUnderWay;
        shownCrossing = 0;
        previousCarDistance = null;
        startWordGoes = false;
        if (road is not { RaceLength: > 0f })
        {
            HideAll();
            return;
        }
        (float start, float end) = (road.RaceStartDistance, road.RaceEndDistance);
        // A closed road whose start and end lie at most the tolerance apart, say 8 m with a
        // tolerance of 12, has no room for two gates and gets one.
        sharedLine = TotalLaps > 1 || road.RaceIsFullLoop
            || (road.ClosedLoop && MathF.Abs(road.SignedDistanceDelta(start, end)) <= sharedLineTolerance);
        // The start gate stands a little ahead of the start, but at most a quarter of the race: a
        // race of 20 m gives 5 m instead of 6.
        startGateDistance = sharedLine ? start : road.AdvanceRaceDistance(start, MathF.Min(startGateLead, road.RaceLength / 4f));
        finishGateDistance = sharedLine ? start : end;
        // A career chase has no start gate, and on a shared line therefore no gate at all.
        StartGate =
            StoryRaceContext.Active is { IsCareerChase: true } ? Remove(StartGate) : Place(StartGate, "RaceGate_Start", startGateDistance);
        fountains ??= new Node("FinishFountains", Node).Add<FinishFountains>();
        FinishGate = sharedLine ? Remove(FinishGate) : Place(FinishGate, "RaceGate_Finish", finishGateDistance);
        ApplyState();
    }

    HologramRaceGate Place(HologramRaceGate? gate, string name, float distance)
    {
        gate ??= new Node(name, Node).Add<HologramRaceGate>();
        PlaceOnRoad(road, gate, distance, widthPadding);
        // Field and gate are reset together, which undoes the fades of the run before.
        gate.SetVisibility(finishVisibility = 1f);
        gate.SetBannerVisibility(startWord = 1f);
        return gate;
    }

    static HologramRaceGate? Remove(HologramRaceGate? gate)
    {
        // The null it returns makes the caller's property let go of the destroyed gate.
        gate?.Node.DestroyNow();
        return null;
    }

    void ApplyState()
    {
        if (!Allowed || !road.IsAlive() || (running && Endless))
        {
            HideAll();
            return;
        }
        standing = true;
        // Outside a run on a shared line the count goes back to 0, which is the start wording.
        ShowCrossing(running && sharedLine ? shownCrossing : 0);
        if (running) FinishGate?.ShowFinish();
        else FinishGate?.Hide();
    }

    void Prepare()
    {
        // A bind still waiting would bring back the old road. With road null, OnLateFrame does
        // nothing until the next Bind.
        StopRoutine(bindRoutine);
        (road, running, parked) = (null!, false, false);
        fountains?.PutOut();
        // Holds with no story race active too: the pattern excludes the two job kinds, not null.
        raceWindow = StoryRaceContext.Active is not ({ IsWorkshopJob: true } or { IsOneWayDelivery: true });
        HideAll();
    }

    void FlashStart()
    {
        if (Allowed) StartGate?.Pulse();
    }

    void StartRun()
    {
        (shownCrossing, running, previousCarDistance) = (0, true, null);
        ApplyState();
    }

    void FinishRun()
    {
        // ApplyState is not called here: with running false it would hide the finish gate and turn
        // a shared one back to the start.
        running = false;
        if (Allowed) (sharedLine ? StartGate : FinishGate)?.ShowFinish();
    }

    /// <summary>By now the run has its verdict.</summary>
    void Celebrate()
    {
        // Needs Allowed, so without a scene request the fountains light if this is raised before
        // the state leaves Racing, when CloseWindow shuts the window.
        if (Allowed && RaceEndReport.Cause == RaceEndCause.FinishLine && PlayerWon) fountains?.Light(road, finishGateDistance);
    }

    void CloseWindow(GameState state)
    {
        if (state == GameState.Racing) return;
        raceWindow = false;
        if (!Allowed) HideAll();
    }
}
