using Vantor.Car;

namespace Vantor.Vehicle;

/// <summary>Makes a car model drivable. The model stands on its root: the ground is at height 0 and the nose points along z.</summary>
public static class CarRig
{
    const float DefaultMass = 1100f;

    /// <summary>The wall rays start at about bumper height.</summary>
    static readonly Vector3 WallRayOffset = new(0f, 0.8f, 0f);

    /// <summary>
    /// Gives a root that has the four nodes "Car/Wheels/FrontLeft" and so on its body, body box, wheel components, controller,
    /// gearbox, wall rays and the player's driver. The root may be dormant or live.
    /// </summary>
    /// <param name="bodyBox">The bodywork's bounds from the root, without mirrors or wings: what touches walls and other cars.</param>
    public static CarController_V2 Install(Node root, Bounds bodyBox)
    {
        root.Add(new Body { Mass = DefaultMass, Interpolate = true });
        new Node("BodyBox", root) { Layer = Layers.CarPhysics }.Add(new BoxCollider { Center = bodyBox.Center, Size = bodyBox.Size });
        root.Add(new CarAssistSystem_V2 { originOffset = WallRayOffset });

        var car = new CarController_V2();
        car.SetWheels([.. CarController_V2.WheelPaths.Select(path => WheelAt(root, path))]);
        root.Add(car);
        root.GetOrAdd<CarTransmissionController_V2>();
        root.Add<CarJoystickDriver_V2>();
        return car;
    }

    /// <summary>A car of ordinary size with nothing to look at and nobody at the wheel, for tests and measurements.</summary>
    public static CarController_V2 SpawnBare(string name = "Bare car")
    {
        const float HalfTrack = 0.73f, HalfWheelbase = 1.22f, HubHeight = 0.38f;
        var root = new Node(name);
        var wheels = new Node("Wheels", new Node("Car", root));
        for (int i = 0; i < CarController_V2.WheelCount; i++)
        {
            var hub = new Vector3(i % 2 == 0 ? -HalfTrack : HalfTrack, HubHeight, i < 2 ? HalfWheelbase : -HalfWheelbase);
            _ = new Node(CarController_V2.WheelPaths[i].Split('/')[^1], wheels) { LocalPosition = hub };
        }
        var car = Install(root, new Bounds(new(0f, 0.72f, 0f), new(1.7f, 1.15f, 4.2f)));
        root.Get<CarJoystickDriver_V2>()!.Enabled = false;
        return car;
    }

    static WheelController WheelAt(Node root, string path) =>
        root.Find(path)?.GetOrAdd<WheelController>() ?? throw new ArgumentException($"'{root.Name}' has no node \"{path}\".", nameof(root));
}
