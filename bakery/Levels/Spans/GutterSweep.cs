namespace Vantor.Bakery.Levels;

/// <summary>Sweeps a cross-section, by default a dished gutter with its kerb, along a road's edge, one flat-shaded row at a time.</summary>
public static class GutterSweep
{
    const int GutterPoints = 5;

    /// <summary>How deep in the channel each point of the gutter lies, for the dirt that gathers there.</summary>
    static ReadOnlySpan<float> Cavity => [0f, 0.25f, 1f, 1f, 0f];

    /// <summary>Appends a row of gutter that grows from nothing with its weight; an apron widens it towards the road.</summary>
    public static int AddRow(EdgeStyle style, float weight, float apron, Vector3 edge, Vector3 outDir, float along, MeshBuilder mesh)
    {
        apron = Math.Clamp(apron, 0f, 1f);
        float inner = style.gutterSetback * (1f - apron) * weight, width = (style.gutterWidth + style.gutterSetback * apron) * weight;
        float floor = -style.gutterDepth * weight, kerb = style.curbHeight * weight;
        ReadOnlySpan<Vector2> section =
        [
            new(inner, 0f),
            new(inner + 0.2f * width, 0.2f * floor),
            new(inner + width, floor),
            new(inner + width, kerb),
            new(inner + width + (style.curbWidth + 0.01f) * weight, kerb),
        ];
        return AddSection(section, Cavity, style.jointPitch, edge, outDir, along, mesh);
    }

    public static int AddRow(EdgeStyle style, float weight, Vector3 edge, Vector3 outDir, float along, MeshBuilder mesh) =>
        AddRow(style, weight, 0f, edge, outDir, along, mesh);

    /// <summary>Appends a row of a section (x outward, y up), two vertices for each of its segments, and returns the first.</summary>
    public static int AddSection(ReadOnlySpan<Vector2> section, ReadOnlySpan<float> cavity, float jointPitch, Vector3 edge, Vector3 outDir,
        float along, MeshBuilder mesh)
    {
        int first = mesh.VertexCount;
        float pitch = MathF.Max(jointPitch, 0.1f), across = 0f;
        for (int k = 1; k < section.Length; k++)
        {
            Vector2 step = section[k] - section[k - 1];
            Vector3 normal = NormalOf(step, outDir);
            for (int point = k - 1; point <= k; point++)
            {
                if (point == k) across += step.Length();
                int vertex = mesh.AddVertex(edge + outDir * section[point].X + Vector3.Up * section[point].Y, normal);
                mesh.SetUv(0, vertex, new Vector2(along, across));
                mesh.SetUv(1, vertex, Vector4.Zero);
                mesh.SetUv(2, vertex, new Vector4(along / pitch, pitch, cavity[point], 0f));
                mesh.SetUv(3, vertex, Vector4.Zero);
            }
        }
        return first;
    }

    public static void Link(int prev, int first, MeshBuilder mesh, int submesh) => Link(prev, first, GutterPoints, mesh, submesh);

    /// <summary>Joins two rows of a section that has this many points.</summary>
    public static void Link(int prev, int first, int points, MeshBuilder mesh, int submesh)
    {
        for (int k = 1; k < points; k++, prev += 2, first += 2)
        {
            Vector3 facing = mesh.Normals[prev] + mesh.Normals[first];     // a row of no size has no normals of its own
            mesh.AddTriangleFacing(prev, prev + 1, first + 1, facing, submesh);
            mesh.AddTriangleFacing(prev, first + 1, first, facing, submesh);
        }
    }

    // Slopes face up; upright parts face the road.
    static Vector3 NormalOf(Vector2 step, Vector3 outDir)
    {
        bool runsOutward = step.X > 0f || (MathF.Abs(step.X) <= 0.0001f && step.Y >= 0f);
        Vector3 normal = (Vector3.UnitY * step.X - outDir * step.Y).Normalized() * (runsOutward ? 1f : -1f);
        return normal.LengthSquared() < 0.5f ? Vector3.UnitY : normal;
    }
}
