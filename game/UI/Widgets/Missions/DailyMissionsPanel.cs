/*
 * Fills the mission bars from the shared daily mission state and keeps a countdown beside them.
 * While enabled it redraws on DailyMissions.Changed and looks at the clock once a second.
 * RefreshClock and RefreshMissions call each other, so a new day redraws the bars even when no
 * event comes.
 */
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Rewards;

namespace Vantor.UI.Widgets;

/// <summary>Today's missions and the time until the next ones, if midnight brings them. A tap opens them.</summary>
public sealed class DailyMissionsPanel : Component
{
    const float ClockInterval = 1f;

    [Authored(Optional = true)] Button openButton;
    [Authored(Optional = true)] Text timeLeftLabel;
    [Authored] MissionBar[] missionBars = [];
    [Authored] bool tapOpensPopup = true;

    float clockTimer;
    long appliedDayIndex = -1;

    public void RefreshMissions()
    {
        var missions = DailyMissions.State.missions;
        // This has to be stored before RefreshClock runs below, or the two methods would call each
        // other without end.
        appliedDayIndex = StoryClock.DayIndex;
        for (int i = 0; i < missionBars.Length; i++)
        {
            // With 2 missions and 3 bars the third entry is null, and its bar shows itself as
            // unavailable.
            var entry = missions.ElementAtOrDefault(i);
            missionBars[i]?.Show(DailyMissionGenerator.Find(entry?.definitionId), entry);
        }

        RefreshClock();
    }

    public void RefreshClock()
    {
        if (StoryClock.DayIndex != appliedDayIndex) RefreshMissions();
        else timeLeftLabel?.Value = DailyMissions.StayUntilDone ? "" : DailyMissionFormat.TimeLeft(DailyMissions.TimeUntilReset);
    }

    public void OpenMissions()
    {
        if (MenuNavigator.Instance is { } navigator) navigator.OpenDailyMissions();
        else DailyMissionPopup.Show();
    }

    protected override void OnEnable()
    {
        DailyMissions.Changed += RefreshMissions;
        if (tapOpensPopup) openButton.BindWithSound(OpenMissions);
        clockTimer = 0f;
        RefreshMissions();
    }

    protected override void OnDisable() => DailyMissions.Changed -= RefreshMissions;

    protected override void OnFrame()
    {
        clockTimer -= Time.UnscaledFrame;
        if (clockTimer > 0f) return;
        clockTimer = ClockInterval;
        RefreshClock();
    }
}
