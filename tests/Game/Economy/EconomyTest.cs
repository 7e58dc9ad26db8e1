/*
 * Gives economy tests a save and a time source under their control. The constructor restarts the
 * booster clock on a fake TimeProvider and gathers the telemetry raised during a test into a list,
 * and Dispose ends the gathering. A test that needs a player calls StartCareer first, then adds
 * goods through the other helpers. Relaunch plays a quit and a restart on the same DeviceClock, so
 * time moved beforehand still counts afterwards.
 */
using Vantor.App;
using Vantor.Story;
using Vantor.Tests.Save;

namespace Vantor.Tests.Economy;

/// <summary>A fresh save on a device whose clock the test sets, with the economy's reports collected.</summary>
public abstract class EconomyTest : SaveTest
{
    protected EconomyTest()
    {
        BoosterClock.Restart(Clock);
        Live.CoalesceUntilEndOfFrame = true;
        EconomyTelemetry.Emitted += Collect;
    }

    protected DeviceClock Clock { get; } = new();
    protected List<(string Name, Dictionary<string, object> Fields)> Events { get; } = [];
    protected static StorySaveData Story => StorySave.Data;

    public override void Dispose()
    {
        // The event is static: a handler left on it would keep this instance alive and go on
        // collecting reports from later tests.
        EconomyTelemetry.Emitted -= Collect;
        base.Dispose();
    }

    /// <summary>A player past the prologue and the guided opening, with the starter car.</summary>
    protected static OwnedCarData StartCareer(int cash = 0, int gold = 0)
    {
        Story.initialized = true;
        Story.completedMissionIds.AddRange(PrologueProgress.MissionOrder);
        EarlyCareerReceipts.RecordReceipt(EarlyCareerReceipts.PaintTourCompleted);
        Story.cash = cash;
        Data.club.gold = gold;
        return CarInventory.AddCar("Citizen", CarAcquisitionSource.Starter);
    }

    protected static OwnedCarData AddCar(string carId = "Akira") => CarInventory.AddCar(carId, CarAcquisitionSource.Used);

    protected static WheelDefinition Wheel(string id) => ContentRegistry.GetWheelById(id);

    protected static OwnedItemData GrantRims(string id = "wheel_deep_five") => RimInventory.Grant(Wheel(id), ItemAcquisitionSource.Reward);

    /// <summary>
    /// Keyed by instance, so two cars of the same model keep separate loadouts.
    /// </summary>
    protected static string KeyOf(OwnedCarData car) => CarLoadoutKey.ForInstance(car.instanceId);

    /// <summary>The server's values as they hold after the next launch.</summary>
    protected static void Retune(params (string Key, string Value)[] values)
    {
        RemoteTuning.Stage(values.ToDictionary());
        RemoteTuning.ResetStatics();
    }

    protected static void SetDailyMissions(params string[] ids) => Story.dailyMissions = new()
    {
        dayIndex = StoryClock.DayIndex,
        missions = [.. ids.Select(id => new DailyMissionProgressData { definitionId = id })],
    };

    /// <summary>Quits, and starts the game again at whatever the device's clock says.</summary>
    protected void Relaunch()
    {
        // The boundary is recorded before the flush so that the flush can write it. The clock
        // restarts last, once the reset is done.
        BoosterService.PersistClockBoundary();
        Live.Flush(SaveReason.Unspecified);
        GameLoop.Reset();
        BoosterClock.Restart(Clock);
    }

    /// <summary>
    /// ToDictionary throws if a report names the same field twice.
    /// </summary>
    void Collect(string name, EconomyTelemetry.Field[] fields) =>
        Events.Add((name, fields.ToDictionary(field => field.Name, field => field.Value)));

    public sealed class DeviceClock : TimeProvider
    {
        /// <summary>
        /// Monotonic time, moved by Wait alone; turning the wall clock leaves it untouched.
        /// </summary>
        TimeSpan running;

        public DateTimeOffset Now { get; set; } = new(2030, 1, 7, 12, 0, 0, TimeSpan.Zero);    // a Monday
        public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;
        /// <summary>
        /// Must match the unit of GetTimestamp, which counts TimeSpan ticks, or elapsed times come
        /// out scaled.
        /// </summary>
        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public override DateTimeOffset GetUtcNow() => Now;

        public override long GetTimestamp() => running.Ticks;

        /// <summary>
        /// Moves both times together. Shift(-1) and then Wait(0.5) leaves the wall clock half an
        /// hour behind its start and the running time half an hour ahead.
        /// </summary>
        public void Wait(double hours)
        {
            running += TimeSpan.FromHours(hours);
            Shift(hours);
        }

        /// <summary>The player turns the hands; no time passes.</summary>
        public void Shift(double hours) => Now += TimeSpan.FromHours(hours);
    }
}
