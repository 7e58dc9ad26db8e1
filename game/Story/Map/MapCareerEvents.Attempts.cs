/*
 * Keeps the tally of attempts, wins, losses and aborts for each event in the onboarding save.
 * BeginAttempt stamps the run's id on both config and record, and ResolveAttempt or AbortAttempt
 * settles the record only while the two ids still match and its outcome is "started". Side work is
 * handed to SideWork, which keeps its own count. Changes to the records pass through Change, which
 * saves them.
 */
namespace Vantor.Story;

// Every run of an event is an attempt: opened when the run starts, and settled at most once.
public static partial class MapCareerEvents
{
    const string Started = "started", Won = "win", Skipped = "skipped", Aborted = "aborted";

    /// <summary>The id under which a race's attempts are counted, if they are.</summary>
    public static string? EventIdFor(RaceConfig? config)
    {
        // The order matters: what is not counted is ruled out first, then a map event's id is
        // taken before a mission's, and a mission's before a career challenge's.
        if (config == null || config.IsDrivingTutorial || config.IsRanked || config.IsDailyRace) return null;
        if (config.IsCustomRace || config.IsSideWork) return null;
        if (config.IsMapEvent) return config.MapEventId;
        if (config.IsMissionRace) return config.MissionId;
        return config.HasCareerChallenge ? config.CareerChallengeId : null;
    }

    /// <summary>
    /// A missing offer or record counts as no losses.
    /// </summary>
    public static int LossesInARow(RaceConfig? config) => config is { IsSideWork: true }
        ? SideWork.Offer(config.SideOfferId)?.losses ?? 0
        : FindRecord(EventIdFor(config))?.consecutiveLosses ?? 0;

    public static void BeginAttempt(RaceConfig config, string? runId)
    {
        if (config is { IsSideWork: true }) SideWork.BeginAttempt(config, runId);
        if (EventIdFor(config) is not { } id) return;
        // Without a run id a fresh one is made, so two such calls open two attempts.
        config.EventAttemptId = RunIdOrNew(runId);
        // The same run announced twice is counted once.
        if (FindRecord(id)?.lastAttemptId == config.EventAttemptId) return;
        Change(() =>
        {
            var record = RecordFor(id);
            // An outcome still at "started" means that the last run was never settled. If run A is
            // left open and run B begins, aborts goes from 0 to 1 and attempts from 1 to 2.
            if (record.lastOutcome == Started) record.aborts++;
            (record.lastAttemptId, record.lastOutcome) = (config.EventAttemptId, Started);
            record.attempts++;
        });
    }

    /// <summary>
    /// Comparing ids keeps the config of an older run from settling a newer attempt. An outcome
    /// other than "started" means it is settled, so a second call changes nothing.
    /// </summary>
    public static bool AttemptOpen([NotNullWhen(true)] RaceConfig? config) =>
        FindRecord(EventIdFor(config)) is { lastOutcome: Started, lastAttemptId.Length: > 0 } record
        && record.lastAttemptId == config!.EventAttemptId;

    /// <summary>True when side work earned a star by it. An event's own star comes with <see cref="RecordWin"/>.</summary>
    public static bool ResolveAttempt(RaceConfig? config, bool won, bool skipped, string cause)
    {
        if (config is { IsSideWork: true }) return SideWork.ResolveAttempt(config, won, skipped);
        if (!AttemptOpen(config)) return false;
        string? id = EventIdFor(config);
        Change(() =>
        {
            var record = FindRecord(id)!;
            if (skipped) TakeBack(record);
            else if (won) CountWin(record);
            else CountLoss(record, cause);
            // The support that carries over between events learns from these kinds alone, and
            // after the record has been updated, so it gets the new totals.
            if (!skipped && Find(id)?.Kind is MapEventKind.Sprint or MapEventKind.Chase or MapEventKind.Battle)
                PlayerSupport.NoteResult(won, record.losses, record.wins);
        });
        LogAttempt(config, FindRecord(id)!);
        return false;
    }

    /// <summary>Ends a workshop job's attempt as neither won nor lost.</summary>
    public static void AbortAttempt(RaceConfig config)
    {
        // For side work the call below settles the offer as skipped. EventIdFor gives it no event
        // id, so the rest is for workshop jobs on the map.
        if (config is not { IsCareerJob: true }) return;
        if (config.IsSideWork) SideWork.ResolveAttempt(config, won: false, skipped: true);
        if (!AttemptOpen(config)) return;
        Change(() =>
        {
            var record = FindRecord(config.MapEventId)!;
            // Unlike a skip, this leaves the attempt in the count.
            record.aborts++;
            record.lastOutcome = Aborted;
        });
    }

    /// <summary>The meeting at the turnout is over once its chase has begun.</summary>
    public static void NoteRunStarted(RaceConfig? config)
    {
        // MeetupReceived keeps the meeting from being completed again each time the chase is run.
        if (config?.MapEventId == TurnoutChaseId && !MeetupReceived) CompleteStandIn(Find(LowerTurnoutId));
    }

    /// <summary>Completes an event that has no race.</summary>
    public static void CompleteStandIn(MapEventDefinition? pin)
    {
        if (pin == null) return;
        Change(() =>
        {
            var record = RecordFor(pin.Id);
            // Attempt and win are counted together, since no run was opened for it.
            record.attempts++;
            CountWin(record);
            GrantRegions(pin);
            RecordFirstStar(pin);
        });
        // Told after the transaction, so that listeners find the new state.
        NotifyChanged();
    }

    internal static string RunIdOrNew(string? runId) => string.IsNullOrEmpty(runId) ? Guid.NewGuid().ToString("N") : runId;

    static EventAttemptRecord RecordFor(string id)
    {
        var record = FindRecord(id);
        if (record == null) SaveCoordinator.Data.onboarding.eventAttempts.Add(record = new() { eventId = id });
        return record;
    }

    /// <summary>
    /// A skipped run does not count as an attempt, so the one added at its start is taken off
    /// again, never below zero. The row of losses stays as it was.
    /// </summary>
    static void TakeBack(EventAttemptRecord record) => (record.attempts, record.lastOutcome) = (Math.Max(record.attempts - 1, 0), Skipped);

    static void CountWin(EventAttemptRecord record)
    {
        record.wins++;
        (record.consecutiveLosses, record.lastOutcome) = (0, Won);
    }

    static void CountLoss(EventAttemptRecord record, string cause)
    {
        record.losses++;
        record.consecutiveLosses++;
        // A loss with the cause "timeout" is stored as "loss:timeout", and one without a cause as
        // "loss:unknown".
        record.lastOutcome = "loss:" + (string.IsNullOrEmpty(cause) ? "unknown" : cause);
    }

    static void LogAttempt(RaceConfig config, EventAttemptRecord record) => Log.Info(
        $"[MapEvent] {record.eventId}: {record.lastOutcome}, attempts={record.attempts} wins={record.wins} "
        + $"losses={record.losses} consecutive={record.consecutiveLosses} assistTier={config.AssistTier} "
        + $"support={config.SupportLevel:0.00} carried={PlayerSupport.Carried:0.00}");

    /// <summary>
    /// The commit is requested inside the transaction and after the change, so a change that throws
    /// requests none.
    /// </summary>
    static void Change(Action change) => SaveCoordinator.Transact(SaveReason.Onboarding, () =>
    {
        change();
        SaveCoordinator.RequestCommit(SaveReason.Onboarding);
    });
}
