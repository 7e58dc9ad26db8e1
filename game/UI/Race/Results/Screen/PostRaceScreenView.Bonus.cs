/*
 * Handles the bonus button on a race's pay: the request, the notice when it fails, and the look
 * before and after the claim. StoryRaceContext.LastAdBonusClaimed is the shared flag that blocks a
 * second payment and decides how the button is drawn.
 */
using Vantor.Story;
using Vantor.UI.Popups;
using Vantor.UI.Rewards;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

// The bonus on a race's pay. The race has paid it, unless the day had no uses left.
public sealed partial class PostRaceScreenView
{
    const float UnclaimedLabelWidth = 228f;

    [Authored] Button adButton;
    [Authored] UiRect adChip;
    [Authored] OpacityGroup adGroup;
    [Authored] Text adLabel;
    [Authored] Image adIcon;
    [Authored] Sprite adClaimedIcon;
    [Authored] Color adClaimedColor = new(0.227f, 0.129f, 0f);
    [Authored] ShineSweep adShine;

    float adLabelWidth;

    void ClaimRewardedCash()
    {
        // Ends the reveal first, so the refilled rewards are not still being counted up by it.
        CompleteReveal();
        FillRewards();
    }

    static void RequestRewardedCash()
    {
        if (StoryRaceContext.LastAdBonusClaimed) return;
        // A refusal is stored as false, which leaves the bonus open to another try.
        StoryRaceContext.LastAdBonusClaimed =
            RaceBonus.TryPay(StoryRaceContext.LastPay, StoryRaceContext.LastBoosterCashAwarded, ShowBonusUnavailable);
    }

    static void ShowBonusUnavailable(string reason)
    {
        PopupService.Instance.Show(new PopupRequest(
            LocalizationService.Get("ui.postrace.ad_unavailable", AdNotice.Title),
            LocalizationService.Get("ui.postrace.ad_failed", AdNotice.Text),
            [new PopupButtonDefinition(LocalizationService.Get("ui.postrace.close", "Close"))]));
    }

    /// <summary>
    /// Run this again when the claim, the winnings or bankingRewards change, since the button's
    /// state is worked out here from all three. Each run that leaves it pressable also reports an
    /// offer.
    /// </summary>
    void RefreshRewardedCashButton()
    {
        bool claimed = StoryRaceContext.LastAdBonusClaimed;
        adButton.Interactable = !claimed && winnings.AdShown && !bankingRewards;
        if (adButton.Interactable) EconomyTelemetry.AdOffered(AdPlacement.RaceBonus);

        (adIcon.Node.Active, adIcon.Sprite, adIcon.Color) = (claimed, adClaimedIcon, adClaimedColor);
        // Unclaimed, the icon is hidden and the label is shifted by its negated home X; claimed,
        // it returns home beside the icon.
        PlaceFromHome(adLabel, claimed ? 0f : -homes[adLabel.Node].X, 0f);
        adLabel.Rect.Width = claimed ? adLabelWidth : UnclaimedLabelWidth;
        if (claimed && adLoop) StopBonusLoop();
    }
}
