using Vantor.Replay;
using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;
using static Vantor.Track.CornerAnalyzer;

namespace Vantor.Race;

/// <summary>Samples the player's run ten times a second, and has it judged when it ends.</summary>
public sealed partial class RunAnalysisRecorder : Component
{
    const float SampleInterval = 0.1f, CenterlineSpacing = 4f;

    /// <summary>A car that has gained no speed over so many samples is no longer getting away from the start.</summary>
    const int LaunchSamples = 10;

    /// <summary>Ten minutes' worth: no ordinary run makes a list grow.</summary>
    const int UsualSamples = 6500, UsualEvents = 128;

    /// <summary>Metres past a loop's start at which the next lap's distances begin, so that the last ones of a lap still rise.</summary>
    const float LapOverlap = 10f;

    RunAnalysisData run;
    CarController_V2 car;
    RaceTrack road;
    CornerInfo[] corners;
    Vector3[] apexes;
    string recordKey;
    float elapsed, sampleTimer, distance;
    bool launching;

    static RunAnalysisRecorder() => GameLoop.Resetting += static () => LastRun = null;

    /// <summary>Null while a run is under way.</summary>
    public static RunAnalysisData? LastRun { get; private set; }

    static bool IsTimeTrial =>
        SelectionState.SelectedGameMode == GameMode.Timed && StoryRaceContext.Active == null && !VersusContext.IsActive;

    protected override void OnEnable()
    {
        GameManager.Instance?.ContentSpawned += Rehearse;
        FinishLineTrigger.RunStarted += OnRunStarted;
        FinishLineTrigger.RunFinished += OnRunFinished;
        GhostRecorder.NewGhostSaved += OnNewBest;
        ChaseSessionDirector.RivalCaught += OnRivalCaught;
    }

    protected override void OnDisable()
    {
        GameManager.Instance?.ContentSpawned -= Rehearse;
        FinishLineTrigger.RunStarted -= OnRunStarted;
        FinishLineTrigger.RunFinished -= OnRunFinished;
        GhostRecorder.NewGhostSaved -= OnNewBest;
        ChaseSessionDirector.RivalCaught -= OnRivalCaught;
        Release();
    }

    protected override void OnPhysicsStep()
    {
        if (run == null) return;
        if (!FinishLineTrigger.IsRunUnderWay || !car.IsAlive())
        {
            Release();
            return;
        }

        elapsed += Time.Step;
        sampleTimer += Time.Step;
        if (sampleTimer >= SampleInterval)
        {
            sampleTimer -= SampleInterval;
            TakeSample();
            UpdateLead();
        }
        UpdateOverRotation(Time.Step);
    }

    // What is done for the first time takes long, and a cover still hides it now.
    void Rehearse()
    {
        Begin();
        Release();
    }

    void OnRunStarted()
    {
        LastRun = null;
        Begin();
    }

    void Begin()
    {
        Release();
        (car, road) = (GameManager.Instance?.PlayerCar!, GameManager.Instance?.Track!);
        if (car == null || road == null) return;

        string trackKey = GhostRecorder.CurrentTrackKey();
        run = new RunAnalysisData
        {
            TrackKey = trackKey,
            TrackDisplayName = CourseTitle() ?? trackKey,
            Reversed = SelectionState.RaceReversed,
            RaceStart = road.RaceStartDistance,
            RaceLength = road.RaceLength,
            Centerline = SampleCourse(),
            IsTimeTrial = IsTimeTrial,
            Samples = { Capacity = UsualSamples },
            Events = { Capacity = UsualEvents },
        };
        // Bests are filed by stage and rule, and so is the profile that goes with one.
        recordKey = RecordKey.Current();
        if (IsTimeTrial)
        {
            run.PreviousBestTime = LocalRecords.BestTime(recordKey);
            // The file may tell of a best that has been reset, or replaced by another computer's.
            RunTimeProfile? profile = RunTimeProfile.Load(recordKey);
            run.PreviousBestProfile = profile?.TotalTime == run.PreviousBestTime ? profile : null;
        }

        (elapsed, sampleTimer, distance, launching) = (0f, 0f, run.RaceStart, true);
        corners = [.. car.Corners.Select(PastTheSeam).OrderBy(corner => corner.entryDistance)];
        apexes = Array.ConvertAll(corners, corner => road.GetPointAtDistance(OnRoad(corner.apexDistance), out Vector3 point, out _, out _)
            ? road.Node.PointToLocal(point)
            : Vector3.Zero);
        WatchForIncidents();
        TakeSample();
    }

    void OnRunFinished()
    {
        if (run is not { } finished) return;
        TakeSample();
        Release();
        finished.TotalTime = FinishLineTrigger.Instance?.RunElapsed ?? elapsed;
        bool drivenToTheLine = !RaceEndReport.Skipped && !RaceEndReport.EndedEarly;
        finished.IsNewBest = finished.IsTimeTrial && drivenToTheLine && finished.TotalTime < finished.PreviousBestTime;
        finished.GradeCorners(corners, apexes);
        finished.BuildScores();
        LastRun = finished;
    }

    void OnNewBest()
    {
        OnRunFinished();
        if (LastRun is { IsTimeTrial: true } best)
            RunTimeProfile.FromSamples(best.Samples, best.RaceStart, best.RaceLength, best.TotalTime)?.Save(recordKey);
    }

    string? CourseTitle() => road.RaceIsFullLoop
        ? SelectionState.SelectedTrack?.ShortName
        : SelectionState.SelectedTrack?.CourseTitle(StoryRaceContext.Active?.TrackStageId ?? SelectionState.SelectedStageId);

    // Only the stretch that is raced: on a map of the whole pass, one stage would be a sliver.
    List<Vector3> SampleCourse()
    {
        List<Vector3> points = [];
        int stretches = Math.Max(Maths.CeilToInt(road.RaceLength / CenterlineSpacing), 1);
        for (int i = 0; i <= stretches; i++)
        {
            if (road.GetPointAtDistance(OnRoad(road.RaceStartDistance + road.RaceLength * i / stretches), out Vector3 point, out _, out _))
                points.Add(road.Node.PointToLocal(point));
        }
        return points;
    }

    // A course may cross the place where a loop's distances start again. Here they count on from the course's start.
    CornerInfo PastTheSeam(CornerInfo corner)
    {
        float lap = road.ClosedLoop && corner.entryDistance < run.RaceStart ? road.SplineLength : 0f;
        return new(corner.entryDistance + lap, corner.apexDistance + lap, corner.exitDistance + lap, corner.direction, corner.severity);
    }

    float OnRoad(float counted) => road.AdvanceRaceDistance(counted, 0f);

    void TakeSample()
    {
        if (!car.IsAlive() || !road.IsAlive()) return;
        float here = car.RoadDistance;
        distance += road.SignedDistanceDelta(OnRoad(distance), here);
        if (road.ClosedLoop && distance > run.RaceStart + road.SplineLength + LapOverlap) distance -= road.SplineLength;

        RunAnalysisSample sample = run.Samples is [.., var last] ? last : default;
        if (road.GetPointAtDistance(here, out Vector3 point, out _, out Vector3 right))
        {
            float halfWidth = road.GetHalfWidthAtDistance(here, Maths.Sign(car.LateralOffset));
            sample = new RunAnalysisSample
            {
                RoadLocal = road.Node.PointToLocal(point),
                RightLocal = road.Node.DirectionToLocal(right),
                Lateral01 = car.HasRoadSample && halfWidth > 0.01f ? car.LateralOffset / halfWidth : 0f,
                IdealSpeed = IdealSpeedAt(here),
            };
        }
        run.Samples.Add(sample with { Time = elapsed, Distance = distance, Speed = car.ActualSpeed, DriftAngle = car.DriftAngle });
    }

    /// <summary>None until the car has got away: from a standing start nobody can take the first corner at its full speed.</summary>
    float IdealSpeedAt(float here)
    {
        if (car.AdaptiveTrackSpeedProfile is not { } profile
            || !profile.TrySampleLineSpeedSpread(road.DriveReversed, here, out float kmh, out _)) return 0f;
        bool gains = run.Samples.Count < LaunchSamples || run.Samples[^LaunchSamples].Speed < MathF.Max(car.ActualSpeed, 1f);
        launching &= gains && car.ActualSpeed < kmh / 3.6f;
        return launching ? 0f : kmh / 3.6f;
    }
}
