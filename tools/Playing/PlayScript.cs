/*
 * Turns a line of typed steps into calls on a ScriptedPlayer. Run cuts the script at semicolons,
 * splits each step into a verb and the rest, and lets the player settle before Perform picks the
 * call. Pair and Number return null for text that does not fit, which sends a step on to the next
 * case for the same verb or to the usage error.
 */
using Vantor.UI.Framework;

namespace Vantor.Tools;

/// <summary>Steps for the scripted player as a person types them: "tap GARAGE; drag list 0,400; wait 0.5".</summary>
public static class PlayScript
{
    const string Steps =
        "tap TARGET|X,Y, point TARGET, hold TARGET, anywhere, drag TARGET|X,Y X,Y, type TEXT, key KEY, back, wait SECONDS|SCREEN|TEXT, drive SECONDS, picture FILE, film FILE";

    /// <summary>Each step waits until the one before has come to rest; the last is left in motion.</summary>
    public static void Run(ScriptedPlayer player, string script)
    {
        // Semicolons separate steps wherever they stand, so the text of a "type" step cannot
        // contain one.
        foreach (string step in script.Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            // Splits at the first space alone, so targets and texts keep theirs: "tap START RACE"
            // looks for "START RACE".
            string[] words = step.Split(' ', 2, StringSplitOptions.TrimEntries);
            Perform(player.Settle(), words[0], words.ElementAtOrDefault(1) ?? "");
        }
    }

    /// <summary>
    /// The order of cases matters: "tap 270,400" must be tried as a pixel before it is taken for a
    /// name, and "wait 0.5" as seconds before a screen and then a text. A drag from a pixel moves
    /// in pixels, but one from a target moves in canvas units, and its last word is the way. "tap"
    /// calls TapNow because Tap would settle and so end the motion that a last step leaves. "drive"
    /// without a number lasts 600.
    /// </summary>
    static ScriptedPlayer Perform(ScriptedPlayer player, string verb, string rest) => verb switch
    {
        "tap" when Pair(rest) is { } pixel => player.TapAt(pixel),
        "tap" => player.TapNow(rest),
        "point" => player.Point(rest),
        "hold" => player.Hold(rest),
        "anywhere" => player.TapAnywhere(),
        "drag" when rest.Split(' ') is [var from, var to] && Pair(from) is { } pixel && Pair(to) is { } way => player.DragAt(pixel, way),
        "drag" when rest.Split(' ') is [_, .., var to] && Pair(to) is { } way => player.Drag(rest[..^to.Length].Trim(), way),
        "type" => player.Type(rest),
        "key" when Enum.TryParse(rest, ignoreCase: true, out Key key) => player.Press(key),
        "back" => player.Press(Key.Escape),
        "wait" when Number(rest) is { } seconds => player.Wait(seconds),
        "wait" => MenuClasses.FindScreen(rest) is { } screen ? player.WaitFor(screen) : player.WaitForText(rest),
        "drive" => player.Drive(Number(rest) ?? 600f),
        "picture" => player.SavePicture(rest),
        "film" => player.Film(rest),
        _ => throw new UsageException($"Cannot do \"{verb} {rest}\". The steps are: {Steps}."),
    };

    /// <summary>"270,400": a pixel from the screen's lower left, or a way.</summary>
    static Vector2? Pair(string text) => text.Split(',') is [var x, var y] && Number(x) is { } across && Number(y) is { } up
        ? new Vector2(across, up) : null;

    static float? Number(string text) => float.TryParse(text, out float number) ? number : null;
}
