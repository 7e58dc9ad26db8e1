/*
 * Fixes the names and limits that the save code shares, and decides which payloads this build can
 * read. IsSupportedByThisBuild judges an envelope as it stands, while TryMigrate lifts an older
 * payload one schema at a time through Migrations until it reaches CurrentSchemaVersion.
 */
namespace Vantor.Save;

/// <summary>The versions, file names and limits of the save format.</summary>
public static class SaveSchema
{
    public const string Magic = "VANTOR_SAVE";
    public const int EnvelopeVersion = 1;
    public const int CurrentSchemaVersion = 1;
    public const int MinimumReaderVersion = 1;

    public const string DirectoryName = "Save";
    public const string MainFileName = "player_main_v1.dat";
    public const string PreviousFileName = "player_previous_v1.dat";
    public const string CandidateFileName = "player_main_v1.tmp";
    public const string ConflictBackupFileName = "conflict_backup_v1.dat";
    public const string CorruptMainFileName = "player_main_v1.corrupt";
    public const string CloudBaselineFileName = "cloud_sync_state_v1.json";
    public const string UnreadableArchiveFolder = "Unreadable";

    public const int WarnCompressedBytes = 1_500_000;
    public const int MaxHeaderBytes = 65_536;
    public const int MaxUncompressedPayloadBytes = 67_108_864;

    /// <summary>One step for each schema before the current one; the first schema needs none.</summary>
    public static readonly IReadOnlyList<ISaveMigration> Migrations = [];

    /// <summary>
    /// The schema must match exactly: schema 2 is refused even when its minimumReaderVersion is 1.
    /// </summary>
    public static bool IsSupportedByThisBuild(PlayerSaveEnvelope envelope) =>
        envelope is { schemaVersion: CurrentSchemaVersion, minimumReaderVersion: <= CurrentSchemaVersion };

    public static bool TryMigrate(
        string payloadJson, int fromSchema, out string migratedJson, out List<int> applied, [NotNullWhen(false)] out string? error)
    {
        migratedJson = payloadJson;
        applied = [];
        int schema = fromSchema;
        // Ends at the first schema without a step. With no migrations, 1 passes unchanged, while 0
        // finds no step and 2 never enters the loop, so both end in the error.
        while (schema < CurrentSchemaVersion && Migrations.FirstOrDefault(step => step.FromSchema == schema) is { } migration)
        {
            migratedJson = migration.Migrate(migratedJson);
            // Notes the schema just left, then moves up by exactly one, so a step must not skip a
            // schema.
            applied.Add(schema++);
        }
        error = schema == CurrentSchemaVersion ? null : $"schema {fromSchema} is not migratable to {CurrentSchemaVersion}";
        return error == null;
    }
}

/// <summary>Turns the payload of one schema into that of the next.</summary>
public interface ISaveMigration
{
    /// <summary>
    /// Should be unique within Migrations, since the first match is taken.
    /// </summary>
    int FromSchema { get; }

    string Migrate(string payloadJson);
}
