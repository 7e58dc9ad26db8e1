/*
 * Keeps one JSON document for each key and account, in a dictionary keyed by file path and in the
 * file at that path. Writes and deletions change the dictionary at once and queue their disk work
 * behind the step before, so the disk sees changes in the order they were made. Reads try the
 * dictionary and turn to the file only on a miss. The account id is part of the path, which keeps
 * accounts apart. Without an account, reads miss and writes are dropped.
 */
using System.Text;
using System.Text.Json;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

/// <summary>
/// The server's last answers, kept for each account, so that screens open at once and offline. Nothing here throws. Another thread follows
/// on the disk, one step at a time; only a document that is not in memory waits for it.
/// </summary>
public static partial class OnlineCache
{
    const string RootFolder = "OnlineCache";

    static readonly Dictionary<string, Envelope> memory = [];
    static Task onDisk = Task.CompletedTask;

    /// <summary>
    /// Only memory is forgotten on a reset; the files stay and are loaded again when asked for.
    /// </summary>
    static OnlineCache() => GameLoop.Resetting += memory.Clear;

    sealed record Envelope(long savedAt, string payload);

    static string Root => Path.Combine(ServerScope.Folder, RootFolder);

    static string? AccountFolder =>
        SupabaseSessionStore.HasAccountAnchor ? Path.Combine(Root, SupabaseSessionStore.AccountAnchorUserId.ToLowerInvariant()) : null;

    /// <summary>On a miss the age is the largest there is, as it is for what was written while the clock ran ahead.</summary>
    public static bool TryRead(string key, out string? payload, out long ageSeconds)
    {
        Envelope? envelope = PathOf(key) is { } path ? memory.GetValueOrDefault(path) ?? Load(key, path) : null;
        payload = envelope?.payload;
        // With no envelope the comparison with null is false, so a miss takes the largest age.
        // Saved at 1000 and read at 1060, the age is 60.
        ageSeconds = envelope?.savedAt <= OnlineClock.NowUnix ? OnlineClock.NowUnix - envelope.savedAt : long.MaxValue;
        return envelope != null;
    }

    public static T? Read<T>(string key, out long ageSeconds) where T : class =>
        TryRead(key, out string? payload, out ageSeconds) ? WireJson.ReadOrDefault<T>(payload) : null;

    public static T? Read<T>(string key) where T : class => Read<T>(key, out _);

    public static long AgeOf(string key)
    {
        TryRead(key, out _, out long ageSeconds);
        return ageSeconds;
    }

    /// <summary>Keeps a text as it is, and anything else as its JSON.</summary>
    public static void Write(string key, object? value)
    {
        if (value == null || PathOf(key) is not { } path) return;
        // The value becomes text here, on the caller's thread, so later changes to the object do
        // not reach the cache. Memory is set before the disk step is queued, so a read straight
        // after sees the new text even if that step fails.
        Envelope envelope = memory[path] = new Envelope(OnlineClock.NowUnix, value as string ?? WireJson.Write(value));
        Follow(() => SafeFile.Write(path, Encoding.UTF8.GetBytes(WireJson.Write(envelope))), $"Could not persist '{key}' (kept in memory only)");
    }

    /// <summary>Notes when something happened, for <see cref="AgeOf"/>.</summary>
    public static void Stamp(string key) => Write(key, new { at = OnlineClock.NowUnix });

    public static void Delete(string key)
    {
        if (PathOf(key) is not { } path) return;
        memory.Remove(path);
        Follow(() => Discard(path), key);
    }

    public static void DeletePrefix(string prefix)
    {
        if (AccountFolder is not { } folder) return;
        string start = Path.Combine(folder, Sanitize(prefix));
        // The prefix is sanitized as the keys were, or the two would not match. Matches are
        // gathered into a list first, so that the dictionary is not changed while its keys are
        // walked.
        foreach (string path in memory.Keys.Where(path => path.StartsWith(start, StringComparison.Ordinal)).ToList()) memory.Remove(path);
        Follow(() =>
        {
            if (Directory.Exists(folder)) Array.ForEach(Directory.GetFiles(folder, Sanitize(prefix) + "*"), File.Delete);
        }, $"Could not clear cached '{prefix}*'");
    }

    public static void ClearAccount()
    {
        if (AccountFolder is not { } folder) return;
        // This drops other accounts' documents from memory as well, but only this account's folder
        // is deleted; theirs load again from disk.
        memory.Clear();
        Follow(() =>
        {
            if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
        }, "Could not clear the account cache");
        Ok(Cache, "Cleared every cached document of this account.");
    }

    /// <summary>
    /// Each step is chained to the last one and becomes the new end of the chain, so waiting for
    /// onDisk waits for the steps queued before it.
    /// </summary>
    static void Follow(Action step, string failure) => onDisk = Background.RunAfter(onDisk,
        () => OnlineFiles.Try(step, error => Warn(Cache, $"{failure}: {error}")));

    /// <summary>
    /// "board/7:eu" becomes "board_7_eu". Two keys need to differ in a character that is kept to
    /// have a document each.
    /// </summary>
    static string Sanitize(string key) => string.Concat(key.Select(c => char.IsLetterOrDigit(c) || c is '-' or '.' ? c : '_'));

    static string? PathOf(string key) =>
        !string.IsNullOrEmpty(key) && AccountFolder is { } folder ? Path.Combine(folder, Sanitize(key) + ".json") : null;

    static Envelope? Load(string key, string path)
    {
        // After a deletion the key is gone from memory while its file may still stand, so the
        // queue must finish first or the old document would come back. WhenAny ends without
        // rethrowing, so a failed step does not throw here.
        Task.WhenAny(onDisk).Wait();
        if (!File.Exists(path)) return null;
        try
        {
            // Only an envelope with a payload enters memory. Any other result is not remembered,
            // and the next read looks at the disk again.
            return WireJson.Read<Envelope>(File.ReadAllText(path)) is { payload: not null } envelope ? memory[path] = envelope : null;
        }
        catch (Exception exception) when (exception is JsonException || OnlineFiles.IsFileError(exception))
        {
            Warn(Cache, $"Cached '{key}' was unreadable and is discarded: {exception.Message}");
            Discard(path);
            return null;
        }
    }

    static void Discard(string path) => OnlineFiles.Delete(path, error => Think(Cache, $"A cached file could not be deleted: {error}"));
}
