using System.Text;
using Vantor.Online;

namespace Vantor.App;

/// <summary>With the player's consent, keeps the newest exceptions as files in "Crashes". Nothing leaves the computer.</summary>
public static class CrashReporting
{
    const int MostReports = 20;

    static readonly Lock gate = new();
    static readonly SortedDictionary<string, string> keys = [];

    /// <summary>A fault that strikes every frame is reported once.</summary>
    static readonly HashSet<string> reported = [];

    static CrashReporting()
    {
        GameLoop.Resetting += () => SetCollectionEnabled(false);
        Log.Thrown += Record;
        AppDomain.CurrentDomain.UnhandledException += (_, crash) => Record(crash.ExceptionObject as Exception);
    }

    public static bool IsActive { get; private set; }

    static string Folder => Path.Combine(Folders.Persistent, "Crashes");

    public static void SetCollectionEnabled(bool allowed)
    {
        lock (gate)
        {
            IsActive = allowed;
            if (allowed) return;
            keys.Clear();
            reported.Clear();
        }
    }

    public static void SetUserId(string? accountId) => SetKey("user_id", accountId);

    public static void SetKey(string key, string? value)
    {
        lock (gate)
            if (IsActive && !string.IsNullOrEmpty(key)) keys[key] = value ?? "";
    }

    static void Record(Exception? exception)
    {
        lock (gate)
        {
            if (!IsActive || exception == null || reported.Count >= MostReports || !reported.Add(exception.ToString())) return;
            try
            {
                string[] lines = [.. keys.Select(entry => $"{entry.Key}: {entry.Value}"), "", SupabaseLog.Scrub(exception.ToString()), ""];
                SafeFile.Write(Path.Combine(Folder, $"{TimeProvider.System.GetUtcNow():yyyyMMdd-HHmmss}-{reported.Count:00}.txt"),
                    Encoding.UTF8.GetBytes(string.Join("\n", lines)));
                foreach (string old in Directory.GetFiles(Folder).OrderDescending(StringComparer.Ordinal).Skip(MostReports)) File.Delete(old);
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                Log.Warning("[CrashReporting] The crash folder is unavailable: " + failure.Message);
            }
        }
    }
}
