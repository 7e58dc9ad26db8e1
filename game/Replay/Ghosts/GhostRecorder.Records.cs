/*
 * Decides what a finished run is worth and stores it. Settle turns away skipped runs, other modes
 * and runs that ended early, and SettleTimeRun compares the rest with the best of the car and then
 * of the track. For each best, SaveGhost writes the file first, and only then does LocalRecords
 * get the time with SavedGhostId. KeepFirstRun serves one story mission, and SaveDriftGhost writes
 * the ghost of a drift score without touching the score itself.
 */
using Vantor.Online;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Online;

namespace Vantor.Replay;

// What becomes of a finished run. A time is stored only once its ghost is on disk.
public sealed partial class GhostRecorder
{
    const string FirstRunMissionId = "intro_02_first_run";

    /// <summary>
    /// float.MaxValue stands for no time. The invariant format keeps the decimal point in every
    /// language: 83.4567 gives 83.457s.
    /// </summary>
    public static string FormatSeconds(float seconds) =>
        seconds >= float.MaxValue ? "none" : FormattableString.Invariant($"{seconds:0.000}s");

    /// <summary>
    /// This only writes to the log; it queues nothing, and with a signed-in backend it says
    /// nothing.
    /// </summary>
    public static void ReportUploadReachability()
    {
        if (SupabaseBootstrap.Instance is not { } backend)
        {
            Log.Info("[Records] No Supabase backend in the scene: the record stays local and is never uploaded "
                + "(it will sync on a later launch that reaches the backend).");
        }
        else if (!backend.IsAuthenticated)
        {
            Log.Info("[Records] Backend present but not signed in yet: no upload now, "
                + "the record backfills at the start of a later session.");
        }
    }

    public bool SaveDriftGhost(string targetTrackKey, string carId, int[]? scoreSplits)
    {
        if (string.IsNullOrEmpty(targetTrackKey) || string.IsNullOrEmpty(carId))
        {
            Log.Warning("[Records] Drift ghost not written: missing track key or car id.");
            return false;
        }
        if (samples.Count == 0)
        {
            Log.Warning($"[Records] Drift ghost not written for {targetTrackKey} / {carId}: nothing was recorded for this run.");
            return false;
        }
        // A mismatch does not stop the write. The file is named after carId, while the metadata
        // keeps the car that was recorded.
        if (recordingMetadata.CarId is { Length: > 0 } recorded && recorded != carId)
        {
            Log.Warning($"[Records] Drift ghost car mismatch: recorded {recorded} but the score is filed under {carId}. "
                + $"Writing the recorded run under {carId}.");
        }

        string? path = DriftGhostFilePath(targetTrackKey, carId);
        // SaveGhost takes only a path, so the splits reach it through this field. It is cleared
        // afterwards so that a later ghost does not inherit them.
        pendingSplits = scoreSplits;
        bool saved = SaveGhost(path);
        pendingSplits = null;
        if (saved) Log.Info($"[Records] Drift ghost written to '{path}' ({samples.Count} frames).");
        else Log.Warning($"[Records] Drift ghost file could not be written to '{path}': "
            + "the score is still saved, but the board row will have no ghost to race.");
        return saved;
    }

    void Settle()
    {
        if (RaceEndReport.Skipped)
        {
            Log.Info("[Records] Run was skipped ('skiprace'): no time, no ghost and no leaderboard upload.");
            return;
        }
        // This must come before the mode checks, since the next one turns away story runs.
        KeepFirstRun();
        if (StoryRaceContext.Active != null || VersusContext.IsActive || RankedContext.IsActive || RankedBotCapture.IsArmed)
            Log.Info("[Records] Run finished in a non-record mode: not a record run, so no time, no ghost and no leaderboard upload.");
        else if (!RecordsRaceContext.Active || SelectionState.SelectedGameMode != GameMode.Timed)
            Log.Info("[Records] Run finished outside a Records TIME run: no time record, no ghost, no upload.");
        else if (RaceEndReport.EndedEarly)
            Log.Info("[Records] Run ended before the line: no time record, no ghost, no upload.");
        else
            SettleTimeRun();
    }

    void KeepFirstRun()
    {
        if (StoryRaceContext.Active is not { MissionId: FirstRunMissionId, Mode: StoryRaceMode.TimeTrial } race) return;
        float elapsed = FinishLineTrigger.Instance?.RunElapsed ?? 0f;
        // A target of zero or less sets no limit. With a target of 90 s, 89.5 passes and 90.2 does
        // not.
        bool inTime = CareerStars.IsRunTime(elapsed) && (race.TargetTime <= 0f || elapsed <= race.TargetTime);
        // The bytes are asked for last, only when the run crossed the line in time.
        if (RaceEndReport.Cause == RaceEndCause.FinishLine && inTime && TryGetLastRunBytes(out byte[]? bytes))
            MapCareerEvents.CaptureFirstRunGhost(bytes, elapsed);
    }

    void SettleTimeRun()
    {
        // Without a trigger the time is float.MaxValue, which cannot beat a best. The track's best
        // is read before SettleCarBest stores anything, so the check below compares with the state
        // before this run.
        float time = FinishLineTrigger.Instance?.RunElapsed ?? float.MaxValue, trackBest = LocalRecords.BestTime(trackKey);
        string carId = recordingMetadata.CarId;
        Log.Info($"[Records] Run finished: track={trackKey} car={carId.OrIfEmpty("<none>")} "
            + $"time={FormatSeconds(time)} trackPB={FormatSeconds(trackBest)} frames={samples.Count}");

        if (string.IsNullOrEmpty(carId))
            Log.Warning("[Records] No car was captured for this run, so it cannot be attributed to a leaderboard row: "
                + "no per-car record and no upload.");
        else if (time >= float.MaxValue)
            Log.Warning("[Records] No finish time was recorded (no FinishLineTrigger): no record, no upload.");
        else
            SettleCarBest(carId, time);

        // The track's best is judged apart from the car's. With a track best of 80 s and a car
        // best of 90 s, a run of 85 s counts for the car alone. An equal time is no best, and a
        // failed save leaves the old record standing.
        if (time >= trackBest || !SaveGhost(GhostFilePath(trackKey))) return;
        LocalRecords.SetBestTime(trackKey, null, time, SavedGhostId);
        // Raised only after file and time are stored, because GhostCar answers by loading the
        // ghost anew.
        NewGhostSaved.Raise();
    }

    void SettleCarBest(string carId, float time)
    {
        float carBest = LocalRecords.BestTime(trackKey, carId);
        if (time >= carBest)
        {
            Log.Info($"[Records] Not a personal best for {carId} on {trackKey} ({FormatSeconds(time)} vs PB {FormatSeconds(carBest)}): "
                + "nothing to upload. Only a new per-car PB is ever submitted.");
            return;
        }
        // If the file cannot be written, the old best stays, so that a new time never stands
        // without its ghost.
        if (!SaveGhost(CarGhostFilePath(trackKey, carId)))
        {
            Log.Warning($"[Records] New best time ({FormatSeconds(time)}) but the ghost file could not be written: "
                + "the record is NOT saved and nothing will be uploaded.");
            return;
        }

        // The id ties the record to this very file; ReadGhost can then refuse a file that holds
        // another run.
        LocalRecords.SetBestTime(trackKey, carId, time, SavedGhostId);
        Log.Info($"[Records] NEW personal best for {carId} on {trackKey}: {FormatSeconds(time)} (previous {FormatSeconds(carBest)}). "
            + "It uploads only after PUBLISH.");
        ReportUploadReachability();
        NewCarBestSaved.Raise(trackKey, carId);
        // The offer comes last, when both the ghost and the time are in place.
        StageRecordPublish.OfferTime(trackKey, carId, time);
    }
}
