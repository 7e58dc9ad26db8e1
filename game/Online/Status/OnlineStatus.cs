/*
 * Holds the process-wide answer to whether online calls may be made: a connection state, an update
 * lock and the server's service switches. The Set methods drop a repeated value, store a new one,
 * then log it and raise Changed. Readers use properties that are worked out from the stored values
 * at each call. A game loop reset puts the stored values back to their start without raising
 * Changed.
 */
namespace Vantor.Online;

public enum OnlineState { Connecting, Online, Offline, NoAccount, NeedsRecovery }

/// <summary>Whether online play is possible right now. Only the backend client and the update gate write it.</summary>
public static class OnlineStatus
{
    static OnlineState? state;

    static OnlineStatus() => GameLoop.Resetting += () =>
    {
        state = null;
        UpdateRequired = false;
        Maintenance = false;
        FeaturesOffMask = 0;
    };

    public static event Action? Changed;

    /// <summary>
    /// Null means not yet worked out. The first read asks the session store and keeps the answer,
    /// so a later change of account shows here only through Set or after a reset.
    /// </summary>
    public static OnlineState State => state ??= SupabaseSessionStore.IsSignedOut ? OnlineState.NoAccount : OnlineState.Connecting;
    public static bool UpdateRequired { get; private set; }
    public static bool Maintenance { get; private set; }
    public static int FeaturesOffMask { get; private set; }

    public static bool IsOnline => State == OnlineState.Online;

    /// <summary>Online play stays shut until the account question is settled.</summary>
    public static bool IsLocked => State is OnlineState.NoAccount or OnlineState.NeedsRecovery;

    public static bool HasAccount => !IsLocked;

    /// <summary>A call made now would be sent, at once or when the session stands.</summary>
    public static bool MayAsk => State is OnlineState.Connecting or OnlineState.Online;

    /// <summary>
    /// With a mask of 6, features whose bit is 2 or 4 are closed and one whose bit is 1 is open.
    /// </summary>
    public static bool IsClosed(OnlineFeature feature) => Maintenance || (FeaturesOffMask & OnlineFeatures.Bit(feature)) != 0;

    public static bool MayRead(OnlineFeature feature) => MayAsk && !IsClosed(feature);

    public static void Set(OnlineState next)
    {
        // Read through State rather than the field, so that the first call compares with the
        // derived start state and not with null.
        OnlineState old = State;
        if (old == next) return;
        state = next;
        Announce($"Online state {old} -> {next}.");
    }

    public static void SetUpdateRequired(bool required)
    {
        if (UpdateRequired == required) return;
        UpdateRequired = required;
        Announce(required ? "Update required: online calls paused until a store update." : "Update gate open.");
    }

    public static void SetServiceSwitches(bool maintenance, int featuresOffMask)
    {
        // Both values are compared and stored as a pair, so handlers of Changed never see one new
        // and the other old.
        if (Maintenance == maintenance && FeaturesOffMask == featuresOffMask) return;
        (Maintenance, FeaturesOffMask) = (maintenance, featuresOffMask);
        Announce(maintenance
            ? "Server maintenance: online calls paused; offline play continues."
            : $"Service switches: maintenance off, features off mask {featuresOffMask}.");
    }

    static void Announce(string change)
    {
        SupabaseLog.Ok(SupabaseLog.Net, change);
        Changed.Raise();
    }
}
