namespace Vantor.Story;

/// <summary>The hour and the weather in which the story stands: those of the race which comes next.</summary>
public static class StoryHour
{
    const int WinsFromRainToRain = 4;

    static readonly TrackTimeOfDay[] hoursAfterTheSeason = [TrackTimeOfDay.Sunset, TrackTimeOfDay.Night, TrackTimeOfDay.Day];
    static readonly SaveMemo<TrackConditions> conditions = new(Find);

    public static TrackConditions Conditions => conditions.Value;
    public static TrackTimeOfDay Now => Conditions.TimeOfDay;

    // What is done in the garage between two races takes until the evening.
    static TrackConditions Find()
    {
        if (SideWork.PostSeason) return AfterTheSeason(SideWork.Data.postSeasonWins);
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

    // The story's clock has stopped, and side work moves the hour on.
    static TrackConditions AfterTheSeason(int wins) => new(
        hoursAfterTheSeason[wins % hoursAfterTheSeason.Length],
        wins % WinsFromRainToRain == WinsFromRainToRain - 1 ? TrackWeather.Rain : TrackWeather.Clear);
}
