using Vantor.Engine.UI;
using Vantor.UI.Framework;

namespace Vantor.UI.Online;

/// <summary>The online hub's way into the two-player race: host a lobby, or join one.</summary>
public sealed class OnlineLobbyPanel : ScreenSection
{
    [Authored] Button hostButton, joinButton;
    [Authored] Node buttonsRow, comingSoonTag;
    [Authored] Text comingSoonLabel;

    protected override void OnBind()
    {
        BindButton(hostButton, OnlineMultiplayerPopup.ShowHost);
        BindButton(joinButton, OnlineMultiplayerPopup.ShowJoin);
        RefreshHold();
    }

    protected override void OnEnter() => RefreshHold();

    void RefreshHold()
    {
        ComingSoonNotice.ShowTag(comingSoonTag, comingSoonLabel, ComingSoonNotice.FriendLobbies);
        buttonsRow.Active = !ComingSoonNotice.FriendLobbies;
    }
}
