namespace Vantor.Data;

public enum TrackTimeOfDay { Day, Night, Sunset }

public enum TrackWeather { Clear, Rain }

/// <summary>The time of day and the weather that a race runs in.</summary>
public readonly partial record struct TrackConditions(TrackTimeOfDay TimeOfDay, TrackWeather Weather)
{
    public bool LightsOn => TimeOfDay != TrackTimeOfDay.Day;
    public bool IsRaining => Weather == TrackWeather.Rain;
}
