using Vantor.Story;
using Vantor.Tests.Save;

namespace Vantor.Tests.Story;

/// <summary>A career that can be played forward to any step, on a clock that moves only when it is told to.</summary>
public abstract class CareerTest : SaveTest
{
    protected CareerTest() => BoosterClock.Restart(Clock);

    protected StoppedClock Clock { get; } = new();

    protected static (int Silver, int Xp, int Points, int Stars) Purse =>
        (StoryEconomy.Cash, StoryEconomy.Xp, WorkshopPoints.Balance, CareerStars.Total);

    public override void Dispose()
    {
        BoosterClock.Restart(TimeProvider.System);
        base.Dispose();
    }

    /// <summary>Plays every step before the named one.</summary>
    protected static void PlayUpTo(string stepName) => SaveCoordinator.Transact(SaveReason.Debug, () =>
    {
        Assert.Contains(SeasonWalk.Steps(), step => step.Name == stepName);
        foreach (var step in SeasonWalk.Steps().TakeWhile(step => step.Name != stepName)) step.Play();
        SeasonPlayer.OpenMap();
    });

    /// <summary>The event's race, with its run under way.</summary>
    protected static RaceConfig Start(string eventId) => Start(MapCareerEvents.BuildConfig(MapCareerEvents.Find(eventId)));

    protected static RaceConfig Start(RaceConfig config)
    {
        StoryRaceContext.Begin(config);
        MapCareerEvents.BeginAttempt(config, null);
        return config;
    }

    protected static void Lose(string eventId) => StoryRaceSettlement.Settle(Start(eventId), new() { Seconds = 500 });

    protected sealed class StoppedClock : TimeProvider
    {
        public DateTimeOffset Now { get; set; } = new(2027, 3, 1, 12, 0, 0, TimeSpan.Zero);
        public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

        public override DateTimeOffset GetUtcNow() => Now;

        public override long GetTimestamp() => 0;

        public void Pass(long seconds) => Now += TimeSpan.FromSeconds(seconds);
    }
}
