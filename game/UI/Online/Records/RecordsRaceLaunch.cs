using Vantor.Online;
using Vantor.Race;
using Vantor.Replay;
using Vantor.UI.Framework;

namespace Vantor.UI.Online;

/// <summary>Starts a run for the record boards, against the chosen row's ghost if it has one.</summary>
public static class RecordsRaceLaunch
{
    /// <summary>The places that somebody may have gained meanwhile.</summary>
    const int Reach = 50;

    static RecordsRaceLaunch() => GameLoop.Resetting += () => InProgress = false;

    /// <summary>A ghost is still on its way, under the loading cover.</summary>
    public static bool InProgress { get; private set; }

    public static bool Start()
    {
        if (InProgress || !RecordsRaceContext.Active || MenuNavigator.Instance is not { } navigator) return false;
        RunTicket ticket = RunTicket.ToOrigin(RunKind.Records);
        if (RenewOwnTarget()) return navigator.StartRace(ticket);
        string trackKey = GhostRecorder.CurrentTrackKey();
        if (RecordsRaceContext.TargetRow is not { } target || !RecordsRaceContext.HasGhost(target)
            || SupabaseBootstrap.Instance is not { } backend)
        {
            GhostCar.ArmNoGhost(trackKey);
            return navigator.StartRace(ticket);
        }
        bool drift = SelectionState.SelectedGameMode == GameMode.Drift;
        // A cached ghost may answer before the call returns.
        InProgress = true;
        bool started = navigator.StartRace(ticket, () => DownloadGhostUnderBlack(backend, target, trackKey, drift));
        InProgress &= started;
        return started;
    }

    /// <summary>For another try: what the last one has set is now to beat.</summary>
    public static void RenewTarget()
    {
        bool first = RecordsRaceContext.Active && RecordsRaceContext.TargetRow == null && SelectionState.SelectedGameMode != GameMode.Drift;
        if (first) GhostCar.UseLocalBestGhost();
        else if (!RenewOwnTarget()) LowerPassedTarget();
    }

    /// <summary>Whoever the last run has passed on the board stands one place lower now.</summary>
    static void LowerPassedTarget()
    {
        if (RecordsRaceContext.TargetRow is not { is_me: false } row) return;
        float target = row.time_ms / 1000f;
        bool passed = DriftCompetitionDirector.Instance is { Scorer: { } scorer } drift
            ? scorer.RunScore > row.score && drift.PreviousBest <= row.score
            : RunAnalysisRecorder.LastRun is { IsNewBest: true } run && run.TotalTime < target && run.PreviousBestTime >= target;
        if (passed) row.rank++;
    }

    /// <summary>Whoever chases a best of their own, and has beaten it since the board was read, goes on with the new one.</summary>
    public static bool RenewOwnTarget()
    {
        if (RecordsRaceContext.TargetRow is not { is_me: true } own || SelectionState.SelectedCar is not { } car) return false;
        var record = new RecordRow(RecordKey.Current(), car.Id, SelectionState.SelectedGameMode == GameMode.Drift);
        if (record.ReadGhost() is not { } ghost) return false;
        int best = record.Drift ? DriftRecords.BestScore(record.Key, car.Id) : StageRecordPublish.TimeMs(LocalRecords.BestTime(record.Key, car.Id));
        ref int shown = ref record.Drift ? ref own.score : ref own.time_ms;
        if (!record.IsBetter(best, shown)) return false;
        shown = best;
        (own.car_id, own.car_snapshot) = (car.Id, GhostCar.ExtractVisualSnapshotJson(ghost));
        GhostCar.ArmLeaderboardGhost(GhostRecorder.CurrentTrackKey(), ghost, LabelOf(own, record.Drift), isOwn: true);
        return true;
    }

    /// <summary>Without its ghost the run is driven alone.</summary>
    static IEnumerator DownloadGhostUnderBlack(SupabaseBootstrap backend, LeaderboardRow row, string trackKey, bool drift)
    {
        byte[]? ghost = null;
        yield return Answer<byte[]>(done => backend.DownloadLeaderboardGhost(row.ghost_path, done), bytes => ghost = bytes);
        if (ghost == null && OnlineStatus.IsOnline)
        {
            // Whoever has improved since the board was read stands higher now, with another ghost.
            int offset = (int)Math.Max(row.pos - Reach, 0);
            BoardPage? page = null;
            yield return Answer<BoardPage>(done => backend.FetchBoardPage(drift, RecordKey.Current(),
                LeaderboardFilterState.CarIdOrNull(SelectionState.SelectedCar), row.scope, offset, done, Reach), answer => page = answer);
            if (page?.Rows.Find(other => other.profile_id == row.profile_id) is { } improved && improved.ghost_path != row.ghost_path)
            {
                RecordsRaceContext.SelectTarget(row = improved);
                yield return Answer<byte[]>(done => backend.DownloadLeaderboardGhost(row.ghost_path, done), bytes => ghost = bytes);
            }
        }
        InProgress = false;
        if (ghost is { Length: > 0 }) GhostCar.ArmLeaderboardGhost(trackKey, ghost, LabelOf(row, drift), row.is_me);
        else GhostCar.ArmNoGhost(trackKey);
    }

    static IEnumerator Answer<T>(Action<Action<T?>> ask, Action<T?> take)
    {
        bool answered = false;
        ask(answer =>
        {
            answered = true;
            take(answer);
        });
        while (!answered) yield return null;
    }

    static string LabelOf(LeaderboardRow row, bool drift)
    {
        string driver = string.IsNullOrWhiteSpace(row.username) ? "PLAYER" : UserTextFont.Prepare(row.username.ToUpperInvariant());
        return $"#{row.rank} {driver}  {RecordsRaceContext.FormatResult(row, drift)}";
    }
}
