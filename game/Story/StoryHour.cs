using Vantor.Data;
using Vantor.Save;

namespace Vantor.Story;

/// <summary>The hour at which the story stands: that of the race which comes next.</summary>
public static class StoryHour
{
    static readonly SaveMemo<TrackTimeOfDay> now = new(Find);

    public static TrackTimeOfDay Now => now.Value;

    // What is done in the garage between two races takes until the evening.
    static TrackTimeOfDay Find()
    {
        var mission = PrologueProgress.PendingMission;
        bool isPreparing = mission?.Id == PrologueProgress.VurovMissionId && !PrologueProgress.VurovReady;
        TimeOfDayOverride? hour = mission == null || isPreparing ? MapCareerEvents.NextStory?.Time : mission.PrimaryRaceStage?.TimeOfDay;
        return hour switch
        {
            TimeOfDayOverride.Day => TrackTimeOfDay.Day,
            TimeOfDayOverride.Night => TrackTimeOfDay.Night,
            _ => TrackTimeOfDay.Sunset,
        };
    }
}
