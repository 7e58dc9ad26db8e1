namespace Vantor.Economy;

/// <summary>The day's missions and rerolls. A day of -1 means "not yet".</summary>
public sealed class DailyMissionSaveData
{
    public long dayIndex = -1;
    public List<DailyMissionProgressData> missions = [];
    public long rerollDay = -1;
    public int rerollsUsed;
    public int adRerollsUsed;
    public bool openingSet;
    public long openingDoneDay = -1;
}

/// <summary>How far one daily mission has come.</summary>
public sealed class DailyMissionProgressData
{
    public string definitionId;
    public float progress;
    public bool completed;
    public bool rewardGranted;
}
