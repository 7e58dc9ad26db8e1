/*
 * Measures how far a sample of position and normal lies from the lines and planes summed so far,
 * without keeping them. Of expands each squared distance into a quadratic form, Add sums the
 * coefficients, and Error evaluates the form at a sample. A default value is the empty sum, with
 * an error of 0 everywhere.
 */
using System.Runtime.CompilerServices;

namespace Vantor.Bakery.Cars;

/// <summary>
/// A sum of squared distances from lines and planes in the six dimensions of position and normal. Counting the normal keeps triangles
/// where the shading bends, not only where the shape does.
/// </summary>
public struct Quadric
{
    const int Size = 6;
    /// <summary>
    /// Weighs shading against shape: two normals at right angles lie 1.414 * .16 = .226 metres
    /// apart.
    /// </summary>
    const double MetresPerNormal = .16;

    [InlineArray(Size * (Size + 1) / 2)]
    struct Products { double first; }

    [InlineArray(Size)]
    public struct Sample { double first; }

    /// <summary>
    /// The upper triangle of a symmetric matrix, row by row, in 21 numbers. Those off the diagonal
    /// are stored doubled, so Error visits each pair once; Of and Error must walk them in the same
    /// order.
    /// </summary>
    Products squares;
    Sample linear;
    double constant;

    public static Sample At(Point position, Vector3 normal)
    {
        var sample = new Sample();
        (sample[0], sample[1], sample[2]) = (position.X, position.Y, position.Z);
        for (int i = 0; i < 3; i++) sample[3 + i] = normal[i] * MetresPerNormal;
        return sample;
    }

    public static Quadric OfTriangle(Sample a, Sample b, Sample c, double weight)
    {
        // Two perpendicular unit vectors span the triangle's plane. If the corners lie in one line
        // the second is zero, and the distance is taken from that line.
        var first = Direction(a, b, default);
        return Of(a, first, Direction(a, c, first), Size, weight);
    }

    /// <summary>The distance of a position from a line, whatever its normal.</summary>
    public static Quadric OfLine(Point a, Point b, double weight) =>
        Of(At(a, default), Direction(At(a, default), At(b, default), default), default, 3, weight);

    public void Add(in Quadric other)
    {
        for (int i = 0; i < Size * (Size + 1) / 2; i++) squares[i] += other.squares[i];
        for (int i = 0; i < Size; i++) linear[i] += other.linear[i];
        constant += other.constant;
    }

    public readonly double Error(in Sample sample)
    {
        double sum = constant;
        for (int i = 0, k = 0; i < Size; i++)
        {
            double row = linear[i];
            for (int j = i; j < Size; j++) row += squares[k++] * sample[j];
            sum += row * sample[i];
        }
        return sum;
    }

    /// <summary>
    /// The squared length of sample - origin, less the squares of its shares along both directions.
    /// For a line along X through zero, the position (5, 3, 4) gives (9 + 16) * weight.
    /// </summary>
    static Quadric Of(Sample origin, Sample first, Sample second, int dimensions, double weight)
    {
        var quadric = new Quadric();
        double alongFirst = Dot(origin, first), alongSecond = Dot(origin, second);
        for (int i = 0, k = 0; i < Size; i++)
        {
            // For a line the last three diagonal entries are 0, which leaves the normal out of the
            // distance.
            quadric.squares[k++] = i < dimensions ? weight * (1 - first[i] * first[i] - second[i] * second[i]) : 0;
            for (int j = i + 1; j < Size; j++) quadric.squares[k++] = -2 * weight * (first[i] * first[j] + second[i] * second[j]);
            quadric.linear[i] = 2 * weight * (alongFirst * first[i] + alongSecond * second[i] - origin[i]);
        }
        quadric.constant = weight * (Dot(origin, origin) - alongFirst * alongFirst - alongSecond * alongSecond);
        return quadric;
    }

    /// <summary>The unit vector from one sample to another, less its share along a given unit vector.</summary>
    static Sample Direction(Sample from, Sample to, Sample without)
    {
        // The parameter is a copy, so the caller's sample stays as it was.
        for (int i = 0; i < Size; i++) to[i] -= from[i];
        double along = Dot(to, without);
        for (int i = 0; i < Size; i++) to[i] -= along * without[i];
        double length = Math.Sqrt(Dot(to, to));
        for (int i = 0; i < Size; i++) to[i] = length > 1e-12 ? to[i] / length : 0;
        return to;
    }

    static double Dot(in Sample a, in Sample b)
    {
        double sum = 0;
        for (int i = 0; i < Size; i++) sum += a[i] * b[i];
        return sum;
    }
}
