using Vantor.Story;

namespace Vantor.App;

[Flags]
public enum Milestone { None = 0, FirstRunCleared = 1, MaintenanceDone = 2, VurovFirstWin = 4, PaintTourCompleted = 8 }

/// <summary>Steps of the story that open a feature before its time.</summary>
[Flags]
public enum StoryOverride { None = 0, StarterMarketplace = 1, GarageMaintenance = 2, GaragePaintTour = 4, GarageWheels = 8 }

/// <summary>How far a player has come, as far as the menus care.</summary>
public readonly record struct EarlyCareerContext(int Level, Milestone Milestones, StoryOverride Overrides)
{
    public static EarlyCareerContext FromSave()
    {
        bool firstRun = CareerStars.Total >= 1;
        bool maintained = StoryMissionFlow.IsActiveCarMaintained;
        bool beatVurov = PrologueProgress.Complete;
        bool toured = EarlyCareerReceipts.HasReceipt(EarlyCareerReceipts.PaintTourCompleted);

        var milestones = Milestone.None;
        if (firstRun) milestones |= Milestone.FirstRunCleared;
        if (maintained) milestones |= Milestone.MaintenanceDone;
        if (beatVurov) milestones |= Milestone.VurovFirstWin;
        if (toured) milestones |= Milestone.PaintTourCompleted;

        var overrides = StoryOverride.None;
        if (!StorySave.HasProfile) overrides |= StoryOverride.StarterMarketplace;
        if (firstRun && !maintained && !beatVurov) overrides |= StoryOverride.GarageMaintenance;
        if (beatVurov && !toured) overrides |= StoryOverride.GaragePaintTour;
        if (StoryMissionFlow.IsAwaiting(MissionStageType.FitRims)) overrides |= StoryOverride.GarageWheels;

        return new(StoryEconomy.Level, milestones, overrides);
    }
}
