/*
 * Works through InviteInbox, one invite per run. The inbox, the screen state, the online status
 * and friend changes all lead to Queue, which starts RunWhenSettled if there is work. That waits
 * for MayAct and then tries a foreign link, a lobby and a friend link, in this order. What cannot
 * be handled yet stays in the inbox until a later event queues another run.
 */
using Vantor.Multiplayer;
using Vantor.App;
using Vantor.UI.Online;

namespace Vantor.Online;

/// <summary>Acts on the invites in the inbox, each at a quiet moment.</summary>
public sealed class IntentDispatcher : Component
{
    const float SettleWaitSeconds = 3;

    /// <summary>
    /// While queued is true a routine is waiting, so a burst of events starts only one.
    /// notOpenShown limits the message about locked online races to once per component.
    /// </summary>
    bool queued, notOpenShown;
    /// <summary>
    /// The handle whose request is under way; until it is answered no other friend link is sent.
    /// </summary>
    string? sending;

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

    /// <summary>
    /// An invite stored before OnEnable subscribed raised its event unheard, so the inbox is
    /// checked once here.
    /// </summary>
    protected override void OnFirstFrame() => Queue();

    void Queue()
    {
        if (!queued && InviteInbox.HasWork) StartRoutine(RunWhenSettled());
    }

    IEnumerator RunWhenSettled()
    {
        queued = true;
        yield return SafeMoment.WaitFor(() => MayAct, SettleWaitSeconds);
        // Cleared before acting, so that events raised by the action can queue the next run. If
        // the wait ran out, the routine ends and the invite stays.
        queued = false;
        if (!MayAct) yield break;
        if (InviteInbox.TakeForeign())
            FriendsCoordinator.Say("That link is for another server. Start the game with that server's address first.");
        else if (!TryLobby()) TryFriend();
    }

    static bool MayAct => SafeMoment.MayShow || SafeMoment.AwaitsRival;

    /// <summary>
    /// True means something was said or opened, so the friend link waits for another run. False
    /// lets TryFriend have its turn.
    /// </summary>
    bool TryLobby()
    {
        if (!InviteInbox.TryGetLobby(out string? code, out _, out bool late)) return false;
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
        // The code stays in the inbox here, to be tried again after a later event.
        if (!FriendsCoordinator.IsReady || !(SafeMoment.MayLeave || SafeMoment.AwaitsRival)) return false;
        if (MultiplayerSessionService.Instance is not { Session: { } session } service)
        {
            InviteInbox.ClearLobby();
            OnlineMultiplayerPopup.JoinWithCode(code);
            return true;
        }
        bool alreadyThere = service.JoinCode == MultiplayerSessionService.NormalizeJoinCode(code);
        bool hostsAlone = session is { IsHost: true, PlayerCount: <= 1 };
        // A lobby the player is already in needs no action, and a host without a guest may change
        // over. In other sessions the code is kept, so it can still be used if the session ends
        // before it is late.
        if (alreadyThere || hostsAlone) InviteInbox.ClearLobby();
        if (alreadyThere || !hostsAlone) return false;
        OnlineMultiplayerPopup.ChangeLobby(code);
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
        // Set before sending, because the callback clears it and may run within the call.
        sending = handle;
        SupabaseBootstrap.Instance.SendFriendRequest(handle, outcome =>
        {
            sending = null;
            // These outcomes keep the link for a later event. Queue is not called for them, or the
            // same request would be repeated straight away.
            if (outcome is FriendActionOutcome.NameRequired or FriendActionOutcome.Offline or FriendActionOutcome.Failed) return;
            InviteInbox.RemoveFriend(handle);
            FriendsCoordinator.SayOutcome(outcome, handle);
            Queue();
        });
    }
}
