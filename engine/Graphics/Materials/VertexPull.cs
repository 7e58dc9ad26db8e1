using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>
/// Where a shader draws vertices that controls pull at: up to four each, named by Uv4 and weighed by Uv5. A software driver is then only
/// sent the triangles that are seen, as with a shape that stays. It holds for one moment, so whoever moves a control makes a new one.
/// </summary>
/// <param name="controls">How far each control has moved, in the mesh's space.</param>
public sealed class VertexPull(Vector3[] controls)
{
    // While a control is being moved, nothing is worked out for shapes that are gone with the next frame.
    const int CalmDraws = 24;

    readonly Dictionary<(GpuMesh, int), Task<SeenTriangles>?> sides = [];
    int draws;

    internal bool IsCalm => draws > CalmDraws || ++draws > CalmDraws;

    internal ref Task<SeenTriangles>? SidesOf(GpuMesh mesh, int subMesh) =>
        ref CollectionsMarshal.GetValueRefOrAddDefault(sides, (mesh, subMesh), out _);

    internal Vector3 Offset(Vector4 names, Vector4 weights)
    {
        var sum = Vector3.Zero;
        for (int i = 0; i < 4; i++) sum += controls[(int)(names[i] * 255f + .5f)] * weights[i];
        return sum;
    }
}
