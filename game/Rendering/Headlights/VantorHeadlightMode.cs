/*
 * Names the headlight modes and turns them into words and back.
 */
namespace Vantor.Rendering;

public enum VantorHeadlightMode { Custom, Off }

/// <summary>The words for the headlight modes.</summary>
public static class VantorHeadlightModeUtility
{
    public static bool TryParse(string? word, out VantorHeadlightMode mode)
    {
        word = word?.Trim().ToLowerInvariant();
        // Any other word, null included, yields Custom, and the return value tells whether the
        // word was known.
        mode = word == "off" ? VantorHeadlightMode.Off : VantorHeadlightMode.Custom;
        return word is "off" or "custom" or "fake";
    }

    public static string Word(VantorHeadlightMode mode) => mode == VantorHeadlightMode.Off ? "off" : "custom";
}
