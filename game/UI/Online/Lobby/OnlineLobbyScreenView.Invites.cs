/*
 * Lets a host who waits alone call in a second driver, by inviting a friend or by sharing a link.
 * OpenInvite fetches the friends and lists a few of them; a choice goes to InviteOrJoin, which
 * looks through the open lobbies and then either sends the invite or offers to move to the
 * friend's own lobby. The answers come in callbacks, which check the state again before acting, as
 * the lobby may have filled or closed in between.
 */
using Vantor.Online;
using Vantor.UI.Popups;

namespace Vantor.UI.Online;

// The ways to call someone in.
public sealed partial class OnlineLobbyScreenView
{
    const int MostInvitable = 8;

    /// <summary>
    /// Holds off a second fetch while one is running. OnShow clears it as well, so an unanswered
    /// request does not block the button on the next visit.
    /// </summary>
    bool asksForFriends;
    PopupHandle? inviteMenu;

    static string FriendsTitle => Text(LocKey.UiFriendsTitle, "Friends");

    void OpenInvite()
    {
        if (asksForFriends || PopupService.Instance is not { } popups || SupabaseBootstrap.Instance is not { } backend) return;
        asksForFriends = true;
        backend.FetchFriends(snapshot =>
        {
            // Cleared ahead of the early returns, so that whatever the outcome the next tap can
            // ask again.
            asksForFriends = false;
            // A late answer does not come between the player and what he has opened since.
            if (!Visible || popups.IsOpen) return;
            if (snapshot?.friends is not { Length: > 0 } friends)
            {
                popups.ShowMessage(FriendsTitle, Text(LocKey.UiFriendsInviteNone, "Add a friend to invite them."));
                return;
            }
            // The dates are compared as plain text, and a friend without one counts as "" and so
            // sorts last. With ten friends, the two at the end are left out.
            var latest = friends.OrderByDescending(friend => friend.last_raced ?? "", StringComparer.Ordinal).Take(MostInvitable);
            inviteMenu = popups.ShowContextMenu(
                inviteButton.Node.Rect(), [.. latest.Select(friend => new PopupButtonDefinition(UserTextFont.Prepare(friend.handle), _ => InviteOrJoin(friend)))]);
        }, forceRefresh: true);    // who sits beside the player may have added them back a moment ago
    }

    // Two who call each other in would both wait for ever, each in a lobby of their own.
    void InviteOrJoin(FriendEntry friend) => SupabaseBootstrap.Instance.FetchLobbies(lobbies =>
    {
        // The opponent may have arrived while the lobbies were being fetched, and then neither an
        // invite nor a move makes sense.
        if (!AwaitsOpponent) return;
        if (Array.Find(lobbies, lobby => lobby.host == friend.id) is not { } theirs) Invite(friend);
        else PopupService.Instance.ShowConfirmation(LocalizationService.Get(LocKey.UiFriendsInviteTitle, "Race Invite"),
            LocalizationService.Format("ui.lobby.both_host", "{handle} is waiting in a lobby too.", FriendsScreenView.Who(friend.handle)),
            LocalizationService.Get(LocKey.UiFriendsJoin, "JOIN"), () => OnlineMultiplayerPopup.ChangeLobby(theirs.join_code),
            LocalizationService.Get(LocKey.UiFriendsNewsLater, "LATER"));
    });

    void Invite(FriendEntry friend) => FriendLobbyTracker.Instance?.Invite(friend.id!, outcome =>
    {
        if (!AwaitsOpponent) return;
        if (outcome != FriendActionOutcome.Done) FriendsCoordinator.Say(FriendsScreenView.MessageAboutFriend(outcome, friend.handle));
        else FriendsCoordinator.Say(LocalizationService.Format(LocKey.UiFriendsInvited,
            "Invite sent to {handle}. They will see it when they open the game or Friends.", FriendsScreenView.Who(friend.handle)));
    });

    void ShareLobby()
    {
        // Without a session there is no lobby for a link to lead to.
        if (Service?.Session == null) return;
        string link = InviteLinks.LobbyLink(Service.JoinCode, LocalPlayerProfile.Handle);
        string text = LocalizationService.Format(LocKey.UiFriendsShareLobby, "Race me in Vantor: {link}", new { link });
        // A false return is answered with the word that the link was copied; after a true one
        // nothing more is said.
        if (!ShareSheet.Share(text, Text(LocKey.UiLobbyShare, "SHARE")))
            FriendsCoordinator.Say(Text(LocKey.UiFriendsLinkCopied, "Link copied. Share it with a friend."));
    }
}
