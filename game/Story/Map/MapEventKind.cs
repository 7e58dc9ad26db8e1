namespace Vantor.Story;

/// <summary>What happens at a pin of the city map.</summary>
public enum MapEventKind
{
    Sprint, Delivery, GhostChallenge,
    Collect = 4, Visit, Practice, Chase, Drift, PartsRun, Milestone, Battle, TimeTrial, DriftScore,
}
