using System.Text.Json.Serialization;

namespace Vantor.Save;

/// <summary>
/// Readers and writers of the stored records, made at compile time so that the first load does not wait for reflection.
/// Not-a-number is let through: refusing it is the validator's job, and a rollback must be able to snapshot any tree.
/// </summary>
[JsonSourceGenerationOptions(
    IncludeFields = true,
    IgnoreReadOnlyProperties = true,
    NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals)]
[JsonSerializable(typeof(PlayerSaveData))]
[JsonSerializable(typeof(PlayerSaveEnvelope))]
[JsonSerializable(typeof(CloudSyncState))]
[JsonSerializable(typeof(CloudFolder.Owner))]
[JsonSerializable(typeof(FolderSave.Header))]
internal sealed partial class SaveJson : JsonSerializerContext;
