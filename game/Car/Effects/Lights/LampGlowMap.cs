namespace Vantor.Car.Effects;

/// <summary>What was baked for one glow shell: how far each place on it is from a lamp, and which ways its lamps face.</summary>
public abstract class LampGlowMap : Component
{
    public const int MaxLampPlanes = 4;

    [Authored] Texture distanceMap;
    [Authored] Vector4[] lampPlanes = [];
    [Authored] int lampPlaneCount;
    [Authored] VehicleLightFlareProjection flareProjection;

    public Texture DistanceMap => distanceMap;
    public Vector4[] LampPlanes => lampPlanes;
    public int LampPlaneCount => lampPlanes?.Length == MaxLampPlanes ? Math.Max(lampPlaneCount, 0) : 0;

    public void Configure(Texture distances, VehicleLightFlareProjection projection, params ReadOnlySpan<Vector4> planes)
    {
        distanceMap = distances;
        flareProjection = projection;
        lampPlanes = new Vector4[MaxLampPlanes];
        lampPlaneCount = planes.Length;
        planes.CopyTo(lampPlanes);
    }
}

public sealed class HeadLightGlowMap : LampGlowMap;

public sealed class RearLightGlowMap : LampGlowMap;

/// <summary>The rectangle over which a glow shell's map is spread.</summary>
public struct VehicleLightFlareProjection(Vector3 center, Vector3 axisU, Vector3 axisV, Vector2 span)
{
    public Vector3 center = center, axisU = axisU.Normalized(), axisV = axisV.Normalized();
    public Vector2 span = span;

    public readonly bool IsValid => axisU.LengthSquared() > 0.9f && axisV.LengthSquared() > 0.9f && span is { X: > 0.0001f, Y: > 0.0001f };
}
