/*
 * Carries the daily race between server and game: its status, an attempt, the verdict on a run,
 * the board, rewards and the replays. The attempt_id ties a prepared attempt to its result and to
 * the status. These are public fields, which System.Text.Json handles only when told to include
 * fields. A number or flag left out of the JSON stays 0 or false, so it looks the same as one sent
 * with that value.
 */
namespace Vantor.Online;

/// <summary>Today's event and the last closed one, as one player sees them.</summary>
public sealed class DailyStatus
{
    /// <summary>
    /// Gives the server's clock to set against starts_at and ends_at, without relying on the
    /// device's own.
    /// </summary>
    public string? server_now;
    public DailyEventStatus? current;
    public DailyPreviousResult? previous;
}

public sealed class DailyConditions
{
    public string? weather;
    public bool traffic, collisions;
    public int laps;
}

public sealed class DailyEventStatus
{
    public string? event_id, event_date, track_id, track_stage_id;
    public bool reverse_direction;
    public DailyConditions? conditions;
    public string? starts_at, ends_at, attempt_id, attempt_state;
    public int finish_time_ms, runs;
}

public sealed class DailyPreviousResult
{
    /// <summary>
    /// When this is false, a finish time or rank of 0 below is no result.
    /// </summary>
    public bool participated;
    public string? event_id, event_date, track_id, track_stage_id;
    public bool reverse_direction;
    public int finish_time_ms, rank, total;
    public float percentile;
    public string? bracket;
    public int silver, gold, triple_spins, superspins;
    public string? attempt_id;
    public DailyLeaderboardRow[]? top_ten;
}

public sealed class DailyLeaderboardRow
{
    public int rank;
    public string? username;
    public int time_ms;
}

/// <summary>The answer to asking for an attempt at the daily race.</summary>
public sealed class DailyPrepared
{
    public string? attempt_id, event_id, state, track_id, track_stage_id;
    public bool reverse_direction;
    public DailyConditions? conditions;
    public string? ends_at;
}

/// <summary>The verdict on one run of the daily race.</summary>
public sealed class DailyResult
{
    public bool accepted;
    public string? attempt_id, run_id;
    public int finish_time_ms, best_time_ms;
    public bool is_best;
    public int runs, rank, total;
    public float percentile;
    public DailyNeighbor[]? neighbors;
}

public sealed class DailyNeighbor
{
    public int rank;
    public string? username;
    public int time_ms;
    public string? car_id, car_snapshot;
    public bool is_me;
}

public sealed class DailyBoard
{
    public string? event_id, ends_at;
    public int total, my_rank;
    public DailyCutoff[]? cutoffs;
    public DailyBoardRow[]? rows;
}

/// <summary>The last place that still earns a bracket's prize.</summary>
public sealed class DailyCutoff
{
    public string? bracket;
    public int rank, time_ms;
}

public sealed class DailyBoardRow
{
    public int rank;
    public string? username;
    public int time_ms;
    public string? car_id, car_snapshot;
    public int level, elo;
    public bool rated, is_me;
}

/// <summary>A prize. The save pays each transaction id once.</summary>
public sealed class DailyReward
{
    public bool granted;
    public string? transaction_id;
    public int silver, gold, triple_spins, superspins;
    public bool final;
    public string? bracket;
    /// <summary>
    /// Has its own transaction_id, so it can be paid apart from the bracket's prize and is counted
    /// once by itself.
    /// </summary>
    public DailyRewardPart? participation;
}

public sealed class DailyRewardPart
{
    public bool granted;
    public string? transaction_id;
    public int silver;
}

public sealed class DailyReplayManifest
{
    public string? event_id, track_id, track_stage_id;
    public bool reverse_direction;
    public string? kind;
    public DailyReplayCar[]? cars;
}

public sealed class DailyReplayCar
{
    public int rank;
    public string? username;
    public int finish_time_ms;
    public string? ghost_path, car_id, car_snapshot;
    public bool is_me;
    /// <summary>
    /// Kept out of the JSON in both directions, so it is null after the manifest is read, until the
    /// file at ghost_path has been fetched.
    /// </summary>
    [System.Text.Json.Serialization.JsonIgnore] public byte[]? ghost_bytes;    // downloaded by the game
}
