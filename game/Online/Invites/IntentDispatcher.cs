using Vantor.Data;
using Vantor.Localization;
using Vantor.App;
using Vantor.Save;

namespace Vantor.Online;

/// <summary>Acts on the invites in the inbox, each at a quiet moment.</summary>
public sealed class IntentDispatcher : Component
{
    const float SettleWaitSeconds = 3;

    bool queued, notOpenShown;
    string sending;

    protected override void OnEnable()
    {
        InviteInbox.Changed += Queue;
        SafeMoment.Changed += Queue;
        OnlineStatus.Changed += Queue;
        SupabaseBootstrap.FriendsChanged += Queue;
    }

    protected override void OnDisable()
    {
        InviteInbox.Changed -= Queue;
        SafeMoment.Changed -= Queue;
        OnlineStatus.Changed -= Queue;
        SupabaseBootstrap.FriendsChanged -= Queue;
    }

    protected override void OnFirstFrame() => Queue();

    void Queue()
    {
        if (!queued && InviteInbox.HasWork) StartRoutine(RunWhenSettled());
    }

    IEnumerator RunWhenSettled()
    {
        queued = true;
        yield return SafeMoment.WaitFor(() => SafeMoment.MayShow, SettleWaitSeconds);
        queued = false;
        if (SafeMoment.MayShow && !TryLobby()) TryFriend();
    }

    bool TryLobby()
    {
        if (!InviteInbox.TryGetLobby(out string code, out _, out bool late)) return false;
        if (late)
        {
            InviteInbox.ClearLobby();
            FriendsCoordinator.Say(LocalizationService.Get(LocKey.UiFriendsLobbyClosed, "That lobby has closed."));
            return true;
        }
        if (!FeatureAccess.Resolve(FeatureId.PlayOnline).CanOpen || OnlineStatus.IsLocked)
        {
            InviteInbox.ClearLobby();
            if (notOpenShown) return false;
            notOpenShown = true;
            FriendsCoordinator.Say(LocalizationService.Get(LocKey.UiFriendsLinkNotOpen, "Online races open after you beat Vurov."));
            return true;
        }
        if (!FriendsCoordinator.IsReady || !SafeMoment.MayLeave) return false;
        // Awaits MultiplayerSessionService: in that very session, forget the invite; hosting alone, leave first; in any other, keep it
        InviteInbox.ClearLobby();
        FriendLobbyTracker.Join(code);
        return true;
    }

    void TryFriend()
    {
        if (InviteInbox.NextFriendAdd is not { } handle || !FriendsCoordinator.IsReady || sending != null) return;
        if (Ids.SameIgnoringCase(SupabaseBootstrap.NormalizeFriendHandle(handle), LocalPlayerProfile.Handle))
        {
            InviteInbox.RemoveFriend(handle);
            FriendsCoordinator.Say(LocalizationService.Get(LocKey.UiFriendsOwnLink, "That's your own link."));
            return;
        }
        sending = handle;
        SupabaseBootstrap.Instance.SendFriendRequest(handle, outcome =>
        {
            sending = null;
            if (outcome is FriendActionOutcome.NameRequired or FriendActionOutcome.Offline or FriendActionOutcome.Failed) return;
            InviteInbox.RemoveFriend(handle);
            FriendsCoordinator.SayOutcome(outcome, handle);
            Queue();
        });
    }
}
