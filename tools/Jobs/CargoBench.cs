/*
 * Times the same kicked load twice on one frozen truck, before and after its feed is set to
 * driving mode, and reports the difference of the two medians, so that the cost both runs share
 * drops out.
 */
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>What a load that never comes to rest adds to a physics step.</summary>
public sealed class CargoBench : IBench
{
    const int Steps = 2000;
    const float Shove = 0.12f;    // m/s a step

    public string Name => "cargo";

    public void Run(Arguments arguments)
    {
        foreach (string name in (string[])["Boxes", "StrappedCar"])
        {
            CarController_V2 truck = CarRig.SpawnBare();
            truck.SetFrozen(true);
            var cargo = Assets.Load<Template>("PartsRun/Cargo/" + name).Instantiate<WorkshopPayload>(truck.Node);
            var feed = cargo.Node.Get<PartsRunVehicleFeed>();
            feed.Bind(truck, truck.Rigidbody, cargo);
            cargo.LoadOnce();
            void Step()
            {
                // The kick follows the sine of game time, so it pushes right and left in turn, by
                // at most 0.12 m/s.
                cargo.DebugKick(Vector3.Right * (Shove * MathF.Sin(Time.Now)));
                GameLoop.Advance(Time.Step);
            }
            double still = Bench.Measure(Steps, Step).Median;
            feed.SetMode(CargoFeedMode.Driving);
            Timings moving = Bench.Measure(Steps, Step);
            Bench.Report($"cargo, {name}", moving.Median - still, "ms a step");
            // Unlike the time, this counts the moving run alone, with nothing taken off.
            Bench.Report($"cargo, {name}: allocated", moving.BytesEach, "bytes a step");
            truck.Node.DestroyNow();
        }
    }
}
