namespace Vantor.Environment;

/// <summary>Sets a tree into the world, as a card or as plain geometry.</summary>
public static class TreeMeshBuilder
{
    public const int BillboardVertCount = 4, BillboardIndexCount = 6;

    /// <summary>Added to a card's shade to mark a tree that is never anything but a card.</summary>
    public const float SilhouetteMark = 2f;
    public const string SilhouetteKeyword = "VANTOR_IMPOSTOR_SILHOUETTE";

    /// <summary>No two trees are quite the same green. The tint follows from where a tree stands, so it needs no storing.</summary>
    public static class Tint
    {
        public const float DarkestBrightness = 0.84f, MaxWarmth = 0.1f;

        public static void Pack(Vector3 position, float yawDegrees, out byte brightness, out byte cool)
        {
            uint hash = PlaceHash(position, 10f) ^ (uint)(Maths.RoundToInt(yawDegrees) * 83492791);
            hash = (hash ^ hash >> 15) * 0x85EBCA77;
            hash = (hash ^ hash >> 13) * 0xC2B2AE3D;
            hash ^= hash >> 16;
            (brightness, cool) = ((byte)hash, (byte)(hash >> 8));
        }

        public static Vector3 Multiplier(byte brightness, byte cool)
        {
            float warmth = (1f - cool / 255f) * MaxWarmth;
            return Vector3.Min(Maths.Lerp(DarkestBrightness, 1f, brightness / 255f) * new Vector3(1f + warmth, 1f, 1f - warmth),
                Vector3.One);
        }
    }

    public static uint PlaceHash(Vector3 position, float stepsAMetre) =>
        (uint)(Maths.RoundToInt(position.X * stepsAMetre) * 73856093 ^ Maths.RoundToInt(position.Z * stepsAMetre) * 19349663);

    public static int PartVertCount(TreeField.Part part) => part.positions.Length;

    public static int BillboardVerts(TreeField.Variant variant) => variant.hull?.Length ?? BillboardVertCount;

    public static void AppendBillboard(ScatterMeshBuilder.Buffers buffers, TreeField.Variant variant, Vector3 foot, float scale,
        float yawDegrees, Vector3? tintPosition, float shade, bool silhouette)
    {
        float halfWidth = variant.width * scale / 2f, halfHeight = variant.height * scale / 2f;
        var (centre, colour) = (foot + Vector3.Up * halfHeight, Color32.White);
        if (variant.impostorViews >= 2) colour.R = (byte)Maths.RoundToInt(Maths.Repeat(yawDegrees, 360f) / 360f * 255f);
        if (variant.tinted && tintPosition is { } place) Tint.Pack(place, yawDegrees, out colour.G, out colour.B);
        if (silhouette) shade += SilhouetteMark;

        if (variant.hull is { } hull)
            ScatterMeshBuilder.AppendBillboardPolygon(buffers, centre, halfWidth, halfHeight, variant.impostorUv, hull, colour,
                variant.rootFade, shade);
        else
            ScatterMeshBuilder.AppendBillboardQuad(buffers, centre, halfWidth, halfHeight, variant.impostorUv, colour, variant.rootFade,
                shade);
    }

    public static void AppendPart(ScatterMeshBuilder.Buffers buffers, PlantPart part, Vector3 foot, Quaternion rotation, float scale,
        Vector3? tint)
    {
        if (!part.HasGeometry) return;
        buffers.BeginTextured(part.positions.Length, part.indices);
        for (int i = 0; i < part.positions.Length; i++)
        {
            var colour = ScatterMeshBuilder.Tinted(part.ColorAt(i), tint ?? Vector3.One);
            buffers.AddVertex(foot + rotation * (part.positions[i] * scale), rotation * part.normals[i], part.uvs[i], colour);
        }
    }
}
