using Vantor.Race;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>A bare car as a player meets it: with the steering bar before him, his own driver in the car, and the chase camera behind it.</summary>
public sealed class Seat : IDisposable
{
    readonly Node hud = Canvas.Create("Hud").Node, lens = new("Camera");

    /// <param name="build">The last upgrade stage that is fitted; 0 is stock, 4 all of them.</param>
    public Seat(CarDefinition definition, int build, bool wet, RaceTrack road, float distance, float kmh = 0f)
    {
        Bar = Assets.Load<Template>("UI/Hud/SteeringBar").Instantiate(hud).FindInChildren<UISteeringJoystick>();
        Car = PutOnRoad(definition, build, wet, road, distance, kmh);
        Car.Node.Get<CarJoystickDriver_V2>().Enabled = true;
        Camera = lens.Add<Camera>();
        lens.Add<ChaseCameraController>().WatchCar(Car);
    }

    public UISteeringJoystick Bar { get; }
    public CarController_V2 Car { get; }
    public Camera Camera { get; }

    /// <summary>With nobody at the wheel.</summary>
    public static CarController_V2 PutOnRoad(CarDefinition definition, int build, bool wet, RaceTrack road, float distance, float kmh = 0f)
    {
        var car = CarRig.SpawnBare();
        car.ApplyDefinition(definition);
        if (build > 0) car.ApplyUpgrades(CarUpgradePlan.For(definition).InstalledAt(build));
        car.SetWetness(wet ? 1f : 0f);
        car.SetRoad(road);
        car.TeleportToDistance(distance, kmh / 3.6f);
        while (car.Gear < car.MaximumGear && car.CurrentGearTopSpeed < car.ActualSpeed) car.ShiftUp();
        return car;
    }

    public void Dispose()
    {
        Input.ReleaseAll();
        foreach (Node node in new[] { hud, Car.Node, lens }) node.DestroyNow();
    }
}
