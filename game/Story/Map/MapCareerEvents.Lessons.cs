/*
 * Creates the directors for the nitro lesson, the drift lesson and drift matches. LaunchRace calls
 * these methods before Begin, and a false answer stops the launch.
 */
using Vantor.Race;

namespace Vantor.Story;

// Lessons and drift matches bring a director of their own, which must stand before the race is spawned.
public static partial class MapCareerEvents
{
    const string DriftSectionFolder = "DriftBattle/";

    public static bool PrepareLesson(MapEventDefinition pin)
    {
        if (pin.Id == NitroPracticeId) NitroLessonDirector.Create(pin.Id);
        // Other practice events need no director and count as prepared.
        if (pin.Id != DriftPracticeId) return true;
        // A pin's own first section wins over the standard lesson.
        string path = pin.DriftSections is [var first, ..] ? DriftSectionFolder + first : DriftLessonSection;
        if (Assets.Load<DriftBattleSectionDefinition>(path) is { } section) return DriftBattlePrototypeController.Create(section) != null;
        Log.Error($"[MapEvent] Missing drift lesson section {path}.");
        return false;
    }

    public static bool PrepareDriftMatch(RaceConfig config)
    {
        // ConvertAll keeps the order, so the index of a null below also finds the missing
        // section's name in the config. One missing section is enough to refuse the match.
        var sections = config.DriftSections.ConvertAll(name => Assets.Load<DriftBattleSectionDefinition>(DriftSectionFolder + name));
        if (sections.IndexOf(null) is >= 0 and var missing)
            Log.Error($"[MapEvent] {config.MapEventId}: missing drift section {DriftSectionFolder}{config.DriftSections[missing]}.");
        else return DriftBattlePrototypeController.CreateMatch(sections!, config.DriftWinsNeeded, config.DriftRival) != null;
        return false;
    }
}
