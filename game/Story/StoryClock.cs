namespace Vantor.Story;

/// <summary>"Now" and "today" for everything that the story deals out by time. Neither ever runs backwards.</summary>
public static class StoryClock
{
    const long SecondsPerDay = TimeSpan.TicksPerDay / TimeSpan.TicksPerSecond;

    static readonly long EpochTicks = new DateTime(2020, 1, 1).Ticks;
    static readonly long UnixEpochTicks = DateTime.UnixEpoch.Ticks;

    // A day short of the calendar's end, so that a damaged save's time can still be turned into a date.
    static readonly long LastSecond = (DateTime.MaxValue.Ticks - UnixEpochTicks - TimeSpan.TicksPerDay) / TimeSpan.TicksPerSecond;

    // Poses as a running booster, so that the protected clock takes the saved high-water mark into account.
    static readonly BoosterSaveData anchorShim = new() { silverExpiresAtUnixSeconds = 1 };

    static (long Second, long Day)? cached;

    static StoryClock() => GameLoop.Resetting += static () => cached = null;

    public static long NowUnixSeconds
    {
        get
        {
            var data = StorySave.Data;
            CatchUpWithTheMark(data);
            long lead = LeadOf(data);
            anchorShim.lastObservedUtcUnixSeconds = Math.Clamp(data.clockHighWaterUnixSeconds - lead, 0, LastSecond);
            long now = Math.Min(BoosterClock.Observe(anchorShim) + lead, LastSecond);
            data.clockHighWaterUnixSeconds = Math.Max(data.clockHighWaterUnixSeconds, now);
            return now;
        }
    }

    public static long NowUtcTicks => TicksAt(NowUnixSeconds);
    public static DateTime LocalNow => LocalTimeAt(NowUnixSeconds);

    /// <summary>Local calendar days since 1 January 2020.</summary>
    public static long DayIndex
    {
        get
        {
            long second = NowUnixSeconds;
            if (cached?.Second != second) cached = (second, LocalDayAt(second));
            return StorySave.Data.clockHighWaterDay = Math.Max(StorySave.Data.clockHighWaterDay, cached.Value.Day);
        }
    }

    public static string FormatDuration(TimeSpan span)
    {
        long minutes = Math.Max((long)Math.Ceiling(span.TotalMinutes), 1);
        if (minutes < 60) return $"{minutes} MIN";
        return minutes % 60 == 0 ? $"{minutes / 60} H" : $"{minutes / 60} H {minutes % 60} MIN";
    }

    /// <summary>
    /// After a start with the date set far ahead, the story stays as many whole days ahead of the device. Its own days go on, and still
    /// change at midnight. If it was the device that was late, the lead ends as soon as its clock is right.
    /// </summary>
    static void CatchUpWithTheMark(StorySaveData data)
    {
        long ahead = Math.Clamp(data.clockHighWaterUnixSeconds, 0, LastSecond) - BoosterClock.Observe(null!);
        if (ahead < SecondsPerDay / 2) data.clockLeadDays = 0;
        else if (ahead - LeadOf(data) > SecondsPerDay) data.clockLeadDays = (ahead + SecondsPerDay / 2) / SecondsPerDay;
    }

    static long LeadOf(StorySaveData data) => Math.Clamp(data.clockLeadDays, 0, LastSecond / SecondsPerDay) * SecondsPerDay;

    static long TicksAt(long unixSeconds) => UnixEpochTicks + unixSeconds * TimeSpan.TicksPerSecond;

    static long LocalDayAt(long unixSeconds) => (LocalTimeAt(unixSeconds).Ticks - EpochTicks) / TimeSpan.TicksPerDay;

    static DateTime LocalTimeAt(long unixSeconds)
    {
        var utc = new DateTime(TicksAt(unixSeconds), DateTimeKind.Utc);
        return utc + BoosterClock.Device.LocalTimeZone.GetUtcOffset(utc);
    }
}
