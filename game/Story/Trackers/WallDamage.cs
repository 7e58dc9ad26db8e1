using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>What touching a wall costs, and where on the body it shows. A full slam is one point.</summary>
public static class WallDamage
{
    public const float HitDamageMin = 0.03f, HitDamageMax = 1;
    public const float ScrapeDamagePerSecond = 0.04f;
    public const float MinScrapeSlideSpeed = 2;

    // A usual car's, in metres.
    const float HalfWidth = 0.9f, HalfLength = 2.1f, DoorHeight = 0.5f;

    public static float HitPoints(float severity) => Maths.Lerp(HitDamageMin, HitDamageMax, Force01(severity));

    public static float Force01(float severity) => Maths.Square(Maths.Clamp01(severity));

    public static bool IsGrinding(CarController_V2 car) => car is { IsWallScraping: true, WallScrapeSpeed: >= MinScrapeSlideSpeed };

    public static Vector3 HitPoint(CarController_V2 car, float side) => car.IsWallScraping
        ? car.WallContactPoint
        : car.Node.Position + car.Node.Right * (Maths.Sign(side) * HalfWidth) + car.Node.Up * DoorHeight;

    /// <summary>Shares scratches between the nearer side and the nearer end, by where on the car the point lies.</summary>
    public static void Scratch(ref VehicleWearSettings wear, Vector3 localPoint, float amount)
    {
        float across = Math.Abs(localPoint.X) / HalfWidth;
        float reach = across + Math.Abs(localPoint.Z) / HalfLength;
        float sideShare = reach > 0.0001f ? across / reach : 0.5f;
        Scratch(ref wear, localPoint.X >= 0 ? VehicleWearRegion.Right : VehicleWearRegion.Left, amount * sideShare);
        Scratch(ref wear, localPoint.Z >= 0 ? VehicleWearRegion.Front : VehicleWearRegion.Rear, amount * (1 - sideShare));
    }

    static void Scratch(ref VehicleWearSettings wear, VehicleWearRegion region, float amount) =>
        wear.Set(region, VehicleWearKind.Scratches, Maths.Clamp01(wear.Get(region).Scratches + amount));
}
