namespace Vantor.Engine;

/// <summary>A solid ball. It stays round, and grows with the largest scale of its node.</summary>
public sealed class SphereCollider : Collider
{
    // The cube of this half side, in radii, is as hard to turn as the ball.
    const float CubeOfEqualInertia = 0.7746f;

    [Authored] Vector3 center;
    [Authored] float radius = 0.5f;

    public Vector3 Center { get => center; set => Change(ref center, value); }
    public float Radius { get => radius; set => Change(ref radius, value); }

    internal override OrientedBox Bulk => new(WorldCenter, new(WorldRadius * CubeOfEqualInertia), Quaternion.Identity);

    Vector3 WorldCenter => Node.PointToWorld(center);
    float WorldRadius => Vector3.Abs(Node.Scale * radius).Largest;

    private protected override Bounds Place() => new(WorldCenter, new(WorldRadius * 2f));

    private protected override bool Raycast(in Ray ray, float reach, out RayHit hit)
    {
        bool met = Sweep(ray, 0f, reach, out float distance, out Vector3 point);
        hit = new(this, point, (point - WorldCenter).Normalized(), distance);
        return met;
    }

    private protected override bool Touches(Vector3 point, float otherRadius) =>
        Vector3.Distance(point, WorldCenter) <= WorldRadius + otherRadius;

    private protected override bool Sweep(in Ray path, float otherRadius, float reach, out float distance, out Vector3 point)
    {
        distance = Spheres.SweepToPoint(path, WorldRadius + otherRadius, WorldCenter);
        point = WorldCenter + (path.PointAt(distance) - WorldCenter).Normalized() * WorldRadius;
        return distance <= reach;
    }
}
