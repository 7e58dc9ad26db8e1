using Vantor.Car.Look;

namespace Vantor.Bakery.Cars;

/// <summary>How finely one version of a car is built.</summary>
/// <param name="Triangles">The most that the whole car may have, wheels included; on show without its badges.</param>
/// <param name="GridStep">Metres between the vertices of the skin before it is thinned out.</param>
/// <param name="SmallestCut">Cuts whose longer side is shorter than this, or that are far thinner, are left out.</param>
/// <param name="Roundness">Sides of a wheel; other round things follow it.</param>
public sealed record CarVersion(CarDetailLevel Level, int Triangles, double GridStep, double SmallestCut, int Roundness)
{
    public static readonly CarVersion[] All =
    [
        new(CarDetailLevel.Show, 36300, .04, 0, 56),
        new(CarDetailLevel.Race, 12800, .048, .03, 28),
        new(CarDetailLevel.Middle, 4800, .07, .12, 18),
        new(CarDetailLevel.Far, 1500, .1, .3, 10),
    ];

    /// <summary>Seen from close by: with panel gaps, clear glass, an inside and small fittings.</summary>
    public bool IsNear => Level <= CarDetailLevel.Race;

    public bool IsFar => Level == CarDetailLevel.Far;

    /// <summary>Steps for something that takes this many in the race version.</summary>
    public int Steps(int inRace, int least = 1) => Math.Max(least, (int)Math.Round(inRace * Roundness / 28.0));
}
