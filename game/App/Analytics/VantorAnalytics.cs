namespace Vantor.App;

/// <summary>Names what players do. Whoever may send it somewhere listens to <see cref="Tracked"/>.</summary>
public static partial class VantorAnalytics
{
    public static event Action<string, IReadOnlyDictionary<string, object>> Tracked;

    public static void TrackGameModeSelected(string mode, string source) =>
        Tracked?.Invoke("game_mode_selected", new Dictionary<string, object> { ["game_mode"] = mode, ["selection_source"] = source });
}
