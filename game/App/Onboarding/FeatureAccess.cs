namespace Vantor.App;

public enum FeatureId
{
    Settings, StarterMarketplace, GarageMaintenance, GaragePaintBasic, GaragePaintAdvanced, GarageWheels, GaragePerformanceParts,
    GarageStickers, MainMenu, PlayMap, PlayCustom, PlayDailyRace, PlayOnline, ClubStore, CarShop, Storage, WheelSpin, DailyMissions,
    GarageAdvanced,
}

/// <summary>Decides which of the menus' features a player sees, and which they may open.</summary>
public static class FeatureAccess
{
    /// <summary>The milestone at which the guided opening lets go of the player.</summary>
    public const Milestone Free = Milestone.PaintTourCompleted;

    public static Rule RuleFor(FeatureId feature) => feature switch
    {
        FeatureId.Settings => Shown(1, Milestone.None),
        FeatureId.StarterMarketplace => Hidden(1, Milestone.VurovFirstWin, StoryOverride.StarterMarketplace),
        FeatureId.GarageMaintenance => Hidden(1, Milestone.VurovFirstWin, StoryOverride.GarageMaintenance),
        FeatureId.GaragePaintBasic => Shown(2, Milestone.VurovFirstWin, StoryOverride.GaragePaintTour),
        FeatureId.GaragePaintAdvanced => Shown(4),
        FeatureId.GarageWheels => Shown(2, Free, StoryOverride.GarageWheels),
        FeatureId.GarageStickers => Shown(3),
        FeatureId.GarageAdvanced => Hidden(1),
        FeatureId.MainMenu or FeatureId.PlayMap => Hidden(2),
        FeatureId.PlayDailyRace or FeatureId.PlayOnline or FeatureId.CarShop or FeatureId.Storage => Shown(2),
        FeatureId.GaragePerformanceParts or FeatureId.PlayCustom or FeatureId.ClubStore => Shown(1),
        FeatureId.WheelSpin or FeatureId.DailyMissions => Shown(1),
        _ => Hidden(int.MaxValue, Milestone.None),
    };

    public static FeatureDecision Resolve(FeatureId feature) => Resolve(feature, EarlyCareerContext.FromSave());

    public static FeatureDecision Resolve(FeatureId feature, EarlyCareerContext context)
    {
        var rule = RuleFor(feature);
        int requiredLevel = context.Level < rule.MinLevel ? rule.MinLevel : 0;
        var missing = rule.Requires & ~context.Milestones;
        bool earned = requiredLevel == 0 && missing == Milestone.None;
        if (earned || (rule.OpenedBy & context.Overrides) != StoryOverride.None)
            return new(FeatureState.Available, 0, Milestone.None, ViaStoryOverride: !earned);
        return new(rule.VisibleWhenLocked ? FeatureState.VisibleLocked : FeatureState.Hidden, requiredLevel, missing, false);
    }

    public static string Report(EarlyCareerContext context)
    {
        var lines = from feature in Enum.GetValues<FeatureId>()
                    let decision = Resolve(feature, context)
                    select $"{feature}: {decision.State} ({decision.Reason})";
        return string.Join('\n', [$"level {context.Level} milestones {context.Milestones} overrides {context.Overrides}", .. lines]);
    }

    static Rule Shown(int level, Milestone requires = Free, StoryOverride openedBy = StoryOverride.None) =>
        new(level, requires, true, openedBy);

    static Rule Hidden(int level, Milestone requires = Free, StoryOverride openedBy = StoryOverride.None) =>
        new(level, requires, false, openedBy);

    public readonly record struct Rule(int MinLevel, Milestone Requires, bool VisibleWhenLocked, StoryOverride OpenedBy);
}
