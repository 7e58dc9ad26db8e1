using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Environment;

/// <summary>A car that stands on a car park. Its place and heading are those within the park, whose own tilt does not count.</summary>
public struct ParkedVehicle
{
    public CarDefinition? car;
    public Vector2 spot;
    public float heading;
}

/// <summary>Parks cars of the catalogue beside the road: still, dark, and culled with the site that they belong to.</summary>
public sealed class LotParkedVehicles : Component
{
    /// <summary>A site's point whose name begins with this is a bay; the car's id follows.</summary>
    public const string BayPrefix = "Bay.";

    const float ProbeHeight = 1f, ProbeReach = 4f;

    [Authored] public ParkedVehicle[] parked = [];

    /// <summary>Gives a site the cars that its bays name; none when it has no bays.</summary>
    public static LotParkedVehicles? Of(Node site)
    {
        ParkedVehicle[] cars = [.. from bay in site.Children.ToArray()
            where bay.Name.StartsWith(BayPrefix)
            select new ParkedVehicle
            {
                car = ContentRegistry.GetCarById(bay.Name[BayPrefix.Length..]),
                spot = bay.LocalPosition.XZ,
                heading = Turn.Heading(Vector3.Transform(Vector3.UnitZ, bay.LocalRotation)),
            }];
        return cars.Length == 0 ? null : site.Add(new LotParkedVehicles { parked = cars });
    }

    /// <summary>Call it once, when the road lies and the site has its place. The car lent for the running race is not parked as well.</summary>
    public void Park(LevelRenderer culling)
    {
        CarDefinition? lent = StoryRaceContext.Active?.LoanerCar;
        Quaternion level = Turn.AboutUp(Turn.Heading(Vector3.Transform(Vector3.UnitZ, Node.Rotation)));
        List<Renderer> drawn = [];
        foreach (ParkedVehicle entry in parked)
        {
            if (entry.car == null || entry.car == lent || entry.car.Model == null) continue;
            Vector3 bay = Node.Position + Vector3.Transform(entry.spot.AtHeight(0f), level);
            bool found = Physics.Raycast(bay + Vector3.Up * ProbeHeight, Vector3.Down, out RayHit ground, ProbeReach);

            CarController_V2 car = PreviewCarStaging.Spawn(entry.car, Node);
            car.Node.SetPose(bay, level * Turn.AboutUp(entry.heading));
            PreviewCarStaging.SetParkedLightsOff(car);
            car.Node.Get<CarDetail>().OrNull()?.Level = CarDetailLevel.Middle;      // it is only seen in passing
            PreviewCarStaging.RestOnGround(car, found ? ground.Point.Y : Node.Position.Y);
            drawn.AddRange(car.Node.FindAllInChildren<Renderer>());
        }
        if (culling.IsAlive()) culling.AdoptBuildingDraws(Node, drawn);
    }
}
