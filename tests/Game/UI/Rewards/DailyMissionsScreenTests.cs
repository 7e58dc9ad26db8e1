/*
 * Plays through the daily missions as a player meets them: from the menu, with clocks and rerolls,
 * and after a race, where finished missions lead on to the wheel and then to the main menu.
 * ShowAfterRace sets up that second way for several tests by completing missions inside a session
 * and opening the screen. Tests change the saved state directly and then drive the UI, so the
 * state has to be set before the screen or panel that reads it is checked. Boosters and the text
 * of the completions list are covered too.
 */
using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Rewards;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class DailyMissionsScreenTests : SceneTest
{
    [Fact]
    public void Only_missions_that_midnight_takes_away_have_a_clock()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save mid");
        player.Navigator.OpenDailyMissions();
        // The opening set is still on in this save, and it does not run out at midnight.
        Assert.False(player.WaitFor<DailyMissionsScreenView>().CheckScreen().Sees("RESETS IN"));
        StorySave.Data.welcomeSpinTaken = true;
        player.Back().WaitFor(MenuNavigator.MainMenu);
        Text clock = Scenes.Find<DailyMissionsPanel>().Node.FindDescendant("timeLeftLabel").Get<Text>();
        Assert.Equal("", clock.Value);

        DailyMissions.State.openingSet = false;
        // The panel is already open, so it needs a moment to notice the changed state by itself.
        player.Wait(1.5f);
        Assert.NotEqual("", clock.Value);
        player.Navigator.OpenDailyMissions();
        Assert.True(player.WaitFor<DailyMissionsScreenView>().Sees("RESETS IN"));
    }

    [Fact]
    public void A_mission_can_be_rerolled_while_free_rerolls_last()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save mid");
        DailyMissions.State.openingSet = false;
        player.Navigator.OpenDailyMissions();
        player.WaitFor<DailyMissionsScreenView>().CheckScreen();
        // The second tap lands before the first reroll is done and must not spend another one, so
        // just one is gone.
        player.TapNow("REROLL").TapNow("REROLL").Wait(0.5f);
        Assert.Equal(DailyMissions.FreeRerollsPerDay - 1, DailyMissions.RerollsLeft);
        while (DailyMissions.RerollsLeft > 0)
        {
            string[] before = Ids();
            player.Tap("REROLL").Wait(0.5f);
            Assert.NotEqual(before, Ids());
        }
        Assert.True(player.Sees("NO REROLLS LEFT TODAY"));
        // Compares whole texts, because the notice that none are left contains the word itself.
        Assert.DoesNotContain("REROLL", player.Texts);
        player.Back().WaitFor(MenuNavigator.MainMenu);

        // Copies the ids into a new array, so that a reroll cannot alter the list taken before it.
        static string[] Ids() => [.. DailyMissions.State.missions.Select(mission => mission.definitionId)];
    }

    [Fact]
    public void The_race_that_completes_the_week_rolls_up_to_the_superspin_and_leads_through_the_wheel()
    {
        var player = ScriptedPlayer.Boot("--screen Play --save mid");
        // The count is put three short of the goal, as the helper completes three missions. The
        // week is set along with it so that the count belongs to the current one.
        int needed = DailyMissions.WeekProgress.Needed, continued = 0, milestones = 0;
        (StorySave.Data.weekMissionsWeek, StorySave.Data.weekMissionsDone) = (DailyMissions.WeekOf(StoryClock.DayIndex), needed - 3);
        ShowAfterRace(player, () =>
        {
            continued++;
            player.Navigator.BackToMainMenu();
        });
        UIAudio.Played += cue => milestones += cue == UICue.Milestone ? 1 : 0;

        Assert.Contains($"{needed - 3} / {needed} MISSIONS", player.Texts);
        player.Back().WaitForText("SUPERSPIN EARNED").Wait(1f).CheckScreen();
        Assert.NotEqual(0, milestones);

        player.Tap("SPIN THE WHEEL").WaitFor<WheelSpinScreenView>();
        // Word for word, since a prize may be a hatchback.
        Assert.Contains("CLAIM", player.Texts);
        Assert.DoesNotContain("BACK", player.Texts);

        // The store would swallow the way on from the race.
        Assert.True(player.Tap("Wallet").Popups.IsOpen);
        player.Back();
        WheelSpinScreenTests.TakePrizes(player.TapNow("spinButton"));
        player.Tap("BACK").WaitFor(MenuNavigator.MainMenu);
        // The detour over the wheel and the wallet must neither lose the continuation nor run it
        // twice.
        Assert.Equal(1, continued);
    }

    [Fact]
    public void The_first_tap_skips_the_roll_and_the_spin_can_be_kept_for_later()
    {
        var player = ScriptedPlayer.Boot("--screen Play --save mid");
        // This tap only ends the roll, so the final figures must be there at once; the next tap
        // moves on.
        ShowAfterRace(player, null).Tap("continueButton");
        Assert.Equal(3, player.Texts.Count(text => text == "DONE"));
        Assert.True(player.Sees("3 / 18 MISSIONS"));

        int spins = WheelSpinWallet.Spins;
        player.Tap("continueButton").WaitFor<WheelSpinScreenView>().Tap("CLAIM").WaitFor(MenuNavigator.MainMenu);
        // CLAIM leaves without spinning, so the wallet keeps its spins.
        Assert.Equal(spins, WheelSpinWallet.Spins);
    }

    [Fact]
    public void After_a_run_in_a_lent_car_the_players_own_is_pictured()
    {
        var player = ScriptedPlayer.Boot("--screen Play --save mid");
        CarDefinition lent = ContentRegistry.Cars.First(car => !CarInventory.OwnsModel(car.Id));
        StoryRaceContext.Active = new() { LoanerCar = lent };
        // Both the race context and the selection point at the lent car, so a picture taken from
        // either would be the wrong one.
        SelectionState.SelectedCar = lent;
        ShowAfterRace(player, null);
        CarPreviewHandle own = RuntimeCarPreviewService.Acquire(CarPreviewCards.OwnCar.Value, null);
        player.WaitUntil(() => !RuntimeCarPreviewService.IsBusy, "the pictures");
        Node photo = player.View<DailyMissionsScreenView>().Node.FindDescendant("carPhoto");
        // Compares by reference, which relies on the preview service handing out one texture for
        // the same car.
        Assert.Same(own.Texture, photo.FindInChildren<RawImage>().Picture);
    }

    [Fact]
    public void A_booster_is_started_and_then_lengthened()
    {
        ScriptedPlayer player = RewardScenes.Play("booster 2", new Arguments([])).CheckScreen().Tap("ACTIVATE");
        BoosterPopup.Show();
        Assert.True(player.Settle().CheckScreen().Sees("TIME LEFT"));
        player.Tap("ADD 30 MIN");
        // Two boosters of 30 minutes give 3600 seconds at most; the 600 below that allow for time
        // passed in between.
        Assert.InRange(BoosterService.RemainingSilverSeconds, 3000, 3600);
        Assert.Equal(0, BoosterWallet.Count(BoosterType.Silver));
    }

    [Fact]
    public void Only_regular_spins_are_summed_in_the_list_of_completions()
    {
        string text = DailyMissionPopup.CompletionsText(
            [new("Drive", 1, WheelSpinType.Regular), new("Drift", 1, WheelSpinType.Regular), new("Week", 1, WheelSpinType.Super)]);
        // The bracket after each amount pins its end, so a singular cannot match a plural. The
        // total is 2, not 3, as the super spin stays out of it.
        Assert.Matches(@"(?s)\+1 SPIN<.*\+1 SPIN<.*\+1 SUPER SPIN<.*TOTAL.*\+2 SPINS<", text);
    }

    /// <summary>
    /// The missions must be completed between Begin and End to count as the race's own. The player
    /// is returned once the screen is open; with a null continuation the way on ends in the main
    /// menu.
    /// </summary>
    static ScriptedPlayer ShowAfterRace(ScriptedPlayer player, Action continuation)
    {
        DailyMissionSession.Begin();
        RewardScenes.CompleteMissions();
        DailyMissionSession.End();
        player.Navigator.ShowDailyMissionsAfterRace(continuation);
        return player.WaitFor<DailyMissionsScreenView>();
    }
}
