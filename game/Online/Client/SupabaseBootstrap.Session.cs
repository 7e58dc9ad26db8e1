/*
 * Holds the current session record and decides how the client comes by one. LoadSessionFromStore
 * fills it from storage; EstablishSessionRoutine then restores it, signs up anonymously, or stops
 * in RecoveryRequired when an account is known but its credentials are not usable. Both ways to
 * success end in OnSessionEstablished, which raises SessionReady. Properties derive from the
 * record and AccountState, so a change to either shows at once in the request checks.
 */
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

public enum SupabaseAccountState { Initializing, Offline, Ready, RecoveryRequired, Deleting, SignedOut }

// The session. A known account is never silently replaced: in doubt the client waits for the player's decision.
public sealed partial class SupabaseBootstrap
{
    const int RefreshMarginSeconds = 120;

    /// <summary>
    /// Replace it as a whole rather than editing it: TryRefreshTokens compares the reference to
    /// notice that the session changed while it waited.
    /// </summary>
    SupabaseSessionStore.Record session = new();

    public event Action? SessionReady;
    public event Action<string>? AccountRecoveryRequired;

    public string AccessToken => session.accessToken ?? "";
    public string RefreshToken => session.refreshToken ?? "";
    public string PreviousRefreshToken => session.previousRefreshToken ?? "";
    public string UserId => session.userId ?? "";
    public bool IsAnonymous => session.isAnonymous;
    public long ExpiresAt => session.expiresAt;
    public SupabaseAccountState AccountState { get; private set; }
    public string AccountRecoveryReason { get; private set; } = "";

    internal bool SessionEstablished { get; private set; }
    public bool IsAuthenticated => !RequiresAccountRecovery && !string.IsNullOrWhiteSpace(AccessToken) && UserId.Length > 0;
    /// <summary>
    /// An expiry below 1 counts as unknown, not as expired. TokenNeedsRenewal is true for it all
    /// the same, so such a token is usable but gets renewed at the next check.
    /// </summary>
    public bool TokenIsExpired => ExpiresAt >= 1 && OnlineClock.NowUnix >= ExpiresAt;
    public bool HasValidAccessToken => IsAuthenticated && !TokenIsExpired;
    public bool IsRecoverableAcrossDevices => IsAuthenticated && !IsAnonymous;
    public string KnownUserId => SupabaseSessionStore.AccountAnchorUserId;
    public bool RequiresAccountRecovery => AccountState == SupabaseAccountState.RecoveryRequired;
    public bool IsSignedOut => AccountState == SupabaseAccountState.SignedOut || SupabaseSessionStore.IsSignedOut;

    /// <summary>
    /// True while a first sign-up is still ahead and no name has been chosen: a refresh token, an
    /// account anchor or a signed-out player each rules it out.
    /// </summary>
    public bool AwaitingDriverName => !SessionEstablished && !IsSignedOut && !RequiresAccountRecovery && RefreshToken.Length == 0
        && !SupabaseSessionStore.HasAccountAnchor && !LocalPlayerProfile.HasDisplayName;

    /// <summary>
    /// With ExpiresAt at 1000, renewal is due from 880 while the token still counts as valid until
    /// 1000. The gap leaves room for a failed attempt.
    /// </summary>
    bool TokenNeedsRenewal => OnlineClock.NowUnix >= ExpiresAt - RefreshMarginSeconds;

    IEnumerator LoadSessionRoutine()
    {
        sessionLoadPending = false;
        if (SupabaseCredentialVault.Exists) yield return SupabaseCredentialVault.Open();
        LoadSessionFromStore();
    }

    /// <summary>
    /// The signed-out mark is checked first, so credentials left in the store are cleared and not
    /// restored. NotFound keeps the session already held; results other than Success and NotFound
    /// lead to recovery.
    /// </summary>
    void LoadSessionFromStore()
    {
        if (SupabaseSessionStore.IsSignedOut)
        {
            SupabaseSessionStore.ClearCredentials(clearAccountAnchor: true);
            ClearRuntimeSession();
            AccountState = SupabaseAccountState.SignedOut;
            Step(Session, "Playing without an account; no session is restored or created.");
            return;
        }
        SupabaseSessionLoadResult result = SupabaseSessionStore.Load(out SupabaseSessionStore.Record? record, out string detail);
        Step(Session, $"Saved-session lookup returned {result}{(detail.Length == 0 ? "" : $" ({detail})")}.");
        if (result is SupabaseSessionLoadResult.Success or SupabaseSessionLoadResult.NotFound)
        {
            session = record ?? session;
            AccountState = SupabaseAccountState.Initializing;
            return;
        }
        Think(Session, $"{result} is not a 'fresh install' signal. An identity may exist but cannot be read "
            + "safely. Creating a new account here would orphan the player's records.");
        EnterRecoveryRequired(detail);
    }

    /// <summary>
    /// The order protects a known account: a refresh token is tried first, an anchor without one
    /// asks for recovery, and sign-up is reached when there is neither. The outcome is not
    /// returned; callers read SessionEstablished and AccountState.
    /// </summary>
    IEnumerator EstablishSessionRoutine()
    {
        if (RefreshToken.Length > 0) yield return RestoreSessionRoutine();
        else if (SupabaseSessionStore.HasAccountAnchor) EnterRecoveryRequired(SupabaseSessionStore.CredentialsMissingReason);
        else if (!SimulateOffline)
        {
            // The vault is opened and probed before the sign-up, because an account whose tokens
            // cannot be stored would be lost at the next start.
            yield return SupabaseCredentialVault.Open();
            if (VaultWorks()) yield return SignInAnonymously();
        }
    }

    IEnumerator RestoreSessionRoutine()
    {
        if (IsAuthenticated && !TokenNeedsRenewal)
        {
            Decide(Session, "Adopting the stored session without a network call.",
                $"Its access token is still valid until {UnixMoment(ExpiresAt)}.");
            OnSessionEstablished("restored");
            yield break;
        }
        yield return RefreshSessionRoutine();
        // Asks whether the token is valid, not whether the refresh worked: if it failed with 60
        // seconds left, the session is still established.
        if (HasValidAccessToken) OnSessionEstablished("refreshed");
    }

    bool VaultWorks()
    {
        if (SupabaseCredentialVault.CanRoundTrip()) return true;
        Think(Vault, "The credential store failed a write-then-read probe; an account created now could not be saved.");
        EnterRecoveryRequired(SupabaseSessionStore.StorageUnavailableReason);
        return false;
    }

    /// <summary>
    /// The cache is read and SessionReady raised on the first call alone. ClearRuntimeSession
    /// resets the flag, so the next account gets both again.
    /// </summary>
    void OnSessionEstablished(string how)
    {
        bool first = !SessionEstablished;
        (SessionEstablished, probeFailures) = (true, 0);
        EnterState(SupabaseAccountState.Ready);
        Ok(Session, $"Session ready ({how}). UserId={UserId}, anonymous={IsAnonymous}, expires {UnixMoment(ExpiresAt)}.");
        if (first)
        {
            HydrateFromCache();
            SessionReady.Raise();
        }
        UpdateOnlineState();
    }

    void EnterState(SupabaseAccountState state) => (AccountState, AccountRecoveryReason) = (state, "");

    /// <summary>
    /// Repeated calls update the reason but log and raise the event just on entry, so the player is
    /// not asked twice. It does not go through EnterState, which would blank the reason.
    /// </summary>
    void EnterRecoveryRequired(string reason)
    {
        bool already = RequiresAccountRecovery;
        AccountState = SupabaseAccountState.RecoveryRequired;
        AccountRecoveryReason = string.IsNullOrWhiteSpace(reason) ? "account_recovery_required" : reason;
        if (!already)
        {
            Fail(Auth, $"Account recovery required ({AccountRecoveryReason}). Known user id {KnownUserId} was preserved; "
                + "no replacement account is created without the player's say-so.");
            AccountRecoveryRequired.Raise(AccountRecoveryReason);
        }
        UpdateOnlineState();
    }

    /// <summary>
    /// The new record also tells a refresh in flight to drop its result. AccountState is left
    /// alone, so the caller must set it.
    /// </summary>
    void ClearRuntimeSession()
    {
        (session, SessionEstablished) = (new(), false);
        AdoptUsername("");
    }
}
