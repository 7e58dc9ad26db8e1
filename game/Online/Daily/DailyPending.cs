namespace Vantor.Online;

/// <summary>A daily run on its way to the server: started, finished, submitted, paid. Field names are those in the file.</summary>
public sealed class DailyPending
{
    public string? account, attempt_id, run_id;
    public int player_level;
    public string? event_id, client_started_at;
    public bool start_synced;
    public int finish_time_ms;    // 0 until the run has finished
    public string? local_ghost_path, ghost_sha256, car_id, car_snapshot, performance_json;
    public bool submitted;
    public int ghost_refusals;
}

/// <summary>Says under which rules a daily run was driven.</summary>
public sealed class DailyPerformanceEnvelope
{
    public string performance_standard = "street_tune_v1";
    public string? track_id;
    public bool reverse_direction;
    public string? app_version;
    public int ghost_bytes;
}
