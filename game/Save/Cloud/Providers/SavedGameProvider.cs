/*
 * Guards the one cloud slot for the platform providers that derive from it. The public calls check
 * sign-in and network, and for writes the size, before they hand over to ReadSlotAsync,
 * WriteSlotAsync or SettleAsync in the derived class. The protected helpers turn what was found
 * there into results and keep the two fields that last between calls: the hash of the head that
 * may be written over and the commits of an open conflict. Whether a write may go ahead thus
 * depends on what this same object read before.
 */
using System.Security.Cryptography;

namespace Vantor.Save;

/// <summary>
/// The rules that hold for every platform's saved games: one slot, a largest size, and no write over a version that this object
/// has not read.
/// </summary>
public abstract class SavedGameProvider : IPlatformCloudSaveProvider
{
    public const string SlotName = "vantor_main_v1";
    public const int PlatformMaxBytes = 3 * 1024 * 1024;
    public const int MaxConflictRounds = 4;

    protected const string Offline = "offline", ChangedSinceRead = "the cloud save changed since it was read";

    /// <summary>
    /// Commit ids from the last conflict that was read, which IsKnown counts as seen by the player.
    /// Reading a single head or finishing a settlement empties it; MovedOn leaves it as it is.
    /// </summary>
    readonly HashSet<string> lastConflictCommits = new(StringComparer.Ordinal);

    /// <summary>Of the head that was last read, written or settled, while it may be written over.</summary>
    string? lastReadHash;

    public abstract string ProviderId { get; }
    public abstract bool IsSupported { get; }
    public abstract bool IsAuthenticated { get; }
    public abstract string? PlatformPlayerId { get; }

    protected abstract bool HasNetwork { get; }

    public async Task<CloudReadResult> ReadHeadAsync(CancellationToken token)
    {
        if (!IsAuthenticated) return CloudReadResult.Of(CloudReadStatus.NotAuthenticated);
        if (!HasNetwork) return CloudReadResult.Of(CloudReadStatus.Unavailable, Offline);
        return await ReadSlotAsync(token);
    }

    /// <summary>
    /// The await is reached only when Refuse answers null, so no empty or oversized save gets to
    /// WriteSlotAsync from here.
    /// </summary>
    public async Task<CloudWriteResult> WriteAsync(byte[] saveBytes, CloudWriteMetadata metadata, CancellationToken token) =>
        Refuse(saveBytes) ?? await WriteSlotAsync(saveBytes, metadata, token);

    public async Task<CloudWriteResult> ResolveProviderConflictAsync(
        CloudCandidate chosen, CloudWriteMetadata metadata, CancellationToken token)
    {
        if (chosen?.Bytes == null) return Failed("nothing chosen");
        return Refuse(chosen.Bytes) ?? await SettleAsync(chosen, metadata, token);
    }

    protected abstract Task<CloudReadResult> ReadSlotAsync(CancellationToken token);

    protected abstract Task<CloudWriteResult> WriteSlotAsync(byte[] bytes, CloudWriteMetadata metadata, CancellationToken token);

    protected abstract Task<CloudWriteResult> SettleAsync(CloudCandidate chosen, CloudWriteMetadata metadata, CancellationToken token);

    protected static CloudWriteResult Failed(string error) => CloudWriteResult.Of(CloudWriteStatus.Error, error);

    /// <summary>
    /// Null and empty bytes share one result that is not null, so a slot that was read as empty can
    /// still match in IsLastRead.
    /// </summary>
    protected static string Hash(byte[]? bytes) => bytes is { Length: > 0 } ? Convert.ToBase64String(SHA256.HashData(bytes)) : "";

    protected CloudReadResult FoundHead(byte[]? bytes)
    {
        lastConflictCommits.Clear();
        lastReadHash = Hash(bytes);
        return bytes is { Length: > 0 }
            ? new CloudReadResult { Status = CloudReadStatus.Ok, Bytes = bytes }
            : CloudReadResult.Of(CloudReadStatus.NoSave);
    }

    protected CloudReadResult FoundVersions(IEnumerable<byte[]> versions)
    {
        byte[][] filled = [.. versions.Where(bytes => bytes is { Length: > 0 })];
        // While several versions exist there is no single head to write over, so IsLastRead
        // answers false until a settlement or a read of one head.
        lastReadHash = null;
        lastConflictCommits.Clear();
        // A version whose commit id cannot be read is missing here but stays in ConflictVersions.
        lastConflictCommits.UnionWith(filled.Select(CommitOf).OfType<string>());
        return new CloudReadResult { Status = CloudReadStatus.ProviderConflict, ConflictVersions = filled };
    }

    protected bool IsLastRead(byte[]? head) => lastReadHash != null && lastReadHash == Hash(head);

    protected CloudWriteResult Wrote(byte[] bytes)
    {
        lastReadHash = Hash(bytes);
        return CloudWriteResult.Of(CloudWriteStatus.Ok);
    }

    /// <summary>The slot holds one version again; is it the one that was chosen?</summary>
    protected CloudWriteResult SettledAs(byte[]? head, CloudCandidate chosen, string otherwise)
    {
        // The contents are compared, so a slot that ended up with any other version is not
        // recorded as the chosen one.
        if (Hash(head) != Hash(chosen.Bytes)) return MovedOn(otherwise);
        lastConflictCommits.Clear();
        return Wrote(chosen.Bytes);
    }

    /// <summary>
    /// With the hash gone, IsLastRead answers false even for an unchanged head, until a read or a
    /// successful write sets it again.
    /// </summary>
    protected CloudWriteResult MovedOn(string error)
    {
        lastReadHash = null;
        return CloudWriteResult.Of(CloudWriteStatus.Conflict, error);
    }

    /// <summary>The player has seen this version, or it cannot be told from one that was seen.</summary>
    protected bool IsKnown(byte[] version, CloudCandidate chosen) =>
        CommitOf(version) is not { } commit || commit == chosen.CommitId || lastConflictCommits.Contains(commit);

    protected static string? CommitOf(byte[] bytes) => bytes is { Length: > 0 } ? SaveSerializer.PeekEnvelope(bytes)?.commitId : null;

    /// <summary>
    /// Null means that the save may go. Sign-in and network are checked first, so they are reported
    /// even when the save is empty too. Exactly 3,145,728 bytes pass; one byte more is refused.
    /// </summary>
    CloudWriteResult? Refuse(byte[] bytes)
    {
        if (!IsAuthenticated) return CloudWriteResult.Of(CloudWriteStatus.NotAuthenticated);
        if (!HasNetwork) return CloudWriteResult.Of(CloudWriteStatus.Unavailable, Offline);
        if (bytes is not { Length: > 0 }) return Failed("empty save");
        return bytes.Length > PlatformMaxBytes ? Failed($"save is {bytes.Length:N0} bytes, over the platform limit") : null;
    }
}
