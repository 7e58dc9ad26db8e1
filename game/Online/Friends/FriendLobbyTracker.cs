/*
 * Keeps the server's lobby listing in step with the hosted session and puts friends' invites
 * before the player. Session events call Evaluate, which lists or closes the lobby and reports a
 * race that has reached its results; Hook moves those subscriptions when the service instance
 * changes. Invites are looked for after state changes, on focus and on a timer, and pass through
 * pendingInvite to OfferWhenSafe. listedCode, null while nothing is listed, tells Evaluate whether
 * there is a lobby to open or close.
 */
using Vantor.Multiplayer;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Popups;

namespace Vantor.Online;

/// <summary>
/// Lists a hosted session for friends while it waits for an opponent, offers their invites, and reports each live race once.
/// </summary>
public sealed class FriendLobbyTracker : Component
{
    const float RenewSeconds = 120, InviteWaitSeconds = 3, InviteLookSeconds = 20;

    /// <summary>
    /// Keys of reported races stay for the life of the component, while offered invites are pruned
    /// at each fetch to those still standing.
    /// </summary>
    readonly HashSet<string> reportedSessions = [], offeredInvites = [];
    MultiplayerSessionService? hookedService;
    Routine renewing;
    string? listedCode;
    FriendLobby? pendingInvite;
    bool inviteCheckQueued;

    public static FriendLobbyTracker? Instance { get; private set; }

    /// <summary>The hosted session is reached by its code alone.</summary>
    public static bool CodeOnly { get; set; }

    static MultiplayerSessionService? Service => MultiplayerSessionService.Instance;

    /// <summary>
    /// The lobby is opened on the server first and the invite follows in the callback. It is opened
    /// as visible only if it is listed already and CodeOnly is off, so inviting one friend does not
    /// by itself show the session to others.
    /// </summary>
    public void Invite(string friendId, Action<FriendActionOutcome> onComplete) => Open(!CodeOnly && listedCode != null, opened =>
    {
        // The answer comes later, and by then the session may have ended or have another host.
        if (!opened || Service is not { IsHost: true })
        {
            onComplete?.Invoke(FriendActionOutcome.Failed);
            return;
        }
        // A lobby that is listed keeps the renewal it has; only an unlisted one starts the
        // invited-only loop.
        if (listedCode == null) List(RenewInvitedOnly());
        SupabaseBootstrap.Instance.InviteToLobby(friendId, onComplete);
    });

    /// <summary>Lists the hosted session while it waits for an opponent, and reports each race that ends.</summary>
    internal void Evaluate()
    {
        // Without a service the phase counts as Offline, so a lobby still listed is closed below.
        MultiplayerPhase phase = Service?.Lifecycle.Phase ?? MultiplayerPhase.Offline;
        if (phase == MultiplayerPhase.Results) ReportResult();
        bool waiting = phase == MultiplayerPhase.Lobby && Service is { IsHost: true, Session.PlayerCount: <= 1 };
        if (waiting && !CodeOnly && FriendsCoordinator.IsReady)
        {
            // Session events come often. The same code leaves the running renewal alone, and only
            // a new code lists again.
            if (Service!.JoinCode != listedCode) List(RenewWhileHosting());
        }
        else if (listedCode != null)
        {
            SupabaseBootstrap.Instance?.CloseLobby(listedCode);
            listedCode = null;
            renewing?.Stop();
        }
    }

    protected override void OnCreate() => Instance = this;

    protected override void OnEnable()
    {
        SafeMoment.Changed += HookAndCheck;
        OnlineStatus.Changed += HookAndCheck;
    }

    protected override void OnDisable()
    {
        SafeMoment.Changed -= HookAndCheck;
        OnlineStatus.Changed -= HookAndCheck;
        Hook(null);
    }

    protected override void OnFirstFrame()
    {
        HookAndCheck();
        StartRoutine(LookForInvites());
    }

    protected override void OnFocus(bool focused)
    {
        if (focused) CheckInvites();
    }

    /// <summary>
    /// CodeOnly is static and would otherwise outlive this component into the next session.
    /// </summary>
    protected override void OnDestroy() => (Instance, CodeOnly) = (null, false);

    /// <summary>
    /// The code is part of the id, so a new lobby by the same host counts as a new invite.
    /// </summary>
    static string IdOf(FriendLobby invite) => invite.host + invite.join_code;

    void HookAndCheck()
    {
        Hook(Service);
        CheckInvites();
    }

    /// <summary>
    /// Null only unsubscribes. The early return keeps Evaluate from being attached twice to one
    /// service, and the old service must be let go before the field is overwritten.
    /// </summary>
    void Hook(MultiplayerSessionService? service)
    {
        if (service == hookedService) return;
        hookedService?.StateChanged -= Evaluate;
        hookedService?.PlayersChanged -= Evaluate;
        hookedService = service;
        service?.StateChanged += Evaluate;
        service?.PlayersChanged += Evaluate;
    }

    void ReportResult()
    {
        if (MultiplayerRaceController.Instance is not { } race || Service is not { Session: { } session }) return;
        // Tested before the key is recorded, so a race that ends while the player is not ready can
        // still be reported by a later event in the results phase.
        if (!FriendsCoordinator.IsReady) return;
        // The start time tells rematches within one session apart. Invariant round-trip formatting
        // gives the same race the same key under any locale.
        string key = FormattableString.Invariant($"{session.Id}:{race.StartTimestamp:R}"), opponent = OnlineRaceRecord.OpponentName;
        // Evaluate runs repeatedly during the results, and Add is false from the second time on.
        // An opponent without a tag uses up the key too, but is not reported.
        if (!reportedSessions.Add(key) || DriverHandle.TagOf(opponent) == 0) return;
        bool? won = OnlineRaceRecord.Verdict switch
        {
            OnlineRaceVerdict.Victory => true,
            OnlineRaceVerdict.Defeat => false,
            _ => null,
        };
        SupabaseBootstrap.Instance.ReportLiveResult(key, opponent, won, null);
        FriendsCoordinator.Instance?.OfferAddFriend(opponent);
    }

    /// <summary>
    /// Needs a live service, which both callers have checked. The earlier loop is stopped first, so
    /// one renewal runs at a time.
    /// </summary>
    void List(IEnumerator renewal)
    {
        listedCode = Service!.JoinCode;
        renewing?.Stop();
        renewing = StartRoutine(renewal);
    }

    /// <summary>
    /// Reads the service anew at each call, so a renewal sends the current join code. Without a
    /// hosted session or a backend it answers false; without a race controller, track and mode go
    /// out empty.
    /// </summary>
    void Open(bool visible, Action<bool>? onComplete = null)
    {
        MultiplayerRaceController? race = MultiplayerRaceController.Instance;
        if (Service is not { IsHost: true } || SupabaseBootstrap.Instance is not { } backend) onComplete?.Invoke(false);
        else backend.OpenLobby(Service.JoinCode, race?.TrackId ?? "", race?.GameModeId ?? "", visible, onComplete);
    }

    /// <summary>
    /// Opens at once and then every 120 seconds. The loop has no end of its own: Evaluate or the
    /// next List stops it.
    /// </summary>
    IEnumerator RenewWhileHosting()
    {
        while (true)
        {
            Open(visible: true);
            yield return Wait.RealSeconds(RenewSeconds);
        }
    }

    /// <summary>
    /// Waits before it opens, because Invite has just opened the lobby.
    /// </summary>
    IEnumerator RenewInvitedOnly()
    {
        while (true)
        {
            yield return Wait.RealSeconds(RenewSeconds);
            Open(visible: false);
        }
    }

    /// <summary>A friend who invites somebody to race expects an answer, though nothing happens on that one's screen.</summary>
    IEnumerator LookForInvites()
    {
        while (true)
        {
            yield return Wait.RealSeconds(InviteLookSeconds);
            if (SafeMoment.MayLeave && !MultiplayerSessionService.HasActiveSession) CheckInvites();
        }
    }

    void CheckInvites()
    {
        if (!FriendsCoordinator.IsReady || ComingSoonNotice.FriendLobbies || OnlineStatus.IsClosed(OnlineFeature.Lobbies)) return;
        SupabaseBootstrap.Instance.FetchLobbies(lobbies =>
        {
            // Whoever has come and gone may be called in again.
            offeredInvites.IntersectWith(lobbies.Where(lobby => lobby.invited).Select(IdOf));
            // Each answer overwrites the pending invite, so one that was withdrawn during the wait
            // becomes null and is not shown.
            pendingInvite = Array.Find(lobbies, lobby => lobby.invited && !offeredInvites.Contains(IdOf(lobby)));
            if (pendingInvite != null && !inviteCheckQueued) StartRoutine(OfferWhenSafe());
        }, allowStale: true);
    }

    IEnumerator OfferWhenSafe()
    {
        // Set before the first yield, so fetches that answer meanwhile replace pendingInvite but
        // start no second wait.
        inviteCheckQueued = true;
        yield return SafeMoment.WaitFor(() => SafeMoment.MayLeave, InviteWaitSeconds);
        inviteCheckQueued = false;
        if (pendingInvite is not { } lobby || !SafeMoment.MayLeave || MultiplayerSessionService.HasActiveSession) yield break;
        // Marked only when it is about to be shown; an invite dropped by the test above is offered
        // again after a later fetch.
        offeredInvites.Add(IdOf(lobby));
        PopupService.Instance.ShowConfirmation(LocalizationService.Get(LocKey.UiFriendsInviteTitle, "Race Invite"),
            LocalizationService.Format(LocKey.UiFriendsInviteBody, "{handle} invited you to race.", FriendsScreenView.Who(lobby.handle)),
            LocalizationService.Get(LocKey.UiFriendsJoin, "JOIN"), () => OnlineMultiplayerPopup.JoinWithCode(lobby.join_code),
            LocalizationService.Get(LocKey.UiFriendsNewsLater, "LATER"));
    }
}
