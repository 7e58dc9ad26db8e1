namespace Vantor.Engine;

/// <summary>A turned box in the world.</summary>
readonly record struct OrientedBox(Vector3 Center, Vector3 Extents, Quaternion Rotation)
{
    public Bounds Bounds => Local.Transformed(Matrix4x4.CreateFromQuaternion(Rotation)) with { Center = Center };

    Bounds Local => new(Vector3.Zero, Extents * 2f);

    public static OrientedBox On(Node node, in Bounds local) =>
        new(node.PointToWorld(local.Center), Vector3.Abs(local.Extents * node.Scale), node.Rotation);

    public Vector3 ClosestPoint(Vector3 point) => Center + Rotation * Local.ClosestPoint(Rotation.Inverted() * (point - Center));

    public bool Raycast(in Ray ray, out float distance, out Vector3 normal)
    {
        Ray local = ToLocal(ray);
        normal = default;
        if (!Local.Intersects(local, out distance) || distance == 0f) return false;
        Vector3 side = Vector3.CopySign(Vector3.One, -local.Direction);
        Vector3 entries = (side * Extents - local.Origin) * Ray.Reciprocal(local.Direction);
        Vector3 axis = entries.Largest == entries.X ? Vector3.UnitX : entries.Largest == entries.Y ? Vector3.UnitY : Vector3.UnitZ;
        normal = Rotation * (axis * side);
        return true;
    }

    /// <summary>How far a sphere that starts clear of the box moves until it touches it; infinity if it never does.</summary>
    public float SweepSphere(in Ray path, float radius)
    {
        Ray local = ToLocal(path);
        float nearest = float.PositiveInfinity;
        // What the centre cannot enter is the box grown along each axis in turn, and a rod around every edge.
        for (int axis = 0; axis < 3; axis++)
        {
            Bounds slab = Local;
            slab.Extents[axis] += radius;
            if (slab.Intersects(local, out float distance)) nearest = MathF.Min(nearest, distance);
            for (int corner = 0; corner < 8; corner++)
            {
                int other = corner | 1 << axis;
                if (other == corner) continue;
                nearest = MathF.Min(nearest, Spheres.SweepToSegment(local, radius, Local.Corner(corner), Local.Corner(other)));
            }
        }
        return nearest;
    }

    Ray ToLocal(in Ray ray) => new(Rotation.Inverted() * (ray.Origin - Center), Rotation.Inverted() * ray.Direction);
}
