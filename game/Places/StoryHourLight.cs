using Vantor.Environment;
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.UI.Framework;

namespace Vantor.Places;

/// <summary>Lets the place beside it share the story's hour: what lies beyond its doors, the light that falls in, and the haze.</summary>
public sealed class StoryHourLight : Component
{
    public sealed class Hour
    {
        public TrackTimeOfDay Time;
        public TrackWeather Weather;
        public Material View;
        public Color Fill, Sun, Air;
    }

    /// <summary>As the place was baked.</summary>
    [Authored] Material view;

    /// <summary>An hour that is not among them leaves the place as it was baked.</summary>
    [Authored] public List<Hour> hours = [];

    readonly List<(Renderer Renderer, int Slot)> outlooks = [];
    Place place;
    TrackConditions? shown;

    protected override void OnCreate()
    {
        place = Node.Parent!.FindInChildren<Place>()!;
        foreach (var renderer in place.Node.FindAllInChildren<Renderer>())
        {
            for (int slot = 0; slot < renderer.Materials.Length; slot++)
                if (renderer.Materials[slot] == view) outlooks.Add((renderer, slot));
        }
    }

    protected override void OnEnable() => Follow();

    // Nobody sees the sun leap: while the place is in sight, its hour stays.
    protected override void OnFrame()
    {
        if (MenuNavigator.Instance is not { Host.HidesAll: false } || DialoguePlayer.HidesScene) Follow();
    }

    void Follow()
    {
        if (StoryHour.Conditions != shown) Show(StoryHour.Conditions);
    }

    // On its own, since what the searches capture is allocated on the way in.
    void Show(TrackConditions now)
    {
        shown = now;
        Hour? hour = hours.Find(candidate => candidate.Time == now.TimeOfDay && candidate.Weather == now.Weather);
        foreach (var (renderer, slot) in outlooks) renderer.Materials[slot] = hour?.View ?? view;
        Color[] baked = place.lights;
        if (hour == null) place.Relight(baked, place.air);
        else place.Relight([hour.Fill, baked[(int)LightChannel.Warm], baked[(int)LightChannel.Cool], hour.Sun], hour.Air);
    }
}
