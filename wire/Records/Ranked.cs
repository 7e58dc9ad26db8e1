/*
 * Carries ranked play between server and game: the player's standing, the stake taken at a start,
 * the settled result, and the stock of recorded rival runs with the outcome of deleting some.
 */
namespace Vantor.Online;

public sealed class RankedStatus
{
    public int elo;
    public bool qualified;
    public int matches_played, wins, losses;
    public string[] route_ids = [];
}

public sealed class RankedStart
{
    public bool started;
    /// <summary>
    /// With 1500 before the start and a stake of 20 this is 1480, so subtracting elo_stake again
    /// would count it twice.
    /// </summary>
    public int elo;    // what is left once the stake is taken
    public int elo_stake, win_elo;
}

public sealed class RankedResult
{
    public bool accepted, already_processed, won, is_qualifier;
    public int elo_delta, confirmed_elo;
    public string? player_run_id;
    public string[]? released_ghost_paths;
}

/// <summary>A recorded run of a rival.</summary>
public sealed class RankedBotRunInfo
{
    public string? id, bot_key, bot_name, route_id;
    public int assigned_elo, finish_time_ms, compatibility_version;
    public string? ghost_path, created_at;
    public bool owned, referenced;
}

public sealed class RankedBotRunInventory
{
    public bool authorized;
    public RankedBotRunInfo[]? runs;
}

public sealed class RankedBotDeleteResult
{
    public string[]? deleted_paths, blocked_ids;
}
