using System.Runtime.CompilerServices;

namespace Vantor.Engine;

/// <summary>The six planes around what a camera sees.</summary>
public readonly struct Frustum
{
    const int PlaneCount = 6;

    readonly Planes planes;

    /// <summary>From view * projection, with depth running from -1 to 1.</summary>
    public Frustum(in Matrix4x4 viewProjection)
    {
        var clip = Matrix4x4.Transpose(viewProjection);
        for (int axis = 0; axis < 3; axis++)
        {
            planes[axis * 2] = UnitPlane(clip.W + clip[axis]);
            planes[axis * 2 + 1] = UnitPlane(clip.W - clip[axis]);
        }
    }

    /// <summary>Left, right, bottom, top, near and far, facing inwards.</summary>
    public Plane this[int index] => new(planes[index]);

    /// <summary>False only when the box lies wholly behind one plane.</summary>
    public bool Intersects(in Bounds bounds)
    {
        var center = new Vector4(bounds.Center, 1f);
        var extents = new Vector4(bounds.Extents, 0f);
        for (int i = 0; i < PlaneCount; i++)
        {
            if (Vector4.Sum(planes[i] * center + Vector4.Abs(planes[i]) * extents) < 0f) return false;
        }
        return true;
    }

    public bool Intersects(Vector3 center, float radius)
    {
        for (int i = 0; i < PlaneCount; i++)
        {
            if (Vector4.Dot(planes[i], new(center, 1f)) < -radius) return false;
        }
        return true;
    }

    static Vector4 UnitPlane(Vector4 plane) => plane / MathF.Max(plane.AsVector3().Length(), 1e-20f);

    [InlineArray(PlaneCount)]
    struct Planes
    {
        Vector4 first;
    }
}
