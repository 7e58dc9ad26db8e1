using Vantor.Data;

namespace Vantor.Story;

/// <summary>Carries a configured race from the menu that set it up to the road.</summary>
public static class StoryRaceContext
{
    static StoryRaceContext() => GameLoop.Resetting += () => (Active, DebugConditions) = (null, null);

    public static RaceConfig Active { get; set; }
    public static bool IsActive => Active != null;

    /// <summary>Set by the makers' tools, it wins over everything.</summary>
    public static TrackConditions? DebugConditions { get; set; }

    public static TrackConditions ConditionsFor(TrackDefinition track) =>
        DebugConditions ?? (VersusContext.IsActive ? VersusContext.Conditions : TrackConditions.Default(track));

    public static void Clear() => Active = null;
}
