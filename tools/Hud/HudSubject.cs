namespace Vantor.Tools;

/// <summary>The HUD in one kind of race. Options: --stage, and those of a drive. What is wrong with it is printed.</summary>
public sealed class HudSubject : IPictureSubject
{
    const int LeadInFrames = 3;

    public string Name => "hud";
    public string Example => string.Join('|', HudScenes.Names);

    public Texture Draw(string what, Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        HudScenes.Open(what, arguments);
        for (int i = 0; i < LeadInFrames; i++) Pictures.DrawFrame();
        foreach (string fault in ScreenCheck.Run()) Console.WriteLine($"{what}: {fault}");
        return Pictures.Capture();
    }
}
