using Vantor.Localization;
using Vantor.Save;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.Online;

/// <summary>
/// Lists a hosted session for friends while it waits for an opponent, offers their invites, and reports each live race once.
/// </summary>
public sealed class FriendLobbyTracker : Component
{
    const float RenewSeconds = 120, InviteWaitSeconds = 3;

    readonly HashSet<string> reportedSessions = [], offeredInvites = [];
    Listing hosted;
    Routine renewing;
    string listedCode;
    FriendLobby pendingInvite;
    bool inviteCheckQueued;

    public sealed record Listing(string JoinCode, string TrackId, string ModeId);

    public static FriendLobbyTracker Instance { get; private set; }

    /// <summary>The hosted session is reached by its code alone.</summary>
    public static bool CodeOnly { get; set; }

    // Awaits MultiplayerSessionService: call Evaluate at each of its state changes and each race phase, and ReportResult at Results

    /// <param name="session">What the player hosts; null when nothing.</param>
    /// <param name="waiting">It is in its lobby and nobody has joined.</param>
    public void Evaluate(Listing session, bool waiting)
    {
        hosted = session;
        if (session != null && waiting && !CodeOnly && FriendsCoordinator.IsReady)
        {
            if (session.JoinCode != listedCode) List(RenewWhileHosting());
        }
        else if (listedCode != null)
        {
            listedCode = null;
            renewing?.Stop();
            SupabaseBootstrap.Instance?.CloseLobby();
        }
    }

    public void Invite(string friendId, Action<FriendActionOutcome> onComplete) => Open(!CodeOnly && listedCode != null, opened =>
    {
        if (!opened || hosted == null)
        {
            onComplete?.Invoke(FriendActionOutcome.Failed);
            return;
        }
        if (listedCode == null) List(RenewInvitedOnly());
        SupabaseBootstrap.Instance.InviteToLobby(friendId, onComplete);
    });

    /// <param name="iWon">Null for a dead heat or no contest.</param>
    public void ReportResult(string sessionId, double startTimestamp, string opponentHandle, bool? iWon)
    {
        string race = $"{sessionId}:{startTimestamp:R}";
        if (!FriendsCoordinator.IsReady || !reportedSessions.Add(race) || DriverHandle.TagOf(opponentHandle) == 0) return;
        SupabaseBootstrap.Instance.ReportLiveResult(race, opponentHandle, iWon, null);
        FriendsCoordinator.Instance?.OfferAddFriend(opponentHandle);
    }

    internal static void Join(string joinCode)
    {
        if (ComingSoonNotice.FriendLobbies) ComingSoonNotice.Show();
        // Awaits OnlineMultiplayerPopup: JoinWithCode in place of the line above, since it shows that notice itself
    }

    protected override void OnCreate() => Instance = this;

    protected override void OnEnable()
    {
        SafeMoment.Changed += CheckInvites;
        OnlineStatus.Changed += CheckInvites;
    }

    protected override void OnDisable()
    {
        SafeMoment.Changed -= CheckInvites;
        OnlineStatus.Changed -= CheckInvites;
    }

    protected override void OnFirstFrame() => CheckInvites();

    protected override void OnFocus(bool focused)
    {
        if (focused) CheckInvites();
    }

    protected override void OnDestroy() => (Instance, CodeOnly) = (null, false);

    void List(IEnumerator renewal)
    {
        listedCode = hosted.JoinCode;
        renewing?.Stop();
        renewing = StartRoutine(renewal);
    }

    void Open(bool visible, Action<bool> onComplete = null)
    {
        if (hosted == null || SupabaseBootstrap.Instance is not { } backend) onComplete?.Invoke(false);
        else backend.OpenLobby(hosted.JoinCode, hosted.TrackId, hosted.ModeId, visible, onComplete);
    }

    IEnumerator RenewWhileHosting()
    {
        while (true)
        {
            Open(visible: true);
            yield return Wait.RealSeconds(RenewSeconds);
        }
    }

    IEnumerator RenewInvitedOnly()
    {
        while (true)
        {
            yield return Wait.RealSeconds(RenewSeconds);
            Open(visible: false);
        }
    }

    void CheckInvites()
    {
        if (!FriendsCoordinator.IsReady || ComingSoonNotice.FriendLobbies || OnlineStatus.IsClosed(OnlineFeature.Lobbies)) return;
        SupabaseBootstrap.Instance.FetchLobbies(lobbies =>
        {
            pendingInvite = Array.Find(lobbies, lobby => lobby.invited && !offeredInvites.Contains(lobby.host + lobby.join_code));
            if (pendingInvite != null && !inviteCheckQueued) StartRoutine(OfferWhenSafe());
        }, allowStale: true);
    }

    IEnumerator OfferWhenSafe()
    {
        inviteCheckQueued = true;
        yield return SafeMoment.WaitFor(() => SafeMoment.MayLeave, InviteWaitSeconds);
        inviteCheckQueued = false;
        // Awaits MultiplayerSessionService: offer nothing while a session is active, hosted or joined
        if (pendingInvite is not { } lobby || !SafeMoment.MayLeave || hosted != null) yield break;
        offeredInvites.Add(lobby.host + lobby.join_code);
        PopupService.Instance?.ShowConfirmation(LocalizationService.Get(LocKey.UiFriendsInviteTitle, "Race Invite"),
            LocalizationService.Format(LocKey.UiFriendsInviteBody, "{handle} invited you to race.", new { lobby.handle }),
            LocalizationService.Get(LocKey.UiFriendsJoin, "JOIN"), () => Join(lobby.join_code),
            LocalizationService.Get(LocKey.UiFriendsNewsLater, "LATER"));
    }
}
