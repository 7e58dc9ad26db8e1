/*
 * Keeps the one save slot in a snapshots service that shows at most two conflicting sides at a
 * time. Reads and writes each open the snapshot anew, and a write commits on the handle of that
 * opening after comparing its bytes with the last read. Settling opens once and then goes on with
 * what each resolve returns, until one save is left or a round fails.
 */
namespace Vantor.Save;

/// <summary>Keeps the save as a snapshot.</summary>
public sealed class GooglePlayCloudSaveProvider(IPlayGamesSnapshots snapshots) : SavedGameProvider, ICloudSignIn, IPlatformIdentityProof
{
    /// <summary>
    /// Part of the fingerprint that AccountOf makes, by which KnownPlayers finds a player again;
    /// another value would match none of the accounts already stored in saves.
    /// </summary>
    public const string Id = "google_play_games";

    /// <summary>
    /// Hides the constructor parameter of the same name, so the members use this checked field.
    /// </summary>
    readonly IPlayGamesSnapshots snapshots = snapshots ?? throw new ArgumentNullException(nameof(snapshots));

    public override string ProviderId => Id;
    public string IdentityPlatform => ProviderId;

    public override bool IsSupported => snapshots.IsConfigured;
    public override bool IsAuthenticated => snapshots.IsConfigured && snapshots.IsAuthenticated;
    public override string? PlatformPlayerId => IsAuthenticated ? snapshots.PlayerId : null;

    protected override bool HasNetwork => snapshots.HasNetwork;

    /// <summary>The account that a player's saves name.</summary>
    public static string AccountOf(string? playerId) => CloudSyncCoordinator.Fingerprint(Id, playerId);

    public void SignIn(Action<bool> done)
    {
        if (snapshots.IsConfigured) snapshots.SignIn(done);
        else done(false);
    }

    public void RequestIdentityProof(Action<string?> done)
    {
        if (!IsAuthenticated) done(null);
        else snapshots.RequestServerAuthCode(code => done(string.IsNullOrEmpty(code) ? null : IdentityProofJson.GooglePlayGames(code)));
    }

    protected override async Task<CloudReadResult> ReadSlotAsync(CancellationToken token)
    {
        SnapshotOpenResult opened = await snapshots.OpenAsync(SlotName);
        if (token.IsCancellationRequested) return CloudReadResult.Of(CloudReadStatus.Timeout);
        // A conflict that comes without its two sides falls through to Error, since there is
        // nothing to choose from.
        return opened.Status switch
        {
            SnapshotStatus.Ok => FoundHead(opened.Bytes),
            SnapshotStatus.Conflict when opened.Conflict is { } conflict => FoundVersions([conflict.OriginalBytes, conflict.UnmergedBytes]),
            SnapshotStatus.NotAuthenticated => CloudReadResult.Of(CloudReadStatus.NotAuthenticated, opened.Error),
            SnapshotStatus.Timeout => CloudReadResult.Of(CloudReadStatus.Timeout, opened.Error),
            _ => CloudReadResult.Of(CloudReadStatus.Error, opened.Error),
        };
    }

    protected override async Task<CloudWriteResult> WriteSlotAsync(byte[] bytes, CloudWriteMetadata metadata, CancellationToken token)
    {
        SnapshotOpenResult opened = await snapshots.OpenAsync(SlotName);
        if (token.IsCancellationRequested) return CloudWriteResult.Of(CloudWriteStatus.Timeout);
        // An open conflict ends the write here too, as WriteStatus turns it into Conflict.
        if (opened.Status != SnapshotStatus.Ok) return CloudWriteResult.Of(WriteStatus(opened.Status), opened.Error);
        if (!IsLastRead(opened.Bytes)) return CloudWriteResult.Of(CloudWriteStatus.Conflict, ChangedSinceRead);

        // The handle ties the commit to what was just opened. With PlayGamesSnapshots, a save that
        // arrives in between is not replaced but stays beside the new one.
        SnapshotStatus committed = await snapshots.CommitAsync(opened.Handle, bytes, metadata);
        return committed == SnapshotStatus.Ok ? Wrote(bytes) : CloudWriteResult.Of(WriteStatus(committed), $"commit {committed}");
    }

    protected override async Task<CloudWriteResult> SettleAsync(
        CloudCandidate chosen, CloudWriteMetadata metadata, CancellationToken token)
    {
        SnapshotOpenResult opened = await snapshots.OpenAsync(SlotName);
        // Each resolve may bring up a further conflict. If a folder holds A, B and C, the first
        // opening shows A and B; after they are resolved, the next shows the chosen save against
        // C, which must be known as well.
        for (int rounds = 0; ; rounds++)
        {
            if (token.IsCancellationRequested) return CloudWriteResult.Of(CloudWriteStatus.Timeout);
            if (opened.Status == SnapshotStatus.Ok)
                return SettledAs(opened.Bytes, chosen, "the platform conflict was settled differently");
            if (opened.Conflict is not { } conflict) return CloudWriteResult.Of(WriteStatus(opened.Status), opened.Error);
            if (rounds == MaxConflictRounds) return Failed("conflict did not settle");
            if (!IsKnown(conflict.OriginalBytes, chosen) || !IsKnown(conflict.UnmergedBytes, chosen))
                return MovedOn("a new version reached the cloud");
            // True unless the unmerged side carries the chosen commit: with c5 as original, c7 as
            // unmerged and c7 chosen, it is false. The chosen bytes are passed along in either
            // case.
            bool originalSide = CommitOf(conflict.UnmergedBytes) != chosen.CommitId;
            opened = await snapshots.ResolveAsync(conflict, originalSide, chosen.Bytes, metadata);
        }
    }

    static CloudWriteStatus WriteStatus(SnapshotStatus status) => status switch
    {
        SnapshotStatus.Conflict => CloudWriteStatus.Conflict,
        SnapshotStatus.NotAuthenticated => CloudWriteStatus.NotAuthenticated,
        SnapshotStatus.Timeout => CloudWriteStatus.Timeout,
        _ => CloudWriteStatus.Error,
    };
}
