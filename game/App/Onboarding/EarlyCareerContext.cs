namespace Vantor.Onboarding;

[Flags]
public enum Milestone { None = 0, FirstRunCleared = 1, MaintenanceDone = 2, VurovFirstWin = 4, PaintTourCompleted = 8 }

/// <summary>Steps of the story that open a feature before its time.</summary>
[Flags]
public enum StoryOverride { None = 0, StarterMarketplace = 1, GarageMaintenance = 2, GaragePaintTour = 4, GarageWheels = 8 }

/// <summary>How far a player has come, as far as the menus care.</summary>
public readonly record struct EarlyCareerContext(int Level, Milestone Milestones, StoryOverride Overrides)
{
    // Awaits CareerStars: read the level, the milestones and the story's overrides.
    public static EarlyCareerContext FromSave() => new(1, Milestone.None, StoryOverride.None);
}
