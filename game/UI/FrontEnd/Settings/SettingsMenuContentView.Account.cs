/*
 * Fills and wires the rows of the account tab. BindAccount runs once when the popup is bound;
 * after that, RefreshAccount writes the rows again from the present state whenever a toggle, the
 * online status or the player's profile changes. Whether friend requests are allowed is known only
 * from an online answer, so it is kept in two fields that callbacks set, and its row can't be used
 * before that answer.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.Online;
using Vantor.Story;
using Vantor.UI.Online;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.FrontEnd;

public sealed partial class SettingsMenuContentView
{
    const int LongestCode = 32;

    static readonly Color DangerColor = new(0.58f, 0.13f, 0.12f);

    [Authored] SettingsRow analyticsRow, friendRequestsRow, redeemCodeRow, creditsRow, legalRow, tutorialRow, accountRow;
    [Authored] Plate accountRowPlate;

    Color accountRowBaseColor;
    /// <summary>
    /// Until friendRequestsKnown is true, the other field is only an assumption, and the row shows
    /// a dash instead of it.
    /// </summary>
    bool friendRequestsKnown, friendRequestsAllowed = true;

    string FriendRequestsValue => !friendRequestsKnown ? "-"
        : friendRequestsAllowed ? Text(LocKey.UiSettingsValueEveryone, "EVERYONE") : Text(LocKey.UiSettingsValueNobody, "NOBODY");

    static void ReplayTutorial()
    {
        // Holds the reason for the case without a story profile, and is replaced below if the
        // start itself fails.
        string trouble = Text(LocKey.UiSettingsTutorialNeedStory, "Start the Story first. Your first drive is the tutorial.");
        if (StorySave.HasProfile)
        {
            // The popups must go before the tutorial starts. If it then fails, the settings are
            // already closed and only the message is seen.
            PopupService.Instance.CloseAll();
            if (DrivingTutorialRace.Replay()) return;
            trouble = Text(LocKey.UiSettingsTutorialFailed, "The tutorial can't start. Please try again.");
        }
        PopupService.Instance.ShowMessage(Text(LocKey.UiSettingsTutorialTitle, "Driving Tutorial"), trouble);
    }

    // No codes have been given out, so none is sent anywhere.
    static void OpenRedeemCode() => PopupService.Instance.Show(new PopupRequest(
        "Redeem Code", "Enter your code.",
        [
            new("REDEEM", context => context.SetError("Code not recognized."), closesPopup: false, style: PopupButtonStyle.Act),
            new("CANCEL", validatesInput: false),
        ],
        new PopupInputDefinition("ENTER CODE", characterLimit: LongestCode, validator: code => code == "" ? "Enter a code." : null)));

    void BindAccount()
    {
        // Must be read before the first refresh, which may paint the plate in the danger colour
        // and leave nothing to go back to.
        accountRowBaseColor = accountRowPlate.Top;
        analyticsRow.OnTap(ToggleAnalytics);
        friendRequestsRow.OnTap(ToggleFriendRequests);
        redeemCodeRow.OnTap(OpenRedeemCode);
        creditsRow.OnTap(CreditsPopup.Show);
        legalRow.OnTap(OpenLegalMenu);
        tutorialRow.OnTap(ReplayTutorial);
        accountRow.OnTap(MainMenuScreenView.OpenSettingsAccountAction);
        redeemCodeRow.Show("REDEEM CODE");
        creditsRow.Show(Text("ui.settings.row_credits", "CREDITS"));
        legalRow.Show(Text("ui.settings.row_legal", "LEGAL"));
        tutorialRow.ShowValue(Text(LocKey.UiSettingsRowTutorial, "DRIVING TUTORIAL"), Text(LocKey.UiSettingsValueReplay, "REPLAY"));
        // Gives the rows that show a state their first values, and asks for the friends' data.
        OnOnlineStatusChanged();
    }

    void OnOnlineStatusChanged()
    {
        // Shows what is known now, as the answer to the fetch may come later or not at all.
        RefreshAccount();
        // A null snapshot makes the setting unknown again: the fields become false and true, so
        // the row shows a dash and can't be tapped.
        SupabaseBootstrap.Instance?.FetchFriends(snapshot =>
        {
            (friendRequestsKnown, friendRequestsAllowed) = (snapshot != null, snapshot?.allow_requests ?? true);
            RefreshAccount();
        });
    }

    void ToggleAnalytics()
    {
        VantorAnalytics.SetCollectionConsent(!VantorAnalytics.CollectionAllowed);
        UIAudio.Toggled(VantorAnalytics.CollectionAllowed);
        RefreshAccount();
    }

    void ToggleFriendRequests()
    {
        // The field keeps its old value until the change is confirmed. From EVERYONE, wanted is
        // false, and the row says NOBODY only after Done; on any other outcome it stays as it was
        // and the outcome is shown.
        bool wanted = !friendRequestsAllowed;
        SupabaseBootstrap.Instance.SetFriendRequests(wanted, outcome =>
        {
            if (outcome != FriendActionOutcome.Done)
            {
                FriendsScreenView.ShowOutcome(outcome);
                return;
            }
            friendRequestsAllowed = wanted;
            UIAudio.Toggled(wanted);
            RefreshAccount();
        });
    }

    void OpenLegalMenu()
    {
        // Built at each tap, so the pages fit the moment. Privacy and licences are always there;
        // terms need an address, and ad privacy shows only where it is required.
        List<PopupButtonDefinition> pages = [new(Text("ui.settings.legal_privacy", "PRIVACY POLICY"), _ => PrivacyPage.Show())];
        if (WebLinks.IsSet(MainMenuScreenView.TermsUrl))
            pages.Add(new(Text("ui.settings.legal_terms", "TERMS"), _ => WebLinks.Open(MainMenuScreenView.TermsUrl)));
        pages.Add(new(Text("ui.settings.legal_licences", "LICENCES"), _ => MainMenuScreenView.ShowThirdPartyNotices()));
        if (AdsService.PrivacyOptionsRequired)
            pages.Add(new(Text("ui.settings.legal_ad_privacy", "AD PRIVACY"), _ => AdsService.ShowPrivacyOptions(null!)));
        PopupService.Instance.ShowContextMenu(legalRow.Node.Rect(), pages);
    }

    void RefreshAccount()
    {
        // The answer about friends may arrive when the settings are already gone, and their rows
        // must not be touched then.
        if (!this.IsAlive()) return;
        analyticsRow.ShowValue(Text(LocKey.UiSettingsRowAnalytics, "ANALYTICS"), OnOff(VantorAnalytics.CollectionAllowed));
        friendRequestsRow.ShowValue(Text(LocKey.UiSettingsRowFriendRequests, "FRIEND REQUESTS"), FriendRequestsValue);
        friendRequestsRow.Interactable = friendRequestsKnown;
        accountRow.ShowValue(MainMenuScreenView.SettingsAccountTitle, MainMenuScreenView.SettingsAccountLabel);
        // Both ends of the plate get the same colour, so it is painted flat in either case.
        accountRowPlate.Top = accountRowPlate.Bottom = MainMenuScreenView.SettingsAccountIsDestructive ? DangerColor : accountRowBaseColor;
    }
}
