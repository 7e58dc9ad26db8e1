namespace Vantor.Tools;

/// <summary>
/// A real screen in the real game; without a name, the game from its start. Steps follow the name after a semicolon, or in --do.
/// Options: --save NAME, --open-held, --strip FRAMES --every SECONDS (frames from the last step on). What is wrong with it is printed.
/// </summary>
public sealed class ScreenSubject : IPictureSubject
{
    // Entrances of the screen's own are over by then.
    const float RestSeconds = 1f;

    public string Name => "screen";
    public string Example => "\"Sample; tap CONFIRM\" [--save mid] [--strip 8 --every 0.06]";
    public Int2 Size => new(1080, 2160);

    public Texture Draw(string what, Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        string[] parts = what.Split(';', 2);
        var player = ScriptedPlayer.Begin(parts[0] == "" ? arguments : arguments.With("screen", parts[0]));
        try
        {
            PlayScript.Run(player, $"{parts.ElementAtOrDefault(1)};{arguments.Get("do", "")}");
            if (arguments.Has("strip")) return player.Strip(arguments.Get("strip", 8), arguments.Get("every", 0.06f));
            Texture picture = player.Settle().Wait(RestSeconds).Picture(leadInFrames: 8);
            foreach (string fault in ScreenCheck.Run()) Console.WriteLine($"{what}: {fault}");
            return picture;
        }
        catch (PlayException failure)
        {
            Log.Error(failure.Message);
            return player.Picture();
        }
    }
}
