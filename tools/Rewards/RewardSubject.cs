namespace Vantor.Tools;

/// <summary>One of the <see cref="RewardScenes"/>, then a scripted player's steps after a semicolon. Takes --strip and --every.</summary>
public sealed class RewardSubject : IPictureSubject
{
    public string Name => "reward";
    public string Example => "\"level 5; wait 4\" | \"prize Car\" | \"spin TripleSuper\" | \"missions all\" | \"booster 2\"";
    public Int2 Size => new(1080, 2160);

    public Texture Draw(string what, Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        string[] parts = what.Split(';', 2);
        ScriptedPlayer player = RewardScenes.Play(parts[0], arguments);
        PlayScript.Run(player, parts.ElementAtOrDefault(1) ?? "");
        if (arguments.Has("strip")) return player.Strip(arguments.Get("strip", 8), arguments.Get("every", 0.2f));
        Texture picture = player.Wait(0.5f).Picture(leadInFrames: 8);
        foreach (string fault in ScreenCheck.Run()) Console.WriteLine($"{what}: {fault}");
        return picture;
    }
}
