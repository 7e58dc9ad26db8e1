namespace Vantor.Tools;

/// <summary>Always noon of the same day, since shops, missions and hot offers go by the day and the hour.</summary>
sealed class StillClock : TimeProvider
{
    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

    public override DateTimeOffset GetUtcNow() => new(2027, 3, 1, 12, 0, 0, TimeSpan.Zero);

    public override long GetTimestamp() => 0;
}
