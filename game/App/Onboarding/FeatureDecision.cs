namespace Vantor.App;

public enum FeatureState { Hidden, VisibleLocked, Available }

/// <summary>Whether a feature is open, and what is still missing if not.</summary>
public readonly record struct FeatureDecision(FeatureState State, int RequiredLevel, Milestone MissingMilestones, bool ViaStoryOverride)
{
    public bool CanOpen => State == FeatureState.Available;

    /// <summary>For logs, not for the player.</summary>
    public string Reason => (CanOpen, RequiredLevel > 0, MissingMilestones != Milestone.None) switch
    {
        (true, _, _) => ViaStoryOverride ? "story step" : "open",
        (_, true, true) => $"level {RequiredLevel} + {MissingMilestones}",
        (_, true, false) => $"level {RequiredLevel}",
        (_, false, true) => MissingMilestones.ToString(),
        _ => "locked",
    };
}
