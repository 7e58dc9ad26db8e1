namespace Vantor.Economy;

public enum DailyMissionTier { Quick, Standard, Long }

public enum DailyMissionObjective { RacesCompleted, DistanceDriven, ActiveDrivingTime, DriftDistance, ValidDrifts, ModeRacesCompleted }

public enum DailyMissionMode { None, Timed, Drift, Career }

/// <summary>A daily mission. Its target is in races, drifts, metres or seconds; a day avoids two of one family.</summary>
public sealed record DailyMissionDefinition(
    string Id, DailyMissionTier Tier, DailyMissionObjective Objective, string Family, float Target, string Description,
    DailyMissionMode Mode = DailyMissionMode.None)
{
    public bool IsModeSpecific => Mode != DailyMissionMode.None;
}
