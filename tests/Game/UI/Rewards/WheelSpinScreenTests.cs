/*
 * Plays the wheel-spin screen through a scripted player and checks what a spin pays, how the
 * reels, light and ticks behave up to the landing, and where keys lead before, between and after
 * prizes. OpenWheel asks RewardScenes for the scene of a spin type; a press on spinButton starts
 * the spin, and RewardOverlays.AnyVisible tells when a prize is up. TakePrizes then dismisses the
 * prizes one by one until the game has settled. The draw takes its randomness from the static
 * WheelSpinPool.Luck, so a test that needs a known draw must seed it right before the press takes
 * effect.
 */
using Vantor.UI.Framework;
using Vantor.UI.Rewards;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class WheelSpinScreenTests : SceneTest
{
    [Theory]
    [InlineData(WheelSpinType.Regular, 1)]
    [InlineData(WheelSpinType.TripleSuper, 3)]
    public void The_reels_stop_on_what_was_paid_at_the_press(WheelSpinType type, int reels)
    {
        ScriptedPlayer player = OpenWheel(type).CheckScreen();
        // Draws the expected prizes ahead of the game from seed 5. The same seed is set again
        // below, so the game's own draw repeats this sequence.
        WheelSpinPool.Luck = new Random(5);
        WheelSpinPrize[] drawn = reels == 3 ? WheelSpinPool.DrawTripleSuper() : [WheelSpinPool.Draw()];
        (int silver, int gold) = (StoryEconomy.Cash, ClubEconomy.Gold);
        player.Touch(PointerAction.Down, player.Locate("spinButton"));
        // The button acts on the release, so the seed goes back between Down and Up; without it
        // the game would go on from where the expected draw left off and pay other prizes.
        WheelSpinPool.Luck = new Random(5);
        player.Touch(PointerAction.Up, player.Locate("spinButton"));

        // The purses are read with no frame in between, so the prizes must be booked at the
        // release and not when the reels stop.
        Assert.Equal(silver + Sum(drawn, WheelSpinPrizeKind.Silver), StoryEconomy.Cash);
        Assert.Equal(gold + Sum(drawn, WheelSpinPrizeKind.Gold), ClubEconomy.Gold);
        // One second into the spin the screen must still show the silver from before the press,
        // although the balance is already settled.
        Assert.True(player.Wait(1f).Sees($"{silver:N0}"), "the wallet gives nothing away");
        player.WaitUntil(() => RewardOverlays.AnyVisible, "the first prize", seconds: 11f);
        // Compared by position: the first reel must stop on the first prize drawn, and so on.
        Assert.Equal(drawn, player.View<WheelSpinScreenView>().ActiveReels.Select(reel => reel.FaceAtMarker));

        Assert.Equal(reels, TakePrizes(player));
        Assert.True(player.Wait(1.5f).CheckScreen().Sees($"{StoryEconomy.Cash:N0}"));
        player.Back().WaitFor(MenuNavigator.MainMenu);
    }

    [Fact]
    public void The_light_round_the_reel_does_not_flicker_as_the_prize_s_colour_comes()
    {
        ScriptedPlayer player = OpenWheel(WheelSpinType.Regular).TapNow("spinButton");
        WheelSpinScreenView wheel = player.View<WheelSpinScreenView>();
        Graphic light = wheel.Node.FindDescendant("reelGlow").Get<UiAttentionGlow>();
        player.WaitUntil(() => !wheel.ActiveReels[0].Spinning, "the landing").Wait(0.3f);
        // Looks at one second of game time frame by frame, so a dip below 0.9 in a single frame is
        // enough to fail.
        for (float waited = 0f; waited < 1f; waited += player.FrameSeconds)
        {
            player.Frame();
            Assert.InRange(light.Alpha, 0.9f, 1f);
        }
    }

    [Fact]
    public void The_ticks_slow_down_with_the_reel()
    {
        const int Few = 4;
        ScriptedPlayer player = OpenWheel(WheelSpinType.Regular);
        List<float> ticks = [];
        void Note(AudioSource source, AudioClip clip)
        {
            if (clip.Name.StartsWith("WheelTick")) ticks.Add(Time.UnscaledNow);
        }
        // The event is static and would go on calling Note after this test, so the handler comes
        // off again once the seven seconds are over.
        AudioSystem.Started += Note;
        player.TapNow("spinButton").Wait(7f);
        AudioSystem.Started -= Note;

        Assert.InRange(ticks.Count, 60, 110);
        // Pairs each tick with the one four later, so a span is the time that four ticks take:
        // with ticks at 0, 0.1, 0.2, 0.3 and 0.5 the first span is 0.5. This evens out the
        // rounding of single ticks to frames.
        float[] spans = [.. ticks.Skip(Few).Zip(ticks, (last, first) => last - first)];
        // Each span must be no shorter than the one before it. A tick can only be heard on a
        // frame, which can shift the difference of two spans by up to two frames; the 0.1 on top
        // leaves room for float rounding.
        Assert.All(spans.Zip(spans.Skip(1)), pair => Assert.True(pair.Second > pair.First - 2.1f * player.FrameSeconds));
    }

    [Fact]
    public void A_small_prize_rarely_stands_between_two_of_its_kind()
    {
        ScriptedPlayer player = OpenWheel(WheelSpinType.Regular);
        WheelSpinReel reel = player.View<WheelSpinScreenView>().ActiveReels[0];
        player.Back().WaitFor(MenuNavigator.MainMenu);    // so that no prize is celebrated
        WheelSpinPool.Luck = new Random(5);
        WheelSpinPrize smallest = WheelSpinPool.Prizes[0];
        int alike = 0;
        for (int spin = 0; spin < 40; spin++)
        {
            reel.Spin(smallest);
            // Ends the spin at once, so forty landings need no waiting.
            reel.FinishImmediately();
            // The three tiles nearest to height zero are taken as the one that was landed on and
            // its two neighbours.
            var seen = reel.Node.FindAllInChildren<WheelSpinTile>().OrderBy(tile => MathF.Abs(tile.Body.Position.Y)).Take(3);
            if (seen.All(tile => tile.Prize == smallest)) alike++;
        }
        // Four of forty spins, or one in ten, may still show three alike.
        Assert.InRange(alike, 0, 4);
    }

    /// <summary>
    /// Space comes one second into the spin, and the first prize must then be up within five
    /// seconds, where the tests that let the reels run out allow eleven.
    /// </summary>
    [Fact]
    public void A_tap_brings_the_reels_to_their_last_turns() =>
        OpenWheel(WheelSpinType.TripleSuper).TapNow("spinButton").Wait(1f).Press(Key.Space)
            .WaitUntil(() => RewardOverlays.AnyVisible, "the first prize", seconds: 5f);

    [Fact]
    public void Whoever_hurries_a_prize_on_with_Escape_stays_at_the_wheel()
    {
        ScriptedPlayer player = OpenWheel(WheelSpinType.Regular).TapNow("spinButton")
            .WaitUntil(() => RewardOverlays.AnyVisible, "the prize", seconds: 11f);
        while (RewardOverlays.AnyVisible) player.Press(Key.Escape).Wait(0.2f);
        // This Escape follows right after the one that dismissed the prize and must not leave the
        // wheel; the two seconds would give a wrong move time to show. Back must still work
        // afterwards.
        player.Press(Key.Escape).Wait(2f);
        Assert.Equal(MenuNavigator.WheelSpin, player.CurrentScreen);
        player.Back().WaitFor(MenuNavigator.MainMenu);
    }

    [Fact]
    public void Whoever_plays_with_a_gamepad_leaves_after_the_last_spin_by_the_button_that_spun()
    {
        ScriptedPlayer player = OpenWheel(WheelSpinType.Regular).Press(PadButton.Right);
        while (WheelSpinWallet.Count(WheelSpinType.Regular) > 0)
        {
            player.Press(PadButton.South).WaitUntil(() => RewardOverlays.AnyVisible, "the prize", seconds: 11f);
            TakePrizes(player);
            player.Wait(1.5f);
        }
        // The cursor has not been moved since the first spin, so the button that spun must itself
        // lead out once the count is zero.
        player.Press(PadButton.South).WaitFor(MenuNavigator.MainMenu);
    }

    [Fact]
    public void Between_the_landing_and_the_prize_an_arrow_does_not_lead_to_the_purse()
    {
        ScriptedPlayer player = OpenWheel(WheelSpinType.Regular).Press(PadButton.Right).Press(PadButton.South);
        // Stops in the gap where the reel stands still but no prize is up yet; the presses below
        // must fall into it.
        player.WaitUntil(() => !player.View<WheelSpinScreenView>().ActiveReels[0].Spinning, "the landing").Wait(1f);
        player.Press(PadButton.Right).Press(PadButton.South).WaitUntil(() => RewardOverlays.AnyVisible, "the prize");
        Assert.False(player.Popups.IsOpen);
    }

    [Fact]
    public void A_game_that_ends_in_the_middle_of_a_spin_keeps_the_prizes_and_not_the_spin()
    {
        ScriptedPlayer player = OpenWheel(WheelSpinType.TripleSuper).TapNow("spinButton").Wait(1f);
        // Taken after the press, so the prizes are already in it. Equal holdings after the restart
        // show that they were saved while the reels were still turning.
        var paid = Holdings();
        player.Restart("--screen WheelSpin");
        Assert.Equal(paid, Holdings());
        Assert.Equal(1, WheelSpinWallet.Count(WheelSpinType.TripleSuper));

        static (int, int, int) Holdings() => (StoryEconomy.Cash, ClubEconomy.Gold, BoosterWallet.Count(BoosterType.Silver));
    }

    [Fact]
    public void Without_a_spin_the_wheel_says_what_pays_the_next()
    {
        var player = ScriptedPlayer.Boot("--screen WheelSpin --save prologue-done").CheckScreen();
        Assert.True(player.Sees("Finish a race to earn your first spin."));
        // Records a finished race directly, with no race driven, which is enough to earn the first
        // spin.
        DailyMissions.RecordRaceCompleted(DailyMissionMode.Career);
        player.Wait(0.5f).TapNow("spinButton").WaitUntil(() => RewardOverlays.AnyVisible, "the prize", seconds: 11f);
        TakePrizes(player);
        Assert.True(player.Wait(0.5f).Sees("Each daily mission pays a spin."));
        // Marks each mission as both completed and rewarded, so none is left that could pay a spin
        // today. The screen is then left and opened anew to show the other text.
        DailyMissions.State.missions.ForEach(mission => mission.completed = mission.rewardGranted = true);
        player.Back().Navigator.OpenWheelSpin();
        player.WaitFor<WheelSpinScreenView>().WaitForText("Tomorrow's missions pay new spins.").CheckScreen();
    }

    [Fact]
    public void The_picker_offers_only_spins_that_the_player_has()
    {
        ScriptedPlayer player = OpenWheel(WheelSpinType.Super);
        // The player now has a Triple spin but no TripleSuper, so the picker must offer the one,
        // while a tap on the other finds nothing and throws.
        WheelSpinWallet.Add(WheelSpinType.Triple, 1);
        player.Tap("CHANGE SPIN").CheckScreen();
        Assert.Throws<PlayException>(() => player.Tap("3x SUPER SPIN"));
        Assert.Equal(3, player.Tap("3x SPIN").View<WheelSpinScreenView>().ActiveReels.Length);
        Assert.True(player.Tap("ODDS").Sees("Performance coupon ×12"));
    }

    /// <summary>
    /// 26 hours and 184.9 seconds give 26:03:04: the hours go on past 24 instead of starting again
    /// at 02, and the fraction is cut off, not rounded up. A negative time shows as zero.
    /// </summary>
    [Theory]
    [InlineData(-5, "00:00:00")]
    [InlineData(26 * 3600 + 184.9, "26:03:04")]
    public void The_countdown_neither_wraps_nor_runs_below_zero(double seconds, string expected) =>
        Assert.Equal(expected, WheelSpinTexts.FormatTimer(TimeSpan.FromSeconds(seconds)));

    /// <returns>How many there were.</returns>
    internal static int TakePrizes(ScriptedPlayer player)
    {
        // Up to three prizes are taken, and the fourth round only confirms that none is left,
        // returning 3. A fourth prize ends the loop and throws.
        for (int taken = 0; taken <= 3; taken++)
        {
            // A settled game with no overlay means the end; waiting for an overlay alone would
            // time out after the last prize.
            player.WaitUntil(() => RewardOverlays.AnyVisible || player.IsSettled, "a prize");
            if (!RewardOverlays.AnyVisible) return taken;
            player.Wait(0.5f).Press(Key.Space).Wait(0.2f);
        }
        throw new PlayException("The prizes never end");
    }

    static int Sum(WheelSpinPrize[] prizes, WheelSpinPrizeKind kind) => prizes.Sum(prize => prize.Kind == kind ? prize.Amount : 0);

    static ScriptedPlayer OpenWheel(WheelSpinType type) => RewardScenes.Play($"spin {type}", new Arguments([]));
}
