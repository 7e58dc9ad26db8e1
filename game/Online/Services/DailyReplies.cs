namespace Vantor.Online;

/// <summary>The backend's answer to asking for an attempt at the daily race. Field names are the wire names.</summary>
public sealed class DailyPrepared
{
    public string attempt_id;
    public string event_id;
    public string state;
    public string track_id;
    public string track_stage_id;
    public bool reverse_direction;
    public string ends_at;
}

/// <summary>The backend's verdict on one run of the daily race.</summary>
public sealed class DailyResult
{
    public bool accepted;
    public string attempt_id;
    public string run_id;
    public int finish_time_ms;
    public int best_time_ms;
    public bool is_best;
    public int runs;
    public int rank;
    public int total;
    public float percentile;
}
