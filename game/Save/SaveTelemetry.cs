/*
 * Carries reports through one static event: a caller hands Emit an event name, such as one of the
 * constants here, with values wrapped by F, and whoever listens to Emitted receives the name and
 * the fields together.
 */
namespace Vantor.Save;

/// <summary>The channel on which the save and the cloud sync report what happened. It sends nothing anywhere itself.</summary>
public static class SaveTelemetry
{
    public const string LocalCommit = "save_local_commit";
    public const string CommitFailed = "save_local_commit_failed";
    public const string RecoveredPrevious = "save_local_recovered_previous";
    public const string RecoveredCandidate = "save_local_recovered_candidate";
    public const string LoadFailed = "save_load_failed";
    public const string LoadRepaired = "save_load_repaired";
    public const string SchemaMigrated = "save_schema_migrated";
    public const string CloudSyncStarted = "cloud_sync_started";
    public const string CloudSyncSucceeded = "cloud_sync_succeeded";
    public const string CloudSyncFailed = "cloud_sync_failed";
    public const string CloudConflictDetected = "cloud_conflict_detected";
    public const string CloudConflictResolved = "cloud_conflict_resolved";
    public const string CloudRestoreSucceeded = "cloud_restore_succeeded";
    public const string AccountClaimed = "save_account_claimed";
    public const string AccountSwitched = "save_account_switched";

    /// <summary>One named value of a report.</summary>
    public readonly record struct Field(string Name, object? Value);

    public static event Action<string, Field[]>? Emitted;

    public static void Emit(string name, params Field[] fields) => Emitted.Raise(name, fields);

    /// <summary>
    /// An enum is turned into its member name, so a listener gets text and needs no enum type:
    /// SaveReason.Unspecified arrives as "Unspecified". Other values, null included, pass through
    /// as they are.
    /// </summary>
    public static Field F(string name, object? value) => new(name, value is Enum ? value.ToString() : value);
}
