/*
 * Boots the game on the post-race screen with a scripted player, fills the static StoryRaceContext
 * with awards and has the screen show them. RefreshAfterEvaluation reads the awards into the tiles
 * and the pay line, while Present shows a PostRaceResult with its verdict and figures, so a test
 * calls the one or both as it needs. The awards are static and must be set before the refresh.
 * Checks then look at the layout, the wording of the pay line or the movement from frame to frame.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Race;

namespace Vantor.Tests;

/// <summary>The results hold every kind of figure and every number of tiles without a clipped or covered word.</summary>
public sealed class ResultStatesTests : SceneTest
{
    [Fact]
    public void Every_kind_of_result_fits()
    {
        var player = ScriptedPlayer.Boot("--screen PostRace --save mid").TapAnywhere();
        PostRaceScreenView screen = player.View<PostRaceScreenView>();
        PostRaceResult job = new(), battle = new();
        job.ReadWorkshopJob(new RaceConfig(), null, new PartsRunResult { Delivered = true, Retained = 3, Total = 5, ReturnSeconds = 70f });
        job.GateOpened = "NEW EVENT OPEN";
        // The rows cover a lost first stretch, a won second one and a third in which the player
        // scored 0.
        battle.ReadDriftBattle(null, won: false, 1, 2, from i in Enumerable.Range(1, 3)
                                                       select new DriftBattleStretchRow(i, i == 3 ? 0 : 12450, 13100, true, i == 2), "Derodu");
        PostRaceResult[] results =
        [
            new() { Verdict = "FIRST RUN COMPLETE", Tone = VerdictTone.Win, Delta = "STARS UNLOCK CHALLENGES", DeltaTone = DeltaTone.Good },
            new() { Verdict = "DEFEAT", Tone = VerdictTone.Loss, Hero = HeroKind.Text, HeroText = "1,240", ShowRankEmblem = true,
                DeltaSeconds = 1.25f, DeltaTone = DeltaTone.Bad,
                LossReasons = ["RIVAL'S UPGRADES ARE 2 STAGES AHEAD"], WorstCorner = "LOST 0.42 S IN CORNER 12" },
            battle,
            job,
        ];

        // Each pass pairs one result with a fuller set of awards: cash alone, then XP, then
        // booster cash and workshop points, then the star and the ad bonus. A fifth result would
        // need awards of its own to add anything here.
        for (int tiles = 1; tiles <= results.Length; tiles++)
        {
            (StoryRaceContext.LastCashAwarded, StoryRaceContext.LastBoosterCashAwarded) = (12450, tiles > 2 ? 1200 : 0);
            (StoryRaceContext.LastXpAwarded, StoryRaceContext.LastWorkshopPointsAwarded) = (tiles > 1 ? 180 : 0, tiles > 2 ? 140 : 0);
            StoryRaceContext.LastStarAwarded = StoryRaceContext.LastAdBonusClaimed = tiles > 3;
            // Odd passes have a pay breakdown and even ones the default, so the screen is laid out
            // both with and without it.
            StoryRaceContext.LastPay = tiles % 2 > 0 ? new(1500, 400, 300, 200, FastDelivery: false, Share: 0.9f) : default;
            // Has to follow the line above, since it takes the total of the pay just set.
            StoryRaceContext.LastHotCash = StoryRaceContext.LastPay.Total;
            screen.RefreshAfterEvaluation();
            screen.Present(results[tiles - 1]);
            player.Wait(1f).CheckScreen();
        }
    }

    [Fact]
    public void A_match_that_pays_nothing_lists_its_stretches_right_above_the_way_on()
    {
        var player = ScriptedPlayer.Boot("--screen PostRace --save mid").TapAnywhere();
        PostRaceResult lost = new();
        lost.ReadDriftBattle(null, won: false, 0, 1, [new(1, 82, 672, Decided: true, PlayerWon: false)], "Derodu");
        PostRaceScreenView screen = player.View<PostRaceScreenView>();
        screen.Present(lost);
        player.Wait(1f).CheckScreen();
        // Screen y grows upwards here, so this is the gap from the top of the button to the bottom
        // of the rows. Below 0 they would overlap; above 4% of the screen height a hole would show
        // where the tiles are missing.
        Assert.InRange((Box("battleRowsGroup").YMin - Box("primaryButton").YMax) / Screen.Height, 0f, 0.04f);

        Rect Box(string id) => screen.Node.FindDescendant(id).Rect().ScreenRect;
    }

    /// <summary>
    /// A win part of 190 also brings up the clean part, though it is 0, so that the player sees
    /// what was missed. Without a win part both are left out.
    /// </summary>
    [Theory]
    [InlineData(190, "FINISH 940 · CLEAN 0 · WIN 190")]
    [InlineData(0, "FINISH 940")]
    public void A_win_with_many_touches_says_what_its_card_had_counted_on(int forWinning, string expected)
    {
        var player = ScriptedPlayer.Boot("--screen PostRace --save mid");
        StoryRaceContext.LastCashAwarded = 940 + forWinning;
        StoryRaceContext.LastPay = new(940, 0, forWinning, 0, FastDelivery: false, Share: 1f);
        player.View<PostRaceScreenView>().RefreshAfterEvaluation();
        Assert.StartsWith(expected + " · BONUS", player.View<PostRaceScreenView>().Node.FindDescendant("payLabel").Get<Text>().Value);
    }

    [Fact]
    public void A_drift_match_is_not_said_to_pay_for_clean_driving_or_for_a_target()
    {
        var player = ScriptedPlayer.Boot("--screen PostRace --save mid");
        StoryRaceContext.Begin(new RaceConfig { IsDriftBattle = true });
        (StoryRaceContext.LastCashAwarded, StoryRaceContext.LastPay) = (860, new(540, 140, 110, 70, FastDelivery: false, Share: 1f));
        player.View<PostRaceScreenView>().RefreshAfterEvaluation();
        // The parts for clean driving and for a target are folded into the finish: 540 + 140 + 70
        // = 750. With the 110 for winning this makes up the 860 awarded, so no silver goes
        // unexplained.
        Assert.StartsWith("FINISH 750 · WIN 110 · BONUS", player.View<PostRaceScreenView>().Node.FindDescendant("payLabel").Get<Text>().Value);
    }

    [Fact]
    public void Silver_counts_up_in_one_size_the_dial_fades_in_and_the_way_on_begins_to_breathe_from_rest()
    {
        var player = ScriptedPlayer.Boot("--screen PostRace --save mid");
        PostRaceScreenView screen = player.View<PostRaceScreenView>();
        (StoryRaceContext.LastCashAwarded, StoryRaceContext.LastXpAwarded) = (12450, 180);
        (StoryRaceContext.LastWorkshopPointsAwarded, StoryRaceContext.LastStarAwarded) = (140, true);
        screen.RefreshAfterEvaluation();
        Assert.True(screen.Revealing);

        Text silver = screen.Node.FindDescendant("silverLabel").Get<Text>();
        Node wayOn = screen.Node.FindDescendant("primaryButton"), dial = screen.Node.FindDescendant("levelRing");
        HashSet<float> sizes = [];
        float scale = 1f, hop = 0f, seen = 0f, burst = 0f;
        // Long enough for the reveal to end and the button to start its pulse; the check after the
        // loop fails if the reveal is still on.
        for (int frame = 0; frame < 360; frame++)
        {
            player.Frame();
            sizes.Add(silver.Layout.FontSize);
            (hop, scale) = (MathF.Max(hop, MathF.Abs(wayOn.LocalScale.X - scale)), wayOn.LocalScale.X);
            // An inactive dial counts as unseen, so switching it on at full opacity would register
            // as a jump of 1.
            float now = dial.IsActiveInTree ? OpacityGroup.AlphaOf(dial) : 0f;
            (burst, seen) = (MathF.Max(burst, now - seen), now);
        }
        Assert.False(screen.Revealing);
        // A label that refits its text as the digits grow would have put a second size into the
        // set.
        Assert.Single(sizes);
        // The upper bound catches a pulse that starts away from scale 1, the lower one a button
        // that does not move at all. The bounds on the dial work alike.
        Assert.InRange(hop, 0.001f, 0.01f);
        Assert.InRange(burst, 0.01f, 0.4f);
    }
}
