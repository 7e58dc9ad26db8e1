namespace Vantor.Online;

/// <summary>One driver on a time or drift board.</summary>
public sealed class LeaderboardRow
{
    public string? scope;
    public long rank;
    public string? username, country_code, car_id, car_snapshot, ghost_path;
    public int time_ms, score;
    public bool is_me;
    public string? profile_id;
    public int badge, level;
    public long pos;    // a jump of more than one is a gap
    public long total;
}

public sealed class GetLeaderboardsRequest
{
    public string? p_track_id;
    public string? p_car_id;    // null for all cars
    public int p_limit;
    public string? p_scope;
    public int p_offset;
    public int p_window;    // places to add on each side of the own row
}

/// <summary>One of the player's best standings, with the top of that board.</summary>
public sealed class BestRecord
{
    public string? kind, track_id;
    public long rank;
    public int value;    // milliseconds or points
    public long total;
    public string? car_id;
    public BestRecordRow[]? top;

    public bool IsDrift => kind == "drift";
}

public sealed class BestRecordRow
{
    public long rank;
    public string? username, car_id;
    public int value;
    public bool is_me;
}

public sealed class MyTimeRow
{
    public string? track_id, car_id;
    public int time_ms;
}

public sealed class MyDriftScoreRow
{
    public string? track_id, car_id;
    public int score;
}

public sealed class SubmitTimeRequest
{
    public string? p_track_id, p_car_id;
    public int p_time_ms;
    public string? p_ghost_path, p_car_snapshot;
}

public sealed class SubmitDriftScoreRequest
{
    public string? p_track_id, p_car_id;
    public int p_score;
    public string? p_ghost_path, p_car_snapshot;
}

/// <summary>The verified value is the one that stands for that car, whether or not this one was better.</summary>
public sealed class SubmitReply
{
    public bool accepted;
    public int verified_time_ms, verified_score;
}

public sealed class SubmitGatewayBody
{
    public string? batch_json;
}

public sealed class SubmitGatewayItemError
{
    public string? submit_error;
    public int status;
}

public sealed class StorageObject
{
    public string? name;
}
