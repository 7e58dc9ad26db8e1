/*
 * Holds the confirmations and the wording of outcomes. Each question goes through Confirm, which
 * asks first and then passes the backend to the action. Outcomes reach the player through
 * ShowOutcome, which leaves out what the screens show anyway, or straight through
 * FriendsCoordinator.Say. MessageAboutFriend and MessageAboutRequest differ from OutcomeMessage
 * only in NotFound, which means something else when the driver was picked from a list than when a
 * tag was typed.
 */
using Vantor.Online;
using Vantor.UI.Popups;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.Online;

// The questions and sentences about friends, which the licence card, the coordinator and the lobby use too.
public sealed partial class FriendsScreenView
{
    /// <summary>
    /// A removal that succeeds gives Removed, about which ShowOutcome is silent, so only failures
    /// are spoken of.
    /// </summary>
    public static void ConfirmRemoveFriend(string profileId, string? handle) => Confirm(profileId,
        Get(LocKey.UiFriendsRemoveTitle, "Remove Friend"),
        Format(LocKey.UiFriendsRemoveBody, "Remove {handle} from your friends?", Who(handle)), Get(LocKey.UiFriendsRemove, "REMOVE"),
        backend => backend.RemoveFriend(profileId, outcome =>
        {
            // Whoever has parted first only goes from the list.
            if (outcome != FriendActionOutcome.NotFound) ShowOutcome(outcome, handle);
        }));

    /// <summary>
    /// Unlike a removal, a block reports NotFound too, since then nobody has been blocked.
    /// </summary>
    public static void ConfirmBlockFriend(string profileId, string? handle) => Confirm(profileId,
        Get(LocKey.UiFriendsBlockTitle, "Block Driver"),
        Format(LocKey.UiFriendsBlockBody, "Block {handle}? They are removed from your friends and can't add you again.", Who(handle)),
        Get(LocKey.UiFriendsBlock, "BLOCK"),
        backend => backend.BlockPlayer(profileId, outcome => ShowOutcome(outcome, handle)));

    /// <summary>For a driver who is no friend. Once it is done, only the completion hears of it.</summary>
    public static void ConfirmBlockDriver(string profileId, string? handle, Action<FriendActionOutcome>? onComplete) => Confirm(profileId,
        Get(LocKey.UiFriendsBlockTitle, "Block Driver"),
        Format("ui.friends.block_board_body", "Block {handle}? You won't see them on any board.", Who(handle)),
        Get(LocKey.UiFriendsBlock, "BLOCK"),
        backend => backend.BlockPlayer(profileId, outcome =>
        {
            // A failure is told before the completion runs. The completion gets every outcome, so
            // it has to check for Done itself.
            if (outcome != FriendActionOutcome.Done) FriendsCoordinator.Say(OutcomeMessage(outcome, handle));
            onComplete?.Invoke(outcome);
        }));

    /// <summary>
    /// Reached when a typed tag belongs to a blocked driver. One confirmation covers two calls, the
    /// unblocking and the request.
    /// </summary>
    static void ConfirmUnblock(FriendEntry driver) => Confirm(driver.id,
        Get("ui.friends.unblock_title", "Unblock Driver"),
        Format("ui.friends.unblock_body", "You have blocked {handle}. Unblock them and send a friend request?", Who(driver.handle)),
        Get("ui.friends.unblock", "UNBLOCK"),
        backend => backend.UnblockPlayer(driver.id, outcome =>
        {
            // The request waits for Done, because a driver who is still blocked would not be
            // found. It goes by id, so the tag need not be typed again.
            if (outcome == FriendActionOutcome.Done) AddDriver(driver.id, driver.handle);
            else ShowOutcome(outcome, driver.handle);
        }));

    /// <summary>
    /// Doesn't use Confirm, as the choice of a reason already serves as the confirmation.
    /// </summary>
    public static void OpenReport(string profileId, string? handle)
    {
        if (string.IsNullOrEmpty(profileId)) return;
        string title = Get("ui.friends.report_title", "Report Driver");
        // The label is translated, but the reason is sent to the server as it stands. Changing or
        // translating "name", "cheating" or "other" would change what the server receives.
        PopupButtonDefinition Reason(string label, string reason) => new(label, _ => SupabaseBootstrap.Instance.ReportPlayer(
            profileId, reason, outcome => FriendsCoordinator.Say(ReportMessage(outcome), title)));

        PopupService.Instance.Show(new PopupRequest(title, Format("ui.friends.report_body", "Why report {handle}?", Who(handle)),
        [
            Reason(Get("ui.friends.report_name", "BAD NAME"), "name"), Reason(Get("ui.friends.report_cheating", "CHEATING"), "cheating"),
            Reason(Get("ui.friends.report_other", "OTHER"), "other"),
        ]));
    }

    /// <summary>Says nothing of what the screens show by themselves.</summary>
    public static void ShowOutcome(FriendActionOutcome outcome, string? handle = null)
    {
        // These four change a list or a button, and that is answer enough. An outcome added here
        // is no longer announced by any caller of ShowOutcome.
        bool silent = outcome is FriendActionOutcome.Accepted or FriendActionOutcome.Declined or FriendActionOutcome.Removed
            or FriendActionOutcome.Done;
        if (!silent) FriendsCoordinator.Say(OutcomeMessage(outcome, handle));
    }

    /// <summary>Fills "{handle}" in a sentence. A name from the server is never read as a tag.</summary>
    internal static object Who(string? handle) =>
        new { handle = SupabaseBootstrap.NormalizeFriendHandle(handle) ?? UserTextFont.Prepare(handle) };

    /// <summary>
    /// The text may be a handle from the server or what the player has typed, and may be null. Who
    /// normalizes it if it is a full tag and otherwise prepares it for display.
    /// </summary>
    public static string OutcomeMessage(FriendActionOutcome outcome, string? text)
    {
        object who = Who(text);
        // The arm for a private server must stand before the plain NotFound, or it would never be
        // reached. Outcomes without a sentence of their own, such as Failed or Removed, end in the
        // general failure message, so callers filter out the silent successes first.
        return outcome switch
        {
            FriendActionOutcome.Requested =>
                Format(LocKey.UiFriendsSent, "Friend request sent to {handle}. They need to add you back.", who),
            FriendActionOutcome.Accepted => Format(LocKey.UiFriendsNowFriends, "You and {handle} are friends now.", who),
            FriendActionOutcome.AlreadyRequested =>
                Format(LocKey.UiFriendsAlreadySent, "Request already sent to {handle}. They need to add you back.", who),
            FriendActionOutcome.AlreadyFriends =>
                Format(LocKey.UiFriendsAlreadyFriends, "You and {handle} are already friends.", who),
            FriendActionOutcome.NotFound when ServerScope.IsPrivate => AloneMessage,
            FriendActionOutcome.NotFound => Get(LocKey.UiFriendsNotFound, "No driver with that tag."),
            FriendActionOutcome.Self => Get(LocKey.UiFriendsSelf, "That's your own tag."),
            FriendActionOutcome.FriendsFull => Get(LocKey.UiFriendsFull, "Your friends list is full (100)."),
            FriendActionOutcome.TheirFriendsFull => Get(LocKey.UiFriendsTheirFull, "Their friends list is full."),
            FriendActionOutcome.TheirRequestsFull =>
                Get("ui.friends.their_requests_full", "They have too many requests. Try later."),
            FriendActionOutcome.BlocksFull => Get(LocKey.UiFriendsBlocksFull, "You have blocked too many drivers."),
            FriendActionOutcome.RateLimited => Get(LocKey.UiFriendsRateLimited, "You added a lot of drivers today. Try again tomorrow."),
            FriendActionOutcome.NameRequired => Get(LocKey.UiFriendsNameRequired, "Pick your driver name first."),
            FriendActionOutcome.Offline => OfflineMessage,
            _ => FailedMessage,
        };
    }

    /// <summary>For what only friends can do: whoever is not found there has parted meanwhile.</summary>
    internal static string MessageAboutFriend(FriendActionOutcome outcome, string? handle) => outcome == FriendActionOutcome.NotFound
        ? Format("ui.friends.no_longer", "{handle} is no longer your friend.", Who(handle))
        : OutcomeMessage(outcome, handle);

    /// <summary>For a driver whom the player has met, so that there is one: whoever is not found takes no requests.</summary>
    internal static string MessageAboutRequest(FriendActionOutcome outcome, string? handle) => outcome == FriendActionOutcome.NotFound
        ? Format("ui.friends.takes_no_requests", "{handle} takes no friend requests.", Who(handle))
        : OutcomeMessage(outcome, handle);

    /// <summary>
    /// These are properties and not fields, so the text is looked up at each use and follows a
    /// change of language.
    /// </summary>
    static string AloneMessage => Get("ui.friends.private_server", "You are alone on this server. Friends meet on one that you share.");
    static string OfflineMessage => Get(LocKey.UiFriendsOfflineAction, "You're offline. Reconnect and try again.");
    static string FailedMessage => Get(LocKey.UiFriendsFailed, "Something went wrong. Try again.");

    /// <summary>
    /// Reports have an outcome type of their own, so the sentences about friends can't be used,
    /// apart from the two for offline and failure.
    /// </summary>
    static string ReportMessage(ReportOutcome outcome) => outcome switch
    {
        ReportOutcome.Sent => Get("ui.friends.report_sent", "Thanks. We will take a look."),
        ReportOutcome.RateLimited => Get("ui.friends.report_limit", "Too many reports. Try later."),
        ReportOutcome.Self => Get("ui.friends.report_self", "You can't report yourself."),
        ReportOutcome.NotFound => Get("ui.friends.report_unknown", "We can't find this driver."),
        ReportOutcome.Offline => OfflineMessage,
        _ => FailedMessage,
    };

    /// <summary>
    /// The shared path of all confirmations here. Without an id no question is asked, as the action
    /// would have nobody to act on.
    /// </summary>
    static void Confirm(string? profileId, string title, string message, string confirmLabel, Action<SupabaseBootstrap> confirmed)
    {
        if (string.IsNullOrEmpty(profileId)) return;
        PopupService.Instance.ShowConfirmation(title, message, confirmLabel, () =>
        {
            // The backend is looked up when the player confirms, not when the popup opens, because
            // it may have gone in between. Then the confirmation does nothing.
            if (SupabaseBootstrap.Instance is { } backend) confirmed(backend);
        });
    }
}
