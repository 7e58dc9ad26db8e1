/*
 * Runs the game through a ScriptedPlayer that boots it from command-line arguments, taps and
 * presses its way into a race, and comes back through the results. FinishSoon cuts a race short by
 * calling the finish trigger after some seconds of driving, which saves most tests from driving a
 * whole course. Leave and GoOn then carry the player past whatever stands between the results and
 * the screen the race began from. Tests look both at what is on screen and at the static state
 * behind it, such as StoryRaceContext, SelectionState and CustomRaceSetup.
 */
using Vantor.AI;
using Vantor.Audio;
using Vantor.Car.Look;
using Vantor.Places;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Race;
using Vantor.UI.Widgets;
using Vantor.Vehicle;

namespace Vantor.Tests;

/// <summary>From the menus into a race and back, as a player goes.</summary>
public sealed class RaceLoopTests : SceneTest
{
    [Fact]
    public void A_custom_race_is_set_up_raced_retried_and_left()
    {
        var player = ScriptedPlayer.Boot("--screen CustomMode --save late --open-held");
        player.Tap("modeButton").CheckScreen().Tap("SPRINT").CheckScreen();
        player.Tap("rivalDriver").CheckScreen().Tap("INTERMEDIATE").Tap("VUROV SATO").WaitFor<CustomModeScreenView>();
        player.Tap("courseButton").Tap("VUZEZAD").Tap("S2").Tap("REVERSE").Tap("NIGHT").CheckScreen().Tap("DONE");
        // The rival's car is set directly instead of through its picker. AddBuiltCar installs
        // upgrade stage 2, which is what the bot's car must show once the race runs.
        CustomRaceSetup.RivalCar = AddBuiltCar();
        player.Tap("playerCar").CheckScreen().Tap("DONE").Tap("START");

        RaceConfig race = StoryRaceContext.Active;
        Assert.Equal(("vuzezad-s2", true, TimeOfDayOverride.Night), (race.TrackStageId, race.ReverseDirection, race.TimeOfDay));
        Assert.Same(CustomRaceSetup.Opponent, Assert.Single(race.Opponents).Driver);
        player.WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the race");
        Assert.Equal(2, Scenes.Find<BotDriver>().Node.Get<CarController_V2>().NitroUpgradeStage);
        player.Drive().WaitFor<PostRaceScreenView>().TapAnywhere().CheckScreen();
        Assert.Equal(2, player.View<PostRaceScreenView>().Result.Cast.Count);

        player.Tap("RETRY");
        // A missing spotlight counts as -1 too, so this passes if the retry removed it or put its
        // level back, and fails if it is still lit.
        Assert.Equal(-1f, Scenes.Find<FinishSpotlight>()?.Level ?? -1f);
        FinishSoon(player);
        Assert.True(player.View<PostRaceScreenView>().Revealing);
        // The first Enter ends the reveal. The second comes 0.1 seconds later and must do nothing:
        // no popup opens and the navigator starts no move.
        KeyCursor.Wake();
        player.Wait(0.1f).Press(Key.Enter).Wait(0.1f).Press(Key.Enter);    // the second press would leave them unread
        Assert.Equal((false, false, false), (player.View<PostRaceScreenView>().Revealing, player.Popups.IsOpen, player.Navigator.IsBusy));
        Leave(player, MenuNavigator.CustomMode);
        Assert.Null(StoryRaceContext.Active);
    }

    [Fact]
    public void Two_players_take_turns_and_the_owner_gets_their_car_back()
    {
        var player = ScriptedPlayer.Boot("--screen CustomMode --save mid --open-held");
        CarDefinition own = SelectionState.SelectedCar;
        CarDefinition second = AddBuiltCar();
        player.Tap("modeButton").Tap("LOCAL VERSUS").CheckScreen().Tap("versusCar").Tap("CarCard_" + second.Id).Tap("DONE");
        // Choosing the second player's car must not touch the owner's selection. It changes when
        // player 2 takes over, and has to be back once the race is left.
        Assert.Same(own, SelectionState.SelectedCar);
        Assert.NotEmpty(VersusSides.InPlayersCar("", second).Build);

        // Player 1 drives for 3 seconds here and player 2 for 0.5 + 2 = 2.5 below, so player 2 has
        // the lower time and wins.
        FinishSoon(player.Tap("START"), seconds: 3f).TapAnywhere().Tap("NEXT DRIVER");
        Assert.Same(second, SelectionState.SelectedCar);
        player.Drive(0.5f);
        // The ghost stands for player 1's run, so it must wear the plate of the owner's car
        // although the selected car is now the second one. It is looked for under the same parent
        // as the player's car.
        Node ghost = GameManager.Instance.PlayerCar.Node.Parent.FindDescendant("GhostCar");
        Assert.Equal(GarageCustomizationStore.GetLicensePlate(own).Text, ghost.FindInChildren<LicensePlateView>().Number);
        Assert.Equal(2, GameManager.Instance.PlayerCar.NitroUpgradeStage);
        FinishSoon(player, seconds: 2f).TapAnywhere().CheckScreen();
        Assert.Equal("PLAYER 2 WINS", player.View<PostRaceScreenView>().Result.Verdict);
        Assert.True(player.Tap("REPLAY").Sees("PLAYER 2"));
        player.Back();
        Leave(player, MenuNavigator.CustomMode);
        Assert.Same(own, SelectionState.SelectedCar);
    }

    /// <summary>One that the player owns and has built, but does not drive.</summary>
    static CarDefinition AddBuiltCar()
    {
        // Needs a save that lacks at least one model of the catalogue, since Find gives null when
        // everything is owned and the next line would throw.
        CarDefinition car = Array.Find(CarSelectView.Catalogue, car => !CarInventory.OwnsModel(car.Id));
        // Upgrades are stored for the loadout in use, so the new car's key is in force while the
        // parts are written and is released right after. The car the player drives keeps its own
        // build.
        using (CarLoadoutKey.Use(CarInventory.AddCar(car.Id, default)))
            CarPerformanceStore.SetPurchased(car, CarUpgradePlan.For(car).InstalledAt(2).Select(part => part.Id));
        return car;
    }

    [Fact]
    public void Presses_that_hurry_the_finish_on_do_not_leave_the_results_unread()
    {
        var player = ScriptedPlayer.Boot("--screen CustomMode --save mid --open-held");
        player.Tap("START").Drive(2f);
        FinishLineTrigger.Instance.FinishEarly(RaceEndCause.FinishLine);
        // This press falls in the finish scene and hurries on to the results, which must be up 0.2
        // seconds later.
        player.Wait(0.6f).Press(Key.Space).Wait(0.2f);
        PostRaceScreenView results = player.View<PostRaceScreenView>();
        Assert.False(player.Sees("FINISH!"));    // it would show through the figure
        Button wayOn = results.Node.FindDescendant("primaryButton").Get<Button>();
        results.RefreshAfterEvaluation();    // nor does a late answer show the ways on before they can be pressed
        Assert.Equal(0f, wayOn.Node.FindInParents<OpacityGroup>().Alpha);
        // Three presses over 0.6 seconds end the reveal but must not set off the button, which is
        // therefore still usable afterwards. After a further half second a press does count, and
        // the button goes out of use.
        for (int press = 0; press < 3; press++) player.Press(Key.Space).Wait(0.2f);
        Assert.True(wayOn.IsUsable);
        player.Wait(0.5f).Press(Key.Space).Wait(0.1f);
        Assert.False(wayOn.IsUsable);
    }

    [Fact]
    public void The_names_of_the_field_come_up_above_their_cars_and_stay_there()
    {
        var player = ScriptedPlayer.Boot("--screen PreRace --save mid --event s1.sprint.race3");
        player.Tap("START").Drive().WaitFor<PostRaceScreenView>();
        FinishTag[] tags = [.. player.View<PostRaceScreenView>().Node.FindAllInChildren<FinishTag>().Where(tag => tag.Node.Active)];
        Assert.Equal(4, tags.Length);
        // Tags are compared from when they have begun to show, as their earlier positions are seen
        // by nobody.
        player.WaitUntil(() => tags.All(tag => tag.Node.Get<OpacityGroup>().Alpha > 0f), "the names");
        // Tags may follow their cars, but a step of more than 20 between two frames would be a
        // visible jump.
        for (int frame = 0; frame < 200; frame++)
        {
            Vector2[] before = [.. tags.Select(tag => tag.Position)];
            player.Frame();
            Assert.All(tags.Zip(before), pair => Assert.InRange(Vector2.Distance(pair.First.Position, pair.Second), 0f, 20f));
        }
        Assert.Equal(tags.MaxBy(tag => tag.Depth), tags.MaxBy(tag => tag.Position.Y));    // lower down it would name another's car
    }

    [Fact]
    public void After_a_hurried_finish_the_names_wait_for_the_cars()
    {
        var player = ScriptedPlayer.Boot("--screen PreRace --save mid --event s1.sprint.race3");
        player.Tap("START").Drive(2f);
        FinishLineTrigger.Instance.FinishEarly(RaceEndCause.FinishLine);
        player.Wait(0.6f).Press(Key.Space).WaitUntil(() => player.CurrentScreen == MenuNavigator.PostRace, "the results");
        FinishTag[] tags = [.. player.View<PostRaceScreenView>().Node.FindAllInChildren<FinishTag>()];
        // Positions are taken as soon as any name shows. If the names came before the cars had
        // settled, they would travel far in the next two seconds; 80 in all is allowed, against 20
        // a frame in the test above.
        player.WaitUntil(() => tags.Any(tag => tag.Node.Get<OpacityGroup>().Alpha > 0f), "the names");
        Vector2[] first = [.. tags.Select(tag => tag.Position)];
        player.Wait(2f);
        Assert.All(tags.Zip(first), pair => Assert.InRange(Vector2.Distance(pair.First.Position, pair.Second), 0f, 80f));
    }

    [Fact]
    public void Tapping_through_the_reveal_pays_once()
    {
        var player = ScriptedPlayer.Boot("--screen CustomMode --save mid --open-held");
        int before = StoryEconomy.Cash, landings = 0;
        // Counts the coin sound, which must be heard once even though the reveal is hurried by two
        // taps, a Back and a refresh.
        UIAudio.Played += cue => landings += cue == UICue.CoinLand ? 1 : 0;
        FinishSoon(player.Tap("START"), seconds: 8f);
        PostRaceScreenView results = player.View<PostRaceScreenView>();
        Assert.True(results.Revealing);

        player.TapAnywhere().Back().TapAnywhere();
        results.RefreshAfterEvaluation();
        // The sum shown is the race's cash plus the bonus worked out from its pay.
        int paid = StoryRaceContext.LastCashAwarded + ClubEconomy.PostRaceAdBonus(StoryRaceContext.LastPay.Total);
        player.Wait(1f).CheckScreen();
        Assert.Equal((false, 1), (results.Revealing, landings));
        Assert.True(player.Sees($"+{paid:N0}"));
        int after = StoryEconomy.Cash;
        // Mission and hot cash may come on top of what the page shows, so the gain is held to a
        // range. Paying twice would overshoot it unless those extras were as large as the pay.
        Assert.InRange(after - before, paid, paid + StoryRaceContext.LastMissionCash + StoryRaceContext.LastHotCash);

        // The wallet counts what the coins bring once they have come.
        string purse = $"{after - paid:N0}";
        // With a pay of 1,000 and 5,000 now owned, the wallet would still read 4,000. The money is
        // already in StoryEconomy.Cash; what lags is the display.
        Assert.True(player.Sees(purse));
        // The place is looked up once, so both taps land on the same spot, as an impatient double
        // tap would. The old sum still stands after 0.4 seconds and is gone after 1.2.
        Vector2 button = player.Locate("CONTINUE");
        player.TapAt(button).TapAt(button).Wait(0.4f);
        Assert.True(player.Sees(purse));
        player.Wait(0.8f);
        Assert.False(player.Sees(purse));
        GoOn(player, MenuNavigator.CustomMode);
        // The coins' flight is for show: the cash must be the same as before CONTINUE was tapped.
        Assert.Equal(after, StoryEconomy.Cash);
    }

    [Fact]
    public void Whoever_taps_the_wallet_as_the_coins_fly_into_it_reads_before_the_results_go()
    {
        var player = ScriptedPlayer.Boot("--screen CustomMode --save mid --open-held");
        // The wallet is tapped 0.2 seconds after CONTINUE, when the coins are still on their way.
        // The popup it opens has to hold up the departure for the whole 3 seconds, and closing it
        // lets the results go.
        FinishSoon(player.Tap("START"), seconds: 8f).TapAnywhere().Wait(1f).TapNow("CONTINUE").Wait(0.2f).TapNow("Wallet").Wait(3f);
        Assert.Equal((true, MenuNavigator.PostRace, false), (player.Popups.IsOpen, player.CurrentScreen, player.Navigator.IsBusy));
        player.Back().WaitUntil(() => player.CurrentScreen != MenuNavigator.PostRace, "the results to be left");
    }

    [Fact]
    public void Back_from_a_picker_undoes_its_choices()
    {
        var player = ScriptedPlayer.Boot("--screen CustomMode --save late --open-held");
        // The choices come back as a boxed tuple, which Assert.Equal compares member by member.
        // The race mode is not among them, so the SPRINT chosen below does not count as a change.
        static object Choices() => (SelectionState.SelectedTrack, SelectionState.SelectedStage, SelectionState.SelectedCar,
            CustomRaceSetup.FullLoop, CustomRaceSetup.Reversed, CustomRaceSetup.Conditions, CustomRaceSetup.ActivePick);
        object before = Choices();

        player.Tap("courseButton").Tap("DADORURI").Tap("REVERSE").Tap("SUNSET").Tap("rainChip");
        // No stage was tapped after the new track, which leaves the full loop chosen.
        Assert.True(CustomRaceSetup.FullLoop);
        Assert.Null(CustomRaceSetup.BuildConfig(SelectionState.SelectedTrack).TrackStageId);    // it begins at the track's own line
        player.Back().Tap("modeButton").Tap("SPRINT").Tap("rivalCar").WaitForText("THEIR CAR").Back();
        Assert.Equal(before, Choices());
    }

    [Fact]
    public void A_plain_race_goes_from_car_to_track_to_the_start_and_locked_passes_refuse()
    {
        var player = ScriptedPlayer.Boot("--screen CarSelect --save prologue-done --open-held");
        // Set before the track screen opens, so that the refused tap on DADORURI has a known
        // selection to leave unchanged.
        SelectionState.SelectedTrack = ContentRegistry.GetTrackById(TrackUnlocks.DefaultTrackId);
        player.Tap("DONE").WaitFor<TrackSelectionScreenView>().Tap("DADORURI").Drag("dragSurface", new Vector2(200f, 0f)).CheckScreen();
        Assert.Equal(TrackUnlocks.DefaultTrackId, SelectionState.SelectedTrack.Id);
        player.Tap("DONE").WaitFor<PreRaceScreenView>().CheckScreen();
        Assert.True(player.Sees("Race against the clock"));
    }

    [Fact]
    public void Records_open_on_a_pass_that_this_career_has()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save prologue-done");
        // The remembered track is one this career lacks. DONE must still lead on to the records,
        // so the screen has to open on another pass.
        Preferences.SetString("records_selected_track_v1", "Akebi");    // raced in another career
        player.Navigator.OpenRecordsTrackSelect();
        player.WaitFor<TrackSelectionScreenView>().Tap("DONE").WaitFor<RecordsModeSelectionScreenView>();

        // The board fades out before the ground on which the passes then come.
        player.Press(Key.Escape).WaitUntil(() => MenuAreaManager.Instance.ActiveArea is TrackSelectionArea, "the stage");
        Camera stage = MenuAreaManager.Instance.ActiveArea.AreaCamera;
        // The stage's colour is noted before the cover comes up. The cover has to reach full
        // strength, then clear again, with the camera's background as it was.
        Color ground = stage.background;
        Assert.False(player.Navigator.CurrentView.Visible);
        Image cover = player.Navigator.Host.Node.FindDescendant("StageShade").Get<Image>();
        player.WaitUntil(() => cover.Alpha == 1f, "the pages' ground over the stage").Settle();
        Assert.Equal((ground, 0f), (stage.background, cover.Alpha));
    }

    [Fact]
    public void A_lost_map_event_is_retried_as_a_new_attempt_and_left_for_the_map()
    {
        var player = ScriptedPlayer.Boot("--screen PreRace --save mid --event s1.sprint.race1").CheckScreen();
        RaceConfig first = StoryRaceContext.Active;
        Assert.True(player.Sees($"+{RaceCycle.TypicalWin(first):N0}"));
        player.Tap("START").Drive(2f);
        // Ending on the time limit, and not at the finish line as FinishSoon does, makes this run
        // a loss, so RETRY is the primary action.
        FinishLineTrigger.Instance.FinishEarly(RaceEndCause.TimeLimitExpired);
        player.WaitFor<PostRaceScreenView>().TapAnywhere().CheckScreen();
        Assert.Equal(ResultAction.Retry, player.View<PostRaceScreenView>().Result.Primary);

        bool rolledIn = false;
        // The wait ends at whichever comes first, the intro or the countdown, and the flag
        // remembers whether it was the intro. A retry must go straight to the countdown.
        player.Tap("RETRY").WaitUntil(() => (rolledIn |= GameManager.Instance.IntroCinematicActive) | GameManager.Instance.CountdownActive, "the countdown");
        Assert.False(rolledIn);
        player.Drive(1f);
        // A retry needs a config of its own: the same event, but another object, with the last
        // outcome set back to None.
        Assert.NotSame(first, StoryRaceContext.Active);
        Assert.Equal((first.MapEventId, RaceOutcome.None), (StoryRaceContext.Active.MapEventId, StoryRaceContext.LastOutcome));
        Leave(FinishSoon(player), MenuNavigator.VuviriCityMap);
    }

    [Fact]
    public void A_ghost_that_is_home_first_leaves_the_player_a_distance_behind_and_no_time()
    {
        var player = ScriptedPlayer.Boot($"--screen PreRace --save mid --event {MapCareerEvents.RaceYourselfId}");
        // The active config is changed in place, before START, so that the race runs with a ghost
        // and a target of 4 seconds that the player cannot meet.
        RaceConfig race = StoryRaceContext.Active;
        (race.UsesGhost, race.GhostStartDelay, race.TargetTime) = (true, 0.75f, 4f);
        float left = 0f;
        // The distance is read as the run ends, to be compared with what the page prints later.
        FinishLineTrigger.RunFinished += () => left = FinishLineTrigger.Instance.RemainingDistance;
        player.Tap("START").Drive().WaitFor<PostRaceScreenView>().TapAnywhere().CheckScreen();

        Assert.True(left > 100f && player.Sees("GHOST WAS FASTER") && player.Sees($"{left:N0} M BEHIND"));
        // With the ghost flag off, rebuilding the same result must tell it as a plain loss to the
        // clock, with the same distance now called LEFT.
        race.UsesGhost = false;
        player.View<PostRaceScreenView>().RefreshAfterEvaluation();
        Assert.True(player.Sees("OUT OF TIME") && player.Sees($"{left:N0} M LEFT"));
    }

    [Fact]
    public void A_road_from_the_command_line_leads_to_the_next_one_and_binds_no_later_race_to_its_hour()
    {
        var player = ScriptedPlayer.Boot("--screen RacingHud --drive vuzezad-s1 --time night --save new");
        FinishSoon(player).TapAnywhere().CheckScreen();
        Assert.True(player.Sees("FINISHED") && player.Sees("RETRY"));
        player.Tap("NEXT ROAD").Drive(1f);
        Assert.Equal("vuzezad-s2", StoryRaceContext.Active.TrackStageId);

        // Leaving for the splash screen must also drop the night hour given on the command line,
        // or later races would inherit it.
        FinishSoon(player).TapAnywhere().Back().WaitFor(MenuNavigator.Splash);
        Assert.Null(StoryRaceContext.DebugConditions);
    }

    [Fact]
    public void The_first_run_of_the_story_goes_on_after_its_results()
    {
        ScriptedPlayer player = new MapVisit(new Arguments()).Before(PrologueProgress.FirstRunMissionId).Open().Player;
        Assert.True(StoryMissionFlow.LaunchMapRace(PrologueProgress.FirstRunMissionId));
        TapOnUntil(player, () => GameManager.Instance.CurrentState == GameState.Racing).Drive();
        TapOnUntil(player, () => player.Sees("FIRST RUN COMPLETE")).Settle().TapAnywhere().CheckScreen();
        // The story's first run can only be gone on from, so no retry may be offered.
        Assert.False(player.Sees("RETRY"));
        player.Tap("CONTINUE").WaitUntil(() => !StoryMissionFlow.IsAwaiting(MissionStageType.Race), "the story to go on");
        TapOnUntil(player, () => player.CurrentScreen != MenuNavigator.PostRace);
    }

    // Through conversations and scenes.
    static ScriptedPlayer TapOnUntil(ScriptedPlayer player, Func<bool> reached)
    {
        // The goal is checked before each press, so nothing is pressed if it is already reached.
        // The limit is 200 presses, about 100 seconds of play, after which the wait below has one
        // second left to see the goal.
        for (int taps = 0; taps < 200 && !reached(); taps++) player.Press(Key.Enter).Wait(0.5f);
        return player.WaitUntil(reached, "the talk to end", seconds: 1f);
    }

    /// <summary>
    /// Needs a race that is starting or under way, since it drives first and then uses the
    /// trigger's Instance. It returns as soon as the results are up, with their reveal possibly
    /// still running.
    /// </summary>
    static ScriptedPlayer FinishSoon(ScriptedPlayer player, float seconds = 2f)
    {
        player.Drive(seconds);
        FinishLineTrigger.Instance.FinishEarly(RaceEndCause.FinishLine);
        return player.WaitFor<PostRaceScreenView>();
    }

    /// <summary>
    /// The tap ends the reveal, as CONTINUE cannot be used before that. A test that has already
    /// tapped CONTINUE calls GoOn itself.
    /// </summary>
    static void Leave(ScriptedPlayer player, Type origin) => GoOn(player.TapAnywhere().Tap("CONTINUE"), origin);

    // The tune-up offer and the day's missions may come in between.
    static void GoOn(ScriptedPlayer player, Type origin)
    {
        TapOnUntil(player, () => player.CurrentScreen != MenuNavigator.PostRace).Settle();
        // The daily missions are passed with Enter and other screens with Escape. Sixteen stops
        // bound the loop, so a screen that will not close ends in the wait for the origin instead
        // of an endless run.
        for (int stops = 0; stops < 16 && player.CurrentScreen != origin; stops++)
            player.Press(player.CurrentScreen == MenuNavigator.DailyMissionsScreen ? Key.Enter : Key.Escape).Settle().Wait(2f);
        player.WaitFor(origin);
    }
}
