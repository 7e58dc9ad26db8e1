using Vantor.UI.Framework;

namespace Vantor.Tools;

/// <summary>Steps for the scripted player as a person types them: "tap GARAGE; drag list 0,400; wait 0.5".</summary>
public static class PlayScript
{
    const string Steps =
        "tap TARGET, anywhere, drag TARGET X,Y, type TEXT, key KEY, back, wait SECONDS|SCREEN|TEXT, drive SECONDS, picture FILE";

    /// <summary>Each step waits until the one before has come to rest; the last is left in motion.</summary>
    public static void Run(ScriptedPlayer player, string script)
    {
        foreach (string step in script.Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            string[] words = step.Split(' ', 2, StringSplitOptions.TrimEntries);
            Perform(player.Settle(), words[0], words.ElementAtOrDefault(1) ?? "");
        }
    }

    static ScriptedPlayer Perform(ScriptedPlayer player, string verb, string rest) => verb switch
    {
        "tap" => player.TapNow(rest),
        "anywhere" => player.TapAnywhere(),
        "drag" when rest.Split(' ') is [_, .., var way] && way.Split(',') is [var x, var y] && Number(x) is { } dx && Number(y) is { } dy =>
            player.Drag(rest[..^way.Length].Trim(), new Vector2(dx, dy)),
        "type" => player.Type(rest),
        "key" when Enum.TryParse(rest, ignoreCase: true, out Key key) => player.Press(key),
        "back" => player.Press(Key.Escape),
        "wait" when Number(rest) is { } seconds => player.Wait(seconds),
        "wait" => MenuClasses.FindScreen(rest) is { } screen ? player.WaitFor(screen) : player.WaitForText(rest),
        "drive" => player.Drive(Number(rest) ?? 600f),
        "picture" => player.SavePicture(rest),
        _ => throw new UsageException($"Cannot do \"{verb} {rest}\". The steps are: {Steps}."),
    };

    static float? Number(string text) => float.TryParse(text, out float number) ? number : null;
}
