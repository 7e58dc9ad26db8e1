using System.Text.Json;

namespace Vantor.Save;

/// <summary>How far the driver's name has come on its way to the account. The numbers are stored.</summary>
public enum PlayerProfileSyncState { Pending, Syncing, Synced, Conflict }

// What the server knows of the name. It belongs to the device, so it lives beside the save.
public static partial class LocalPlayerProfile
{
    public const string SyncKey = "player_profile_sync_v2";

    static readonly JsonSerializerOptions RecordFormat = new() { IncludeFields = true };

    static SyncRecord? sync;

    static LocalPlayerProfile() => GameLoop.Resetting += () => sync = null;

    public static SyncRecord Sync => sync ??= ReadSync();

    /// <summary>Any change of the name makes it pending again, also one that came with another save.</summary>
    public static PlayerProfileSyncState SyncState => Sync.syncedName == DisplayName ? Sync.syncState : PlayerProfileSyncState.Pending;

    public static string SyncedUserId => SyncState == PlayerProfileSyncState.Synced ? Sync.syncedUserId ?? "" : "";
    public static int Tag => SyncState == PlayerProfileSyncState.Synced ? Sync.syncedTag : 0;
    public static string LastSyncError => Sync.lastSyncError ?? "";

    public static void SetSync(PlayerProfileSyncState state, string name, string userId, string error, int tag)
    {
        sync = new() { syncedName = name ?? "", syncState = state, syncedUserId = userId ?? "", syncedTag = tag };
        sync.lastSyncError = error ?? "";
        Preferences.SetString(SyncKey, JsonSerializer.Serialize(sync, RecordFormat));
        Preferences.Save();
    }

    /// <summary>A player without a name takes the one that their account has, as it is.</summary>
    public static void AdoptRemoteName(string? handle, string userId)
    {
        handle = handle?.Trim();
        string name = DriverHandle.NameOf(handle);
        if (HasDisplayName || string.IsNullOrWhiteSpace(name)) return;
        SetSync(PlayerProfileSyncState.Synced, name, userId, "", DriverHandle.TagOf(handle));
        StoreName(name);
    }

    public static void MarkSyncing()
    {
        if (HasDisplayName) Mark(DisplayName, PlayerProfileSyncState.Syncing, Sync.syncedUserId, "", Sync.syncedTag);
    }

    public static void MarkSynced(string expectedName, string userId, int tag) =>
        Mark(expectedName, PlayerProfileSyncState.Synced, userId, "", tag);

    public static void MarkSyncFailed(string expectedName, string error, bool conflict)
    {
        var state = conflict ? PlayerProfileSyncState.Conflict : PlayerProfileSyncState.Pending;
        Mark(expectedName, state, Sync.syncedUserId, error, Sync.syncedTag);
    }

    /// <summary>The name stays, but its tag went with the account.</summary>
    public static void ForgetAccount()
    {
        if (SyncState == PlayerProfileSyncState.Synced) SetSync(PlayerProfileSyncState.Pending, "", "", "", 0);
    }

    public static void InvalidateCache()
    {
        sync = null;
        Changed.Raise();
    }

    // An answer about a name that the player has changed in the meantime says nothing about the new one.
    static void Mark(string expectedName, PlayerProfileSyncState state, string userId, string error, int tag)
    {
        if (DisplayName != expectedName) return;
        SetSync(state, expectedName, userId, error, tag);
        Changed.Raise();
    }

    static SyncRecord ReadSync()
    {
        try
        {
            return JsonSerializer.Deserialize<SyncRecord>(Preferences.GetString(SyncKey, "{}"), RecordFormat) ?? new();
        }
        catch (JsonException)
        {
            // The name is simply sent once more.
            return new();
        }
    }

    public sealed class SyncRecord
    {
        public string? syncedName = "";
        public PlayerProfileSyncState syncState;
        public string syncedUserId = "";
        public int syncedTag;
        public string lastSyncError = "";
    }
}
