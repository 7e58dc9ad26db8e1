namespace Vantor.AI;

/// <summary>How hard one opponent is in one race.</summary>
public sealed class RaceDifficultyProfile : Asset
{
    public int rivalStage;    // the upgrade stage of the rival's car; 0: stock
}
