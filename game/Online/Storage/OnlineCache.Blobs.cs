/*
 * Stores ghost payloads as files named by a hash of bucket and path, with the SHA-256 of the
 * payload appended. A read checks that tail, returns the payload without it and touches the file's
 * write time; a write touches it too and then trims the folder. The write time thus serves as the
 * time of last use, by which trimming picks its files. All of this runs on the calling thread,
 * outside the queue that the account documents use.
 */
using System.Security.Cryptography;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// Ghosts that were sent or fetched, shared by all accounts. Over the budget, those unused for longest go. Each file ends with a checksum,
// and one that does not fit is fetched again.
public static partial class OnlineCache
{
    public const long BlobBudgetBytes = 48 << 20;

    static string BlobFolder => Path.Combine(Root, "blobs");

    public static bool TryReadBlob(string bucket, string storagePath, [NotNullWhen(true)] out byte[]? bytes)
    {
        string path = BlobPath(bucket, storagePath);
        byte[]? read = null;
        bytes = null;
        if (!File.Exists(path)) return false;
        OnlineFiles.Try(() =>
        {
            read = File.ReadAllBytes(path);
            File.SetLastWriteTimeUtc(path, OnlineClock.Now.UtcDateTime);
        }, error => Warn(Cache, $"Cached blob '{storagePath}' was unreadable: {error}"));
        // A file of 132 bytes holds 100 of payload and 32 of hash. A failed read gives 0 - 32 and
        // ends in the discard below, as does a file too short to hold both. If only the touch
        // failed, the bytes are already in hand and still count.
        int length = (read?.Length ?? 0) - SHA256.HashSizeInBytes;
        if (length > 0 && SHA256.HashData(read.AsSpan(0, length)).AsSpan().SequenceEqual(read.AsSpan(length))) bytes = read![..length];
        else Discard(path);
        return bytes != null;
    }

    public static void WriteBlob(string bucket, string storagePath, byte[]? bytes)
    {
        if (bytes is not { Length: > 0 }) return;
        string path = BlobPath(bucket, storagePath);
        OnlineFiles.Try(() =>
        {
            SafeFile.Write(path, [.. bytes, .. SHA256.HashData(bytes)]);
            File.SetLastWriteTimeUtc(path, OnlineClock.Now.UtcDateTime);
            TrimBlobs();
        }, error => Warn(Cache, $"Could not cache blob '{storagePath}': {error}"));
    }

    static string BlobPath(string bucket, string storagePath) =>
        Path.Combine(BlobFolder, Digest.Sha1Hex($"{bucket}/{storagePath}") + ".bin");

    static void TrimBlobs()
    {
        FileInfo[] files = new DirectoryInfo(BlobFolder).GetFiles("*.bin");
        long total = files.Sum(file => file.Length);
        int trimmed = 0;
        foreach (FileInfo file in files.OrderBy(file => file.LastWriteTimeUtc))
        {
            // The budget is 50,331,648 bytes and the hash tails count towards it. Files go one by
            // one, and the loop stops as soon as the rest fits.
            if (total <= BlobBudgetBytes) break;
            total -= file.Length;
            file.Delete();
            trimmed++;
        }
        if (trimmed > 0) Think(Cache, $"Trimmed {trimmed} old ghost payload(s) to stay inside the cache budget.");
    }
}
