/*
 * Photographs a sky without a track, from a camera tilted by 12 degrees and turned to the heading
 * asked for. Draw loads the sky, picks the look for the time and weather, applies its atmosphere
 * and shows it through a sky drawer before it adds the camera. With --moment, ShowMoments also
 * starts the look's effects and lets them run before the capture.
 */
using Vantor.Rendering;
using Vantor.Track;

namespace Vantor.Tools;

/// <summary>The sky alone, as the race camera sees it when it looks towards a heading. --moment shows what passes there.</summary>
public sealed class SkySubject : IPictureSubject
{
    public string Name => "sky";
    public string Example => "Pass@30 [--time sunset] [--weather rain] [--moment 0 --after SECONDS]";

    public Texture Draw(string what, Arguments arguments)
    {
        // "Pass@30" gives the sky Pass and heading 30, and "Pass" alone gives heading 0. A second
        // "@" stays in the heading, which then fails to parse and ends in the usage error.
        string[] parts = what.Split('@', 2);
        if (Assets.Load<LevelSky>($"Environment/Skies/{parts[0]}") is not { } sky
            || !float.TryParse(parts.ElementAtOrDefault(1) ?? "0", out float heading))
            throw new UsageException($"Expected sky:{Example}");
        var look = sky.Look(sky.IndexOf(arguments.Get("time", Data.TrackTimeOfDay.Day), arguments.Get("weather", Data.TrackWeather.Clear)));
        look.atmosphere.Apply();
        LevelSkyDrawer.Create(new Node("Sky")).Show(sky, look);
        new Node("Camera").Add(new Camera { isMain = true, fieldOfView = 95f }).Node.Rotation = Turn.Euler(12f, heading, 0f);
        if (arguments.Has("moment")) ShowMoments(look, arguments.Get("moment", 0), arguments.Get("after", 6f));
        return Pictures.Capture();
    }

    static void ShowMoments(LevelLook look, int variant, float seconds)
    {
        look.effects?.Instantiate();
        // The frame between creating the effects and triggering them gives new emitters the chance
        // to start and be listed in All.
        GameLoop.Advance();
        foreach (var emitter in SkyMomentEmitter.All) emitter.TriggerNow(variant);
        GameLoop.AdvanceFor(seconds);
    }
}
