namespace Vantor.Bakery.Cars;

/// <summary>A place in double precision: normals are taken from differences far too small for floats.</summary>
public readonly record struct Point(double X, double Y, double Z)
{
    public double Length => Math.Sqrt(X * X + Y * Y + Z * Z);
    public Point Unit => this * (1 / Math.Max(Length, 1e-30));

    public static Point operator +(Point a, Point b) => new(a.X + b.X, a.Y + b.Y, a.Z + b.Z);
    public static Point operator -(Point a, Point b) => new(a.X - b.X, a.Y - b.Y, a.Z - b.Z);
    public static Point operator *(Point a, double factor) => new(a.X * factor, a.Y * factor, a.Z * factor);
    public static explicit operator Point(Vector3 p) => new(p.X, p.Y, p.Z);
    public static implicit operator Vector3(Point p) => new((float)p.X, (float)p.Y, (float)p.Z);

    public static double Dot(Point a, Point b) => a.X * b.X + a.Y * b.Y + a.Z * b.Z;

    public static Point Cross(Point a, Point b) => new(a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X);

    public static Point Lerp(Point a, Point b, double t) => a + (b - a) * t;

    /// <summary>The arc that leaves <paramref name="from"/> and reaches <paramref name="to"/> in line with the corner.</summary>
    public static Point Arc(Point from, Point corner, Point to, double t) => Lerp(Lerp(from, corner, t), Lerp(corner, to, t), t);
}
