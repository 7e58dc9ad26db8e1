/*
 * Reads and writes the lists of records in the current save, one list for each kind of best. A
 * getter searches its list by key and turns a missing record into a default; a setter reuses the
 * record it finds or appends a new one, overwrites its values and requests a commit. Null and
 * empty keys are treated as equal throughout.
 */
using Vantor.App;

namespace Vantor.Race;

/// <summary>The player's bests in the save. The setters do not compare: callers store only what is better.</summary>
public static class LocalRecords
{
    /// <summary>
    /// Asked of the coordinator at each use, so no list is held here that could belong to an
    /// earlier save.
    /// </summary>
    public static LocalRecordSaveData Data => SaveCoordinator.Data.records;
    public static int EpochSeen => Data.epochSeen;

    /// <summary>Without a car, the course's best. <see cref="float.MaxValue"/> when there is none.</summary>
    public static float BestTime(string trackKey, string? carId = null) => FindTime(Data.timed, trackKey, carId)?.seconds ?? float.MaxValue;

    public static bool HasBestTime(string trackKey, string? carId = null) => FindTime(Data.timed, trackKey, carId) != null;

    /// <param name="ghost">The id of the run's ghost.</param>
    public static void SetBestTime(string trackKey, string? carId, float seconds, string? ghost = null) =>
        SetTime(Data.timed, trackKey, carId, seconds, UnixNow(), ghost);

    public static TimedRecord? FindTimed(string trackKey, string? carId) => FindTime(Data.timed, trackKey, carId);

    /// <summary>The racing HUD's best; -1 when there is none.</summary>
    public static float FinishBest(string trackKey) => FindTime(Data.finishTimes, trackKey, null)?.seconds ?? -1f;

    /// <summary>
    /// Shares SetTime with the timed bests but has its own list, no car, and 0 for the time of the
    /// drive.
    /// </summary>
    public static void SetFinishBest(string trackKey, float seconds) => SetTime(Data.finishTimes, trackKey, null, seconds, at: 0);

    public static float TopSpeed(string stageKey) => FindSpeed(stageKey)?.kmh ?? 0f;

    /// <summary>
    /// Unlike the other setters it compares: with 212.4 stored, 212.4 is refused and 212.5 kept.
    /// Zero, negative, infinite and NaN speeds are refused too. The list may be null and is created
    /// on the first save.
    /// </summary>
    public static bool SaveTopSpeedIfBest(string? stageKey, float kmh)
    {
        if (string.IsNullOrEmpty(stageKey) || !float.IsFinite(kmh) || kmh <= MathF.Max(0f, TopSpeed(stageKey))) return false;
        (FindSpeed(stageKey) ?? Append(Data.topSpeed ??= [], new() { stageKey = stageKey })).kmh = kmh;
        Commit();
        return true;
    }

    public static ChaseRecord? Chase(string scope) => Data.chase.Find(record => Same(record.scope, scope));

    /// <summary>
    /// Stores both values as given, raised to at least 0. ChaseRecords.SaveIfBest merges
    /// beforehand: 900 points and 3 caught against a stored 1200 and 2 arrive as 1200 and 3.
    /// </summary>
    public static void SetChase(string scope, long score, long caught)
    {
        ChaseRecord record = Chase(scope) ?? Append(Data.chase, new() { scope = scope ?? "" });
        (record.score, record.caught) = (Math.Max(0, score), Math.Max(0, caught));
        Commit();
    }

    public static int DriftBest(string trackKey, string carId) => Math.Max(0, FindDrift(trackKey, carId)?.score ?? 0);

    public static void SetDriftBest(string trackKey, string carId, int score, string? ghost = null)
    {
        DriftRecord record = FindDrift(trackKey, carId) ?? Append(Data.drift, new() { trackKey = trackKey ?? "", carId = carId ?? "" });
        record.score = Math.Max(0, score);
        record.at = UnixNow();
        record.build = ClientBuild.Number;
        // Replaced even by null, so that the ghost of an earlier run is not left beside the new
        // score.
        record.ghost = ghost;
        Commit();
    }

    /// <summary>Forgets a course's times and drift scores, and says how many there were.</summary>
    public static int ClearTrack(string trackKey)
    {
        // Takes the records of every car on the course. Finish times, top speeds and chases stay.
        int removed = Data.timed.RemoveAll(record => Same(record.trackKey, trackKey))
            + Data.drift.RemoveAll(record => Same(record.trackKey, trackKey));
        if (removed > 0) Commit();
        return removed;
    }

    /// <summary>Drops the bests driven before that build changed the road. <see cref="MarkEpochSeen"/> then commits.</summary>
    public static int RemoveStale(string stageKey, bool time, bool drift, int build) =>
        Data.timed.RemoveAll(record => time && record.build < build && Same(record.trackKey, stageKey))
        + Data.drift.RemoveAll(record => drift && record.build < build && Same(record.trackKey, stageKey));

    /// <summary>
    /// Belongs after the calls of RemoveStale, which change the lists without asking for a commit.
    /// </summary>
    public static void MarkEpochSeen(int epoch)
    {
        Data.epochSeen = epoch;
        Commit();
    }

    public static long UnixNow() => TimeProvider.System.GetUtcNow().ToUnixTimeSeconds();

    public static void Commit() => SaveCoordinator.RequestCommit(SaveReason.Records);

    static void SetTime(List<TimedRecord> records, string trackKey, string? carId, float seconds, long at, string? ghost = null)
    {
        // An empty key or a time that is not finite is dropped silently, with no commit.
        if (string.IsNullOrEmpty(trackKey) || !float.IsFinite(seconds)) return;
        TimedRecord record = FindTime(records, trackKey, carId) ?? Append(records, new() { trackKey = trackKey, carId = carId ?? "" });
        record.seconds = seconds;
        record.at = at;
        // RemoveStale compares this number: a record of build 120 goes when the road changed in
        // 121, and stays when it changed in 120.
        record.build = ClientBuild.Number;
        record.ghost = ghost;
        Commit();
    }

    /// <summary>
    /// Without a car this matches the record whose car is empty, not the fastest of all cars. The
    /// course's best must therefore be stored on its own.
    /// </summary>
    static TimedRecord? FindTime(List<TimedRecord> records, string trackKey, string? carId) =>
        records.Find(record => Same(record.trackKey, trackKey) && Same(record.carId, carId));

    public static DriftRecord? FindDrift(string trackKey, string carId) =>
        Data.drift.Find(record => Same(record.trackKey, trackKey) && Same(record.carId, carId));

    static StageSpeedRecord? FindSpeed(string stageKey) => Data.topSpeed?.Find(record => Same(record.stageKey, stageKey));

    /// <summary>
    /// Hands back the record it added, so callers can fill it in the same way as one they found.
    /// </summary>
    static T Append<T>(List<T> records, T record)
    {
        records.Add(record);
        return record;
    }

    static bool Same(string one, string? other) => (one ?? "") == (other ?? "");
}
