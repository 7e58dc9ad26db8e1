using static Vantor.Save.SaveTelemetry;

namespace Vantor.Save;

/// <summary>
/// Keeps this device's save and the cloud's in step. One pass compares both with what they last agreed on, and then records that
/// they agree, uploads, downloads, or leaves the choice to the player. Main thread only.
/// </summary>
public sealed partial class CloudSyncCoordinator(
    SaveCoordinator save, IPlatformCloudSaveProvider? provider = null, CloudSyncStateStore? store = null)
{
    const int MostPasses = 3;
    const string NewerInCloud = "cloud save is from a newer version", OtherAccount = "this save belongs to another account";
    const string NotNow = "waiting for a safe moment";

    readonly CloudSyncStateStore store = store ?? new CloudSyncStateStore(save.Directory);

    /// <summary>The account whose unreadable cloud save the player left alone.</summary>
    string? declinedFingerprint;

    /// <summary>One more pass is needed: something moved while this one waited.</summary>
    bool rerun;

    public event Action? StatusChanged;
    public event Action<CloudConflict>? ConflictDetected;

    public IPlatformCloudSaveProvider Provider { get; } = provider ?? new NullCloudSaveProvider();
    public CloudSyncStatus Status { get; private set; }
    public string? LastError { get; private set; }
    public CloudConflict? PendingConflict { get; private set; }
    public bool IsRunning { get; private set; }

    /// <summary>Its last sync ends before this one's first, since each compares with what the other notes.</summary>
    public CloudSyncCoordinator? Former { get; set; }

    /// <summary>The signed-in account, while its own save must be opened before anything can be synced.</summary>
    public string RequiredAccount { get; set; } = "";

    /// <summary>How long one read or write of the cloud may take.</summary>
    public TimeSpan Timeout { get; set; } = TimeSpan.FromSeconds(20);

    /// <summary>Asked before a download replaces this device's save.</summary>
    public Func<bool>? IsSafeToApply { get; set; }

    public CloudSyncState BaselineState => store.Load();
    public DateTime LastSyncUtc => new(Math.Max(BaselineState.lastSuccessfulSyncUtcTicks, 0), DateTimeKind.Utc);

    string SignedInAccount => Fingerprint(Provider.ProviderId, Provider.PlatformPlayerId);

    /// <summary>Names an account everywhere: 32 hexadecimal digits, or nothing for nobody.</summary>
    public static string Fingerprint(string providerId, string? platformPlayerId) => string.IsNullOrEmpty(platformPlayerId)
        ? ""
        : SaveSerializer.Sha256Hex(System.Text.Encoding.UTF8.GetBytes($"{providerId}:{platformPlayerId}"))[..32];

    /// <summary>Asked while it runs, it makes one more pass instead.</summary>
    public async Task<CloudSyncStatus> SyncAsync(CloudSyncTrigger trigger, CancellationToken token = default)
    {
        if (IsRunning)
        {
            rerun = true;
            return Status;
        }
        IsRunning = true;
        try
        {
            while (Former is { IsRunning: true })
            {
                SetStatus(CloudSyncStatus.Syncing);
                await Task.Yield();
            }
            for (int passes = 0; passes < MostPasses; passes++)
            {
                rerun = false;
                await SyncOnceAsync(trigger, token);
                if (!rerun || Status == CloudSyncStatus.ConflictPending) break;
            }
        }
        catch (Exception exception) when (exception is not SaveFaultInjectedException)
        {
            Fail("exception", exception.Message);
        }
        finally
        {
            IsRunning = false;
        }
        return Status;
    }

    async Task SyncOnceAsync(CloudSyncTrigger trigger, CancellationToken token)
    {
        if (!MayStart(out string account)) return;
        SetStatus(CloudSyncStatus.Syncing);
        Emit(CloudSyncStarted, $"{trigger}");

        CloudReadResult read = await ReadHeadAsync(token);
        if (!IsUsable(read)) return;
        if (save.LoadStatus == SaveLoadStatus.Unrecoverable)
        {
            OfferRestore(read, account);
            return;
        }
        if (StillAgrees(read, account) is { } baseline)
        {
            await RecordBaselineAsync(baseline);
            return;
        }
        if (LocalCandidate() is not { } local)
        {
            SetStatus(CloudSyncStatus.Error, "local save could not be exported");
            return;
        }
        await ReconcileAsync(local, read, account, token);
    }

    bool MayStart(out string account)
    {
        account = SignedInAccount;
        (CloudSyncStatus status, string? obstacle) = account switch
        {
            _ when !Provider.IsSupported => (CloudSyncStatus.Unavailable, "no cloud provider"),
            _ when !Provider.IsAuthenticated => (CloudSyncStatus.Unavailable, "not signed in"),
            _ when save.LoadStatus == SaveLoadStatus.UnsupportedNewer =>
                (CloudSyncStatus.UpdateRequired, "local save is from a newer version"),
            _ when account == declinedFingerprint =>
                (CloudSyncStatus.Paused, "cloud sync paused for this account until the next launch"),
            _ => default,
        };
        if (obstacle == null)
        {
            RequiredAccount = "";
            if (SaveAccounts.IsAccount(account)) return save.Owner == account || TryClaim(account);
            (status, obstacle) = (CloudSyncStatus.Unavailable, "signed in without a player id");
        }
        SetStatus(status, obstacle);
        return false;
    }

    bool TryClaim(string account)
    {
        bool free = save.Owner.Length == 0 && !save.WritesBlocked
            && !SaveAccounts.HasAccountFolderSave(SaveCoordinator.RootOf(save.Directory), account);
        if (!free)
        {
            RequiredAccount = account;
            SetStatus(CloudSyncStatus.AccountSwitchPending, OtherAccount);
            return false;
        }
        if (save.TryClaim(account, out string? error)) return true;
        Fail("claim", "save could not be claimed: " + error);
        return false;
    }

    void OfferRestore(CloudReadResult read, string account)
    {
        List<CloudCandidate> options = FreshOptions(read, account, null, out bool newer);
        if (newer) SetStatus(CloudSyncStatus.UpdateRequired, NewerInCloud);
        else if (options.Count == 0) SetStatus(CloudSyncStatus.Unavailable, "no readable cloud save");
        else RaiseConflict(CloudConflictKind.LocalUnreadable, null, options, read.Status == CloudReadStatus.ProviderConflict);
    }

    async Task ReconcileAsync(CloudCandidate local, CloudReadResult read, string account, CancellationToken token)
    {
        bool several = read.Status == CloudReadStatus.ProviderConflict;
        if (read.Status == CloudReadStatus.NoSave)
        {
            // The career may still be on its way here, and would have to be chosen against an empty save that stood in its place.
            if (local.IsEstablished) await UploadAsync(local, account, providerConflict: false, token);
            else SetStatus(CloudSyncStatus.Synced);
            return;
        }
        List<CloudCandidate> options = DecodeCloud(read, account, out bool newer, out int foreign);
        if (newer) SetStatus(CloudSyncStatus.UpdateRequired, NewerInCloud);
        else if (options.Count == 0 && foreign > 0 && foreign == Versions(read).Count)
        {
            Emit(CloudSyncFailed, "foreign_cloud_replaced");
            await UploadAsync(local, account, several, token);
        }
        else if (options.Count > 0) await DecideAsync(local, options, several, account, token);
        else if (local.IsEstablished) RaiseConflict(CloudConflictKind.CloudUnreadable, local, [], providerConflict: false);
        else Fail("cloud_unreadable_blank_device", "cloud save could not be read");
    }

    async Task DecideAsync(CloudCandidate local, List<CloudCandidate> options, bool several, string account, CancellationToken token)
    {
        if (several) options = DropTwins(DropSuperseded(DistinctByCommit(options)), local);
        if (options.Count > 1 && several)
        {
            RaiseConflict(CloudConflictKind.Branch, local, ConflictChoices(options, local), providerConflict: true);
            return;
        }
        CloudCandidate head = options[0];
        Step step = Compare(local, head, AgreedCommit(local, head, account));
        if (step is Step.AskBranch or Step.AskBaseline && local.LineageId == head.LineageId)
            step = UnlessOneWasIdle(step, local.Progress, head.Progress, several ? null : LoadBaseline(account).lastProgress);
        switch (step)
        {
            case Step.Agree:
                if (!several || await SettleAsync(head, token)) await RecordBaselineAsync(head, account);
                break;
            case Step.Upload:
                await UploadAsync(local, account, several, token);
                break;
            case Step.Download:
                await AdoptAsync(head, account, several, token);
                break;
            case Step.AskBranch:
                RaiseConflict(CloudConflictKind.Branch, local, [head], several);
                break;
            case Step.AskBaseline:
                RaiseConflict(CloudConflictKind.MissingBaseline, local, [head], several);
                break;
        }
    }

    /// <summary>What both sides agreed on, if they still hold just that. Most syncs end here, and the menus need not wait for any parsing.</summary>
    CloudSyncState? StillAgrees(CloudReadResult read, string account)
    {
        bool same = read.Status == CloudReadStatus.Ok && read.Bytes.AsSpan().SequenceEqual(save.ExportCommitted());
        return same && LoadBaseline(account) is var baseline && baseline.lastCloudCommitId == save.Head?.commitId ? baseline : null;
    }

    static Step Compare(CloudCandidate local, CloudCandidate head, string? agreed)
    {
        if (local.CommitId == head.CommitId) return Step.Agree;
        bool localCounts = local.IsEstablished, headCounts = head.IsEstablished;
        if (string.IsNullOrEmpty(agreed)) return !localCounts ? Step.Download : headCounts ? Step.AskBaseline : Step.Upload;
        if (head.CommitId == agreed) return Step.Upload;
        if (local.CommitId != agreed) return Step.AskBranch;
        if (!localCounts) return Step.Download;
        if (!headCounts) return Step.Upload;
        return local.LineageId == head.LineageId ? Step.Download : Step.AskBranch;
    }

    /// <summary>A game that was only left open is no reason to ask.</summary>
    /// <param name="agreed">Missing when the cloud's save may come from before both sides agreed.</param>
    static Step UnlessOneWasIdle(Step step, string local, string head, string? agreed) =>
        local == head || head == agreed ? Step.Upload : local == agreed ? Step.Download : step;

    /// <summary>The commit that both sides are known to have held.</summary>
    string? AgreedCommit(CloudCandidate local, CloudCandidate head, string account)
    {
        CloudSyncState baseline = LoadBaseline(account);

        // An upload whose answer was lost did arrive.
        bool arrived = !string.IsNullOrEmpty(baseline.pendingUploadCommitId) && baseline.pendingUploadCommitId == head.CommitId
            && head.LineageId == local.LineageId;
        if (arrived) return head.CommitId;
        return baseline.lineageId == local.LineageId ? baseline.lastCloudCommitId : null;
    }

    /// <summary>What another account or provider had agreed on says nothing about this one.</summary>
    CloudSyncState LoadBaseline(string account)
    {
        CloudSyncState baseline = store.Load();
        return baseline.platformPlayerFingerprint == account && baseline.provider == Provider.ProviderId
            ? baseline
            : new CloudSyncState { provider = Provider.ProviderId, platformPlayerFingerprint = account };
    }

    void SetStatus(CloudSyncStatus status, string? error = null)
    {
        LastError = error;
        if (status == Status) return;
        Status = status;
        StatusChanged.Raise();
    }

    void Fail(string detail, string? error, CloudSyncStatus status = CloudSyncStatus.Error)
    {
        SetStatus(status, error);
        Emit(CloudSyncFailed, detail);
    }

    void Emit(string name, string detail = "") => SaveTelemetry.Emit(name, F("provider", Provider.ProviderId), F("detail", detail));

    void RaiseConflict(CloudConflictKind kind, CloudCandidate? local, List<CloudCandidate> options, bool providerConflict)
    {
        PendingConflict = new CloudConflict { Kind = kind, Local = local, CloudOptions = options, ProviderConflict = providerConflict };
        SetStatus(CloudSyncStatus.ConflictPending, $"{kind}");
        Emit(CloudConflictDetected, $"{kind}");
        ConflictDetected.Raise(PendingConflict);
    }

    enum Step { Agree, Upload, Download, AskBranch, AskBaseline }
}
