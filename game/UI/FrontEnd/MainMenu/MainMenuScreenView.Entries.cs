/*
 * Wires the buttons around the main menu's cards to their destinations and keeps their visibility,
 * locks and the friends badge current. Entries pairs buttons with actions, and binding and
 * unbinding both walk it. RefreshAccountUi runs when the screen is shown, when the online status
 * changes while it is visible, and after an account is deleted. It applies the feature gates, asks
 * for friend news, and sets the card locks.
 */
using Vantor.App;
using Vantor.Online;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Stores;

namespace Vantor.UI.FrontEnd;

// The buttons around the cards, and which of them the player has reached.
public sealed partial class MainMenuScreenView
{
    const string SettingsContentPath = "UI/Menu/Popups/SettingsMenuContentV5";
    const int MostNewsCounted = 99;

    [Authored(Optional = true)] Button licenseButton, settingsButton, friendsButton, clubStoreButton, earlyAccessButton;
    [Authored(Optional = true)] Node friendsLock, friendsDepth, friendsBadge;
    [Authored(Optional = true)] Text friendsBadgeCount;
    [Authored(Optional = true)] StoreOfferTicker storeTicker;

    (Button, Action)[] Entries =>
    [
        (licenseButton, LicenseCardPopup.ShowSelf), (settingsButton, OpenSettings), (friendsButton, OpenFriends),
        (clubStoreButton, OpenClubStore), (wheelSpinButton, OpenWheelSpin), (earlyAccessButton, EarlyAccessWelcome.Show),
    ];

    static void OpenSettings()
    {
        if (Assets.Load<Template>(SettingsContentPath) is not { } content)
            Log.Error("[Settings] Authored SettingsMenuContent prefab is missing.");
        else PopupService.Instance.Show(new PopupRequest("Settings", "", contentPrefab: content));
    }

    static void OpenFriends()
    {
        // The feature gate is asked first, so TryEnter does not run for a locked feature.
        if (CanOpen(FeatureId.PlayOnline) && OnlineAccess.TryEnter("Friends", requiresConnection: false, OnlineFeature.Friends))
            MenuNavigator.Instance.OpenFriends();
    }

    static void OpenWheelSpin()
    {
        if (CanOpen(FeatureId.WheelSpin)) MenuNavigator.Instance.OpenWheelSpin();
    }

    /// <summary>
    /// A hidden feature takes its button away, while a locked one leaves it visible but not
    /// interactable. The state is returned so that the caller can dress the parts around the
    /// button, even when the button itself is absent.
    /// </summary>
    static FeatureState ApplyFeatureButton(Button button, FeatureId feature)
    {
        FeatureDecision decision = FeatureAccess.Resolve(feature);
        button?.Node.Active = decision.State != FeatureState.Hidden;
        SetInteractable(button, decision.CanOpen);
        return decision.State;
    }

    void OpenClubStore()
    {
        if (!CanOpen(FeatureId.ClubStore)) return;
        // The store opens at the daily bonus if the ticker is showing free silver at the moment of
        // the press; without a ticker it opens at the top.
        bool showsBonus = storeTicker?.ShownKind == StoreTeaserKind.FreeSilver;
        MenuNavigator.Instance.OpenClubStore(showsBonus ? StoreSection.DailyBonus : StoreSection.Top);
    }

    void OnOnlineStatusChanged()
    {
        // A hidden screen can skip this, because OnShow refreshes the same things.
        if (Visible) RefreshAccountUi();
    }

    void RefreshAccountUi()
    {
        FeatureState friends = ApplyFeatureButton(friendsButton, FeatureId.PlayOnline);
        friendsDepth?.Active = friends != FeatureState.Hidden;
        friendsLock?.Active = friends == FeatureState.VisibleLocked;
        RefreshFriendsBadge();
        ApplyFeatureButton(clubStoreButton, FeatureId.ClubStore);
        for (int index = 0; index < menuRow.Cards.Count; index++) Card(index)!.SetLocked(!CanOpen(GateOf(index)), immediate: true);
    }

    void RefreshFriendsBadge()
    {
        // Passing null counts as zero news and hides the badge, so an old count does not linger
        // once friends are out of reach.
        if (SupabaseBootstrap.Instance is not { } backend || OnlineAccess.IsLocked || OnlineStatus.IsClosed(OnlineFeature.Friends))
            ShowFriendNews(null);
        else backend.FetchFriends(ShowFriendNews);
    }

    void ShowFriendNews(FriendsSnapshot? snapshot)
    {
        int count = (snapshot?.incoming?.Length ?? 0) + (snapshot?.FreshNews.Length ?? 0);
        // The fetch may answer after the badge has been destroyed.
        if (!friendsBadge.IsAlive()) return;
        friendsBadge.Active = count > 0;
        // Requests and fresh news are added up: 60 and 45 make 105, shown as "99+", while exactly
        // 99 is still written out.
        SetText(friendsBadgeCount, count > MostNewsCounted ? "99+" : LocaleFormatting.Integer(count));
    }
}
