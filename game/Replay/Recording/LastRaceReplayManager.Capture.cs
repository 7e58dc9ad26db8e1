/*
 * Records the cars of a run and publishes the result as LastReplay at the finish. OnRunStarted
 * opens the recording and binds the cars; each OnPhysicsStep advances the clock, binds newcomers
 * and samples the bound cars; OnRunFinished fetches the player's poses, sets the duration and
 * publishes. A null recording means that nothing is being captured, which the handlers test before
 * they touch it. StopCapture ends each path and drops the recording, so anything to be kept has to
 * be in LastReplay before that.
 */
using Vantor.Car.Look;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.Vehicle;

namespace Vantor.Replay;

// Records every car of a run. The player's poses are the ghost recorder's, and are copied once, at the finish.
public sealed partial class LastRaceReplayManager
{
    const float MaximumDuration = 900f, HighlightGapSeconds = 0.7f;
    const float DriftHighlightDegrees = 18f, FullDriftHighlightDegrees = 48f, DriftOverDegrees = 8f;

    /// <summary>Five minutes: no ordinary race makes a list grow.</summary>
    const int UsualSteps = 15_000, UsualHighlights = 512;

    /// <summary>
    /// Kept in step with recording.Cars: AddBinding appends to both, and highlights store the
    /// shared index. Taking one out during a run would make them point at the wrong car.
    /// </summary>
    readonly List<CaptureBinding> bindings = [];
    ReplayRecording recording;
    /// <summary>
    /// Seconds of physics steps since the run began. Joining, leaving, drifts and impacts are all
    /// timed by it.
    /// </summary>
    float captureClock;
    /// <summary>
    /// Set together with LastReplay at the finish and cleared at the next start, so comparing the
    /// two tells a fresh replay from an older or loaded one.
    /// </summary>
    static ReplayRecording? ofThisRun;

    static LastRaceReplayManager() => GameLoop.Resetting += static () => (LastReplay, ofThisRun, PlayerReplaysEnabled) = (null, null, false);

    sealed class CaptureBinding(ReplayCarRecording data, CarController_V2 car)
    {
        public readonly ReplayCarRecording Data = data;
        public readonly CarController_V2 Car = car;
        public Action<float, float> WallHandler;
        public bool DriftHighlightArmed = true;
        /// <summary>
        /// Holds the side of the latest hit until the next one; each telemetry sample is given it.
        /// </summary>
        public float LastWallSide;
    }

    /// <summary>Whether the menus offer replays.</summary>
    public static bool PlayerReplaysEnabled { get => field || !ComingSoonNotice.Replays; set; }

    public static bool CaptureEnabled => PlayerReplaysEnabled || Application.IsDevelopmentBuild;

    public static ReplayRecording? LastReplay { get; private set; }

    public static bool HasReplay => LastReplay is { IsValid: true };

    /// <summary>Battles and races between two leave an earlier run's replay in place.</summary>
    public static bool HasReplayOfThisRun => HasReplay && LastReplay == ofThisRun;

    public ReplayRecording? Recording => LastReplay;

    public static void SetLoadedReplay(ReplayRecording replay)
    {
        // Playback has to end before the recording under it is exchanged. As ofThisRun is left
        // alone, a loaded replay does not pass for this run's.
        Instance?.EndPlayback();
        LastReplay = replay;
    }

    protected override void OnPhysicsStep()
    {
        if (recording == null) return;
        captureClock += Time.Step;
        // A run that is broken off only stops the capture and leaves the earlier replay, while
        // GiveUp clears that as well.
        if (!FinishLineTrigger.IsRunUnderWay) StopCapture();
        else if (captureClock > MaximumDuration)
            GiveUp($"[Replay] Capture stopped at the {MaximumDuration:0}s safety limit; no replay is kept for this run.");
        // Either branch above may have closed the recording, so it is tested again before anything
        // is added.
        if (recording == null) return;
        BindWhoeverJoined();
        for (int i = 0; i < bindings.Count; i++) Capture(bindings[i], i);
    }

    void OnRunStarted()
    {
        EndPlayback();
        StopCapture();
        ofThisRun = null;
        // No ghost is recorded of a race between two, and a replay is built on one.
        if (!CaptureEnabled || GameManager.IsTwoPlayerRace) return;

        recording = new ReplayRecording
        {
            TrackKey = GhostRecorder.CurrentTrackKey(),
            FrameInterval = Time.Step,
            ModeLabel = RaceModeInfo.DisplayName(StoryRaceContext.Active?.Mode
                ?? (DriftCompetitionDirector.IsDriftCompetition ? StoryRaceMode.DriftTrial : StoryRaceMode.TimeTrial)),
            Highlights = { Capacity = UsualHighlights },
        };
        captureClock = 0f;
        BindWhoeverJoined();
        // Without entrants in a race session, the player's car is recorded alone.
        if (bindings.Count == 0) AddBinding(GameManager.Instance?.PlayerCar, "YOU", isPlayer: true, driverId: null);

        // FindIndex gives -1 when no car is the player's; the first car then stands in, so that
        // the index can be used at the finish.
        recording.PlayerIndex = Math.Max(recording.Cars.FindIndex(car => car.IsPlayer), 0);
        if (bindings.Count == 0) StopCapture();
    }

    void BindWhoeverJoined()
    {
        IReadOnlyList<Entrant> entrants = RaceSession.Instance?.Entrants ?? [];
        for (int i = 0; i < entrants.Count; i++)
        {
            Entrant entrant = entrants[i];
            if (!IsBound(entrant.Car)) AddBinding(entrant.Car, entrant.Name, entrant.IsPlayer, entrant.Bot.OrNull()?.Profile?.Id);
        }
    }

    bool IsBound(CarController_V2 car)
    {
        foreach (CaptureBinding binding in bindings)
        {
            if (binding.Car == car) return true;
        }
        return false;
    }

    /// <summary>
    /// JoinsAt lies one step back because the clock has moved on before newcomers are bound. With
    /// steps of 0.02 s, a car found at 3.02 joins at 3.00, and its first sample, taken in that same
    /// step, belongs to that time.
    /// </summary>
    void AddBinding(CarController_V2? car, string name, bool isPlayer, string? driverId)
    {
        if (!car.IsAlive()) return;
        var data = new ReplayCarRecording
        {
            Name = string.IsNullOrWhiteSpace(name) ? car.Node.Name : name,
            IsPlayer = isPlayer,
            CarId = car.AppliedDefinitionId,
            DriverId = driverId,
            FrameInterval = Time.Step,
            TelemetryInterval = Time.Step,
            HeadlightsOn = car.Node.Get<CarVisuals>()?.HeadlightsOn ?? true,
            StartDistance = CountedDistance(car),
            JoinsAt = MathF.Max(captureClock - Time.Step, 0f),
            GhostFrames = { Capacity = UsualSteps },
            Telemetry = { Capacity = UsualSteps },
        };
        data.Adopt(car);

        (int index, var binding) = (bindings.Count, new CaptureBinding(data, car));
        // Kept in the binding because StopCapture needs the same delegate to unsubscribe it. The
        // index was read before the car was added, so it is the place the car is about to take.
        binding.WallHandler = (side, severity) =>
        {
            binding.LastWallSide = side;
            AddHighlight(index, ReplayHighlightType.Impact, severity);
        };
        car.WallHit += binding.WallHandler;
        recording.Cars.Add(data);
        bindings.Add(binding);
    }

    /// <summary>
    /// The player's progress plus the gap along the road to this car: a race start at 1000, 250
    /// driven and a car 15 ahead give 1265. Without a track, player or finish line, the car's bare
    /// road distance has to do.
    /// </summary>
    static float CountedDistance(CarController_V2 car) =>
        GameManager.Instance is { Track: { } road, PlayerCar: { } player } && FinishLineTrigger.Instance is { } run
            ? road.RaceStartDistance + run.RaceProgress + road.SignedDistanceDelta(player.RoadDistance, car.RoadDistance)
            : car.RoadDistance;

    void Capture(CaptureBinding binding, int carIndex)
    {
        if (binding.Car.OrNull() is not { Node.Active: true })
        {
            // The minimum keeps the first moment of absence, however many steps the car stays
            // away.
            binding.Data.LeavesAt = MathF.Min(binding.Data.LeavesAt, captureClock);
            return;
        }
        if (!binding.Data.IsPlayer) binding.Data.GhostFrames.Add(Puppet.PoseOf(binding.Car));
        binding.Data.Telemetry.Add(ReplayTelemetry.Capture(binding.Car, binding.LastWallSide));

        float angle = MathF.Abs(binding.Car.DriftAngle);
        // Two thresholds keep one slide from counting again and again: a drift is noted at 18
        // degrees, and the next only after the angle has dropped below 8. A slide that swings
        // between 10 and 40 degrees counts once.
        if (angle < DriftOverDegrees) binding.DriftHighlightArmed = true;
        if (!binding.DriftHighlightArmed || angle < DriftHighlightDegrees) return;
        binding.DriftHighlightArmed = false;
        // Measured at the step that sets it off, not at the widest angle; 33 degrees would give
        // (33 - 18) / (48 - 18) = 0.5.
        AddHighlight(carIndex, ReplayHighlightType.Drift, Maths.InverseLerp(DriftHighlightDegrees, FullDriftHighlightDegrees, angle));
    }

    void AddHighlight(int carIndex, ReplayHighlightType type, float intensity)
    {
        if (recording == null) return;
        // Compared with the last highlight kept, not the last one dropped: of impacts by one car
        // at 10.0, 10.5 and 10.9 s, the second is left out and the third stays. A highlight of
        // another car or type in between lets a repeat through.
        bool repeats = recording.Highlights is [.., var last]
            && (last.CarIndex, last.Type) == (carIndex, type) && captureClock - last.Time < HighlightGapSeconds;
        if (!repeats) recording.Highlights.Add(new(captureClock, carIndex, type, Maths.Clamp01(intensity)));
    }

    void OnRunFinished()
    {
        if (recording == null) return;
        ReplayCarRecording player = recording.Cars[recording.PlayerIndex];
        if (GhostRecorder.Instance is not { } recorder || !recorder.TryCopyLastRunFrames(player.GhostFrames, out float interval))
        {
            GiveUp("[Replay] The shared ghost recording was unavailable; no replay was kept.");
            return;
        }

        // The copied poses bring the ghost recorder's interval with them; the other cars keep the
        // physics step they were sampled at.
        recording.FrameInterval = player.FrameInterval = interval;
        // The time on the results: the last pose is some hundredths of a second older.
        recording.Duration = FinishLineTrigger.Instance.RunElapsed;
        recording.Highlights.Add(new(recording.Duration, recording.PlayerIndex, ReplayHighlightType.Finish, 1f));
        // A recording that is not valid clears the earlier replay too. This must come before
        // StopCapture, which sets the field to null.
        LastReplay = ofThisRun = recording.IsValid ? recording : null;
        StopCapture();
    }

    void GiveUp(string warning)
    {
        Log.Warning(warning);
        StopCapture();
        LastReplay = null;
    }

    /// <summary>
    /// With nothing bound and no recording this changes nothing, so OnRunStarted can call it
    /// without asking first.
    /// </summary>
    void StopCapture()
    {
        foreach (CaptureBinding binding in bindings) binding.Car.WallHit -= binding.WallHandler;
        bindings.Clear();
        recording = null!;
    }
}
