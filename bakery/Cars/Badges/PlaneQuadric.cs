/*
 * Keeps the sum as ten coefficients, so that adding a plane or another sum costs the same however
 * many planes are in it, and both the error at a point and the best point follow from them
 * directly.
 */
namespace Vantor.Bakery.Cars;

/// <summary>A weighted sum of squared distances from planes.</summary>
struct PlaneQuadric
{
    /// <summary>
    /// The pairs form a symmetric matrix, so one half is enough; x, y and z hold half the linear
    /// terms, which Error doubles.
    /// </summary>
    double xx, xy, xz, x, yy, yz, y, zz, z, constant;

    public void Add(Point normal, Point on, double weight)
    {
        // The normal must have length 1 for true distances. The plane z = 2 with weight 3 gives zz
        // 3, z -6 and constant 12; at z = 5 Error returns 27, which is 3 times 3 squared.
        double away = -Point.Dot(normal, on);
        Point n = normal * weight;
        xx += n.X * normal.X;
        xy += n.X * normal.Y;
        xz += n.X * normal.Z;
        yy += n.Y * normal.Y;
        yz += n.Y * normal.Z;
        zz += n.Z * normal.Z;
        x += n.X * away;
        y += n.Y * away;
        z += n.Z * away;
        constant += weight * away * away;
    }

    public void Add(in PlaneQuadric other)
    {
        xx += other.xx;
        xy += other.xy;
        xz += other.xz;
        x += other.x;
        (yy, yz, y) = (yy + other.yy, yz + other.yz, y + other.y);
        (zz, z, constant) = (zz + other.zz, z + other.z, constant + other.constant);
    }

    public readonly double Error(Point at) =>
        at.X * (xx * at.X + 2 * (xy * at.Y + xz * at.Z + x)) + at.Y * (yy * at.Y + 2 * (yz * at.Z + y)) + at.Z * (zz * at.Z + 2 * z) + constant;

    /// <summary>Where the error is least; null where that is a line or a plane.</summary>
    public readonly Point? Lowest()
    {
        // Cramer's rule on the point where the gradient is zero. The determinant vanishes when the
        // normals leave a direction open, as on a flat face.
        Point first = new(xx, xy, xz), second = new(xy, yy, yz), third = new(xz, yz, zz), sum = new(-x, -y, -z);
        double determinant = Point.Dot(first, Point.Cross(second, third));
        if (Math.Abs(determinant) <= 1e-12) return null;
        return new Point(
            Point.Dot(sum, Point.Cross(second, third)), Point.Dot(first, Point.Cross(sum, third)), Point.Dot(first, Point.Cross(second, sum)))
            * (1 / determinant);
    }
}
