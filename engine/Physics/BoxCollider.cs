/*
 * Answers rays, touching spheres and swept spheres against a box that is cached in world space.
 * The base class calls Place when the node's pose or a setting has changed, and reads Bounds
 * before each query, so the queries find the cached box up to date. Bulk is worked out afresh and
 * does not depend on that.
 */
namespace Vantor.Engine;

/// <summary>A solid box in its node's space.</summary>
public sealed class BoxCollider : Collider
{
    [Authored] Vector3 center;
    [Authored] Vector3 size = Vector3.One;

    OrientedBox placed;

    public Vector3 Center { get => center; set => Change(ref center, value); }
    public Vector3 Size { get => size; set => Change(ref size, value); }

    internal override OrientedBox Bulk => OrientedBox.On(Node, new(center, size));

    private protected override Bounds Place()
    {
        placed = Bulk;
        return placed.Bounds;
    }

    private protected override bool Raycast(in Ray ray, float reach, out RayHit hit)
    {
        bool met = placed.Raycast(ray, out float distance, out Vector3 normal);
        hit = new(this, ray.PointAt(distance), normal, distance);
        return met && distance <= reach;
    }

    private protected override bool Touches(Vector3 point, float radius) => Vector3.Distance(placed.ClosestPoint(point), point) <= radius;

    private protected override bool Sweep(in Ray path, float radius, float reach, out float distance, out Vector3 point)
    {
        // Cast has already answered for a sphere that touches the box at its start.
        distance = placed.SweepSphere(path, radius);
        point = placed.ClosestPoint(path.PointAt(distance));
        return distance <= reach;
    }
}
