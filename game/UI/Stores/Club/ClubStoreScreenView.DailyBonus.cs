/*
 * Pays out Silver for watching an ad, and shows whether that is on offer or already claimed. A tap
 * runs ClaimDailyBonus, which gives AdRewards two callbacks: PayDailyBonus grants the money and
 * returns whether that worked, the other reports that no ad could be had. dailyBonusAdInProgress
 * is set at the tap and cleared by either callback, so a second tap in between does nothing.
 */
using Vantor.UI.Rewards;

namespace Vantor.UI.Stores;

// Some Silver, once a day.
public sealed partial class ClubStoreScreenView
{
    [Authored] UiRect dailyBonusRow;
    [Authored] Button dailyBonusButton;
    [Authored] Text dailyBonusLabel;
    [Authored] StorePurchaseCelebration purchaseCelebration;

    bool dailyBonusAdInProgress;

    static string ClaimedLabel(string countdown) => $"CLAIMED\n<size=55%>BACK IN {countdown}</size>";

    void RefreshDailyBonus()
    {
        bool offered = AdRewards.Offered(AdPlacement.DailyBonus);
        // Stays in view after the claim to show the countdown; it goes only when the bonus is
        // neither on offer nor used up.
        SetShown(dailyBonusRow, offered || AdRewards.UsedUpToday(AdPlacement.DailyBonus));
        SetInteractable(dailyBonusButton, offered && !dailyBonusAdInProgress);
        if (offered) EconomyTelemetry.AdOffered(AdPlacement.DailyBonus);
        string reward = "+" + CurrencyIcons.Silver(AdRewards.Rules.DailyBonusSilver);
        SetText(dailyBonusLabel, offered ? AdRewards.ButtonLabel(reward) : ClaimedLabel(MidnightCountdown()));
    }

    void ClaimDailyBonus()
    {
        if (dailyBonusAdInProgress || !AdRewards.Offered(AdPlacement.DailyBonus)) return;
        dailyBonusAdInProgress = true;
        RefreshDailyBonus();
        // Read before the ad starts, so the payout is the amount in force at the tap even if the
        // rules change meanwhile.
        int amount = AdRewards.Rules.DailyBonusSilver;
        AdRewards.Watch(AdPlacement.DailyBonus, () => PayDailyBonus(amount), _ =>
        {
            dailyBonusAdInProgress = false;
            AdNotice.ShowUnavailable();
            RefreshDailyBonus();
        });
    }

    bool PayDailyBonus(int amount)
    {
        dailyBonusAdInProgress = false;
        bool paid = ClubEconomy.TryGrantRewardedCash(amount, "daily bonus");
        RefreshDailyBonus();
        if (!paid) return false;

        // The claim counts, and the button reads "claimed", only once the save has it.
        SaveCoordinator.AfterCommit(() =>
        {
            purchaseCelebration.PresentSilver(amount, dailyBonusButton.Node.Rect());
            RefreshDailyBonus();
        });
        return true;
    }
}
