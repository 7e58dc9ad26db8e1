namespace Vantor.Story;

/// <summary>Carries a configured race from the menu that set it up to the road.</summary>
public static class StoryRaceContext
{
    static StoryRaceContext() => GameLoop.Resetting += Clear;

    public static RaceConfig Active { get; set; }
    public static bool IsActive => Active != null;

    public static void Clear() => Active = null;
}
