/*
 * Settles the light and weather of a race from the track's defaults and the overrides chosen for
 * it. Resolve treats the two apart, so a race can override one and keep the track's own value for
 * the other.
 */
namespace Vantor.Data;

public enum TrackTimeOfDay { Day, Night, Sunset }

public enum TrackWeather { Clear, Rain }

/// <summary>
/// Ordered differently from TrackTimeOfDay, so Resolve must map by name and not by number: Night is
/// 3 here but 1 there.
/// </summary>
public enum TimeOfDayOverride { TrackDefault, Day, Sunset, Night }

public enum WeatherOverride { TrackDefault, Clear, Rain }

/// <summary>The time of day and the weather of one race.</summary>
public record struct TrackConditions(TrackTimeOfDay TimeOfDay, TrackWeather Weather)
{
    public readonly bool LightsOn => TimeOfDay != TrackTimeOfDay.Day;
    public readonly bool IsRaining => Weather == TrackWeather.Rain;

    /// <summary>
    /// Without a track the result is a clear night.
    /// </summary>
    public static TrackConditions Default(TrackDefinition? track) =>
        new(track?.TimeOfDay ?? TrackTimeOfDay.Night, track?.DefaultWeather ?? TrackWeather.Clear);

    public static TrackConditions Resolve(TrackDefinition? track, TimeOfDayOverride time, WeatherOverride weather) => new(
        time switch
        {
            TimeOfDayOverride.TrackDefault => Default(track).TimeOfDay,
            TimeOfDayOverride.Day => TrackTimeOfDay.Day,
            TimeOfDayOverride.Sunset => TrackTimeOfDay.Sunset,
            _ => TrackTimeOfDay.Night,
        },
        weather switch
        {
            WeatherOverride.TrackDefault => Default(track).Weather,
            WeatherOverride.Rain => TrackWeather.Rain,
            _ => TrackWeather.Clear,
        });
}
