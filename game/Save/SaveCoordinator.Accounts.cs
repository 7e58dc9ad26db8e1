using static Vantor.Save.SaveTelemetry;

namespace Vantor.Save;

public sealed partial class SaveCoordinator
{
    public const string InstallationIdKey = "save_installation_id_v1";

    const string NotAFingerprint = "not an account fingerprint";

    public static string RootDirectory => Path.Combine(Folders.Persistent, SaveSchema.DirectoryName);

    public static string InstallationId
    {
        get
        {
            if (Preferences.GetString(InstallationIdKey, "") is { Length: > 0 } stored) return stored;
            string id = NewId();
            Preferences.SetString(InstallationIdKey, id);
            Preferences.Save();
            return id;
        }
    }

    /// <summary>The fingerprint of the account that this save belongs to; empty while it is unclaimed.</summary>
    public string Owner =>
        Head?.ownerAccount is { Length: > 0 } named && !HeaderDamage.IsGarbled(named, folderOwner) ? named : folderOwner;

    /// <summary>Opens the save of the account that played last.</summary>
    public static SaveCoordinator OpenActive(string root, string installationId)
    {
        var coordinator = ForActiveAccount(root, installationId);
        coordinator.Load();
        return coordinator;
    }

    public static SaveCoordinator? OpenAccount(string root, string account, string installationId, out string? error)
    {
        error = SaveAccounts.IsAccount(account) ? null : NotAFingerprint;
        if (error != null) return null;

        var coordinator = new SaveCoordinator(SaveAccounts.DirectoryFor(root, account), installationId, account);
        coordinator.Load();
        if (coordinator.Owner != account && !coordinator.StartFreshForAccount(account, out error)) return null;
        SaveAccounts.WriteActive(root, account);
        return coordinator;
    }

    /// <summary>The save root that a save folder lies in.</summary>
    public static string RootOf(string folder)
    {
        var info = new DirectoryInfo(folder);
        return info.Parent is { Name: SaveAccounts.AccountsFolder, Parent: { } root } && SaveAccounts.IsAccount(info.Name)
            ? root.FullName
            : folder;
    }

    /// <summary>Makes a signed-in account's own save the current one.</summary>
    public static bool SwitchAccount(string account, out string? error)
    {
        var old = current;
        if (old is { InMutation: true }) return Refusal.Of(TransactionOpen, out error);
        if (old is { WritesBlocked: false } && !old.Flush(SaveReason.Unspecified))
            return Refusal.Of("the current save could not be written first", out error);

        var next = OpenAccount(
            old == null ? RootDirectory : RootOf(old.Directory), account, old?.installationId ?? InstallationId, out error);
        if (next == null) return false;

        next.CoalesceUntilEndOfFrame = old is { CoalesceUntilEndOfFrame: true };
        current = next;
        Log.Info($"[Save] Switched to the signed-in account's own save ({(next.IsEstablished ? $"r{next.Head?.revision}" : "new game")}).");
        Emit(AccountSwitched, F("fresh", next.IsEstablished ? "false" : "true"));
        // The gifts that come with them would else go to the other player.
        ProfileBadges.SetServerCodes([]);
        next.RaiseReplaced();
        return true;
    }

    /// <summary>Makes an unclaimed save the account's.</summary>
    public bool TryClaim(string account, out string? error)
    {
        if (!SaveAccounts.IsAccount(account)) return Refusal.Of(NotAFingerprint, out error);
        if (Owner.Length > 0) return Refusal.Of("the save already belongs to an account", out error);
        if (!CanReplace(out error)) return false;

        folderOwner = account;
        if (!Commit(SaveReason.AccountClaim))
        {
            folderOwner = "";
            return Refusal.Of("the claimed save could not be written", out error);
        }
        SaveAccounts.WriteClaimedBy(Directory, account);
        if (this == current) SaveAccounts.WriteActive(Directory, account);
        Emit(AccountClaimed);
        return true;
    }

    /// <summary>Moves another account's save out of this folder and starts a new game in it.</summary>
    public bool StartFreshForAccount(string account, out string? error)
    {
        if (!TryArchiveGenerations("_other_account", out error)) return false;
        Log.Warning("[Save] An account folder held another account's save; it was moved aside and a new game starts.");
        folderOwner = account;
        LoadStatus = SaveLoadStatus.FreshInstall;
        LoadDetail = "another account's save was moved aside";
        Forget();
        return Commit(SaveReason.FreshLineage) || Refusal.Of("fresh commit failed", out error);
    }

    static SaveCoordinator ForActiveAccount(string root, string installationId)
    {
        string active = SaveAccounts.LastPlayed(root);
        string folder = SaveAccounts.DirectoryFor(root, active);
        return new(folder, installationId, folder == root ? SaveAccounts.RootOwner(root) : active);
    }

    /// <summary>Current before it loads: a listener to the load that looks at the save must not open the folder a second time.</summary>
    static SaveCoordinator OpenCurrent()
    {
        current = ForActiveAccount(RootDirectory, InstallationId);
        try
        {
            current.Load();
            return current;
        }
        catch
        {
            // Its empty tree must never be committed over what it failed to load.
            current = null;
            throw;
        }
    }
}
