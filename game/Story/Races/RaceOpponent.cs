using Vantor.AI;

namespace Vantor.Story;

/// <summary>A driver and a car on the grid.</summary>
public sealed class RaceOpponent
{
    public BotDriverDefinition Driver;
    public CarDefinition Car;
    public string DisplayName;    // empty: the driver's own
    public UnknownDriverDefinition? UnknownFace;
    public float StartAhead;    // metres ahead of the player
    public float LateralOffset;    // metres to the right
    public RaceDifficultyProfile? Difficulty;    // none: the resolver chooses
    public bool UsePlayerBuild;
}
