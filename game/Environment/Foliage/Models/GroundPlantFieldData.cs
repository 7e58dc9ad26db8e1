namespace Vantor.Environment;

/// <summary>A field of ground plants as it is authored: packed placements, and models that are still meshes.</summary>
public sealed class GroundPlantFieldData : Asset
{
    /// <summary>Keeps each quad of a proxy inside its half of the texture.</summary>
    public const float ProxyInset = 0.004f;

    /// <summary>No plant counts as lower or narrower.</summary>
    public const float LeastSize = 0.1f;

    public struct Variant
    {
        public Mesh mesh;
        public int materialSet;
        public float radius, height;
        public bool farTier, farProxy;
    }

    public Material[] materials = [];
    public Variant[] variants = [];
    public byte[] packed = [], shades = [];
    public ushort[] stretches = [];
    public int count;
    public float scaleMin = 1f, scaleMax = 1f, drawDistance = 28f, nearDistance;

    public bool IsUsable =>
        count > 0 && packed.Length >= count * PackedField.BytesPerPlacement && variants.Length > 0 && materials.Length > 0;

    public GroundPlantField? CreateField()
    {
        if (!IsUsable) return null;
        var models = Array.ConvertAll(variants, Snapshot);
        return models.Contains(null) ? null : new GroundPlantField(packed, count, models!, scaleMin, scaleMax, stretches, shades);
    }

    public static GroundPlantField.Variant? Snapshot(Variant source)
    {
        if (source.mesh == null) return null;
        float radius = Math.Max(LeastSize, source.radius), height = Math.Max(LeastSize, source.height);
        var part = new GroundPlantField.Part { indices = source.mesh.ReadTriangles() };
        part.CopyVertices(source.mesh);
        return new GroundPlantField.Variant
        {
            part = part,
            radius = radius,
            height = height,
            materialSet = source.materialSet,
            farTier = source.farTier,
            farPart = source is { farTier: false, farProxy: true } ? TuftProxy(radius, height) : null,
        };
    }

    /// <summary>Two crossed quads that stand in for a plant from afar.</summary>
    public static GroundPlantField.Part TuftProxy(float radius, float height)
    {
        const float FootShare = 0.85f;
        Color32 root = Color32.White.WithAlpha(217), tip = Color32.White;
        Vector3[] Quad(Vector3 half) => [-FootShare * half, FootShare * half, half.WithY(height), (-half).WithY(height)];
        Vector2[] Half(float u) =>
            [new(u + ProxyInset, 0f), new(u + 0.5f - ProxyInset, 0f), new(u + 0.5f - ProxyInset, 1f), new(u + ProxyInset, 1f)];

        return new GroundPlantField.Part
        {
            positions = [.. Quad(Vector3.Right * radius), .. Quad(Vector3.Forward * radius)],
            normals = [.. Enumerable.Repeat(Vector3.Up, 8)],
            uvs = [.. Half(0f), .. Half(0.5f)],
            colors = [root, root, tip, tip, root, root, tip, tip],
            indices = [0, 2, 1, 0, 3, 2, 4, 6, 5, 4, 7, 6],
        };
    }
}
