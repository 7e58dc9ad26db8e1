namespace Vantor.Environment;

/// <summary>The plain shapes of a sky round the origin. Angles are degrees; a longitude runs from +x towards +z.</summary>
public static class SkyShapes
{
    const float LeastRadius = 100f;

    public static Mesh Dome(string name, float radius, int rings = 32, int segments = 64)
    {
        var builder = new MeshBuilder();
        for (int ring = 0; ring <= rings; ring++)
        {
            for (int segment = 0; segment <= segments; segment++)
            {
                int here = builder.AddVertex(OnSphere(radius, 360f * segment / segments, 180f * ring / rings - 90f));
                int above = here + segments + 1;
                if (ring == rings || segment == segments) continue;
                builder.AddTriangle(here, above, here + 1);
                builder.AddTriangle(here + 1, above, above + 1);
            }
        }
        return builder.ToMesh(name);
    }

    /// <summary>A ring between two elevations. Its picture runs half way round and back mirrored, so that it has no seam.</summary>
    public static Mesh Band(string name, float radius, float bottom, float top, float rotation, int segments)
    {
        var builder = new MeshBuilder();
        segments = Math.Clamp(segments, 32, 256);
        for (int segment = 0; segment <= segments; segment++)
        {
            float share = (float)segment / segments, longitude = rotation + 360f * share, u = 1f - Math.Abs(2f * share - 1f);
            int low = builder.AddVertex(OnSphere(radius, longitude, bottom), uv: new Vector2(u, 0f));
            builder.AddVertex(OnSphere(radius, longitude, Math.Max(top, bottom + 1f)), uv: new Vector2(u, 1f));
            if (segment < segments) builder.AddQuad(low, low + 1, low + 3, low + 2);
        }
        return builder.ToMesh(name);
    }

    /// <summary>A square that faces the origin. Its normals hold its centre, for shaders that keep it flat in the picture.</summary>
    public static Mesh Billboard(string name, float radius, float longitude, float elevation, float diameter)
    {
        var builder = new MeshBuilder();
        var centre = OnSphere(radius, longitude, elevation);
        float half = centre.Length() * MathF.Tan(Math.Max(diameter, 0.1f) * Maths.Deg2Rad / 2f);
        Vector3 right = Vector3.Cross(Vector3.Up, centre).Normalized(), up = Vector3.Cross(centre, right).Normalized();
        foreach (var uv in (Vector2[])[new(0f, 0f), new(0f, 1f), new(1f, 1f), new(1f, 0f)])
            builder.AddVertex(centre + (right * (2f * uv.X - 1f) + up * (2f * uv.Y - 1f)) * half, centre, uv);
        builder.AddQuad(0, 1, 2, 3);
        return builder.ToMesh(name);
    }

    static Vector3 OnSphere(float radius, float longitude, float elevation)
    {
        var rise = Vector2.FromAngle(elevation);
        return (Vector2.FromAngle(longitude) * rise.X).AtHeight(rise.Y) * Math.Max(radius, LeastRadius);
    }
}
