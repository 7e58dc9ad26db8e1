/*
 * Plays runs from the menus through a scripted player booted on a sample screen with a prepared
 * save, then checks what the run leaves behind: messages, mission progress, commits and popups.
 * Tests about missions overwrite the day's entries in the story save before the run starts, so the
 * outcome does not depend on which missions were dealt. Waiting is done by stepping frames until a
 * condition or a text appears. Save failures are produced by a helper that spoils several
 * transactions in a row.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Race;
using Vantor.UI.Samples;

namespace Vantor.Tests;

/// <summary>Runs that are started from the menus.</summary>
public sealed class MenuRaceTests : SceneTest
{
    [Fact]
    public void ARoadThatCannotBeLoadedSaysSoAndLeadsBack()
    {
        ScriptedPlayer player = ScriptedPlayer.Boot("--screen Sample --save mid");
        SelectionState.SelectedTrack = new TrackDefinition { Name = "Moon", levelKey = "Moon" };
        player.Navigator.StartRace(RunTicket.ToOrigin(RunKind.Custom));
        // Going back from the message must end on the screen the ticket started from, not on a
        // half-started race.
        player.WaitForText("This road could not be loaded.").Settle().Back().WaitFor<SampleScreenView>();
        Assert.Contains(TakeErrors(), error => error.Contains("could not start"));
    }

    [Theory]
    [InlineData(RunKind.Custom, true), InlineData(RunKind.Debug, false)]
    public void OnlyThePlayersOwnRunsFeedTheDailyMissions(RunKind kind, bool feeds)
    {
        ScriptedPlayer player = ScriptedPlayer.Boot("--screen Sample --save mid");
        DailyMissions.EnsureToday();
        // The first mission is turned into a distance mission with no progress, so any gain must
        // come from the drive below.
        DailyMissionProgressData distance = StorySave.Data.dailyMissions.missions[0];
        (distance.definitionId, distance.progress, distance.completed) = ("quick_drive_2km", 0f, false);
        player.Navigator.StartRace(RunTicket.ToOrigin(kind));
        player.Drive(seconds: 8f);
        // Both kinds drive the same eight seconds; the custom run must move the mission and the
        // debug run must leave it at exactly zero.
        Assert.Equal(feeds, distance.progress > 0f);
    }

    [Fact]
    public void ADriftBattleOnTheMapCountsForMissionsInDriftAndInTheCareer()
    {
        ScriptedPlayer player = ScriptedPlayer.Boot("--screen Sample --save late");
        SideWork.Refresh();
        DailyMissions.EnsureToday();
        List<DailyMissionProgressData> missions = StorySave.Data.dailyMissions.missions;
        (missions[0].definitionId, missions[1].definitionId, missions[2].definitionId) = ("quick_drift_mode_1", "standard_career_2", "long_timed_4");
        foreach (DailyMissionProgressData mission in missions) (mission.progress, mission.completed) = (0f, false);

        Assert.True(MapCareerEvents.Launch(SideWork.Data.offers.First(offer => offer.Kind == SideWorkKind.DriftBattle).id));
        // The extra frame after the match is over lets the result reach the missions before they
        // are read.
        new Newcomer(player).CarryOn(() => DriftBattlePrototypeController.Instance is { MatchOver: true }, "the verdict").Player.Frame();
        // One battle counts once for the drift mission and once for the career mission, while the
        // timed mission stays at zero as the control.
        Assert.Equal([1f, 1f, 0f], missions.Select(mission => mission.progress));

        // A press that only brought the player back would answer the verdict's card.
        player.WaitUntil(() => DriftBattlePrototypeController.Instance is { Phase: DriftBattlePrototypeController.BattlePhase.Verdict }, "the card");
        Application.SetFocused(false);
        player.Frame();
        Application.SetFocused(true);
        // Focus returns without a press, so neither the prompt nor held time may remain; otherwise
        // the player would need a press that the card could take as its answer.
        Assert.False(player.Frame().Sees("PRESS TO CONTINUE") || Time.Held);
    }

    [Fact]
    public void ARunInWhichNoMissionCanMoveWritesNoSave()
    {
        ScriptedPlayer player = ScriptedPlayer.Boot("--screen Sample --save mid");
        DailyMissions.EnsureToday();
        // Completed and rewarded missions have nothing left to gain, so driving gives them no
        // reason to save.
        foreach (DailyMissionProgressData mission in StorySave.Data.dailyMissions.missions) (mission.completed, mission.rewardGranted) = (true, true);
        player.Navigator.StartRace(RunTicket.ToOrigin(RunKind.Custom));
        player.Drive(seconds: 2f);
        // The count is taken two seconds into the run, so commits made while starting are not
        // blamed on the driving that follows.
        int before = SaveCoordinator.Current.CommitCount;
        player.Drive(seconds: 16f);
        Assert.Equal(before, SaveCoordinator.Current.CommitCount);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void AFullDiskIsToldOfAfterTheResults(bool atTheFinish)
    {
        ScriptedPlayer player = ScriptedPlayer.Boot("--screen Sample --save mid");
        player.Navigator.StartRace(RunTicket.ToOrigin(RunKind.Custom));
        if (!atTheFinish) FailToSave();
        player.WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the race");
        // Placed 30 m before the end at a speed of 40, the car crosses the line in under a second.
        GameManager.Instance.PlayerCar.TeleportToDistance(GameManager.Instance.Track.RaceEndDistance - 30f, 40f);
        player.WaitUntil(() => GameManager.Instance.FinishPresentationActive, "the finish");
        // Failing here puts the error into the finish presentation; the other case has it waiting
        // since before the race. Both must stay quiet until the results have finished revealing,
        // which the loop below checks frame by frame.
        if (atTheFinish) FailToSave();
        while (player.Frame().Navigator.CurrentView is not PostRaceScreenView { Revealing: false }) Assert.False(player.Popups.IsOpen);
        player.WaitForText("COULD NOT SAVE");
        // The simulated failures leave errors behind, which are collected here because they are
        // expected.
        TakeErrors();
    }

    static void FailToSave()
    {
        for (int attempt = 0; attempt < 3; attempt++)
        {
            // The flag is set again before each transaction, so three attempts in a row are told
            // to fail however long one setting lasts.
            SaveCoordinator.Current.SimulateWriteFailure = true;
            // The comparison uses the experience before the increment, so with a value of zero or
            // more the callback changes the data and returns true.
            SaveCoordinator.TransactDurable(SaveReason.Debug, () => StorySave.Data.xp++ >= 0);
        }
    }
}
