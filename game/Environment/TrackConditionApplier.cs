using Vantor.Rendering;
using Vantor.Track;

namespace Vantor.Environment;

/// <summary>Puts a spawned track into a time of day and a weather, and remembers which for whoever follows them.</summary>
public static class TrackConditionApplier
{
    public const string RainPath = "Weather/Rain";

    const string RainName = "Rain";

    static TrackConditionApplier() => GameLoop.Resetting += ResetStatics;

    public static event Action? Applied;

    public static TrackConditions Current { get; private set; }
    public static RaceTrack? CurrentTrack { get; private set; }

    public static void Apply(RaceTrack track, TrackConditions conditions)
    {
        if (!track.IsAlive()) return;
        if (!track.ShowLook(conditions))
            Log.Error($"[TrackConditions] {track.Node.Name} has no look for {conditions.TimeOfDay} / {conditions.Weather}.");
        RemoveRain(track.Node);
        if (conditions.Weather == TrackWeather.Rain) AddRain(track.Node);
        FakeLightManager.Active?.RebuildCache();
        VantorHeadlightManager.SetRoadFloor(track, track.LowestPathWorldY());
        (Current, CurrentTrack) = (conditions, track);
        Applied.Raise();
    }

    /// <summary>Call it before a track is destroyed. The conditions are kept.</summary>
    public static void Forget(RaceTrack track)
    {
        if (track == CurrentTrack) CurrentTrack = null;
    }

    public static void ResetStatics() => (Current, CurrentTrack, Applied) = (default, null, null);

    static void RemoveRain(Node track)
    {
        // It lives until the end of the frame, so it gives up its name and stops at once.
        while (track.Find(RainName) is { } rain)
        {
            (rain.Name, rain.Active) = ("Rain (replaced)", false);
            rain.Destroy();
        }
    }

    static void AddRain(Node track)
    {
        if (Assets.Load<Template>(RainPath) is { } rain) rain.Instantiate(track).Name = RainName;
        else Log.Warning($"[TrackConditions] No rain prefab at {RainPath}.");
    }
}
