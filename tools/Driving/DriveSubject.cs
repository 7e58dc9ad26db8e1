using Vantor.Engine.UI;
using Vantor.Race;

namespace Vantor.Tools;

/// <summary>
/// The game's picture after some seconds of driving. Options: --car, --drift, --nitro, --rivals N, --bonnet, --bare (no HUD).
/// </summary>
public sealed class DriveSubject : IPictureSubject
{
    /// <summary>Drawn before the picture, for whatever settles only while it is seen.</summary>
    const int LeadInFrames = 3;

    const float NitroSeconds = 0.6f;

    public string Name => "drive";
    public string Example => "vuzezad-s1+20s";

    public Texture Draw(string what, Arguments arguments)
    {
        string[] parts = what.Split('+');
        if (!float.TryParse(parts.ElementAtOrDefault(1)?.TrimEnd('s') ?? "0", out float seconds))
            throw new UsageException($"Expected a stage and seconds, as in drive:{Example}.");
        FreeDrive drive = FreeDrive.Open(DriveSetup.From(parts[0], arguments));
        if (arguments.Has("bonnet")) drive.SwitchView();
        if (seconds > 0f) Convoy.Start(drive, arguments.Get("rivals", 0), cornerBias: arguments.Has("drift") ? 1f : 0f);
        GameLoop.AdvanceFor(MathF.Max(seconds, 1f));
        if (arguments.Has("nitro"))
        {
            drive.Car.TryActivateNitro();
            GameLoop.AdvanceFor(NitroSeconds);
        }
        if (arguments.Has("bare")) HideCanvases();
        for (int i = 0; i < LeadInFrames; i++) Pictures.DrawFrame();
        return Pictures.Capture();
    }

    static void HideCanvases()
    {
        foreach (Canvas canvas in Canvases.Running.ToArray()) canvas.Enabled = false;
    }
}
