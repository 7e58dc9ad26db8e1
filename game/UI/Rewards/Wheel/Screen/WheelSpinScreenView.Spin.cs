/*
 * Carries a spin from press to last reward. OnSpinPressed locks the screen, takes the turn and
 * starts the reels; OnLanded waits for the last of them and starts the celebration, after which
 * ShowNextReward goes through the results popup by popup and unlocks. The winnings are paid by
 * then, so Hold keeps currency out of the shown balance until Release lets each prize in. Hiding
 * the screen may cut in at any point, and AbandonSpin then releases what is still held.
 */
using Vantor.Audio;
using Vantor.UI.Animation;
using Vantor.UI.Framework;
using Vantor.UI.Tutorial;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

// From the press to the last reward. Meanwhile the player cannot leave, and the wallet does not give away what was won.
public sealed partial class WheelSpinScreenView
{
    const float SpotlightPadding = 8f, HurriedSeconds = 1.4f, HurriedStagger = 0.3f;

    [Authored] UiRect reelFrame;
    [Authored] CurrencyFlyout currencyFlyout;
    [Authored] float spotlightFadeInSeconds = 0.75f;

    // Money that has been paid and not yet shown.
    readonly List<WheelSpinPrize> heldPrizes = [];

    WheelSpinPrize[] spinResults = [];
    TutorialHighlight? reelSpotlight;
    /// <summary>
    /// Index of the next prize to show; the one whose popup is open is already behind it.
    /// </summary>
    int revealIndex;
    bool interactionLocked;

    /// <summary>From the press to the last reward.</summary>
    public bool IsSpinning => interactionLocked;

    void OnSpinPressed()
    {
        if (interactionLocked || !Array.TrueForAll(ActiveReels, static each => each.IsBuilt)) return;
        // Locked before the turn is taken, so that a RefreshCounter set off meanwhile cannot
        // select another wheel.
        SetInteractionLocked(true);
        if (WheelSpinTurn.Take(selectedType) is not { } prizes)
        {
            SetInteractionLocked(false);
            UIAudio.Play(UICue.Denied);
            return;
        }

        (spinResults, revealIndex) = (prizes, 0);
        for (int i = 0; i < prizes.Length; i++)
        {
            // Prize i belongs to reel i, so there may be no more prizes than active reels.
            ActiveReels[i].Spin(prizes[i]);
            Hold(prizes[i]);
        }
        // Has to come before the new spotlight is shown, as it dismisses the one in reelSpotlight.
        ReleaseHeldColours();
        if (!Triple)
            reelSpotlight = TutorialHighlighter.Show(reelFrame, padding: SpotlightPadding, fadeInSeconds: spotlightFadeInSeconds, silentBlock: true);
        WheelSpinAudio.SpinStarted(ActiveReels.Max(each => each.SpinLength));
    }

    // A tap brings the reels to their last turns, one after the other.
    void HurrySpin()
    {
        // Three reels get 1.4, 1.7 and 2.0 seconds. The loop leaves 2.3, so one stagger is taken
        // off again for the sound.
        float left = HurriedSeconds;
        bool hurried = false;
        foreach (WheelSpinReel each in ActiveReels)
        {
            hurried |= each.Hurry(left);
            left += HurriedStagger;
        }
        if (hurried) WheelSpinAudio.Hurried(left - HurriedStagger);
    }

    void OnLanded(WheelSpinPrize prize)
    {
        // Each reel reports its landing; only the last one finds no other spinning and goes on.
        if (!Visible || AnyReelSpinning) return;
        PrizeRarity best = spinResults.Max(each => each.Rarity);
        WheelSpinAudio.Landed(best);
        landingCelebration = StartRoutine(PlayLandingCelebration(CelebrationColorOf(best)));
    }

    void ShowNextReward()
    {
        // A prize that gets no popup is released at once and the loop goes on. One that does ends
        // the call, and OnRewardPopupDismissed comes back here for the next.
        while (revealIndex < spinResults.Length)
        {
            WheelSpinPrize prize = spinResults[revealIndex++];
            if (RewardPopup.Show(prize, () => OnRewardPopupDismissed(prize))) return;
            Release(prize);
        }

        spinResults = [];

        // Choosing a wheel deals its faces anew, and what was won should stay in the window.
        if (WheelSpinWallet.Count(selectedType) == 0 && WheelSpinWallet.BestAvailable is var next && next != selectedType) SelectType(next);
        // Done before the unlock, whose RefreshCounter then settles the way out without the claim.
        EndDailyClaim();
        SetInteractionLocked(false);
    }

    void OnRewardPopupDismissed(WheelSpinPrize prize)
    {
        if (!Visible) return;
        // If the flyout plays, its callbacks release the prize and lead on; if not, both are done
        // here.
        if (currencyFlyout.Play(prize.Kind, RewardPopupScreenView.Instance!.CurrencyOrigin, ShowNextReward, () => Release(prize))) return;
        Release(prize);
        ShowNextReward();
    }

    // The prizes stay paid; only their showing ends.
    void AbandonSpin()
    {
        currencyFlyout.Cancel();
        WheelSpinAudio.Silence();
        foreach (WheelSpinReel each in allReels) each.FinishImmediately();
        // Prizes already revealed are among these too; Release passes over what is no longer held.
        foreach (WheelSpinPrize prize in spinResults) Release(prize);
        spinResults = [];
        SetInteractionLocked(false);
    }

    void Hold(WheelSpinPrize prize)
    {
        if (prize.IsCurrency) heldPrizes.Add(prize);
        if (prize.Kind == WheelSpinPrizeKind.Gold) CurrencyWallet.HoldGold(prize.Amount);
        if (prize.Kind == WheelSpinPrizeKind.Silver) CurrencyWallet.HoldSilver(prize.Amount);
    }

    void Release(WheelSpinPrize prize)
    {
        // One entry is removed for each prize held, so a second release of the same win does not
        // touch the wallet.
        if (!heldPrizes.Remove(prize)) return;
        if (prize.Kind == WheelSpinPrizeKind.Gold) CurrencyWallet.ReleaseGold(prize.Amount);
        else CurrencyWallet.ReleaseSilver(prize.Amount);
    }

    void SetInteractionLocked(bool locked)
    {
        // Keeps the navigator's pushes and pops paired, however often the same state is asked for.
        if (interactionLocked == locked) return;
        interactionLocked = locked;
        if (locked) MenuNavigator.Instance.PushNavigationLock();
        else MenuNavigator.Instance.PopNavigationLock();
        RefreshCounter();
    }
}
