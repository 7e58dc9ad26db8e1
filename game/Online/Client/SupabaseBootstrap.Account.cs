/*
 * Creates, replaces, deletes and forgets the player's account on this device. Creation first makes
 * sure that credentials can be stored, then forgets the old account and signs in; deletion asks
 * the server and forgets the account once it agrees. Both clear the device through
 * ForgetAccountOnDevice. They steer ConnectionLoop through AccountState, sessionLoadPending and
 * wakeRequested, which make it stand aside, load a session again or try at once.
 */
using Vantor.UI.Online;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// What the player can do with the account. Each operation answers whether it worked, and a sentence to show.
public sealed partial class SupabaseBootstrap
{
    const float LongestWaitForSyncSeconds = 45;

    /// <summary>Stored while nobody knows whether the server has deleted the account.</summary>
    const string DeletionAskedKey = "account_deletion_asked";

    bool deletionInFlight;
    /// <summary>
    /// The career whose account is in use; OnSaveReplaced compares it with the current one and
    /// ignores a call without a change.
    /// </summary>
    SaveCoordinator career = SaveCoordinator.Current;

    public void CreateAccount(Action<bool, string> onComplete) =>
        StartRoutine(StartFreshAccountRoutine("player created an account", onComplete ?? delegate { }));

    public void StartNewAccount(Action<bool, string> onComplete) =>
        StartRoutine(StartFreshAccountRoutine("player replaced an unrecoverable account", onComplete ?? delegate { }));

    public void RetryRecovery()
    {
        if (!RequiresAccountRecovery) return;
        Step(Auth, "Retrying account recovery at the player's request.");
        LoadSessionAnew();
    }

    public void DeleteAccount(Action<bool, string> onComplete)
    {
        onComplete ??= delegate { };
        // Tested first, so a second request during a deletion gets its own answer and starts no
        // second routine.
        if (deletionInFlight) onComplete(false, "Account deletion is already in progress.");
        else if (IsSignedOut) onComplete(false, "This device is already playing without an account.");
        else if (!OnlineStatus.IsOnline) onComplete(false, "You need an internet connection to delete your account.");
        else StartRoutine(DeleteAccountRoutine(onComplete));
    }

    /// <summary>
    /// The state entered at the end depends on IsSignedOut. A caller that wants SignedOut sets the
    /// marker before this call, and one that wants a new account clears it and enters Initializing
    /// afterwards.
    /// </summary>
    public void ForgetAccountOnDevice(bool clearLocale)
    {
        DropCredentials();
        RecordSync.ClearSyncMarkers(null);
        LocalPlayerProfile.ForgetAccount();
        if (clearLocale) ForgetLocale();
        Preferences.Save();
        AdoptRankedStatus(null);
        RecordsRaceContext.Clear();
        Records.MarkDirty();
        syncPass.ForgetRetry();
        EnterState(IsSignedOut ? SupabaseAccountState.SignedOut : SupabaseAccountState.Initializing);
        UpdateOnlineState();
    }

    public void ClearLocalSessionForTesting()
    {
        Step(Auth, $"Wiping the local session AND the account anchor for user {UserId} (test command). The next connection "
            + "creates a NEW anonymous account; the old one keeps existing but becomes unreachable.");
        DropCredentials();
        SupabaseSessionStore.ClearSignedOutMarker();
        EnterState(SupabaseAccountState.Initializing);
        HydrateFromCache();
        // RequestReconnect returns at once while the published state is online, so the state is
        // decided anew before it.
        UpdateOnlineState();
        RequestReconnect("test session cleared");
    }

    /// <summary>
    /// Loads nothing itself: ConnectionLoop finds sessionLoadPending when the wake ends its wait.
    /// With the failure count at 0 the next backoff starts at two seconds again.
    /// </summary>
    void LoadSessionAnew()
    {
        EnterState(SupabaseAccountState.Initializing);
        ClearRuntimeSession();
        (probeFailures, sessionLoadPending, wakeRequested) = (0, true, true);
        UpdateOnlineState();
    }

    /// <summary>Another career has an account of its own, or none.</summary>
    void OnSaveReplaced()
    {
        if (SaveCoordinator.Current == career) return;
        career = SaveCoordinator.Current;
        Step(Auth, "Another career is played now; its own account takes the place of the last one.");
        // These values belong to the last career. DropCredentials is not called, since that career
        // keeps its account.
        unansweredStart = null;
        blockedIds = null;
        platformBindRefusedFingerprint = null;
        badgeCacheLoaded = false;
        RecordsRaceContext.Clear();
        Records.MarkDirty();
        syncPass.ForgetRetry();
        LoadSessionAnew();
        LoadStoredLocale();
        HydrateFromCache();
    }

    void DropCredentials()
    {
        OnlineCache.ClearAccount();
        ProfileBadges.SetServerCodes([]);
        ForgetPlayerIdentity();
        SupabaseSessionStore.ClearCredentials(clearAccountAnchor: true);
        ClearRuntimeSession();
        blockedIds = null;
    }

    /// <summary>
    /// The callback's true also covers being offline: the old account is forgotten by then, and
    /// ConnectionLoop creates the new one when it can reach the server.
    /// </summary>
    IEnumerator StartFreshAccountRoutine(string reason, Action<bool, string> onComplete)
    {
        Step(Auth, $"Starting a fresh account ({reason}).");
        if (!LocalPlayerProfile.HasDisplayName)
        {
            onComplete(false, "Pick a driver name first.");
            yield break;
        }
        // Tested first: the old credentials are only thrown away when new ones can be kept.
        yield return SupabaseCredentialVault.Open(replacesLost: true);
        if (!VaultWorks())
        {
            onComplete(false, "This device can't store account credentials right now. Please try again later.");
            yield break;
        }
        link?.RememberAddress();
        ForgetAccountOnDevice(clearLocale: false);
        // ForgetAccountOnDevice may just have entered SignedOut, and ConnectionLoop makes no
        // session for a signed-out player.
        SupabaseSessionStore.ClearSignedOutMarker();
        EnterState(SupabaseAccountState.Initializing);
        UpdateOnlineState();

        yield return SignInAnonymously();
        // The loop may be sleeping without a time limit, because until now there was nothing for
        // it to connect.
        wakeRequested = true;
        if (SessionEstablished) onComplete(true, "Your Vantor account is ready.");
        // A friend's server is only known from the vault, which was lost.
        else if (link is { IsPrivate: false, Address: null })
            onComplete(false, "The address of your friend's server was lost too. Please start the game once more with --server 'ADDRESS'.");
        else if (OnlineStatus.State == OnlineState.Offline)
            onComplete(true, "You're offline. Your account will be created as soon as you reconnect.");
        else onComplete(false, "Something went wrong creating your account. Please try again later.");
    }

    IEnumerator DeleteAccountRoutine(Action<bool, string> onComplete)
    {
        // Deleting makes MayConnect false, so ConnectionLoop begins no new session meanwhile. The
        // earlier state is kept for the case that the deletion fails.
        SupabaseAccountState before = AccountState;
        (deletionInFlight, AccountState) = (true, SupabaseAccountState.Deleting);
        NetResponse response = NetResponse.None;
        yield return syncPass.Guarded(AskForDeletionRoutine(r => response = r));
        deletionInFlight = false;

        if (response.Ok) ForgetDeletedAccount();
        // IsSignedOut decides here and not the response, so a sign-out that came about some other
        // way during the wait also counts as success.
        if (IsSignedOut)
        {
            onComplete(true, "");
            yield break;
        }
        // A rejection means that the server did not carry out the request, so the note can go.
        // After a timeout it stays, because the account may be deleted although no answer arrived.
        if (response.Outcome == NetOutcome.Rejected) Preferences.Delete(CareerScope.Key(DeletionAskedKey));
        // Something else may have changed the state during the request, and that newer state is
        // kept.
        if (AccountState == SupabaseAccountState.Deleting) AccountState = before;
        wakeRequested = true;
        UpdateOnlineState();
        RequestSync("account deletion did not complete");
        onComplete(false, response.Code == 404
            ? "Account deletion isn't available on this build yet. Please contact support."
            : "We couldn't delete your account. Check your connection and try again.");
    }

    IEnumerator AskForDeletionRoutine(Action<NetResponse> onComplete)
    {
        // A running sync gets up to 45 seconds to end; after that the request is sent all the
        // same.
        double giveUp = Time.UnscaledNowExact + LongestWaitForSyncSeconds;
        while (IsSyncing && Time.UnscaledNowExact < giveUp) yield return null;

        // Stored before sending, so the note is still there if the game ends before the answer
        // comes.
        Remember(DeletionAskedKey, UserId);
        yield return Send(new NetRequest
        {
            Channel = Auth,
            Label = "delete account",
            Path = "/functions/v1/delete-account",
            Json = "{}",
            AllowWhenOutdated = true,
            TimeoutSeconds = NetRequest.TransferTimeoutSeconds,
        }, onComplete);
    }

    void ForgetDeletedAccount()
    {
        Preferences.Delete(CareerScope.Key(DeletionAskedKey));
        // Has to come before the next call, which reads IsSignedOut to choose between SignedOut
        // and Initializing.
        SupabaseSessionStore.MarkSignedOut();
        ForgetAccountOnDevice(clearLocale: true);
        Ok(Auth, "Account deleted. The game stays playable without an account.");
    }
}
