namespace Vantor.Engine;

/// <summary>Sums how hard boxes of one density are to turn about the origin, and finds the axes on which that falls apart.</summary>
struct InertiaTensor
{
    const int Sweeps = 6;
    const float LeastMoment = 1e-6f;

    // The mean of r x r transposed, times the volume. It has the tensor's axes and is simpler to add up.
    Matrix4x4 spread;
    float volume;

    public void Add(in OrientedBox box)
    {
        float boxVolume = 8f * box.Extents.X * box.Extents.Y * box.Extents.Z;
        var axes = Matrix4x4.CreateFromQuaternion(box.Rotation);
        volume += boxVolume;
        spread += Outer(box.Center) * boxVolume;
        for (int axis = 0; axis < 3; axis++) spread += Outer(axes[axis].AsVector3() * box.Extents[axis]) * (boxVolume / 3f);
    }

    /// <summary>The moments of one kilogram and their axes. Without any volume, those of a cube of one metre.</summary>
    public readonly (Vector3 Moments, Quaternion Axes) Principal()
    {
        if (volume <= 0f) return (new(1f / 6f), Quaternion.Identity);
        Quaternion axes = Quaternion.Identity;
        for (int turn = 0; turn < Sweeps * 3; turn++) axes = Quaternion.Normalize(axes * Untangle(SeenFrom(axes), turn % 3));
        Matrix4x4 m = SeenFrom(axes);
        return (Vector3.Max(new Vector3(m.M22 + m.M33, m.M11 + m.M33, m.M11 + m.M22) / volume, new(LeastMoment)), axes);
    }

    readonly Matrix4x4 SeenFrom(Quaternion axes)
    {
        var rows = Matrix4x4.CreateFromQuaternion(axes);
        return rows * spread * Matrix4x4.Transpose(rows);
    }

    /// <summary>The small turn about one axis after which the two others no longer share a term.</summary>
    static Quaternion Untangle(in Matrix4x4 m, int axis)
    {
        (int a, int b) = ((axis + 1) % 3, (axis + 2) % 3);
        if (MathF.Abs(m[a, b]) <= 1e-7f * (m[a, a] + m[b, b])) return Quaternion.Identity;
        Vector3 about = Vector3.Zero;
        about[axis] = 1f;
        return Quaternion.CreateFromAxisAngle(about, 0.5f * MathF.Atan(2f * m[a, b] / (m[a, a] - m[b, b])));
    }

    static Matrix4x4 Outer(Vector3 vector)
    {
        var row = new Vector4(vector, 0f);
        return Matrix4x4.Create(row * vector.X, row * vector.Y, row * vector.Z, Vector4.Zero);
    }
}
