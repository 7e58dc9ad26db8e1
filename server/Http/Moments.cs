namespace Vantor.Server;

/// <summary>Unix milliseconds and UTC days, and how they are written on the wire.</summary>
public static class Moments
{
    public const long Minute = 60_000, Hour = 60 * Minute, Day = 24 * Hour;

    public static long DayOf(long moment) => moment / Day;

    public static string Instant(long moment) => $"{DateTimeOffset.FromUnixTimeMilliseconds(moment):yyyy-MM-dd'T'HH:mm:ss.fff'Z'}";

    public static string Date(long day) => Instant(day * Day)[..10];
}
