using Vantor.Track;

namespace Vantor.Tools;

/// <summary>The sky alone, as the race camera sees it when it looks towards a heading.</summary>
public sealed class SkySubject : IPictureSubject
{
    public string Name => "sky";
    public string Example => "Pass@30 [--time sunset] [--weather rain]";

    public Texture Draw(string what, Arguments arguments)
    {
        string[] parts = what.Split('@', 2);
        if (Assets.Load<LevelSky>($"Environment/Skies/{parts[0]}") is not { } sky
            || !float.TryParse(parts.ElementAtOrDefault(1) ?? "0", out float heading))
            throw new UsageException($"Expected sky:{Example}");
        var look = sky.Look(sky.IndexOf(arguments.Get("time", Data.TrackTimeOfDay.Day), arguments.Get("weather", Data.TrackWeather.Clear)));
        look.atmosphere.Apply();
        LevelSkyDrawer.Create(new Node("Sky")).Show(sky, look);
        new Node("Camera").Add(new Camera { isMain = true, fieldOfView = 95f }).Node.Rotation = Turn.Euler(12f, heading, 0f);
        return Pictures.Capture();
    }
}
