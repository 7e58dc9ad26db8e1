/*
 * Restarts the nitro lesson: a config built anew from its pin goes to the navigator's retry, whose
 * routine makes it the active race before it prepares the lesson.
 */
using Vantor.UI.Framework;

namespace Vantor.Story;

public static partial class MapCareerEvents
{
    public static bool IsNitroLesson(RaceConfig? config) => config is { IsSideWork: false, MapEventId: NitroPracticeId };

    /// <summary>Starts the running nitro lesson again, without its opening scene.</summary>
    public static bool RestartLesson(RaceConfig? config)
    {
        // A missing or busy navigator refuses here, before a new config is built.
        if (!IsNitroLesson(config) || MenuNavigator.Instance is not { IsBusy: false } navigator) return false;
        if (BuildConfig(Find(NitroPracticeId)) is not { } next) return false;
        next.PreRaceCutsceneSeen = true;
        return navigator.RetryRun(() => PrepareLessonRetry(next));
    }

    static IEnumerator PrepareLessonRetry(RaceConfig next)
    {
        StoryRaceContext.Begin(next);
        PrepareLesson(Find(NitroPracticeId)!);
        yield break;
    }
}
