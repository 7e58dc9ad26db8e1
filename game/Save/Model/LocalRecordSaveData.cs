namespace Vantor.Save;

/// <summary>The player's personal bests.</summary>
public sealed class LocalRecordSaveData
{
    public List<TimedRecord> timed = [];
    public List<TimedRecord> finishTimes = [];
    public List<DriftRecord> drift = [];
    public List<ChaseRecord> chase = [];
    public List<StageSpeedRecord> topSpeed = [];
    public List<PublishRecord> published = [];
    public int epochSeen;

    internal void Normalize()
    {
        timed ??= [];
        finishTimes ??= [];
        drift ??= [];
        chase ??= [];
        topSpeed ??= [];
        published ??= [];
    }
}

/// <summary>A best time on one course.</summary>
public sealed class TimedRecord
{
    public string trackKey;
    public string carId;
    public float seconds;
    public long at;    // Unix seconds
    public int build;    // of the game whose road it was driven on; older games noted none
    public string? ghost;    // the id of its ghost
}

/// <summary>The highest speed reached on one stage.</summary>
public sealed class StageSpeedRecord
{
    public string stageKey;
    public float kmh;
}

/// <summary>A best drift score on one course.</summary>
public sealed class DriftRecord
{
    public string trackKey;
    public string carId;
    public int score;
    public long at;    // Unix seconds
    public int build;
    public string? ghost;
}

/// <summary>The best result of chase mode.</summary>
public sealed class ChaseRecord
{
    public string scope;
    public long score;
    public long caught;
}

/// <summary>A personal best offered to the online boards.</summary>
public sealed class PublishRecord
{
    public string key;
    public string carId;
    public byte kind;    // 0: a time in milliseconds, 1: a drift score
    public int publishedValue;
    public bool queued;
}
