namespace Vantor.Story;

/// <summary>The hour and the weather in which the story stands: those of the race which comes next.</summary>
public static class StoryHour
{
    /// <summary>The story's clock has stopped, and each side work that is won moves the hour on.</summary>
    static readonly TrackConditions[] afterTheSeason =
    [
        new(TrackTimeOfDay.Sunset, TrackWeather.Clear), new(TrackTimeOfDay.Night, TrackWeather.Clear), new(TrackTimeOfDay.Day, TrackWeather.Clear),
        new(TrackTimeOfDay.Sunset, TrackWeather.Clear), new(TrackTimeOfDay.Night, TrackWeather.Clear), new(TrackTimeOfDay.Day, TrackWeather.Rain),
    ];

    static readonly SaveMemo<TrackConditions> conditions = new(Find);

    public static TrackConditions Conditions => conditions.Value;
    public static TrackTimeOfDay Now => Conditions.TimeOfDay;

    // What is done in the garage between two races takes until the evening.
    static TrackConditions Find()
    {
        if (SideWork.PostSeason) return afterTheSeason[SideWork.Data.postSeasonWins % afterTheSeason.Length];
        var mission = PrologueProgress.PendingMission;
        bool isPreparing = mission?.Id == PrologueProgress.VurovMissionId && !PrologueProgress.VurovReady;
        var (hour, weather) = mission == null || isPreparing
            ? (MapCareerEvents.NextStory?.Time, MapCareerEvents.NextStory?.Weather)
            : (mission.PrimaryRaceStage?.TimeOfDay, mission.PrimaryRaceStage?.Weather);
        return new TrackConditions(
            hour switch
            {
                TimeOfDayOverride.Day => TrackTimeOfDay.Day,
                TimeOfDayOverride.Night => TrackTimeOfDay.Night,
                _ => TrackTimeOfDay.Sunset,
            },
            weather == WeatherOverride.Rain ? TrackWeather.Rain : TrackWeather.Clear);
    }
}
