using System.Runtime.InteropServices;

namespace Vantor.Environment;

/// <summary>
/// Placements of 18 bytes each: a position, then yaw, scale, variant, a byte of the field's own, tilt and tilt direction.
/// </summary>
public abstract class PackedField(byte[] packed, int count, float scaleMin, float scaleMax, ushort[] stretches)
{
    public const int BytesPerPlacement = 18;

    protected readonly record struct Unpacked(Vector3 Position, float Yaw, float Scale, int Variant, byte Own, float TiltShare,
        float TiltDirection);

    public int Count => count;

    public ushort Stretch(int index) => index < stretches?.Length ? stretches[index] : default;

    /// <summary>Turned by the yaw, then tipped towards a direction that does not depend on the yaw.</summary>
    public static Quaternion Pose(float yaw, float tilt, float tiltDirection) => tilt <= 0.001f
        ? Turn.AboutUp(yaw)
        : Turn.AboutUp(tiltDirection) * Turn.AboutRight(tilt) * Turn.AboutUp(-tiltDirection) * Turn.AboutUp(yaw);

    protected Unpacked Unpack(int index)
    {
        ReadOnlySpan<byte> bytes = packed.AsSpan(index * BytesPerPlacement, BytesPerPlacement);
        float scale = Maths.Lerp(scaleMin, Math.Max(scaleMin, scaleMax), bytes[13] / 255f);
        return new Unpacked(MemoryMarshal.Read<Vector3>(bytes), bytes[12] * 360f / 255f, scale <= 0.001f ? 1f : scale,
            bytes[14], bytes[15], bytes[16] / 255f, bytes[17] * 360f / 255f);
    }
}
