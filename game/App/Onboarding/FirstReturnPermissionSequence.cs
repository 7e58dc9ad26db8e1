using Vantor.UI.Popups;

namespace Vantor.App;

/// <summary>Asks for the player's consent between the title and the menus, where it interrupts nothing.</summary>
public static class FirstReturnPermissionSequence
{
    public const string AdSetupEligibleKey = "privacy_ad_setup_eligible_v2", AdSetupCompletedKey = "privacy_ad_setup_complete_v2";
    public const string AnalyticsTitle = "Help improve the game";

    public const string AnalyticsMessage = "Share how you play to help us make the game better.\n<size=35%> </size>\n"
        + "<size=80%><color=#8FA8BF>You can change this later.</color>  <link=privacy><u><color=#59D9FF>Privacy policy</color></u></link></size>";

    public static void NotifyRaceCompleted()
    {
        if (!AdRewards.Introduced || Preferences.GetInt(AdSetupCompletedKey) != 0) return;
        Preferences.SetInt(AdSetupEligibleKey, 1);
        Preferences.Save();
    }

    public static void AskAnalyticsThen(Action continueWith)
    {
        if (!AnalyticsConsentRegion.OptInRequired || VantorAnalytics.HasCollectionConsentChoice || PopupService.Instance is not { IsOpen: false })
        {
            continueWith?.Invoke();
            return;
        }

        Action? armed = null;
        void Answer(bool allowed)
        {
            VantorAnalytics.SetCollectionConsent(allowed);
            armed = continueWith;
        }
        PopupService.Instance.Show(new PopupRequest(AnalyticsTitle, AnalyticsMessage,
            [new("NO THANKS", _ => Answer(false), style: PopupButtonStyle.Cancel), new("ALLOW", _ => Answer(true), style: PopupButtonStyle.Pay)],
            dismissal: PopupDismissal.None, closed: _ => armed?.Invoke(),
            linkClicked: _ => PrivacyPage.Show()));
    }
}
