/*
 * Prepares the spawned car for the soak: the joystick driver is switched off, the stance is pushed
 * to its clamped extreme, and a bot takes over the driving. A CSV log is then opened and handed to
 * a probe that writes the rows. The order matters, since the log's header prints the stance
 * changes collected earlier and the probe needs an open writer.
 */
using Vantor.AI;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Race;

// The car under test, its driver and its log.
public sealed partial class SuspensionJitterSoakTest
{
    /// <summary>More than any car allows.</summary>
    const float DeepestDrop = 0.25f;

    readonly List<string> appliedStance = [];
    BotDriverDefinition runtimeDriver;
    SuspensionTelemetryProbe probe;
    TextWriter writer;

    bool ConfigureCar(CarController_V2 car)
    {
        if (car.Rigidbody == null) return Fail($"The spawned {carName} has no Rigidbody.");
        // The bot configured below drives this same car, so the joystick driver must not act on it
        // too.
        car.Node.Get<CarJoystickDriver_V2>()?.Enabled = false;
        ApplyExtremeStance(car);
        // Whatever was measured before belongs to the former stance and no longer fits the car.
        car.ForgetSuspensionMeasurement();
        if (ContentRegistry.BotDrivers is not [{ } driver, ..]) return Fail("No BotDriverDefinition is registered.");

        // A copy, so that the new name does not reach the registered driver. OnDestroy destroys
        // it.
        runtimeDriver = Authoring.Copy(driver);
        runtimeDriver.Name = "Suspension Soak Driver";
        RaceTrackData data = RaceTrackData.Build(GameManager.Instance.Track!, TrackId).WithSpeedProfile(car.PersonalSpeedProfile);
        car.Node.GetOrAdd<BotDriver>().Configure(runtimeDriver, data, car, car, RaceDifficultyProfile.CleanAutopilot, 0);
        OpenLog(car);
        probe = car.Node.Add<SuspensionTelemetryProbe>();
        probe.Initialize(car, writer);
        return true;
    }

    void ApplyExtremeStance(CarController_V2 car)
    {
        CarVisualCustomization look = GarageCustomizationStore.GetVisualCustomization(car.AppliedDefinition);
        StanceSettings before = look.Stance;
        // The clamp turns the excessive drop into one this car can take, so the result differs
        // from car to car and the log has to record the clamped values.
        StanceSettings after =
            StanceClearanceSolver.ClampToCar(car, before with { WheelScale = StanceTuning.MinWheelScale, BodyDrop = DeepestDrop });
        CarVisualCustomizationApplicator.ApplyAll(car, look with { Stance = after });
        foreach (var (axle, front) in new[] { ("Front", true), ("Rear", false) })
        {
            // If the front scale went from 1 to 0.8, the entry would read
            // "StanceSettings.FrontWheelScale:1->0.8".
            appliedStance.Add($"StanceSettings.{axle}WheelScale:{before.WheelScaleFor(front):R}->{after.WheelScaleFor(front):R}");
            appliedStance.Add($"StanceSettings.{axle}BodyDrop:{before.BodyDropFor(front):R}->{after.BodyDropFor(front):R}");
        }
    }

    void OpenLog(CarController_V2 car)
    {
        string folder = Directory.CreateDirectory(Path.Combine(Folders.Persistent, "Logs", "SuspensionJitter")).FullName;
        // The time in the name goes down to the second, which keeps runs apart; CreateText would
        // overwrite a file of the same name.
        LastLogPath = Path.Combine(folder, $"{carName}_{TrackId}_{TimeProvider.System.GetLocalNow():yyyyMMdd_HHmmss}.csv");
        writer = File.CreateText(LastLogPath);
        writer.WriteLine("# Vantor suspension jitter soak test");
        writer.WriteLine($"# utc={TimeProvider.System.GetUtcNow().UtcDateTime:O}");
        writer.WriteLine($"# version={Application.Version},fixedDeltaTime={Time.Step:R}");
        writer.WriteLine($"# track={TrackId},car={car.Node.Name},mass={car.Rigidbody.Mass:R},"
            + "solverIterations=1,solverVelocityIterations=1");
        writer.WriteLine($"# wheelRadius={car.WheelRadius:R}");
        foreach (string change in appliedStance) writer.WriteLine($"# stance={change}");
        // The headings come after the # lines and directly before the probe's first row.
        writer.WriteLine(SuspensionTelemetryProbe.Columns);
    }
}
