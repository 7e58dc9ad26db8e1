namespace Vantor.App;

/// <summary>Names what players do. Whoever may send it somewhere listens to <see cref="Tracked"/>.</summary>
public static partial class VantorAnalytics
{
    static bool onlineBlockedOutdatedTracked;

    public static event Action<string, IReadOnlyDictionary<string, object>> Tracked;

    public static void TrackOnlineBlockedOutdated(int fromBuild, int floorBuild)
    {
        if (onlineBlockedOutdatedTracked) return;
        onlineBlockedOutdatedTracked = true;
        Tracked?.Invoke("online_blocked_outdated", new Dictionary<string, object> { ["from_build"] = fromBuild, ["to_build"] = floorBuild });
    }

    public static void TrackGameModeSelected(string mode, string source) =>
        Tracked?.Invoke("game_mode_selected", new Dictionary<string, object> { ["game_mode"] = mode, ["selection_source"] = source });
}
