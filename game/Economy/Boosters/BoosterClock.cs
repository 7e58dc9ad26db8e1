using Vantor.Story;

namespace Vantor.Economy;

/// <summary>A clock that never runs backwards, so that setting the device's time back cannot stretch a booster.</summary>
public static class BoosterClock
{
    static long anchorUtc;
    static long anchorTimestamp;

    static BoosterClock()
    {
        Restart(TimeProvider.System);
        GameLoop.Resetting += () => Restart(TimeProvider.System);
    }

    /// <summary>The device's wall clock, time zone and stopwatch.</summary>
    public static TimeProvider Device { get; private set; } = TimeProvider.System;

    public static long NowUnixSeconds => Observe(StorySave.Data.boosters);

    /// <summary>Anchors at a device's wall clock, as a launch of the game does.</summary>
    public static void Restart(TimeProvider device) =>
        (Device, anchorUtc, anchorTimestamp) = (device, device.GetUtcNow().ToUnixTimeSeconds(), device.GetTimestamp());

    public static long Observe(BoosterSaveData data)
    {
        long timestamp = Device.GetTimestamp();
        long sinceAnchor = (long)Math.Max(Device.GetElapsedTime(anchorTimestamp, timestamp).TotalSeconds, 0);
        long anchored = Math.Min(anchorUtc, long.MaxValue - sinceAnchor) + sinceAnchor;
        long now = Math.Max(Math.Max(anchored, Device.GetUtcNow().ToUnixTimeSeconds()), data?.lastObservedUtcUnixSeconds ?? 0);
        if (anchored < now) (anchorUtc, anchorTimestamp) = (now, timestamp);
        if (data is { silverExpiresAtUnixSeconds: > 0 }) data.lastObservedUtcUnixSeconds = now;
        return now;
    }

    /// <summary>Ends a booster whose time is up, so that it is not stored as running, and no longer holds the clock.</summary>
    public static void PrepareSave(BoosterSaveData data)
    {
        if (data is not { silverExpiresAtUnixSeconds: > 0 } || Observe(data) < data.silverExpiresAtUnixSeconds) return;
        (data.silverExpiresAtUnixSeconds, data.lastObservedUtcUnixSeconds) = (0, 0);
        EconomyTelemetry.BoosterExpired();
    }
}
