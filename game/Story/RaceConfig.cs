using Vantor.Data;

namespace Vantor.Story;

public enum StoryRaceMode { Sprint = 0, Battle = 1, DriftTrial = 2, TimeTrial = 4, Chase = 8, Delivery = 9 }

/// <summary>A driver and a car on the grid.</summary>
public sealed class RaceOpponent
{
    public BotDriverDefinition Driver;
    public CarDefinition Car;
}

/// <summary>The rules and the field of one story or custom race.</summary>
public sealed class RaceConfig
{
    public StoryRaceMode Mode;
    public bool ReverseDirection;
    public List<RaceOpponent> Opponents = [];

    public bool HasOpponents => Opponents is { Count: > 0 };
    public bool IsTimedTarget => Mode is StoryRaceMode.TimeTrial or StoryRaceMode.Delivery;
}
