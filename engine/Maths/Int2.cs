/*
 * A pair of integers with arithmetic by component, made from a Vector2 by Floor or Round and
 * turned back into one implicitly.
 */
namespace Vantor.Engine;

/// <summary>Two whole numbers: a cell, a pixel or a size.</summary>
public record struct Int2
{
    public int X, Y;

    public Int2(int x, int y) => (X, Y) = (x, y);

    public static Int2 Zero => default;
    public static Int2 One => new(1, 1);

    /// <summary>
    /// Goes down below zero too, so -0.5 lands in cell -1, where a plain cast would give 0.
    /// </summary>
    public static Int2 Floor(Vector2 point) => new(Maths.FloorToInt(point.X), Maths.FloorToInt(point.Y));

    public static Int2 Round(Vector2 point) => new(Maths.RoundToInt(point.X), Maths.RoundToInt(point.Y));

    public static Int2 operator +(Int2 a, Int2 b) => new(a.X + b.X, a.Y + b.Y);

    public static Int2 operator -(Int2 a, Int2 b) => new(a.X - b.X, a.Y - b.Y);

    public static Int2 operator *(Int2 value, int factor) => new(value.X * factor, value.Y * factor);

    /// <summary>
    /// Truncates towards zero, unlike Floor: -3 / 2 is -1. A zero divisor throws.
    /// </summary>
    public static Int2 operator /(Int2 value, int divisor) => new(value.X / divisor, value.Y / divisor);

    public static implicit operator Vector2(Int2 value) => new(value.X, value.Y);

    public readonly void Deconstruct(out int x, out int y) => (x, y) = (X, Y);

    public override readonly string ToString() => $"({X}, {Y})";
}
