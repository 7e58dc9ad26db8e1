using Vantor.Online;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Online;

/// <summary>The online hub's way into the two-player race: host a lobby, or join one.</summary>
public sealed class OnlineLobbyPanel : ScreenSection
{
    [Authored] Button hostButton, joinButton;
    [Authored] Node buttonsRow, comingSoonTag, closedSign;
    [Authored] Text comingSoonLabel;

    protected override void OnBind()
    {
        BindButton(hostButton, OnlineMultiplayerPopup.ShowHost);
        BindButton(joinButton, OnlineMultiplayerPopup.ShowJoin);
        OnlineStatus.Changed += RefreshHold;
        RefreshHold();
    }

    protected override void OnUnbind() => OnlineStatus.Changed -= RefreshHold;

    protected override void OnEnter() => RefreshHold();

    void RefreshHold()
    {
        ComingSoonNotice.ShowTag(comingSoonTag, comingSoonLabel, ComingSoonNotice.FriendLobbies);
        buttonsRow.Active = !ComingSoonNotice.FriendLobbies;

        // Closed buttons still take taps, and say why.
        closedSign.Active = buttonsRow.Active && (OnlineAccess.IsLocked || OnlineStatus.IsClosed(OnlineFeature.Lobbies));
    }
}
