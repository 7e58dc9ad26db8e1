/*
 * The three-part counterpart of Int2, made from a Vector3 by Floor or Round, with sums and
 * differences by component.
 */
namespace Vantor.Engine;

/// <summary>Three whole numbers: a cell in space.</summary>
public record struct Int3
{
    public int X, Y, Z;

    public Int3(int x, int y, int z) => (X, Y, Z) = (x, y, z);

    public static Int3 Zero => default;

    public static Int3 Floor(Vector3 point) => new(Maths.FloorToInt(point.X), Maths.FloorToInt(point.Y), Maths.FloorToInt(point.Z));

    /// <summary>
    /// Halves go to the even neighbour: 0.5 gives 0, while 1.5 and 2.5 both give 2.
    /// </summary>
    public static Int3 Round(Vector3 point) => new(Maths.RoundToInt(point.X), Maths.RoundToInt(point.Y), Maths.RoundToInt(point.Z));

    public static Int3 operator +(Int3 a, Int3 b) => new(a.X + b.X, a.Y + b.Y, a.Z + b.Z);

    public static Int3 operator -(Int3 a, Int3 b) => new(a.X - b.X, a.Y - b.Y, a.Z - b.Z);

    /// <summary>
    /// Floats hold whole numbers exactly only up to 16777216; larger components may be rounded.
    /// </summary>
    public static implicit operator Vector3(Int3 value) => new(value.X, value.Y, value.Z);

    public override readonly string ToString() => $"({X}, {Y}, {Z})";
}
