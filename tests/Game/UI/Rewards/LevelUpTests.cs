/*
 * Checks how level-ups and rewards are queued, shown and dismissed. Popups are queued through
 * LevelUpPopup.Show or RewardPopup.Show, or come from levels gained in the save, and wait until
 * the current screen allows them. The tests then watch the single level-up overlay, tap through
 * its prompts and compare the order of the callbacks. Other tests follow opacity frame by frame to
 * catch sudden cuts, or restart the game in the middle of a celebration to see what was saved.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.Race;
using Vantor.UI.Framework;
using Vantor.UI.Race;
using Vantor.UI.Rewards;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class LevelUpTests : SceneTest
{
    const string Prompt = "TAP TO CONTINUE";

    /// <summary>
    /// Looked up anew on each use, so it still finds the overlay after a restart.
    /// </summary>
    static LevelUpScreenView Overlay => LevelUpScreenView.Instance;

    /// <summary>
    /// Rising from 3 to 6 gains levels 4, 5 and 6. Of 10 gold each gets 10 / 3 = 3 and the last
    /// also the remaining 1; of 2 gold the first two get 0 and the last both. Levels 3 and 7 lie
    /// outside the rise and get nothing.
    /// </summary>
    [Theory]
    [InlineData(10, new[] { 0, 3, 3, 4, 0 })]
    [InlineData(2, new[] { 0, 0, 0, 2, 0 })]
    public void The_last_level_carries_the_rest_of_the_gold(int gold, int[] fromLevelThree) =>
        Assert.Equal(fromLevelThree, Enumerable.Range(3, 5).Select(new LevelUpRequest(3, 6, 0f, gold).GoldForLevel));

    [Fact]
    public void Rises_wait_for_calm_menus_and_those_that_touch_are_shown_as_one()
    {
        var player = ScriptedPlayer.Boot("--screen Garage --save mid");
        List<string> dismissed = [];
        Assert.Equal(0, LevelUpPopup.PendingCount);
        // From 4 to 4 is no rise, so it is refused and does not count as pending.
        Assert.False(LevelUpPopup.Show(4, 4, 0f));
        LevelUpPopup.Show(40, 41, 0f, () => dismissed.Add("a"));
        LevelUpPopup.Show(41, 42, 0.5f, () => dismissed.Add("b"));
        LevelUpPopup.Show(50, 51, 0f, () => dismissed.Add("c"));
        player.Wait(1f);
        // 40 to 41 and 41 to 42 meet at 41 and become one entry; 50 to 51 stays apart, which makes
        // two.
        Assert.Equal((false, 2), (Overlay.Visible, LevelUpPopup.PendingCount));

        player.Navigator.BackToMainMenu();
        player.WaitUntil(() => Overlay.Visible, "the level-up").TapAnywhere().WaitForText(Prompt, seconds: 1.5f);
        Assert.True(player.Sees("XP LEVEL 42"));
        Assert.True(player.TapAnywhere().Wait(0.5f).Sees(Prompt), "a tap in the first moment of the prompt is not an answer");
        TapThrough(player);
        // The joined entry keeps both callbacks and runs them in the order in which they were
        // queued.
        Assert.Equal(["a", "b"], dismissed);

        player.WaitForText("XP LEVEL 51");
        TapThrough(player);
        Assert.Equal(["a", "b", "c"], dismissed);
    }

    [Fact]
    public void The_details_of_a_race_are_not_covered()
    {
        var player = ScriptedPlayer.Boot("--screen RunAnalysis --save mid");
        LevelUpPopup.Show(50, 51, 0f);
        player.Wait(1f);
        Assert.Equal((false, 1), (Overlay.Visible, LevelUpPopup.PendingCount));
    }

    [Fact]
    public void A_level_is_celebrated_before_the_missions_even_while_a_match_s_run_is_still_on()
    {
        var player = ScriptedPlayer.Boot("--screen CustomMode --save mid --open-held").Tap("START").Drive(3f);
        FinishLineTrigger.Instance.FinishEarly(RaceEndCause.FinishLine);
        player.WaitFor<PostRaceScreenView>().TapAnywhere();
        // Puts the state back to racing although the results are up, since a level-up that waited
        // for the race to end would otherwise come too late.
        GameManager.Instance.CurrentState = GameState.Racing;
        RewardScenes.GainLevels(1);
        // Stops at whichever comes first, the overlay or a change of screen, so the check below
        // shows which one won.
        player.Tap("CONTINUE").WaitUntil(() => Overlay.Visible || player.CurrentScreen != MenuNavigator.PostRace, "what comes first");
        Assert.True(Overlay.Visible);
    }

    [Fact]
    public void A_level_up_that_was_cut_short_comes_back_once_and_pays_nothing_again()
    {
        var player = ScriptedPlayer.Boot("--screen Play --save mid");
        int goldBefore = ClubEconomy.Gold;
        RewardScenes.GainLevels(2);
        (int level, int gold) = (StoryEconomy.Level, ClubEconomy.Gold);
        Assert.True(gold > goldBefore);
        // Restarts during the first of the two levels, before the celebration has been seen to its
        // end. The gold was read before that, so it must already be paid and saved.
        player.WaitForText($"XP LEVEL {level - 1}").Restart("--screen Play").WaitUntil(() => Overlay.Visible, "the level-up again");

        // Escape must act on the overlay alone; if it reached the screen behind, Play would no
        // longer be current.
        for (int taps = 0; taps < 200 && Overlay.Visible; taps++) player.Press(Key.Escape).Wait(0.25f);
        Assert.Equal(MenuNavigator.Play, player.CurrentScreen);
        Assert.True(EarlyCareerReceipts.HasReceipt(LevelUpPopup.SeenReceipt(level)));
        Assert.Contains($"{gold}", player.Wait(1.5f).Texts);

        player.Restart("--screen Play").Wait(1f);
        // With the receipt written, a second restart brings neither the celebration nor the gold
        // again.
        Assert.Equal((false, gold), (LevelUpPopup.IsBusy, ClubEconomy.Gold));
    }

    [Fact]
    public void The_full_ring_fades_before_it_begins_anew_and_the_unlocks_fade_in()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save mid");
        LevelUpPopup.Show(4, 5, 0.6f);
        player.WaitUntil(() => Overlay.Visible, "the level-up");
        ArcBar ring = Overlay.Node.FindDescendant("ringFill").Get<ArcBar>();
        var unlocks = Overlay.Node.FindDescendant("unlockGroup").Get<OpacityGroup>();
        float ringSeen = 0f, ringLost = 0f, unlocksSeen = 0f, unlocksBurst = 0f;
        while (!player.Sees(Prompt))
        {
            player.Frame();
            // Fill times opacity tells how much of the ring can be seen, so a full ring may drop
            // to empty unnoticed once it has faded.
            float ringNow = ring.Value * ring.Alpha, unlocksNow = unlocks.Node.Active ? unlocks.Alpha : 0f;
            (ringLost, ringSeen) = (MathF.Max(ringLost, ringSeen - ringNow), ringNow);
            (unlocksBurst, unlocksSeen) = (MathF.Max(unlocksBurst, unlocksNow - unlocksSeen), unlocksNow);
        }
        // The upper bound forbids a sudden cut within one frame; the lower one proves that the
        // ring did empty, so the test cannot pass on a still picture.
        Assert.InRange(ringLost, 0.01f, 0.3f);
        Assert.InRange(unlocksBurst, 0.01f, 0.3f);
    }

    [Fact]
    public void A_double_tap_on_the_last_prompt_does_not_cut_to_what_lies_behind()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save mid");
        LevelUpPopup.Show(50, 51, 0f);
        // The half second gets past the time in which the prompt ignores input. The second press
        // then falls into the fade that the first one began.
        player.WaitForText(Prompt).Wait(0.5f).Press(Key.Space).Wait(0.05f).Press(Key.Space);
        var shown = Overlay.Node.Get<OpacityGroup>();
        for (float before = shown.Alpha; Overlay.Visible; before = shown.Alpha)
        {
            player.Frame();
            // The opacity may fall by a quarter a frame at most, and must not rise again.
            Assert.InRange(before - shown.Alpha, 0f, 0.25f);
        }
    }

    [Fact]
    public void Every_page_of_unlocks_can_be_read()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save prologue-done");
        // Covers levels 2 to 30, the same ones that the rise from 1 to 30 gains below.
        List<UnlockPage> pages = [.. Enumerable.Range(2, 29).SelectMany(LevelUnlocks.Collect)];
        Assert.DoesNotContain(LevelUnlocks.Collect(2), page => page.Category == "NEW PAINT COLORS");
        Assert.DoesNotContain(pages.SelectMany(page => page.Entries), entry => entry.Label is "STICKERS" or "MAIN MENU");
        Assert.All(pages, page => Assert.InRange(page.Entries.Count, 1, LevelUnlocks.PageCapacity));

        // Each tap sounds once, and so does a level's first page, which comes without one.
        int confirmed = 0, expected = pages.Count + Enumerable.Range(2, 29).Count(level => LevelUnlocks.Collect(level).Count > 0);
        UIAudio.Played += cue => confirmed += cue == UICue.Confirm ? 1 : 0;
        LevelUpPopup.Show(1, 30, 0.5f);
        // Coarser frames get through the many pages in fewer steps.
        player.FrameSeconds = 0.1f;
        foreach (UnlockPage page in pages)
        {
            player.WaitForText(Prompt, seconds: 60f).Wait(0.5f).CheckScreen();
            Assert.Contains(page.Category, player.Texts);
            // One tap answers the prompt and the other hurries what follows it, so the next page's
            // prompt comes sooner.
            player.TapAnywhere().TapAnywhere();
        }
        Assert.Equal(expected, confirmed);
    }

    [Fact]
    public void Rewards_come_one_after_another_and_before_a_level_up()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save mid");
        List<string> order = [];
        RewardPopup.Show(RewardScenes.PrizeOf(WheelSpinPrizeKind.Coupon), () =>
        {
            order.Add("coupon");
            RewardPopup.Show(RewardScenes.PrizeOf(WheelSpinPrizeKind.Gold), () => order.Add("gold"));
        });
        RewardPopup.Show(RewardScenes.PrizeOf(WheelSpinPrizeKind.Car), () => order.Add("car"));
        // An empty request is refused, and its callback must not run: the order below has no entry
        // for it.
        Assert.False(RewardPopup.Show(default(RewardPopupRequest), () => order.Add("nothing")));
        LevelUpPopup.Show(50, 51, 0f);

        Assert.True(player.TapAnywhere().Wait(1f).Sees("×1 STORED"));
        for (int shown = 0; shown < 3; shown++)
        {
            Assert.False(Overlay.Visible);
            player.Wait(0.6f).TapAnywhere().TapAnywhere().Wait(0.2f);
        }
        // The gold was queued from within the coupon's callback, when the car was already waiting,
        // so it comes last.
        Assert.Equal(["coupon", "car", "gold"], order);
        player.WaitUntil(() => Overlay.Visible, "the level-up", seconds: 1f);
    }

    static void TapThrough(ScriptedPlayer player)
    {
        // The limit of 200 taps keeps a stuck overlay from hanging the test. Nothing is asserted
        // here, so callers must check for themselves that the overlay was dismissed.
        for (int taps = 0; taps < 200 && Overlay.Visible; taps++) player.TapAnywhere().Wait(0.2f);
    }
}
