/*
 * Plays drift battles through their phases and checks the rules around them: who wins, which runs
 * count, what may be skipped and what the screen shows meanwhile. Open stores a TestBattle that
 * the other battle helpers rely on, so it comes first; two tests go through a scripted player
 * instead, and one checks the sections' data against the road. Until runs the loop in a driving
 * style until the battle reaches a phase, and the style steers the outcome: TakesZones is used to
 * win, Grips to lose. The taps and key presses go through the input system, so they also test what
 * lies in their way.
 */
using Vantor.AI;
using Vantor.App;
using Vantor.Race;
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.UI.Hud;
using Vantor.Vehicle;
using static Vantor.Race.DriftBattlePrototypeController;

namespace Vantor.Tests;

/// <summary>Whole drift battles on the real road, against the rival of the lesson.</summary>
public sealed class DriftBattleTests : SceneTest
{
    /// <summary>
    /// In the order of the match. Some tests pick a stretch by its index, so a new order changes
    /// what they drive.
    /// </summary>
    static readonly string[] Stretches = ["AkebiVine", "AkebiFang", "AkebiReed"];

    TestBattle test;

    DriftBattlePrototypeController Battle => test.Battle;

    [Fact]
    public void Clean_slides_win_a_match_early_and_grip_loses_it()
    {
        Open(wins: 2, Stretches);
        PlayMatch(TestBattle.Style.TakesZones);
        // Two wins decide the match at index 1, so the third stretch is never driven and its row
        // stays undecided.
        Assert.Equal((true, 2, 0, 1), (Battle.MatchWon, Battle.PlayerStretchWins, Battle.RivalStretchWins, Battle.StretchIndex));
        Assert.Equal((true, true, false), (Battle.GetStretchRow(0).PlayerWon, Battle.GetStretchRow(1).Decided, Battle.GetStretchRow(2).Decided));
        GameLoop.Advance();
        Assert.Equal((1, 1, 1), (PlayerStats.TotalStarted, PlayerStats.TotalFinished, PlayerStats.TotalWins));

        // The rival's runs stand, so the match begins again with the player's. What the last one paid is history.
        StoryRaceContext.LastAdBonusClaimed = true;
        Battle.RetryMatch();
        Assert.False(StoryRaceContext.LastAdBonusClaimed);
        Assert.Equal((BattlePhase.AttemptGrid, 0, 0), (Battle.Phase, Battle.StretchIndex, Battle.PlayerStretchWins));
        PlayMatch(TestBattle.Style.Grips);
        Assert.Equal((false, true), (Battle.MatchWon, Battle.MatchOver));
        GameLoop.Advance();
        Assert.Equal((2, 2, 1), (PlayerStats.TotalStarted, PlayerStats.TotalFinished, PlayerStats.TotalWins));
    }

    [Theory, InlineData("AkebiVine", 0), InlineData("AkebiReed", 1)]
    public void The_rival_comes_at_speed_and_his_ghost_slides_ahead_in_sight(string stretch, int stage)
    {
        Open(wins: 1, stretch);
        test.Drive.Car.ApplyUpgrades(CarUpgradePlan.For(SelectionState.SelectedCar).InstalledAt(stage));
        test.Until(battle => battle.Phase == BattlePhase.RivalRun, TestBattle.Style.Slides);
        Assert.InRange(Battle.WatchedRivalCar.ActualSpeed, 25f, 50f);
        // Leads are positive where the ghost is in front. On average it has to be 0 to 25 m ahead,
        // and at no moment more than 6 m behind or 40 m ahead, where the player would lose sight
        // of it.
        List<float> leads = test.GhostLeads(TestBattle.Style.Slides);
        Assert.InRange(leads.Average(), 0f, 25f);
        Assert.All(leads, lead => Assert.InRange(lead, -6f, 40f));
    }

    [Fact]
    public void A_rival_in_a_strong_car_does_not_slide_into_the_wall_as_he_sets_off()
    {
        Open("Tuva", wins: 1, ["DadoruriBrake"]);
        test.Drive.Car.ApplyUpgrades(CarUpgradePlan.For(SelectionState.SelectedCar).InstalledAt(2));
        test.Until(battle => battle.Phase == BattlePhase.RivalRun, TestBattle.Style.Slides);
        int hits = 0;
        // Subscribed only once the run has begun, so the count covers the first 2 seconds of it
        // and nothing from before.
        Battle.WatchedRivalCar.WallHit += (_, _) => hits++;
        GameLoop.AdvanceFor(2f);
        Assert.Equal(0, hits);
    }

    [Theory, InlineData("AkebiVine"), InlineData("VuzezadEsses")]
    public void While_the_rival_is_filmed_every_shot_lasts_and_shows_him(string stretch)
    {
        Open(wins: 1, stretch);
        test.Until(battle => battle.Phase == BattlePhase.RivalRun, TestBattle.Style.Slides);
        GameLoop.Advance();
        Node lens = test.Drive.ChaseCamera.Node;
        // The list opens with the moment at which watching starts, so that the first shot has a
        // beginning too: 4 entries are 3 cuts.
        List<float> cuts = [Time.Now], jerks = [];
        (float before, float hidden) = (0f, 0f);
        while (Battle.Phase is BattlePhase.RivalRun or BattlePhase.RivalLanding)
        {
            Vector3 place = lens.Position;
            GameLoop.Advance();
            float way = Vector3.Distance(place, lens.Position);
            // A move of more than 5 m in one frame is taken as a cut. For the next 0.1 s no jerk
            // is noted, because before still holds the length of the jump and would make the
            // following frame look like a jolt.
            if (way > 5f) cuts.Add(Time.Now);
            else if (Time.Now - cuts[^1] > 0.1f) jerks.Add(MathF.Abs(way - before));
            before = way;
            if (Battle.WatchedRivalCar is not { } car) break;
            Vector3 sight = car.Node.Position + Vector3.Up - lens.Position;
            // The ray ends 4 m short of the car, so that the car's own body isn't taken for
            // something in the way. What it does hit adds the frame's time to hidden.
            if (Physics.Raycast(lens.Position, sight.Normalized(), out _, sight.Length() - 4f, Layers.AllMask)) hidden += Time.Frame;
        }
        Assert.InRange(jerks.Max(), 0f, 0.08f);    // metres in a frame
        Assert.InRange(cuts.Count, 4, 12);
        // Pairs each cut with the next to get the length of a shot. The last one has no cut after
        // it and is left out.
        Assert.All(cuts.Zip(cuts.Skip(1), static (from, to) => to - from), static shot => Assert.InRange(shot, 0.95f, 10f));
        Assert.InRange(hidden, 0f, 0.2f);
    }

    [Fact]
    public void The_ghost_rolls_out_beyond_the_line_as_evenly_as_it_slid()
    {
        const float frame = 1f / 60f;
        Open(wins: 1, "VuzezadEsses");
        while (Battle.Phase != BattlePhase.Attempt) GameLoop.Advance(frame);
        // The driver gets his style only when the attempt begins; from here on the loop records
        // the ghost's way frame by frame.
        TestBattle.Style.Slides.Steer(test.Drive.Car.Node.GetOrAdd<SimpleDriver>());
        List<Vector3> way = [];
        for (; Battle.Phase == BattlePhase.Attempt; GameLoop.Advance(frame))
            if (Battle.TryGetRivalGhostPosition(out Vector3 ghost)) way.Add(ghost);
        // More than 5 seconds at 60 frames a second, so the maximum below rests on a whole run.
        Assert.True(way.Count > 300);
        // The second difference is how much the step changes from one frame to the next: places at
        // 0, 0.5 and 1.1 m give 0.1. A ghost that stopped dead from 30 m/s would give 0.5.
        Assert.InRange(Enumerable.Range(2, way.Count - 2).Max(i => (way[i] - 2f * way[i - 1] + way[i - 2]).Length()), 0f, 0.1f);
    }

    [Fact]
    public void A_slide_that_is_held_scores_more_than_one_that_wobbles()
    {
        Open(wins: 1, Stretches[2]);
        int wobbled = ScoreOf(TestBattle.Style.Wobbles);
        // The limits are scored in the same battle, one run after another: a wobbling slide must
        // earn at least as much as gripping and at least 100 points less than a clean slide.
        Assert.InRange(wobbled, ScoreOf(TestBattle.Style.Grips), ScoreOf(TestBattle.Style.Slides) - 100);
    }

    [Theory, InlineData("DadoruriBrake"), InlineData("DadoruriHorseshoe"), InlineData("DadoruriChicane")]
    public void Whoever_slides_through_the_zones_beats_the_cup_s_last_rival(string stretch)
    {
        Open("Tuva", wins: 1, [stretch]);
        test.Drive.Car.ApplyUpgrades(CarUpgradePlan.For(SelectionState.SelectedCar).InstalledAt(2));
        test.Until(battle => battle.Phase == BattlePhase.Verdict, TestBattle.Style.TakesZones);
        // The margin has two sides: at least 8 % more than the rival, so that the win doesn't hang
        // on chance, and at most double, so that he remains a rival.
        Assert.InRange(Battle.PlayerTotal, 1.08f * Battle.RivalTotal, 2f * Battle.RivalTotal);
    }

    [Fact]
    public void A_stretch_driven_again_no_longer_counts_and_the_rival_can_be_watched_once_more()
    {
        Open(wins: 1, Stretches[1]);
        Until(BattlePhase.AttemptLanding);
        // After 0.6 s the landing can be tapped away, so if it outlasts the next taps, that is
        // because they belong to the pause.
        GameLoop.AdvanceFor(0.6f);
        TapInPause();
        Assert.Equal(BattlePhase.AttemptLanding, Battle.Phase);
        Until(BattlePhase.Verdict);
        int target = Battle.RivalTotal;
        Assert.True(Battle.MatchOver && Battle.PlayerTotal > target);

        Battle.RetryMatch();
        Until(BattlePhase.Attempt);
        // Asked for during the player's own attempt, so the battle has to go back to the rival's
        // run, which can now be skipped because it has been seen.
        Battle.OnWatchPressed();
        Assert.True(Battle.WatchingRival && Battle.CanSkipRivalRun);
        test.Until(battle => battle.Phase == BattlePhase.RivalRun, TestBattle.Style.Slides);
        GameLoop.Advance();
        Assert.True(RacingHudScreenView.Current.AsksPlayer);    // so that keys reach SKIP too
        Battle.SkipRivalRun();
        // Breaking off the second showing leaves the rival's score at what the first one gave.
        Assert.Equal((BattlePhase.AttemptGrid, target), (Battle.Phase, Battle.RivalTotal));

        // A countdown that is broken off is no start.
        test.Until(_ => GameManager.Instance.CountdownActive, TestBattle.Style.Slides);
        Battle.RestartStretch();
        GameLoop.Advance();
        var countdown = RacingHudScreenView.Current.Node.FindInChildren<CountdownLabel>();
        Assert.False(countdown.IsShowing);
    }

    [Fact]
    public void Whoever_grips_through_a_stretch_reads_on_its_card_how_to_slide()
    {
        Open(wins: 2, Stretches);
        test.Until(battle => battle.Phase == BattlePhase.Verdict, TestBattle.Style.Grips);
        GameLoop.AdvanceFor(0.5f);
        Assert.Contains("PUSH UP AND TURN", RacingHudScreenView.Current.Node.FindDescendant("stretchFacts").Get<Text>().Value);
    }

    [Fact]
    public void Escape_leads_from_a_stretch_s_card_to_the_way_out_and_back()
    {
        Open(wins: 2, Stretches);
        Until(BattlePhase.Verdict);
        DriftBattleHud hud = RacingHudScreenView.Current.DriftBattle;
        Conversation.Press(Key.Escape);
        Assert.True(hud.IsPaused);
        Conversation.Press(Key.Escape);
        // The second Escape closes only the pause; the stretch's card must still stand beneath it.
        Assert.Equal((false, true), (hud.IsPaused, hud.StretchCardShown));
        Input.SendButton(PadButton.Start, down: true);
        GameLoop.Advance();
        Assert.True(hud.IsPaused);
    }

    [Fact]
    public void Whoever_has_seen_the_rival_s_run_need_not_watch_him_roll_out()
    {
        Open(wins: 1, Stretches[1]);
        Until(BattlePhase.RivalLanding);
        Conversation.Press(Key.Enter);    // one that was meant for the run
        Assert.Equal(BattlePhase.RivalLanding, Battle.Phase);
        // The key pressed as the landing began was ignored. After this wait one is accepted, so
        // the taps in the pause are the only thing tested before the last Enter.
        GameLoop.AdvanceFor(0.6f);
        TapInPause();
        Assert.Equal(BattlePhase.RivalLanding, Battle.Phase);
        Conversation.Press(Key.Enter);
        // The score has to be complete although the roll-out was cut short.
        Assert.Equal((BattlePhase.AttemptGrid, true), (Battle.Phase, Battle.RivalTotal > 0));
    }

    [Fact]
    public void A_double_tap_that_ends_the_landing_drives_no_won_stretch_again()
    {
        Open(wins: 2, Stretches);
        Until(BattlePhase.AttemptLanding);
        GameLoop.AdvanceFor(0.6f);
        DriftBattleHud hud = RacingHudScreenView.Current.DriftBattle;
        // The card isn't up yet when the taps begin: the first ends the landing, and the second
        // falls where the retry button has just appeared. If that button took it, the won stretch
        // would be lost.
        DoubleTap(hud.Node.FindDescendant("stretchRetryButton"));
        Assert.Equal((BattlePhase.Verdict, true, 1), (Battle.Phase, hud.StretchCardShown, Battle.PlayerStretchWins));
    }

    [Fact]
    public void A_stretch_restarted_from_the_pause_begins_without_the_last_run_s_points()
    {
        Open(wins: 2, Stretches);
        Until(BattlePhase.AttemptLanding);
        GameLoop.AdvanceFor(0.3f);
        DriftBattleHud hud = RacingHudScreenView.Current.DriftBattle;
        Node call = hud.Node.FindDescendant("watchRoot");
        // Shows that the last run did bring the call up, so that its absence at the end means
        // something.
        Assert.True(call.Active);
        hud.OpenPause();
        DoubleTap(hud.Node.FindDescendant("pauseRestartButton"));
        test.Until(_ => GameManager.Instance.CountdownActive, TestBattle.Style.Slides, limit: 5f);
        GameLoop.Advance();
        Assert.False(call.Active);
    }

    [Theory, InlineData("stands"), InlineData("jumps"), InlineData("leaves the road")]
    public void A_run_that_cannot_count_is_driven_again(string player)
    {
        Open(wins: 1, Stretches[1]);
        // Waits for the judge as well as the phase, so that the mishap falls into the judged part
        // of the run.
        test.Until(battle => battle.Phase == BattlePhase.Attempt && battle.PlayerJudge.Active, TestBattle.Style.Slides);
        var car = test.Drive.Car;
        // Three ways to spoil a run: standing still, jumping 30 m ahead, and being set 9 m to the
        // side of the road's middle.
        if (player == "stands") car.SetFrozen(true);
        else if (player == "jumps") car.TeleportToDistance(car.RoadDistance + 30f, 20f);
        else car.TeleportToDistance(car.RoadDistance + 5f, 0f, 9f);

        test.Until(battle => battle.Phase == BattlePhase.Retrying, TestBattle.Style.Slides);
        Assert.True(Battle.AttemptInvalid && !Battle.StretchDecided);
        // The repeat starts by itself, without a call for it, and driven properly it decides the
        // stretch.
        Until(BattlePhase.Verdict);
        Assert.True(Battle.MatchOver);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void A_match_goes_on_without_its_rival(bool gone)
    {
        Open(wins: 1, Stretches[1]);
        test.Until(battle => battle.Phase == BattlePhase.RivalRun && battle.RivalTargetJudge.Active, TestBattle.Style.Slides);
        if (gone) Battle.WatchedRivalCar.Node.Destroy();
        for (int tries = 0; Battle.WatchingRival; tries++)
        {
            // Turns a wait that would never end into a failed test.
            Assert.InRange(tries, 0, 20_000);
            // Frozen only while his run lasts and let go in the other phases, so that he is stuck
            // in each run he tries. A car that is gone is passed over by the null check.
            Battle.WatchedRivalCar?.SetFrozen(Battle.Phase == BattlePhase.RivalRun);
            GameLoop.Advance(TestBattle.FrameSeconds);
        }
        Until(BattlePhase.Verdict);
        Assert.True(Battle.MatchWon);
    }

    [Fact]
    public void A_battle_that_is_left_keeps_its_picture_until_the_road_is_cleared()
    {
        Open(wins: 1, Stretches[1]);
        test.Until(battle => battle.Phase == BattlePhase.RivalRun, TestBattle.Style.Slides);
        Battle.QuitMatch();
        // Once the match has been quit, a restart must do nothing, so the phase stays at Waiting.
        Battle.RestartStretch();
        GameLoop.Advance();
        Assert.Equal(BattlePhase.Waiting, Battle.Phase);
        // The shot that filmed the rival still holds the camera here. It is let go by AbandonRun,
        // so the view doesn't jump back while the road is still to be seen.
        Assert.NotNull(GameManager.GameplayCamera.ExternalShot);
        GameManager.Instance.AbandonRun();
        Assert.Null(GameManager.GameplayCamera.ExternalShot);
    }

    [Fact]
    public void The_instruments_stay_away_from_a_verdict_until_the_next_run_is_counted_in()
    {
        Open(0, "AkebiDeroduLesson");
        Until(BattlePhase.Verdict);
        GameLoop.AdvanceFor(1f);
        Node hud = RacingHudScreenView.Current.Node;
        DoubleTap(hud.FindDescendant("retryButton"));
        // The check sits inside the condition, so it is made each time the condition is asked and
        // not only at the end of the wait.
        test.Until(battle =>
        {
            Assert.Equal(0f, OpacityGroup.AlphaOf(hud.FindDescendant("instruments")));
            return GameManager.Instance.CountdownActive;
        }, TestBattle.Style.Grips, limit: 5f);
    }

    [Fact]
    public void No_instruments_stand_behind_the_talk_about_the_teachers_run()
    {
        ScriptedPlayer player = new MapVisit(new Arguments()).Before(MapCareerEvents.DriftPracticeId).Rest().Player;
        player.Tap(MapCareerEvents.DriftPracticeId).Wait(0.5f).Tap("START");
        new Newcomer(player).CarryOn(() => player.Sees("Turn in"), "the talk");
        Assert.Equal(0f, OpacityGroup.AlphaOf(player.Wait(0.5f).View<RacingHudScreenView>().Node.FindDescendant("instruments")));
    }

    [Fact]
    public void Whoever_has_read_that_the_lesson_is_won_taps_on_to_the_teachers_first_word()
    {
        ScriptedPlayer player = new MapVisit(new Arguments()).Before(MapCareerEvents.DriftPracticeId).Rest().Player;
        player.Tap(MapCareerEvents.DriftPracticeId).Wait(0.5f).Tap("START");
        // Instance comes from the static using of the battle's controller. While there is no
        // battle it can be null, and the pattern then simply doesn't match.
        new Newcomer(player).CarryOn(() => Instance is { Phase: BattlePhase.Verdict }, "the verdict");
        player.Wait(1f).TapAt((Vector2)Screen.Size / 2f).Wait(0.5f);
        Text line = Scenes.Find<DialogueUIController>()?.Node.FindDescendant("bodyLabel").Get<Text>();
        // Between 1 and 30 visible characters means that the teacher's first line has begun to
        // appear but has not run far. If no dialogue is open the count is 0, and the test fails.
        Assert.InRange(line?.VisibleCharacters ?? 0, 1, 30);
    }

    [Theory, InlineData("Vuzezad"), InlineData("Dadoruri"), InlineData("Akebi")]
    public void Every_stretch_still_lies_on_the_corners_that_it_names(string track)
    {
        DriftBattleSectionDefinition[] battles = Of("DriftBattle"), records = Of("DriftRecords");
        // The stage has to be open before the next line, as the corners are worked out from the
        // track that it loads. One stage serves for the whole track.
        GameStartup.Stages.Run(() => TestDrive.Open(DriveSetup.From(battles[0].stageId, new Arguments())));
        RaceTrackData road = RaceTrackData.Build(GameManager.Instance.Track, track);
        foreach (var battle in battles)
        {
            var corners = road.Corners.Skip(battle.firstCornerIndex).Take(battle.cornerCount).ToList();
            // The name stands on both sides only to show in a failure which battle is meant. Take
            // yields fewer corners when the indices run past the last one, so the count catches
            // that.
            Assert.Equal((battle.Name, battle.cornerCount), (battle.Name, corners.Count));
            // Judging has to begin within 60 m of the first corner's entry, before or after it.
            // The last corner may end up to 60 m beyond the judged part, but not before it starts.
            Assert.InRange(battle.judgedStart, corners[0].entryDistance - 60f, corners[0].entryDistance + 60f);
            Assert.InRange(corners[^1].exitDistance, battle.judgedStart, battle.judgedEnd + 60f);
        }
        Assert.Equal(4, records.Length);
        foreach (var section in battles.Concat(records))
        {
            float[] starts = [.. section.zones.Select(zone => zone.start)];
            // Order gives a sorted sequence and leaves the array alone, so they are equal only if
            // the zones already stand in road order.
            Assert.Equal(starts.Order(), starts);
            Assert.All(starts, start => Assert.InRange(start, section.judgedStart, section.judgedEnd));
        }

        DriftBattleSectionDefinition[] Of(string folder) =>
            [.. Assets.LoadAll<DriftBattleSectionDefinition>(folder).Where(section => section.trackId == track)];
    }

    static void TapInPause()
    {
        DriftBattleHud hud = RacingHudScreenView.Current.DriftBattle;
        // The first tap opens the pause; the second hits the same place with the menu up and must
        // not close it. The callers then check that neither reached the landing beneath.
        DoubleTap(hud.Node.FindDescendant("pauseButton"));
        Assert.True(hud.IsPaused);
        hud.ClosePause();
    }

    static void DoubleTap(Node target)
    {
        // Read once before the first press, so that all four events hit the same spot even if the
        // screen changes in between. Each gets a frame of its own, or the game couldn't react
        // between the taps.
        Vector2 place = target.Rect().ScreenRect.Center;
        foreach (PointerAction action in (PointerAction[])[PointerAction.Down, PointerAction.Up, PointerAction.Down, PointerAction.Up])
        {
            Input.SendPointer(new PointerInput(1, action, place));
            GameLoop.Advance();
        }
    }

    /// <summary>
    /// Drives stretch after stretch in one style until the match is over. It needs a battle of the
    /// three stretches, since the loop's bound fails a match that would go on past the last of
    /// them.
    /// </summary>
    void PlayMatch(TestBattle.Style style)
    {
        for (int stretch = 0; ; stretch++)
        {
            Assert.InRange(stretch, 0, Stretches.Length - 1);
            test.Until(battle => battle.Phase == BattlePhase.Verdict, style);
            Assert.True(Battle.StretchDecided);
            if (Battle.MatchOver) return;
            Battle.NextStretch();
        }
    }

    /// <summary>
    /// Gives the points of one run, even of one that didn't count and went to Retrying. After a
    /// verdict it starts the match again so that the next call finds an attempt ahead; from
    /// Retrying the battle gets there by itself. The points are read first, because the new match
    /// starts from nothing.
    /// </summary>
    int ScoreOf(TestBattle.Style style)
    {
        test.Until(battle => battle.Phase == BattlePhase.Attempt, style);
        test.Until(battle => battle.Phase is BattlePhase.Verdict or BattlePhase.Retrying, style);
        int points = Battle.PlayerPoints.Total;
        if (Battle.Phase == BattlePhase.Verdict) Battle.RetryMatch();
        return points;
    }

    /// <summary>
    /// Drives to win, so a verdict reached this way finds the player ahead.
    /// </summary>
    void Until(BattlePhase phase) => test.Until(battle => battle.Phase == phase, TestBattle.Style.TakesZones);

    void Open(int wins, params string[] sections) => Open("Derodu", wins, sections);

    /// <summary>
    /// The stage is taken from the first section alone, so the others have to lie on the same one,
    /// and at least one name must be given.
    /// </summary>
    void Open(string rival, int wins, string[] sections) => GameStartup.Stages.Run(() => test = TestBattle.Open(
        DriveSetup.From(TestBattle.Section(sections[0]).stageId, new Arguments()), Assets.Load<BotDriverDefinition>("BotDrivers/" + rival), wins,
        [.. sections.Select(TestBattle.Section)]));
}
