namespace Vantor.Car.Look;

/// <summary>One measured bumper, in the body's space.</summary>
/// <param name="Sign">1 at the front, -1 at the rear.</param>
/// <param name="Anchor">Where a hanger goes until the player moves it.</param>
public readonly record struct BumperRegion(float Sign, Vector3 Anchor, Bounds Box, float UnitsPerMetre, BumperFace Face)
{
    public bool Valid => UnitsPerMetre > 0;
    public Vector3 Outward => new(0, 0, Sign);

    public bool Contains(Vector3 point) => Box.Contains(point);

    public Vector3 Clamp(Vector3 point) => Box.ClosestPoint(point);
}
