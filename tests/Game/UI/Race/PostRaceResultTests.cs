/*
 * Checks what the results page says after a race, without opening the page: verdict, times, gaps,
 * advice and the actions offered. Some tests fill the static StoryRaceContext or VersusContext and
 * then call PostRaceResult.Build, which reads them, so the context must be complete before the
 * call. Others make a bare PostRaceResult and call one of its steps directly, with the tone or
 * verdict that the step depends on set beforehand. Two tests of the clock call the view's
 * formatters instead.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Race;
using Vantor.Vehicle;

namespace Vantor.Tests;

public sealed class PostRaceResultTests : SceneTest
{
    /// <summary>
    /// The contexts are static and outlive a test. xUnit makes a new instance for each case, so
    /// clearing here keeps one case's race out of the next.
    /// </summary>
    public PostRaceResultTests()
    {
        StoryRaceContext.Clear();
        VersusContext.Clear();
    }

    /// <summary>
    /// Rounding comes before the split into minutes: 59.9999 becomes 60.000 and carries to 1:00.000
    /// instead of reading 0:60.000. Negative times read as zero. At 6000 seconds the plain form
    /// grows to 100 minutes, while the hero form stops at 99:59.999.
    /// </summary>
    [Theory]
    [InlineData(65.4321f, "1:05.432", "1:05<size=63%>.432</size>")]
    [InlineData(59.9999f, "1:00.000", "1:00<size=63%>.000</size>")]
    [InlineData(82.5345f, "1:22.534", "1:22<size=63%>.534</size>")]    // as the boards round it
    [InlineData(-3f, "0:00.000", "0:00<size=63%>.000</size>")]
    [InlineData(6000f, "100:00.000", "99:59<size=63%>.999</size>")]
    public void Times_are_written_to_the_millisecond(float seconds, string plain, string hero) =>
        Assert.Equal((plain, hero), (PostRaceScreenView.FormatTime(seconds), PostRaceScreenView.FormatHeroTime(seconds)));

    /// <summary>
    /// The condition is rounded up to a whole percent, so 0.864 reads 87% and not 86%, and the -1
    /// of the wreck reads 0%. Of the two losses, the one flagged as damage gets the driving advice
    /// and the hot tone.
    /// </summary>
    [Theory]
    [InlineData(RaceOutcome.Win, false, 0.864f, "DELIVERED", "87%", DeltaTone.Good, ResultAction.Continue)]
    [InlineData(RaceOutcome.Loss, false, 0.4f, "OUT OF TIME", "40%", DeltaTone.Bad, ResultAction.Retry)]
    [InlineData(RaceOutcome.Loss, true, -1f, "WRECKED", "0%", DeltaTone.Hot, ResultAction.Retry)]
    public void A_delivery_tells_the_state_of_the_car(
        RaceOutcome outcome, bool wrecked, float condition, string verdict, string delta, DeltaTone tone, ResultAction primary)
    {
        StoryRaceContext.Begin(new RaceConfig { Mode = StoryRaceMode.Delivery, DamageLimit = 1f });
        (StoryRaceContext.LastOutcome, StoryRaceContext.LastDamageFailed, StoryRaceContext.LastCondition01) = (outcome, wrecked, condition);
        var result = PostRaceResult.Build(60f);
        Assert.Equal((verdict, delta, tone, primary), (result.Verdict, result.Delta, result.DeltaTone, result.Primary));
        Assert.Equal(wrecked ? ["STEER EARLY, STEER SMALL"] : [], result.LossReasons);
    }

    [Fact]
    public void A_clock_that_ran_out_is_not_shown_as_the_players_time()
    {
        StoryRaceContext.Begin(new RaceConfig { Mode = StoryRaceMode.TimeTrial, TargetTime = 60f });
        StoryRaceContext.LastOutcome = RaceOutcome.Loss;
        RaceEndReport.Report(RaceEndCause.TimeLimitExpired);
        // The run stopped at 60.01, a moment past the limit of 60. The limit itself is the number
        // expected, under its own caption.
        var result = PostRaceResult.Build(60.01f);
        // The constructor does not clear this report, so it is cleared before the assertion, where
        // a failure would otherwise leave it set for later tests.
        RaceEndReport.Clear();
        Assert.Equal(("TIME LIMIT", 60f), (result.HeroCaption, result.HeroNumber));
    }

    [Fact]
    public void A_loss_that_brings_help_still_tells_the_gap()
    {
        // Help depends on the losses in a row saved under the event's id, so this id and the
        // config's MapEventId must match. The gap is 63 - 60 = 3 seconds.
        SaveCoordinator.Data.onboarding.eventAttempts.Add(new() { eventId = "pin", consecutiveLosses = 2 });
        StoryRaceContext.Begin(new RaceConfig { Mode = StoryRaceMode.TimeTrial, MapEventId = "pin", TargetTime = 60f });
        StoryRaceContext.LastOutcome = RaceOutcome.Loss;
        var result = PostRaceResult.Build(63f);
        Assert.Equal((3f, "HELP NEXT TIME"), (result.DeltaSeconds, result.Help));
    }

    [Theory, InlineData(1, ""), InlineData(2, "HELP NEXT TIME")]
    public void A_lost_chase_promises_the_help_that_it_brings(int losses, string help)
    {
        SaveCoordinator.Data.onboarding.eventAttempts.Add(new() { eventId = "pin", consecutiveLosses = losses });
        StoryRaceContext.Begin(new RaceConfig { Mode = StoryRaceMode.Chase, IsChase = true, MapEventId = "pin" });
        StoryRaceContext.LastOutcome = RaceOutcome.Loss;
        var result = PostRaceResult.Build(60f);
        Assert.Equal(("GOT AWAY", help), (result.Verdict, result.Help));
    }

    /// <summary>
    /// The number of losses needed depends on how the event was lost: a lost match or a lost car
    /// brings help at five and not at four, while running out of time has it at two.
    /// </summary>
    [Theory]
    [InlineData(true, "MATCH LOST", 4, "")]
    [InlineData(true, "MATCH LOST", 5, "HELP NEXT TIME")]
    [InlineData(false, "CAR LOST", 4, "")]
    [InlineData(false, "CAR LOST", 5, "HELP NEXT TIME")]
    [InlineData(false, "OUT OF TIME", 2, "HELP NEXT TIME")]
    public void Drift_battles_and_jobs_promise_help_once_a_loss_brings_it(bool drift, string verdict, int losses, string help)
    {
        SaveCoordinator.Data.onboarding.eventAttempts.Add(new() { eventId = "pin", consecutiveLosses = losses });
        var result = new PostRaceResult { Verdict = verdict, Tone = VerdictTone.Loss };
        result.NoteHelp(new() { MapEventId = "pin", IsDriftBattle = drift, IsPartsRunPrototype = !drift });
        Assert.Equal(help, result.Help);
    }

    /// <summary>
    /// The delta is the winner's time less the other's, so it is negative: 60 - 61.5 = -1.5. Times
    /// 0.004 apart count as a dead heat, which has no delta. NaN can be compared here because a
    /// tuple's Equals treats two NaNs as equal.
    /// </summary>
    [Theory]
    [InlineData(61.2f, 61.204f, "DEAD HEAT", 61.204f, float.NaN)]
    [InlineData(60f, 61.5f, "PLAYER 1 WINS", 60f, -1.5f)]
    [InlineData(62f, 61.5f, "PLAYER 2 WINS", 61.5f, -0.5f)]
    public void The_lower_time_wins_a_match_of_two(float first, float second, string verdict, float time, float delta)
    {
        // The order matters: the first report belongs to player 1 until StartPlayer2Run hands
        // over, and the second then belongs to player 2.
        VersusContext.Begin(null, null, null, default, reversed: false, fullLoop: false);
        VersusContext.ReportRunFinished(first);
        VersusContext.StartPlayer2Run();
        VersusContext.ReportRunFinished(second);
        var result = PostRaceResult.Build(second);
        VersusContext.Clear();
        Assert.Equal((verdict, time, delta, ResultAction.None), (result.Verdict, result.HeroNumber, result.DeltaSeconds, result.Secondary));
    }

    /// <summary>
    /// Places are 1.25 seconds apart. You in third are 2.5 behind the winner, and a winning You are
    /// 1.25 ahead of the second. The cast leaves You out and stops at four rivals, with gaps
    /// counted from the winner. Where nobody finished there are no times to compare, so places
    /// stand in for gaps.
    /// </summary>
    [Theory]
    [InlineData("You Ann Bo Cy Di Ed", true, -1.25f, null, "ANN +1.250, BO +2.500, CY +3.750, DI +5.000")]
    [InlineData("Ed Bo You Cy Di Ann", true, 2.5f, "ED", "ED 1ST, BO +1.250, CY +3.750, DI +5.000")]
    [InlineData("Di Ann You Bo Ed Cy", false, float.NaN, "DI", "DI 1ST, ANN 2ND, BO 4TH, ED 5TH")]
    public void A_field_shows_its_best_with_their_gaps_and_lights_the_winner(string order, bool finished, float delta, string lit, string cast)
    {
        ResultEntry[] results = [.. order.Split(' ').Select((name, i) => new ResultEntry(name, name == "You", finished, 60f + 1.25f * i))];
        Entrant[] rivals = [.. from name in "Ann Bo Cy Di Ed".Split(' ')
                               select new Entrant { Name = name, Car = Node.Dormant(name).Add<CarController_V2>() }];
        var result = new PostRaceResult();
        result.AddRaceField(results, rivals, playerWon: results[0].IsPlayer);

        Assert.Equal((delta, cast), (result.DeltaSeconds, string.Join(", ", result.Cast.Select(member => $"{member.Name} {member.Value}"))));
        // SingleOrDefault also throws if two members are lit. Nobody is lit when the player wins.
        Assert.Equal(lit, result.Cast.SingleOrDefault(member => member.Lit)?.Name);
    }

    [Theory]
    [InlineData(true, 0.62f, "0.6 M AHEAD")]
    [InlineData(false, 1820f, "1,820 M AHEAD")]
    public void Where_the_clock_cannot_tell_two_apart_the_distance_does(bool bothFinished, float behind, string expected)
    {
        // Both entries carry the same 60 seconds, so the times give no gap and Ann's Behind has to
        // supply it. Short distances keep a decimal, long ones are whole with a thousands
        // separator.
        ResultEntry[] results = [new("You", true, true, 60f), new("Ann", false, bothFinished, 60f, Behind: behind)];
        var result = new PostRaceResult();
        result.AddRaceField(results, [], playerWon: true);
        result.NoteDistance(results);
        Assert.Equal(expected, result.Delta);
    }

    /// <summary>
    /// A load that never arrived puts the retry first. One that arrived with 2 of 3 parts puts the
    /// exit first and still offers a retry, which goes once all 3 are there or the job is the paid
    /// one.
    /// </summary>
    [Theory]
    [InlineData(false, false, 0, ResultAction.JobRetry, ResultAction.JobExit)]
    [InlineData(false, true, 2, ResultAction.JobExit, ResultAction.JobRetry)]
    [InlineData(false, true, 3, ResultAction.JobExit, ResultAction.None)]
    [InlineData(true, true, 2, ResultAction.JobExit, ResultAction.None)]
    public void A_job_can_be_retried_unless_all_arrived_or_it_was_paid(
        bool paid, bool delivered, int retained, ResultAction primary, ResultAction secondary)
    {
        var result = new PostRaceResult();
        var config = new RaceConfig { MapEventId = paid ? MapCareerEvents.PartsRunId : null };
        result.ReadWorkshopJob(config, null, new PartsRunResult { Delivered = delivered, Retained = retained, Total = 3 });
        Assert.Equal((primary, secondary, retained), (result.Primary, result.Secondary, result.PipsFilled));
    }

    /// <summary>
    /// A single touch gives just the advice, while six are also counted. A load lost to the clock
    /// gets no driving advice, however many impacts there were.
    /// </summary>
    [Theory]
    [InlineData("contact", 1, "STEER EARLY, STEER SMALL")]
    [InlineData("contact", 6, "TOUCHED THE WALL 6 TIMES, STEER EARLY, STEER SMALL")]
    [InlineData(PartsRunResult.ClockLoss, 6, "")]
    public void Whoever_lost_the_load_is_told_how_to_keep_it(string reason, int impacts, string lines)
    {
        var result = new PostRaceResult();
        result.ReadWorkshopJob(new RaceConfig(), null, new PartsRunResult { Total = 3, Impacts = impacts, LossReason = reason });
        Assert.Equal(lines, string.Join(", ", result.LossReasons.Where(line => line != "")));
    }

    /// <summary>
    /// Corners 2 and 6 tie, and the later is named, by its index plus one. Long losses drop their
    /// decimals, and 0.1 is too little to mention. An analysis of a 61 second run says nothing
    /// about one of 60, and a wreck gets no corner.
    /// </summary>
    [Theory]
    [InlineData(60f, 0.42f, "LOST 0.42 S IN CORNER 7")]
    [InlineData(60f, 30.4f, "LOST 30 S IN CORNER 7")]
    [InlineData(60f, 0.1f, "")]
    [InlineData(61f, 0.42f, "")]
    [InlineData(60f, 0.42f, "", VerdictTone.Wreck)]
    public void A_loss_names_its_worst_corner(float analysedTime, float lost, string line, VerdictTone tone = VerdictTone.Loss)
    {
        var result = new PostRaceResult { Tone = tone };
        result.NoteWorstCorner(60f, analysedTime, [(2, lost), (6, lost), (8, 0.05f)]);
        Assert.Equal(line, result.WorstCorner);
    }

    [Theory]
    [InlineData(VerdictTone.Loss, true, "RIVAL'S UPGRADES ARE 2 STAGES AHEAD, LOST 0.42 S IN CORNER 7")]
    [InlineData(VerdictTone.Loss, false, "LOST 0.42 S IN CORNER 7")]
    [InlineData(VerdictTone.Win, true, "")]
    public void A_lost_race_says_why(VerdictTone tone, bool ownCar, string lines)
    {
        var result = new PostRaceResult { Tone = tone, WorstCorner = "LOST 0.42 S IN CORNER 7" };
        // The upgrade gap is passed twice and must be told once, and not at all when the car is
        // not the player's own. The corner line shows WorstCorner's 0.42, not the 0.9 given with
        // CornerTime.
        result.NoteLoss(ownCar, new(RaceLossReason.BuildGap, 2f), new(RaceLossReason.BuildGap, 2f), new(RaceLossReason.CornerTime, 0.9f));
        Assert.Equal(lines, string.Join(", ", result.LossReasons));
    }

    [Theory]
    [InlineData(true, ResultAction.None)]
    [InlineData(false, ResultAction.DriftRetryMatch)]
    public void A_drift_battle_on_the_map_is_retried_only_when_lost(bool won, ResultAction secondary)
    {
        var result = new PostRaceResult();
        // The second stretch is still open and must add no row. The empty rival name passed below
        // falls back to RIVAL.
        DriftBattleStretchRow[] stretches = [new(1, 900, 800, true, won), DriftBattleStretchRow.Open(2)];
        result.ReadDriftBattle(new RaceConfig { MapEventId = "pin" }, won, 1, 0, stretches, "");
        Assert.Equal((secondary, 1, "RIVAL"), (result.Secondary, result.BattleRows.Count, result.BattleRivalName));
    }

    [Theory, InlineData(0, "PUSH UP AND TURN"), InlineData(600, "")]
    public void Whoever_hardly_slid_is_told_how(int points, string hint)
    {
        var result = new PostRaceResult();
        result.ReadDriftBattle(null, won: false, 0, 1, [new(1, points, 800, true, PlayerWon: false)], "");
        Assert.Equal(hint, result.Delta);
    }

    [Fact]
    public void What_has_left_the_board_is_not_tried_again()
    {
        // Nothing here puts this offer on the board, so it counts as gone. A lost delivery or a
        // failed job would otherwise have a retry as its primary action.
        StoryRaceContext.Begin(new RaceConfig { Mode = StoryRaceMode.Delivery, DamageLimit = 1f, SideOfferId = "side.gone" });
        StoryRaceContext.LastOutcome = RaceOutcome.Loss;
        PostRaceResult race = PostRaceResult.Build(60f), battle = new(), job = new();
        battle.ReadDriftBattle(StoryRaceContext.Active, false, 0, 1, [], "");
        job.ReadWorkshopJob(new() { SideOfferId = "side.gone", SideKind = SideWorkKind.Collect }, null, new PartsRunResult { Total = 3 });
        Assert.Equal((ResultAction.Continue, ResultAction.DriftContinue, ResultAction.JobExit), (race.Primary, battle.Primary, job.Primary));
        Assert.All([race, battle, job], result => Assert.Equal(ResultAction.None, result.Secondary));
    }
}
