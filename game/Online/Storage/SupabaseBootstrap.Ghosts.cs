/*
 * Moves ghost files between the game and the server's object storage, and lists and deletes them.
 * Each routine builds a NetRequest, hands it to Send and reports through a callback. Uploads and
 * downloads both feed the blob cache, and a download looks there before it asks the server. Upload
 * replies are sorted into stored, refused or failed, and those not stored are also passed to the
 * sync pass.
 */
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

/// <summary>After <see cref="Failed"/> a later try may do better; after <see cref="Refused"/> it will not.</summary>
public enum UploadOutcome { Failed, Refused, Stored }

// Ghost files on the server. What passes through stays in the cache, so a rematch costs no transfer.
public sealed partial class SupabaseBootstrap
{
    public const string GhostBucket = "ghosts";
    const string ObjectsPath = "/storage/v1/object/";
    const int DownloadTimeoutSeconds = 20, ListPageSize = 100;

    /// <summary>
    /// "a.b/c-1" becomes "a_b_c-1": dots are replaced here, though the cache's own Sanitize keeps
    /// them.
    /// </summary>
    public static string Sanitize(string value) => string.Concat(value.Select(c => char.IsLetterOrDigit(c) || c == '-' ? c : '_'));

    /// <summary>Whether an object is a record's ghost on exactly this board, not on one whose key merely begins the same.</summary>
    public static bool BelongsToTrack(string objectName, string trackPrefix)
    {
        if (!objectName.StartsWith(trackPrefix, StringComparison.Ordinal) || !objectName.EndsWith(".bin")) return false;
        // What lies between prefix and ending is split at double underscores. "abc__61234" and
        // "abc__drift__900" belong; "61234" alone has too few parts. The first case must stay
        // first, since "rev__61234" would otherwise pass as a name and a time.
        return objectName[trackPrefix.Length..^".bin".Length].Split("__") switch
        {
            ["" or "rev" or "yb", ..] => false,
            [_, var time] => long.TryParse(time, out _),
            [_, "drift", var score] => long.TryParse(score, out _),
            _ => false,
        };
    }

    public IEnumerator UploadGhostRoutine(string storagePath, byte[] bytes, Action<UploadOutcome> onComplete) =>
        UploadStorageObjectRoutine(GhostBucket, storagePath, bytes, onComplete, []);

    /// <summary>
    /// The upsert header asks the storage not to overwrite, so a second upload to the same path
    /// comes back as a conflict, which OutcomeOfUpload counts as stored. Headers are a flat list of
    /// names and values, so extra ones must come in pairs.
    /// </summary>
    public IEnumerator UploadStorageObjectRoutine(
        string bucket, string storagePath, byte[] bytes, Action<UploadOutcome> onComplete, string[] extraHeaders) => Send(new NetRequest
        {
            Channel = Store,
            Label = $"upload {Bytes(bytes.Length)} to {bucket}/{storagePath}",
            Path = ObjectsPath + bucket + "/" + EscapePath(storagePath),
            Body = bytes,
            ContentType = "application/octet-stream",
            TimeoutSeconds = NetRequest.TransferTimeoutSeconds,
            Headers = ["x-upsert", "false", .. extraHeaders],
        }, response =>
        {
            // Only an accepted upload is cached. After a conflict the object on the server may
            // hold other bytes than these.
            if (response.Ok) OnlineCache.WriteBlob(bucket, storagePath, bytes);
            onComplete(OutcomeOfUpload(response));
        });

    public void DownloadLeaderboardGhost(string? storagePath, Action<byte[]?> onComplete) =>
        StartRoutine(DownloadGhostRoutine(GhostBucket, storagePath, onComplete));

    /// <summary>
    /// The callback runs once at the end of each path, with null when no ghost is named or the
    /// download brought nothing.
    /// </summary>
    public IEnumerator DownloadGhostRoutine(string bucket, string? storagePath, Action<byte[]?> onComplete)
    {
        byte[]? bytes = null;
        if (string.IsNullOrWhiteSpace(storagePath)) Think(Store, "No ghost is named, so none is fetched.");
        else if (OnlineCache.TryReadBlob(bucket, storagePath, out bytes)) Think(Store, $"Ghost '{storagePath}' served from the cache.");
        else
        {
            yield return Send(new NetRequest
            {
                Channel = Store,
                Label = $"download ghost '{storagePath}'",
                Method = "GET",
                Path = $"{ObjectsPath}authenticated/{bucket}/{EscapePath(storagePath)}",
                BinaryResponse = true,
                TimeoutSeconds = DownloadTimeoutSeconds,
            }, response => bytes = response.Data is { Length: > 0 } ? response.Data : null);
            // WriteBlob ignores null and empty input, so a failed download needs no check here.
            OnlineCache.WriteBlob(bucket, storagePath, bytes);
        }
        onComplete?.Invoke(bytes);
    }

    /// <summary>
    /// Adds to the caller's list page by page. When it reports false, the list may already hold the
    /// names of earlier pages, so the flag must be checked before the list is taken as complete.
    /// </summary>
    public IEnumerator ListMyGhostObjectsRoutine(Action<bool> onComplete, List<string> names)
    {
        for (int offset = 0; ; offset += ListPageSize)
        {
            StorageObject[]? page = null;
            yield return Send(new NetRequest
            {
                Channel = Store,
                Label = $"list my ghosts (offset {offset})",
                Path = ObjectsPath + "list/" + GhostBucket,
                Json = WireJson.Write(new { prefix = UserId + "/", limit = ListPageSize, offset }),
            }, response => page = response.Ok ? ParseArray<StorageObject>(response.Text) : null);

            int before = names.Count;
            names.AddRange(page?.Select(entry => entry?.name ?? "").Where(name => name.Length > 0) ?? []);
            // A full page means that more may follow. 250 named objects take three requests, of
            // 100, 100 and 50; 200 take three as well, the last one empty.
            if (names.Count - before >= ListPageSize) continue;
            onComplete(page != null);
            yield break;
        }
    }

    public IEnumerator DeleteGhostObjectsRoutine(IReadOnlyList<string> paths, Action<bool>? onComplete) => Send(new NetRequest
    {
        Channel = Store,
        Label = $"delete {paths.Count} ghost object(s)",
        Method = "DELETE",
        Path = ObjectsPath + GhostBucket,
        Json = WireJson.Write(new { prefixes = paths }),
    }, response => onComplete?.Invoke(response.Ok));

    /// <summary>
    /// Each segment is escaped by itself so that the slashes between them survive: "a b/c" becomes
    /// "a%20b/c". A backslash counts as a separator and comes out as a slash.
    /// </summary>
    static string EscapePath(string storagePath) => string.Join('/', storagePath.Split('/', '\\').Select(Uri.EscapeDataString));

    UploadOutcome OutcomeOfUpload(NetResponse response)
    {
        // An object that is already there counts as stored, so repeating an upload whose first
        // answer was lost ends well. The conflict is known by its code or by the word in the
        // reply, whichever is present.
        bool wasThere = response.IsDefinitive
            && (response.Code == 409 || response.Text.Contains("Duplicate", StringComparison.OrdinalIgnoreCase));
        if (response.Ok || wasThere) return UploadOutcome.Stored;
        syncPass.NoteResponse(response);
        return response.IsDefinitive ? UploadOutcome.Refused : UploadOutcome.Failed;
    }
}
