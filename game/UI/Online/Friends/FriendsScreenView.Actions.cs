/*
 * Turns taps on rows and popup buttons into backend calls, and their outcomes into messages. The
 * row handlers copy the driver out of the row first, because rows are reused while an answer is on
 * its way. Answers to requests pass through the answered set, which stops a second tap from
 * sending again until a new list arrives or the call fails. Adding by tag runs from OpenAddFriend
 * to SendRequest and, if nobody is found, to AnswerNotFound, which looks among the blocked
 * drivers.
 */
using Vantor.Online;
using Vantor.UI.Popups;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.Online;

// What the rows and buttons do.
public sealed partial class FriendsScreenView
{
    const int LongestHandle = 21;

    /// <summary>The requests that are answered already, though the list still shows them.</summary>
    readonly HashSet<string?> answered = [];

    /// <summary>
    /// Only the two outcomes that are special to Respect are worded here. The others fall through
    /// to the shared sentences about friends.
    /// </summary>
    internal static void GiveCarRespect(FriendEntry friend) => SupabaseBootstrap.Instance.GiveRespect(friend.id, "car", outcome =>
        FriendsCoordinator.Say(outcome switch
        {
            FriendActionOutcome.RespectGiven => Format(
                LocKey.UiFriendsRespectGiven, "You gave {handle} Respect for their car.", Who(friend.handle)),
            FriendActionOutcome.AlreadyRespected => Get(LocKey.UiFriendsRespectAlready, "You already gave Respect for this car."),
            _ => MessageAboutFriend(outcome, friend.handle),
        }));

    internal static void AddDriver(string? profileId, string? handle) => SupabaseBootstrap.Instance.SendFriendRequestTo(
        profileId, outcome => FriendsCoordinator.Say(MessageAboutRequest(outcome, handle)));

    /// <summary>
    /// The feed also holds rows of people who are not on the friends list, such as the player's own
    /// gifts, so the list is asked before a menu opens.
    /// </summary>
    void OnRowTapped(FriendBoardRowView row)
    {
        if (row.Entry is not { } friend || PopupService.Instance is not { } popups || snapshot?.IsFriend(friend.id) != true) return;
        rowMenu?.Close();
        rowMenu = popups.ShowContextMenu(
            row.Node.Rect(),
            new PopupButtonDefinition(
                Get("ui.friends.profile", "PROFILE"), _ => LicenseCardPopup.ShowFriend(friend.id, friend.handle), icon: profileIcon),
            new PopupButtonDefinition(Get(LocKey.UiFriendsRespect, "RESPECT"), _ => GiveCarRespect(friend), icon: respectIcon));
    }

    /// <summary>
    /// The payload's type decides what the button means. Only incoming requests have a button and
    /// no payload, so they land in the default case. A new kind of row with a button needs a
    /// payload and a case of its own.
    /// </summary>
    void OnRowAction(FriendBoardRowView row)
    {
        if (SupabaseBootstrap.Instance is not { } backend) return;
        FriendEntry driver = row.Entry!;    // by the time of the answer the row may show another
        switch (row.Payload)
        {
            case FriendNews news:
                backend.MarkFriendNewsSeen(null);
                // Asked again although the button was shown for it, since the answer may have
                // changed and the track is needed here.
                if (FriendsCoordinator.CanRace(news, out var track)) FriendsCoordinator.StartChallenge(news, track);
                break;
            case FriendLobby lobby:
                OnlineMultiplayerPopup.JoinWithCode(lobby.join_code);
                break;
            default:
                // Add returns false for an id that is already in the set, so a double tap sends
                // one answer.
                if (answered.Add(driver.id)) backend.AnswerFriendRequest(driver.id, accept: true, outcome => TakeAnswer(driver, outcome));
                break;
        }
    }

    void OnRowDeclined(FriendBoardRowView row)
    {
        FriendEntry driver = row.Entry!;
        // The backend is checked first, so that a driver isn't marked as answered when nothing can
        // be sent.
        if (SupabaseBootstrap.Instance is not { } backend || !answered.Add(driver.id)) return;
        // The same button declines an incoming request and takes back a sent one. Whoever is not
        // among the incoming is handled as the latter.
        if (snapshot?.incoming?.Any(entry => entry.id == driver.id) == true)
            backend.AnswerFriendRequest(driver.id, accept: false, outcome => TakeAnswer(driver, outcome));
        else backend.RemoveFriend(driver.id, outcome => TakeAnswer(driver, outcome));
    }

    void TakeAnswer(FriendEntry driver, FriendActionOutcome outcome)
    {
        // Then no new list is on its way.
        if (outcome is FriendActionOutcome.Offline or FriendActionOutcome.Failed) answered.Remove(driver.id);
        // One that was taken back meanwhile only goes from the list.
        if (outcome != FriendActionOutcome.NotFound) ShowOutcome(outcome, driver.handle);
    }

    /// <summary>
    /// The popup stays open on ADD, because SendRequest closes it or shows an error once the
    /// outcome is known. The validator returns null for a tag that can be sent.
    /// </summary>
    static void OpenAddFriend() => PopupService.Instance.Show(new PopupRequest(
        Get(LocKey.UiFriendsAddTitle, "Add Friend"), Get(LocKey.UiFriendsAddBody, "Type their full tag. They need to add you back."),
        [new PopupButtonDefinition(Get(LocKey.UiFriendsAddButton, "ADD"), SendRequest, closesPopup: false, style: PopupButtonStyle.Act)],
        new PopupInputDefinition(Get(LocKey.UiFriendsAddField, "Vurov#0042"), characterLimit: LongestHandle,
            validator: text => SupabaseBootstrap.NormalizeFriendHandle(text) != null ? null
                : Get(LocKey.UiFriendsAddInvalid, "Type their full tag, like Vurov#0042."),
            // Licence and friends' page show the digits apart from the name.
            characterFilter: static typed => typed != ' ', readPasted: InviteLinks.HandleIn))
    { Sign = "UI/Icons/friend" });

    static void SendRequest(PopupActionContext popup)
    {
        if (SupabaseBootstrap.Instance is not { } backend)
        {
            popup.Close();
            return;
        }
        popup.SetBusy();
        backend.SendFriendRequest(popup.InputValue, outcome =>
        {
            // The player may have closed the popup while waiting, and then nothing more is said.
            if (!popup.IsOpen) return;
            if (outcome == FriendActionOutcome.NotFound)
            {
                // The popup stays open during this second call, so AnswerNotFound has to check
                // again that it still is.
                backend.FetchFriends(known => AnswerNotFound(popup, known));
                return;
            }
            if (outcome == FriendActionOutcome.Self)
            {
                popup.SetError(OutcomeMessage(outcome, popup.InputValue));
                return;
            }
            popup.Close();
            ShowOutcome(outcome, popup.InputValue);
        });
    }

    // A driver whom the player has blocked is not found either.
    static void AnswerNotFound(PopupActionContext popup, FriendsSnapshot? known)
    {
        if (!popup.IsOpen) return;
        string? handle = SupabaseBootstrap.NormalizeFriendHandle(popup.InputValue);
        // The typed text is normalized first, to have the same form as the listed handles. If the
        // list couldn't be fetched, known is null and the plain "not found" error appears.
        if (known?.blocked?.FirstOrDefault(entry => Ids.SameIgnoringCase(entry.handle, handle)) is not { } blocked)
        {
            popup.SetError(OutcomeMessage(FriendActionOutcome.NotFound, popup.InputValue));
            return;
        }
        popup.Close();
        ConfirmUnblock(blocked);
    }

    static void ShareLink()
    {
        // Without a tag there is no full handle for others to type. Render disables the button by
        // the same rule.
        if (LocalPlayerProfile.Tag < 1) return;
        if (ServerScope.IsPrivate)
        {
            FriendsCoordinator.Say(AloneMessage);
            return;
        }
        string handle = LocalPlayerProfile.Handle;
        string text = Format(LocKey.UiFriendsShareFriend, "Add me on Vantor: {handle} {link}",
            new { handle, link = InviteLinks.FriendLink(handle) });
        // True ends it here. Otherwise a popup tells the player that the link was copied.
        if (ShareSheet.Share(text, Get(LocKey.UiFriendsscreenLabelShare, "SHARE"))) return;
        PopupService.Instance.ShowMessage(Get(LocKey.UiFriendsCopiedTitle, "Link Copied"),
            Format(LocKey.UiFriendsCopiedBody, "Share this link so friends can add you: {handle}", new { handle }));
    }
}
