namespace Vantor.UI.Framework;

public sealed partial class MenuNavigator
{
    const float PendingIntentLifetime = 2f;

    PendingIntent? pending;

    // The move in flight: asking for it again, as a double tap does, queues nothing.
    Type? currentIntentTarget;
    bool currentIntentIsBack;

    enum PendingKind : byte { None, Route, Back, SystemBack, Garage, RetailStore, WheelSpin, CarVisit }

    void Queue(PendingKind kind, Type? target, Action reissue, bool coalesceInFlight = true)
    {
        var intent = new PendingIntent(kind, target, reissue, Time.UnscaledNow);
        bool inFlight = intent.IsBack ? currentIntentIsBack : target != null && target == currentIntentTarget;
        if (coalesceInFlight && inFlight) Reject("coalesced with the move in flight", target);
        else if (intent.IsBack && pending is { IsBack: true }) Reject("coalesced with the waiting BACK", null);
        else
        {
            pending = intent;
            if (logRejectedNavigation) Log.Info($"[MenuNavigator] Queued {kind} {target?.Name} until the navigator is free ({LockState}).");
        }
    }

    void RunPending()
    {
        if (pending is not { } intent) return;
        pending = null;
        if (Time.UnscaledNow - intent.QueuedAt > PendingIntentLifetime) Reject("queued too long", intent.Target);
        else intent.Reissue();
    }

    // The game has moved on: what the player asked for before no longer holds.
    void AcceptSystem()
    {
        systemEpoch++;
        pending = null;
    }

    /// <returns>False, for the caller to pass on.</returns>
    bool Reject(string reason, Type? target)
    {
        if (logRejectedNavigation) Log.Info($"[MenuNavigator] Rejected navigation to {target?.Name ?? "<none>"} ({reason}; {LockState}).");
        return false;
    }

    string LockState => $"phase={Phase}, externalLocks={externalLocks}";

    /// <summary>The one move that waits for the navigator to be free.</summary>
    sealed record PendingIntent(PendingKind Kind, Type? Target, Action Reissue, float QueuedAt)
    {
        public bool IsBack => Kind is PendingKind.Back or PendingKind.SystemBack;
    }
}
