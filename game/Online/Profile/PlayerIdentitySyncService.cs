/*
 * Reconciles the driver name on this device with the username of the account. SyncRoutine reads
 * the local name once, and SyncStepRoutine then settles on one action: adopt the account's name,
 * wait out a conflict, mark the name as synced, or push it through backend.SetUsername. Changes to
 * the profile between passes arrive through LocalPlayerProfile.Changed and request a new pass. The
 * pushing flag keeps the service from reacting to its own writes to the profile.
 */
using Vantor.App;

namespace Vantor.Online;

/// <summary>Keeps the driver's name on this device and the account's in step. It runs as a step of the sync pass.</summary>
public sealed class PlayerIdentitySyncService : IDisposable
{
    readonly SupabaseBootstrap backend;
    /// <summary>
    /// True for the whole of SyncRoutine, waits included, so that MarkSyncing, MarkSynced and the
    /// like do not request yet another pass.
    /// </summary>
    bool pushing;

    public PlayerIdentitySyncService(SupabaseBootstrap backend)
    {
        this.backend = backend ?? throw new ArgumentNullException(nameof(backend));
        // The event outlives this object and holds a reference to it until Dispose unsubscribes.
        LocalPlayerProfile.Changed += OnLocalProfileChanged;
    }

    public void Dispose() => LocalPlayerProfile.Changed -= OnLocalProfileChanged;

    public IEnumerator SyncRoutine()
    {
        string name = LocalPlayerProfile.DisplayName;
        pushing = true;
        try
        {
            yield return SyncStepRoutine(name);
        }
        finally
        {
            pushing = false;
        }
        // OnLocalProfileChanged ignores changes made while pushing is set, so a name typed during
        // the pass would stay unsent without this comparison.
        if (LocalPlayerProfile.DisplayName != name) backend.RequestSync("driver name changed during sync");
    }

    void OnLocalProfileChanged()
    {
        if (pushing) return;
        backend.NotifyDriverNameChanged();
        if (LocalPlayerProfile.SyncState == PlayerProfileSyncState.Pending) backend.RequestSync("driver name changed");
    }

    IEnumerator SyncStepRoutine(string name)
    {
        string owner = backend.OnlineOwnerId;
        // A tag above 0 means the account already carries this very name: "Ana" against "Ana#0042"
        // gives 42, against "Bob#0007" it gives 0.
        int tag = DriverHandle.NameOf(backend.Username) == name ? DriverHandle.TagOf(backend.Username) : 0;
        if (!LocalPlayerProfile.HasDisplayName) AdoptAccountName();
        else if (LocalPlayerProfile.SyncState == PlayerProfileSyncState.Conflict)
            SupabaseLog.Skip(SupabaseLog.Sync, "Driver name push", $"'{name}' is taken; waiting for the player to choose another.");
        // Whoever has changed the name on another computer and taken it back has another tag.
        else if (tag > 0 && (LocalPlayerProfile.SyncedUserId, LocalPlayerProfile.Tag) != (owner, tag))
            LocalPlayerProfile.MarkSynced(name, owner, tag);
        else if (LocalPlayerProfile.SyncedUserId != owner || LocalPlayerProfile.Tag == 0) yield return PushRoutine(name, owner);
    }

    void AdoptAccountName()
    {
        if (!backend.HasUsername || OnboardingStateMachine.RequiresExplicitDriverName) return;
        LocalPlayerProfile.AdoptRemoteName(backend.Username, backend.OnlineOwnerId);
        OnboardingStateMachine.NotifyDriverNameSaved();
        SupabaseLog.Ok(SupabaseLog.Sync, $"Adopted the account's driver name '{backend.Username}' on this device.");
    }

    IEnumerator PushRoutine(string name, string owner)
    {
        LocalPlayerProfile.MarkSyncing();
        (bool Ok, string Reason, bool WasOffline)? answer = null;
        // The callback fills answer, and null means that no reply has come yet. The loop below
        // waits one frame at a time for it.
        backend.SetUsername(name, (ok, reason, wasOffline) => answer = (ok, reason, wasOffline));
        while (answer == null) yield return null;

        (bool ok, string reason, bool wasOffline) = answer.Value;
        if (ok)
        {
            // On success the second value is the full handle, not an error, so the tag is read
            // from it.
            LocalPlayerProfile.MarkSynced(name, owner, DriverHandle.TagOf(reason));
            SupabaseLog.Ok(SupabaseLog.Sync, $"Driver name '{reason}' is synced to account {owner}.");
            yield break;
        }
        // The conflict is recognised by the word "full" in the sentence that FriendlyError makes
        // of "username_full". Rewording that sentence without the word would turn a taken name
        // into an ordinary failure.
        bool conflict = !wasOffline && reason.Contains("full", StringComparison.OrdinalIgnoreCase);
        LocalPlayerProfile.MarkSyncFailed(name, reason, conflict);
        // A taken name, a lost connection and the rename limit are expected answers, so they do
        // not count as a failed step.
        if (!conflict && !wasOffline && reason != SupabaseBootstrap.RenameLimitMessage) backend.MarkSyncStepFailed();
    }
}
