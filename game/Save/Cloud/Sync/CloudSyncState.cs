using System.Text.Json;

namespace Vantor.Save;

/// <summary>What this device last knew to be both here and in the cloud.</summary>
public sealed class CloudSyncState
{
    public string? provider;
    public string? platformPlayerFingerprint;
    public string? lineageId;
    public string? lastCloudCommitId;
    public string? lastCloudPayloadHash;
    public long lastSuccessfulSyncUtcTicks;

    /// <summary>What the player had done by then.</summary>
    public string? lastProgress;

    /// <summary>An upload that was begun, and whose answer has not come.</summary>
    public string? pendingUploadCommitId;
}

/// <summary>Keeps that record beside the save. Without it the next sync asks rather than guesses.</summary>
public sealed class CloudSyncStateStore(string directory)
{
    public const string FileName = SaveSchema.CloudBaselineFileName;

    readonly string path = Path.Combine(directory, FileName);

    /// <summary>For tests: called before anything is written, and may throw.</summary>
    public Action? FaultBeforeWrite { get; set; }

    public CloudSyncState Load()
    {
        try
        {
            return File.Exists(path)
                ? JsonSerializer.Deserialize(SafeFile.Read(path), SaveJson.Default.CloudSyncState) ?? new CloudSyncState()
                : new CloudSyncState();
        }
        catch (Exception exception) when (SaveFiles.IsFileError(exception) || exception is JsonException)
        {
            Log.Warning("[CloudSync] Sync state unreadable, treated as missing: " + exception.Message);
            return new CloudSyncState();
        }
    }

    public bool TrySave(CloudSyncState state, out string? error)
    {
        try
        {
            FaultBeforeWrite?.Invoke();
            SafeFile.WriteDurably(path, JsonSerializer.SerializeToUtf8Bytes(state, SaveJson.Default.CloudSyncState));
            error = null;
            return true;
        }
        catch (Exception exception) when (exception is not SaveFaultInjectedException)
        {
            return Refusal.Of(exception.Message, out error);
        }
    }
}
