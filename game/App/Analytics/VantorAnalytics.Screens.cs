/*
 * Raises Tracked with a screen_view for each screen shown and remembers the last one, which serves
 * as the previous screen when the caller names none.
 */
using System.Text.Json;

namespace Vantor.App;

public static partial class VantorAnalytics
{
    static string currentScreen = "unknown";

    public static void TrackScreenView(Type screen, string source, Type previous)
    {
        var values = new Dictionary<string, object>
        {
            ["screen_name"] = ScreenName(screen),
            ["screen_class"] = screen?.Name ?? "Unknown",
            ["previous_screen"] = previous == null ? currentScreen : ScreenName(previous),
            ["navigation_source"] = source,
            ["elapsed_ms"] = (long)(Time.Real * 1000),
        };
        // Changed only after the values are filled, which still need the old screen.
        currentScreen = ScreenName(screen);
        Tracked?.Invoke("screen_view", values);
    }

    /// <summary>"main_menu" for MainMenuScreenView.</summary>
    static string ScreenName(Type screen)
    {
        if (screen == null) return "unknown";
        // The longer ending is tried first, or MainMenuScreenView would become "main_menu_screen".
        // Without a match nothing is cut.
        string ending = Array.Find(["ScreenView", "View"], ending => screen.Name.EndsWith(ending, StringComparison.Ordinal)) ?? "";
        return JsonNamingPolicy.SnakeCaseLower.ConvertName(screen.Name[..^ending.Length]);
    }
}
