using System.Diagnostics;
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>A clock that never runs backwards, so that setting the device's time back cannot stretch a booster.</summary>
public static class BoosterClock
{
    static readonly Stopwatch elapsed = Stopwatch.StartNew();
    static long anchorUtc = DateTimeOffset.UtcNow.ToUnixTimeSeconds();
    static double anchorElapsed;

    public static long NowUnixSeconds => Observe(StorySave.Data.boosters);

    public static long Observe(BoosterSaveData data)
    {
        double seconds = elapsed.Elapsed.TotalSeconds;
        long sinceAnchor = (long)Math.Max(seconds - anchorElapsed, 0);
        long anchored = Math.Min(anchorUtc, long.MaxValue - sinceAnchor) + sinceAnchor;
        long now = Math.Max(Math.Max(anchored, DateTimeOffset.UtcNow.ToUnixTimeSeconds()), data?.lastObservedUtcUnixSeconds ?? 0);
        if (anchored < now) (anchorUtc, anchorElapsed) = (now, seconds);
        if (data is { silverExpiresAtUnixSeconds: > 0 }) data.lastObservedUtcUnixSeconds = now;
        return now;
    }

    /// <summary>Ends a booster whose time is up, so that it is not stored as running.</summary>
    public static void PrepareSave(BoosterSaveData data)
    {
        if (data is { silverExpiresAtUnixSeconds: > 0 } && Observe(data) >= data.silverExpiresAtUnixSeconds)
            data.silverExpiresAtUnixSeconds = 0;
    }
}
