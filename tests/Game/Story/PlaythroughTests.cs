/*
 * Plays the season on the real screens, with a Playthrough that opens the game at a chosen step
 * and a Newcomer who taps, listens and drives in it. Tests start an event with StartPin or
 * PlayNextStep, wait with CarryOn until a condition holds, and then look at the story state, the
 * results screen and Met, the list of what the newcomer came across. Newcomer.Moving is raised as
 * play goes on; tests hook into it to close the game or to change how the hands drive. Conditions
 * are lambdas that read the current instances at each check, so they still work after a restart.
 */
using Vantor.Audio;
using Vantor.Race;
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.UI.Framework;
using Vantor.UI.Race;
using Vantor.Vehicle;
using static Vantor.Race.DriftBattlePrototypeController;

namespace Vantor.Tests.Story;

/// <summary>The season through the real screens and races.</summary>
public sealed class PlaythroughTests : SceneTest
{
    /// <summary>
    /// MenuNavigator.Instance must exist; it is read afresh at each use and not kept across a
    /// restart.
    /// </summary>
    static bool OnResults => MenuNavigator.Instance.CurrentScreen == MenuNavigator.PostRace;

    [Fact]
    public void A_new_player_plays_the_whole_season_and_may_close_the_game_on_the_way()
    {
        using var season = new Playthrough();
        // The moments stand in the order in which the season reaches them, because only the head
        // of the queue is tested. One that never comes blocks those behind it, and the check for
        // an empty queue at the end fails.
        Queue<Func<bool>> closings = new(
        [
            () => Hears("intro.delivered"),
            () => Hears("intro.bought"),
            () => OnResults,
            () => Hears("intro.service"),
            () => Hears("intro.ready"),
            () => PartsRunDirector.Instance is { Phase: PartsRunPhase.ReturnDrive },
            () => OnResults && PrologueProgress.Complete,
            () => ContextualTutorialService.IsCompleted("first_paint"),
            () => DriftBattlePrototypeController.Instance is { IsMatch: true, PlayerStretchWins: 1, MatchOver: false },
            () => Newcomer.IsRacing && StoryRaceContext.Active is { MapEventId: "s1.rival.ren_battle" } && FinishLineTrigger.Instance.RunElapsed > 10f,
        ]);
        season.Newcomer.Moving += () =>
        {
            // On an empty queue TryPeek returns false and the condition is not called.
            if (!closings.TryPeek(out var due) || !due()) return;
            // Taken off before the restart, so that if play goes on inside Restart, the same
            // closing cannot fall due again.
            closings.Dequeue();
            season.Restart();
        };

        // PlayOn stops with the named event still to be played, so the amounts below are those the
        // player brings to it.
        season.Enter().PlayOn(upTo: MapCareerEvents.CollectId);
        Assert.Equal((1870, 0), (StoryEconomy.Cash, WorkshopPoints.Balance));
        season.PlayOn(upTo: MapCareerEvents.LowerTurnoutId);
        Assert.Equal((100, 10, 300), (StoryEconomy.Xp, ClubEconomy.Gold, WorkshopPoints.Balance));
        season.PlayOn();

        Assert.Empty(closings);
        // A null step means that nothing is left to play.
        Assert.Equal((null, true, true), (season.NextStep, MapCareerEvents.StoryComplete && SideWork.PostSeason, MapCareerEvents.HasFirstRunGhost));
        Assert.True(season.Newcomer.Player.Sees("COMPLETED"));

        // No scene is played twice, but for those before a race in which the game was closed.
        string[] closed = [MapCareerEvents.CollectId, "s1.cup.drift_sf", "s1.rival.ren_battle"];
        // The filter works on prefixes, so an event listed in closed takes out all its scenes,
        // those after the race too. What remains must hold no name twice.
        Assert.Distinct(season.Newcomer.Met.Where(name => name.StartsWith("s1.") && !closed.Any(name.StartsWith)));
    }

    [Theory, InlineData(InputDevice.Keys), InlineData(InputDevice.Gamepad)]
    public void The_opening_needs_no_pointer(InputDevice device)
    {
        using var season = new Playthrough(device: device);
        // Set once and never cleared, because a sound behind a wipe may come at any time in the
        // long run and is looked at only at the end.
        bool heardBehindAWipe = false;
        void Hear(AudioSource source, AudioClip clip) =>
            heardBehindAWipe |= (clip.Name == "DialogueOpen" || clip.Name.StartsWith("sting-")) && MenuNavigator.Instance.Host.AnyCoverShown;
        AudioSystem.Started += Hear;
        season.Enter().PlayOn(upTo: MapCareerEvents.LowerTurnoutId);
        // Taken off before the assertions, so that a failing one does not leave the handler on the
        // event.
        AudioSystem.Started -= Hear;
        Assert.Equal((MapCareerEvents.LowerTurnoutId, device), (season.NextStep, Input.LastDevice));
        Assert.False(heardBehindAWipe);
    }

    [Fact]
    public void The_garage_on_the_map_is_heard_as_its_lock_opens_and_not_as_the_talk_about_it_begins()
    {
        using var season = new Playthrough("garage revealed");
        Dictionary<UICue, float> heardAt = [];
        // TryAdd keeps the first time of each cue; later repeats do not move it.
        void Hear(UICue cue) => heardAt.TryAdd(cue, Time.UnscaledNow);
        UIAudio.Played += Hear;
        season.Enter().PlayNextStep();
        UIAudio.Played -= Hear;
        // The talk must come after the reveal: a reveal at 10 s and a talk at 11 s give 1, while
        // the reverse order gives a negative number and fails. A cue that was never played fails
        // too, as the lookup throws.
        Assert.InRange(heardAt[UICue.DialogueOpen] - heardAt[UICue.RewardReveal], 0.5f, 2f);
    }

    [Theory]
    [InlineData("s1.sprint.race1", "s1.sprint.race1.before s1.sprint.race1.loss")]
    [InlineData(MapCareerEvents.LowerTurnoutId, "s1.kit.lower_turnout.meet s1.kit.turnout_chase.start s1.kit.turnout_chase.loss")]
    public void A_lost_race_is_retried_without_a_scene_and_left_with_one(string id, string heard)
    {
        using var season = new Playthrough(id).Enter();
        Newcomer driver = season.Newcomer;
        // With 1 the hands lose the race; with null, as other tests set it later, they drive to
        // win.
        driver.Hands.Blunder = 1f;

        season.StartPin(id);
        // Met keeps "results" from the first loss, so together with the racing state this can hold
        // only once the retry is under way.
        driver.CarryOn(() => driver.Met.Contains("results") && GameManager.Instance.CurrentState == GameState.Racing, "the second try");
        driver.CarryOn(() => OnResults, "the second loss").Read("loss").Hands.Confirm();
        driver.Player.Tap("CONTINUE");
        driver.CarryOnTo(MenuNavigator.VuviriCityMap);

        // Compares the whole list in order: the scene before the race is not told again at the
        // retry, and the one about the loss comes once, when the results are left. The event's own
        // id comes first.
        Assert.Equal($"{id} {heard}", string.Join(' ', driver.Met.Where(name => name.StartsWith("s1."))));
        // No reason to block it means that the lost event can be started again.
        Assert.Null(MapCareerEvents.BlockReason(MapCareerEvents.Find(id)));
    }

    [Theory]
    [InlineData(MapCareerEvents.CollectId)]
    [InlineData(MapCareerEvents.LowerTurnoutId)]
    [InlineData(MapCareerEvents.DriftPracticeId)]
    [InlineData("s1.cup.drift_qf")]
    [InlineData("s1.rival.ren_battle")]
    public void Whatever_was_lost_once_can_still_be_won(string id)
    {
        using var season = new Playthrough(id).Enter();
        // The hands fail until the first loss is seen, then the handler below lets them drive
        // properly for the rest of the step.
        Hands hands = season.Newcomer.Hands;
        (hands.Blunder, bool lost) = (1f, false);
        season.Newcomer.Moving += () =>
        {
            // A drift event can fail without reaching the results, by an invalid attempt or at the
            // verdict. Without a drift controller neither pattern matches, and only the results
            // screen counts.
            bool over = OnResults || DriftBattlePrototypeController.Instance is { AttemptInvalid: true } or { Phase: BattlePhase.Verdict };
            if (lost || !over) return;
            (hands.Blunder, lost) = (null, true);
        };

        season.PlayNextStep();

        // Without this the test would also pass if the first try had been won.
        Assert.True(lost);
    }

    /// <summary>He rubs along the walls, which break every box and take every point.</summary>
    [Theory, InlineData(MapCareerEvents.PartsRunId), InlineData(MapCareerEvents.DriftPracticeId), InlineData("s1.cup.drift_qf")]
    public void Whoever_never_steers_is_not_stuck_for_ever(string id)
    {
        using var season = new Playthrough(id).Enter();
        // Planted before the step begins, so that the event meets a driver who has already lost
        // nine times in a row.
        SaveCoordinator.Data.onboarding.eventAttempts.Add(new() { eventId = id, losses = 9, consecutiveLosses = 9 });
        // Zero is not the same as null: it keeps the hands from steering, whereas null leaves them
        // to drive as usual.
        season.Newcomer.Hands.Blunder = 0f;

        season.PlayNextStep();

        // Still nine, so the very next try got through and no further loss was written down.
        Assert.Equal(9, MapCareerEvents.FindRecord(id).losses);
    }

    [Theory, InlineData("s1.rival.ren_battle"), InlineData("s1.final.kaito_battle")]
    public void Between_the_last_word_and_the_race_the_song_fades_and_does_not_come_back(string id)
    {
        using var season = new Playthrough(id).Enter();
        season.StartPin(id);
        // The start of the talk has to be seen first; otherwise "not playing" would hold at once,
        // before a word was said.
        season.Newcomer.CarryOn(() => DialoguePlayer.IsPlaying, "the talk").CarryOn(() => !DialoguePlayer.IsPlaying, "its end");
        season.Newcomer.Player.Wait(1f);
        Assert.True(MenuNavigator.Instance.IsRaceLoading());
        Assert.Null(RadioController.Instance.CurrentSong);
        // No song is current any more, yet one voice is still above 0.02: it is fading and was not
        // cut off.
        Assert.Contains(RadioController.Instance.Node.FindAllInChildren<RadioVoiceGain>(), song => song.Current > 0.02f);
    }

    [Fact]
    public void After_the_talk_before_the_chase_the_car_gathers_speed_and_does_not_leap()
    {
        using var season = new Playthrough(MapCareerEvents.LowerTurnoutId).Enter();
        Newcomer driver = season.Newcomer;
        season.StartPin(MapCareerEvents.LowerTurnoutId);
        driver.CarryOn(() => driver.Met.Contains("s1.kit.turnout_chase.start"), "the talk");
        CarController_V2 car = GameManager.Instance.PlayerCar;
        (float speed, float leap, Vector3 place, float furthest) = (car.ActualSpeed, 0f, car.Node.Position, 0f);
        (float behind, float jolt) = (Behind(), 0f);
        Assert.Equal(0f, speed, 0.5f);
        // The condition doubles as a sampler. At each check it measures the change against the
        // last values and only then overwrites them; the other order would compare each value with
        // itself. Speeds of 0, 0.4 and 1.1 would give a leap of 0.7.
        driver.CarryOn(() =>
        {
            (leap, furthest) = (MathF.Max(leap, car.ActualSpeed - speed), MathF.Max(furthest, Vector3.Distance(place, car.Node.Position)));
            (speed, place) = (car.ActualSpeed, car.Node.Position);
            (jolt, behind) = (MathF.Max(jolt, MathF.Abs(Behind() - behind)), Behind());
            // Waiting for more than 17 makes sure that the whole pull-away is sampled and not just
            // its first moments.
            return Newcomer.IsRacing && speed > 17f;
        }, "the chase");
        // The lower bound proves that the car gathered speed at all. The jolt further down may be
        // zero, as a camera that keeps its distance is fine.
        Assert.InRange(leap, 0.01f, 2f);
        Assert.InRange(furthest, 0.01f, 2f);    // metres in a frame
        Assert.InRange(jolt, 0f, 0.2f);

        // Distance from the camera to the car; a sudden change from one check to the next is what
        // would be seen as a jolt.
        float Behind() => Vector3.Distance(Camera.Main.Node.Position, car.Node.Position);
    }

    [Fact]
    public void The_seasons_ending_is_heard_out_however_often_the_game_is_closed()
    {
        const string Last = "s1.final.kaito_battle";
        using var season = new Playthrough(Last).Enter();
        Newcomer driver = season.Newcomer;
        // The game is closed in the middle of the last two talks, one after the other.
        Queue<Func<bool>> closings = new([() => Hears(Last + ".count"), () => Hears(Last + ".snow")]);
        driver.Moving += () =>
        {
            if (!closings.TryPeek(out var due) || !due()) return;
            closings.Dequeue();
            season.Restart();
        };

        season.StartPin(Last);
        // The first wait ends only when both closings have happened; the second looks at the
        // newest entry of Met.
        driver.CarryOn(() => closings.Count == 0, "the second closing").CarryOn(() => driver.Met[^1] == Last + ".snow", "the last talk");
        driver.Player.WaitForText("COMPLETED");

        var heard = driver.Met.Where(name => name.StartsWith(Last + ".")).Select(name => name.Split('.')[^1]);
        // Only the last part of each name is compared. Closing the game during "count" and "snow"
        // must neither lose a scene nor list one twice.
        Assert.Equal(["vans", "grid", "win", "count", "snow"], heard);
        Assert.False(ClosingScenes.AreDue);
    }

    [Fact]
    public void The_results_unfold_after_the_scene_of_a_victory_whose_finish_was_hurried_on()
    {
        const string Last = "s1.final.kaito_battle";
        using var season = new Playthrough(Last).Enter();
        season.StartPin(Last);
        season.Newcomer.CarryOn(() => Newcomer.IsRacing, "the race").Player.Wait(1f);
        // Has to be set before FinishEarly, which ends the run on the next line.
        RaceEndReport.PlaytestWin = true;
        FinishLineTrigger.Instance.FinishEarly(RaceEndCause.BattleKnockoutWin);
        // Space is pressed 0.7 s after the finish, which hurries it on.
        season.Newcomer.Player.Wait(0.7f).Press(Key.Space);
        season.Newcomer.CarryOn(() => OnResults, "the results");
        // Looked at as soon as the results appear, while they should still be unfolding.
        Assert.True(Scenes.Find<PostRaceScreenView>().Revealing);
    }

    [Fact]
    public void Whoever_quits_a_match_that_is_won_hears_its_scene_on_the_map()
    {
        const string Match = "s1.cup.drift_qf";
        using var season = new Playthrough(Match).Enter();
        Newcomer driver = season.Newcomer;
        season.StartPin(Match);
        // The match is decided but its results are not open yet, which is the moment to quit.
        driver.CarryOn(() => DriftBattlePrototypeController.Instance is { MatchOver: true, MatchWon: true }, "the win");
        driver.Hands.LetGo();
        driver.Player.Press(Key.Escape).Settle();
        // A decided match can no longer be lost by leaving, so the warning must not be shown.
        Assert.False(driver.Player.Sees("counts as a loss"));
        driver.Player.Tap("QUIT");
        // The scene is owed when the map opens, and the wait ends when none is due any more.
        driver.CarryOnTo(MenuNavigator.VuviriCityMap).CarryOn(() => !ClosingScenes.AreDue, "the scene");
        Assert.Equal([Match + ".win"], driver.Met.Where(name => name.EndsWith(".win")));
    }

    [Fact]
    public void A_second_match_in_the_same_run_has_results_of_its_own()
    {
        const string Match = "s1.cup.drift_qf";
        using var season = new Playthrough(Match).Enter();
        Newcomer driver = season.Newcomer;
        driver.Hands.Blunder = 1f;
        season.StartPin(Match);
        foreach (string match in (string[])["first", "second"])
        {
            driver.CarryOn(() => OnResults, "the results of the " + match);
            // The name is put into the pair only so that a failure tells which of the two matches
            // it was.
            Assert.Equal((match, true), (match, Scenes.Find<PostRaceScreenView>().Revealing));
            driver.Player.Wait(2f).TapNow("RETRY MATCH").Wait(0.1f);
            Assert.True(OnResults);    // until the wipe hides them
            // Without this wait the next round would take the old results, still on screen, for
            // those of the new match.
            driver.CarryOn(() => !OnResults, "another match");
        }
        // Two matches are lost but the scene is told once.
        Assert.Single(driver.Met, Match + ".loss");
    }

    [Fact]
    public void Losing_to_Vurov_is_no_dead_end()
    {
        using var season = new Playthrough(PrologueProgress.VurovMissionId, starter: "Pacifico").Enter();
        Newcomer driver = season.Newcomer;
        driver.Hands.Blunder = 1f;
        season.StartPin(PrologueProgress.VurovMissionId);
        driver.CarryOn(() => OnResults, "the loss").Read("loss").Hands.Confirm();
        driver.Player.Tap("CONTINUE");
        // The loss has been read and left; from here the hands drive to win, and completing the
        // prologue shows that the mission stayed open.
        driver.Hands.Blunder = null;

        season.PlayNextStep();

        Assert.True(PrologueProgress.Complete);
    }

    [Fact]
    public void The_fifth_part_starts_nothing_once_the_garage_is_left()
    {
        using var season = new Playthrough("stage 1").Enter();
        season.StartPin(MapCareerEvents.Stage1CompleteId);
        ScriptedPlayer player = season.Newcomer.CarryOnTo(MenuNavigator.Garage).Player;
        // Goes back until the garage is left, but at most five times, so a screen that does not
        // give way cannot hang the test.
        for (int backs = 0; backs < 5 && player.CurrentScreen == MenuNavigator.Garage; backs++) player.Back().Wait(1f);

        // The parts are fitted only after the garage is left, so the event started there must
        // neither open a talk nor count as done.
        Shopper.BuildStage(1);

        Assert.False(DialoguePlayer.IsPlaying || MapCareerEvents.IsDone(MapCareerEvents.Stage1CompleteId));
    }

    /// <summary>
    /// False while no talk is playing, as null does not equal any id.
    /// </summary>
    static bool Hears(string id) => DialoguePlayer.Current?.Id == id;
}
