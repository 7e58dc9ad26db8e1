/*
 * Tests the daily missions: how a day's three are dealt, how driving and races advance them, and
 * what finishing them pays. The day's set belongs to the saved career and is renewed by the clock,
 * so tests move time and read the state again. A session brackets a run, from Begin to End, and
 * reports the progress and wheel spins gained. Progress itself is recorded with or without a
 * session, which is why the tests can finish missions outside one.
 */
using Vantor.App;

namespace Vantor.Tests.Economy;

public class DailyMissionTests : EconomyTest
{
    static string[] Today => [.. DailyMissions.State.missions.Select(entry => entry.definitionId)];

    [Fact]
    public void EveryDayHasOneMissionOfEachTierAndOfNoFamilyTwice()
    {
        DailyMissionMode[] modes = [DailyMissionMode.Timed, DailyMissionMode.Drift];
        HashSet<DailyMissionDefinition> seen = [];
        for (int day = 0; day < 1000; day++)
        {
            var missions = DailyMissionGenerator.Generate(day, modes);
            // The same day and modes must give the same missions, since nothing but the day number
            // sets one deal apart from another.
            Assert.Equal(missions, DailyMissionGenerator.Generate(day, modes));
            // Two missions of one family would shrink to one here, and the list of tiers would
            // come out too short.
            var tiers = missions.DistinctBy(mission => mission.Family).Select(mission => mission.Tier);
            Assert.Equal(Enum.GetValues<DailyMissionTier>(), tiers);
            seen.UnionWith(missions);
        }
        // Over a thousand days each mission open to these two modes should turn up. The number is
        // exact and changes with the mission list.
        Assert.Equal(19, seen.Count);
        Assert.DoesNotContain(seen, mission => mission.Mode == DailyMissionMode.Career);
    }

    [Fact]
    public void TheOpeningSetStaysUntilTheDayAfterItIsDone()
    {
        Assert.Empty(Today);
        StartCareer();
        string[] opening = ["quick_race_1", "standard_drift_2km", "opening_races_4"];
        Assert.Equal(opening, Today);
        Assert.False(DailyMissions.TryReroll(0));

        // Three days go by and the set is still the opening one, because it is not finished yet.
        Clock.Wait(72);
        DailyMissionSession.Begin();
        DailyMissions.AddContinuousProgress(3000, 60, 500, 1);
        DailyMissions.RecordRaceCompleted(DailyMissionMode.Career);
        DailyMissionSession.End();
        // In the order of the opening set: one race, 500 of drift and one race. The distance of
        // 3000 counts for none of them.
        Assert.Equal([1, 500, 1], DailyMissionSession.Entries.Select(entry => entry.To - entry.From));
        Assert.Equal((1, 1), (DailyMissionSession.WheelSpinsEarned, Story.wheelSpins));
        Assert.Equal("Finish Races", Assert.Single(DailyMissions.ConsumePendingNotices()).Description);

        // Finishing the set does not replace it on the same day; only the next day brings new
        // missions.
        FinishEverything();
        Assert.Equal(opening, Today);
        DailyMissionSession.Begin();
        // The day changes while a session is open. Its missions are then no longer the current
        // ones, so End must report no entries.
        Clock.Wait(24);
        DailyMissionSession.End();
        Assert.Empty(DailyMissionSession.Entries);
        Assert.True(DailyMissions.RerollsOffered && Story.wheelSpins == 3);
    }

    [Fact]
    public void WhoeverGoesOnAfterAFriendHasQuitIsNotToldOfMissionsDoneBefore()
    {
        StartCareer();
        DailyMissionSession.Begin();
        Assert.True(SaveCoordinator.SwitchAccount(new string('b', 32), out _));
        SaveStateManager.FlushRuntimeCaches();
        StartCareer();
        // This race is finished before the session begins in the second career, so it must not be
        // told as progress of that session, nor measured against the first account.
        DailyMissions.RecordRaceCompleted(DailyMissionMode.Career);
        DailyMissionSession.Begin();
        DailyMissionSession.End();
        Assert.False(DailyMissionSession.HasProgress);
    }

    [Fact]
    public void WhatLostAndRestartedTriesHaveDoneIsToldAfterTheNextOne()
    {
        StartCareer();
        foreach (bool finishes in new[] { true, false, true })
        {
            DailyMissionSession.Begin();
            DailyMissions.AddContinuousProgress(300, 60, 300, 1);
            // The second try stops here without End, as when a race is restarted. The next Begin
            // must not throw away what it added.
            if (!finishes) continue;
            DailyMissions.RecordRaceCompleted(DailyMissionMode.Career);
            DailyMissionSession.End();
        }
        // Three tries of 300 make 900 of drift, but only the two finished ones count as races. The
        // single-race mission stops at 1.
        Assert.Equal([1, 900, 2], DailyMissionSession.Entries.Select(entry => entry.To - entry.From));
        Assert.Equal(1, DailyMissionSession.WheelSpinsEarned);

        // Only after Clear does a new session start from nothing.
        DailyMissionSession.Clear();
        DailyMissionSession.Begin();
        DailyMissionSession.End();
        Assert.False(DailyMissionSession.HasProgress);
    }

    [Fact]
    public void SettingTheClockBackDealsAndPaysNoDayTwice()
    {
        StartCareer();
        SetDailyMissions("quick_drive_2km", "standard_races_3", "long_time_20m");
        FinishEverything();
        // First a day back, then forward to the day already played. Neither may deal a new set or
        // pay beyond the three spins.
        foreach (int hours in new[] { -24, 24 })
        {
            Clock.Shift(hours);
            Relaunch();
            FinishEverything();
        }
        // Taking the mark off a paid mission must not pay it again when the state is next read.
        Story.dailyMissions.missions[0].rewardGranted = false;
        Assert.Equal((3, 3), (Today.Length, Story.wheelSpins));
    }

    [Fact]
    public void FourRerollsADayEachBringSomethingElse()
    {
        StartCareer();
        SetDailyMissions("quick_race_1", "standard_drive_8km", "long_time_20m");
        DailyMissions.RecordRaceCompleted(DailyMissionMode.Timed);
        // Refused are a finished mission, a slot that does not exist and, at this point, a reroll
        // for an ad. None of these may use up one of the four that follow.
        Assert.False(DailyMissions.TryReroll(0) || DailyMissions.TryReroll(3) || DailyMissions.TryReroll(1, adWatched: true));
        for (int reroll = 0; reroll < 4; reroll++)
        {
            string before = Today[1];
            Assert.True(DailyMissions.TryReroll(1));
            Assert.True(Today[1] != before && DailyMissions.DefinitionAt(1).Tier == DailyMissionTier.Standard);
        }
        Assert.False(DailyMissions.TryReroll(1));
        Clock.Wait(24);
        // A new day restores all four, so three are left after using one.
        Assert.True(DailyMissions.TryReroll(1) && DailyMissions.RerollsLeft == 3);
    }

    [Fact]
    public void EighteenMissionsInAWeekEarnASuperspinAndEveryFourthIsTriple()
    {
        StartCareer();
        // With two superspins already earned, the first week brings the third and the second week
        // the fourth, which is a triple.
        Story.weeklySuperspinsEarned = 2;
        for (int day = 1; day <= 14; day++, Clock.Wait(24))
        {
            FinishEverything();
            // Three missions a day make 18 on day 6. The three of day 7 do not carry over, so the
            // second week needs days 8 to 13.
            Assert.Equal((day >= 6 ? 1 : 0, day >= 13 ? 1 : 0), (Story.superWheelSpins, Story.tripleSuperWheelSpins));
        }
        // The loop's last wait has already entered the third week, so its count stands at 0 of 18.
        Assert.Equal((0, 18, false), DailyMissions.WeekProgress);
        Assert.True(WheelSpinWallet.SpecialGrantPending && DailyMissions.WeeksToTripleSuper == 4);
    }

    /// <summary>
    /// The gain is the raw difference cut down to the shown step: 730 - 560 = 170 m gives +0.1 km.
    /// Any gain below one step still shows as one, so 0.4 of a drift reads +1 while the progress
    /// stays at 0. No gain gives no text.
    /// </summary>
    [Theory]
    [InlineData("quick_drive_2km", 0, 30, "+0.1 KM", "0 / 2 KM")]
    [InlineData("quick_drive_2km", 560, 730, "+0.1 KM", "0.7 / 2 KM")]
    [InlineData("quick_drive_2km", 0, 1980, "+1.9 KM", "1.9 / 2 KM")]
    [InlineData("quick_drive_2km", 1980, 2000, "+0.1 KM", "2 / 2 KM")]
    [InlineData("quick_time_2m", 0, 119, "+1 MIN", "1 / 2 MIN")]
    [InlineData("quick_drifts_3", 0, 0.4f, "+1", "0 / 3")]
    [InlineData("standard_races_3", 0, 0, "", "0 / 3")]
    public void WhatARunAddedIsWhatTheCardsCountGrewBy(string id, float from, float to, string gain, string progress)
    {
        var mission = DailyMissionGenerator.Find(id);
        Assert.Equal((gain, progress), (DailyMissionFormat.Gain(from, to, mission), DailyMissionFormat.Progress(to, mission)));
    }

    /// <summary>
    /// Adds far more than any mission asks, in one transaction. The twelve races cycle through
    /// three consecutive modes, four in each, so missions bound to one mode are finished as well.
    /// </summary>
    static void FinishEverything() => Vantor.Save.SaveCoordinator.Transact(default, () =>
    {
        DailyMissions.AddContinuousProgress(1e6f, 1e6f, 1e6f, 99);
        for (int race = 0; race < 12; race++) DailyMissions.RecordRaceCompleted(DailyMissionMode.Timed + race % 3);
    });
}
