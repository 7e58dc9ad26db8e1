using Vantor.UI.Framework;

namespace Vantor.Story;

public static partial class SideWork
{
    /// <summary>Starts a running job again. The attempt that is dropped counts as no loss.</summary>
    public static bool Restart(RaceConfig config)
    {
        if (config is not { IsSideWork: true } || MenuNavigator.Instance is not { IsBusy: false } navigator) return false;
        RaceConfig fresh = Rebuild(config);
        return navigator.RetryRun(() => PrepareSideRetry(config, fresh));
    }

    static IEnumerator PrepareSideRetry(RaceConfig old, RaceConfig fresh)
    {
        ResolveAttempt(old, won: false, skipped: true);
        StoryRaceContext.Begin(fresh);
        yield break;
    }
}
