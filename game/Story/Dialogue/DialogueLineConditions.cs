/*
 * Splits a condition at its ampersands and asks the career, the active car or the input device
 * about each term; all must hold, so a null or blank condition lets the line play.
 */
namespace Vantor.Story.Dialogue;

/// <summary>Decides whether a line is shown: terms joined by ampersands, each of which "!" turns round.</summary>
public static class DialogueLineConditions
{
    public const string Stage1Fitted = "car.stage1_fitted", Stage2Fitted = "car.stage2_fitted", DrivenByKeys = "driven_by_keys";

    const string EventPrefix = "event:";

    /// <summary>
    /// Empty pieces are dropped after trimming, so piece[0] exists.
    /// </summary>
    public static bool Holds(string condition) => (condition ?? "")
        .Split('&', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
        .All(piece => piece[0] == '!' ? !TermHolds(piece[1..].Trim()) : TermHolds(piece));

    static bool TermHolds(string term)
    {
        if (term.StartsWith(EventPrefix, StringComparison.Ordinal)) return MapCareerEvents.IsDone(term[EventPrefix.Length..]);
        // A car at stage 2 meets this flag and the next one.
        if (term == "flag:" + Stage1Fitted) return MapCareerEvents.ActiveCarStage > 0;
        if (term == "flag:" + Stage2Fitted) return MapCareerEvents.ActiveCarStage > 1;
        if (term == "flag:" + DrivenByKeys) return TutorialWords.Device == InputDevice.Keys;
        Log.Warning($"[Dialogue] Unknown line condition '{term}'; the line plays.");
        return true;
    }
}
