namespace Vantor.Online;

/// <summary>A ranked run, a rival's recorded run, or both, on its way to the server. Field names are those in the file.</summary>
public sealed class RankedPending
{
    public string? account, match_id, player_run_id, route_id;
    public int compatibility_version, finish_time_ms;
    public string? local_ghost_path, car_snapshot;
    public bool result_submitted;
    public string? bot_key, bot_name;
    public int bot_rank, refusals, ghost_refusals;

    public bool AwaitsResult => !string.IsNullOrEmpty(match_id) && !result_submitted;
    public bool IsBotCapture => !string.IsNullOrEmpty(bot_key);
}
