namespace Vantor.Online;

/// <summary>The calendar by which sessions expire and cached answers age. Tests move it by hand.</summary>
public static class OnlineClock
{
    static OnlineClock() => GameLoop.Resetting += () => Source = TimeProvider.System;

    public static TimeProvider Source { get; set; } = TimeProvider.System;

    public static DateTimeOffset Now => Source.GetUtcNow();
    public static long NowUnix => Now.ToUnixTimeSeconds();
}
