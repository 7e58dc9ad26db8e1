using Vantor.Online;

namespace Vantor.Data;

/// <summary>The player's attempt at today's shared race, carried from the menu to the road and back.</summary>
public static class DailyRaceContext
{
    static DailyRaceContext() => GameLoop.Resetting += Clear;

    /// <summary>What the backend prepared, and the run in progress.</summary>
    public sealed class Attempt
    {
        public string? AttemptId, EventId, TrackId, TrackStageId;
        public bool ReverseDirection;
        public string? EndsAt;
        public string RunId, ClientStartedAt;
        public DailyResult? Result;

        /// <summary>What the run has earned in Silver.</summary>
        public int Pay;

        /// <summary>The server will never count the run.</summary>
        public bool Refused;
    }

    public static event Action Changed;

    public static Attempt? Active { get; private set; }

    [MemberNotNullWhen(true, nameof(Active))]
    public static bool IsActive => Active != null;

    [MemberNotNullWhen(true, nameof(Active))]
    public static bool HasResult => Active?.Result != null;

    public static void Begin(DailyPrepared prepared)
    {
        if (prepared == null) return;
        Active = new()
        {
            AttemptId = prepared.attempt_id,
            EventId = prepared.event_id,
            TrackId = prepared.track_id,
            TrackStageId = prepared.track_stage_id,
            ReverseDirection = prepared.reverse_direction,
            EndsAt = prepared.ends_at,
        };
        Changed?.Invoke();
    }

    /// <summary>Returns the new run's id.</summary>
    public static string? BeginRun(string clientStartedAt)
    {
        if (Active is not { } attempt) return null;
        attempt.RunId = Guid.NewGuid().ToString();
        attempt.ClientStartedAt = clientStartedAt;
        (attempt.Result, attempt.Refused, attempt.Pay) = (null, false, 0);
        Changed?.Invoke();
        return attempt.RunId;
    }

    /// <summary>A late answer about an earlier run is ignored.</summary>
    public static void ApplyResult(DailyResult result)
    {
        if (Active == null || result == null || !Ids.SameIgnoringCase(result.run_id, Active.RunId)) return;
        Active.Result = result;
        Changed?.Invoke();
    }

    /// <summary>Only while the results of the run are still to be read.</summary>
    public static void NotePay(string? attemptId, int silver)
    {
        if (silver < 1 || !HasResult || Active.AttemptId != attemptId) return;
        Active.Pay += silver;
        Changed?.Invoke();
    }

    public static void RefuseRun(string? runId)
    {
        if (Active == null || !Ids.SameIgnoringCase(runId, Active.RunId)) return;
        Active.Refused = true;
        Changed?.Invoke();
    }

    public static void Clear()
    {
        if (Active == null) return;
        Active = null;
        Changed?.Invoke();
    }
}
