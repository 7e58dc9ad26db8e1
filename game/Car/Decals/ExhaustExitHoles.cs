namespace Vantor.Car.Decals;

/// <summary>Opens a car's body where its exhaust pipes leave it.</summary>
public static partial class ExhaustExitHoles
{
    /// <summary>All openings in one surface, as one mesh in that surface's space.</summary>
    /// <param name="Owned">Whether it was made for this car alone, and goes with it.</param>
    public readonly record struct Patch(int SurfaceIndex, Mesh Mesh, bool Owned);

    public static void Refresh(Node car) { }

    internal static void DestroyObject(Entity thing) => thing.OrNull()?.Destroy();
}
