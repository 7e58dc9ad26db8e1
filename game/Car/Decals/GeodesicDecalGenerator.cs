using Vantor.BodySculpt;

namespace Vantor.Car.Decals;

/// <summary>
/// Cuts stickers out of a surface. The artwork is laid out by walking over the skin from its middle, so that it wraps round
/// bends like vinyl. The scratch lists are shared: one patch at a time, on the main thread.
/// </summary>
public static partial class GeodesicDecalGenerator
{
    const float Smallest = 1e-4f, WalkReach = 1.35f, BridgeDepth = 0.08f, BridgeFacing = 0.5f, Border = 0.05f;

    static readonly MeshBuilder Patch = new();
    static readonly Dictionary<int, int> Emitted = new(512);
    static bool bindingMissing;

    public struct DecalRequest
    {
        public int TriangleIndex;
        public Vector3 Barycentric;
        public float RotationDegrees;
        public bool FlipHorizontal;

        /// <summary>In the mesh's units, as is the offset along its normals.</summary>
        public float Width, Height, NormalOffset;

        /// <summary>For a patch that shaders are to reshape along with the body.</summary>
        public PackedPartBindings? BodyBindings;
        public InfluenceCount BodyInfluences;

        /// <summary>Where the layout finds the points of a sculpted body. The patch itself is cut from the rest shape.</summary>
        public ShapedSurface? Shape;
    }

    /// <summary>Where the body's sculpting has taken the points of a surface.</summary>
    public sealed class ShapedSurface
    {
        public Vector3[] WeldPos, WeldNormal;
    }

    /// <summary>A surface as a body has been sculpted; null in its factory shape.</summary>
    public static ShapedSurface? ShapeOf(CarDecalSurface surface, Resident? body)
    {
        var shape = new BodySculptShape();
        shape.Prepare(body, surface.BodyPart, CarDecalSurface.Version);
        return shape.Deforming ? Shape(surface.Data, shape.Apply(surface.Data!.Vertices)) : null;
    }

    /// <param name="positions">The sculpted place of every corner of the mesh.</param>
    public static ShapedSurface? Shape(SurfaceData? surface, Vector3[] positions)
    {
        if (surface == null || positions?.Length != surface.Vertices.Length) return null;
        var shape = new ShapedSurface { WeldPos = [.. surface.WeldPos], WeldNormal = new Vector3[surface.WeldPos.Length] };
        for (int corner = 0; corner < positions.Length; corner++)
        {
            if (surface.Weld[corner] >= 0) shape.WeldPos[surface.Weld[corner]] = positions[corner];
        }
        for (int i = 0; i + 2 < surface.Triangles.Length; i += 3)
        {
            int a = surface.Triangles[i], b = surface.Triangles[i + 1], c = surface.Triangles[i + 2];
            Vector3 face = Vector3.Cross(positions[b] - positions[a], positions[c] - positions[a]);
            foreach (int corner in (ReadOnlySpan<int>)[a, b, c]) shape.WeldNormal[surface.Weld[corner]] += face;
        }
        for (int i = 0; i < shape.WeldNormal.Length; i++)
        {
            Vector3 sum = shape.WeldNormal[i];
            shape.WeldNormal[i] = sum.LengthSquared() > 1e-20f ? sum / sum.Length() : surface.WeldNormal[i];
        }
        return shape;
    }

    /// <summary>The patch of skin under a sticker.</summary>
    /// <param name="reuse">A mesh to fill again; it is left as it was when there is no patch.</param>
    public static Mesh? Generate(SurfaceData? surface, in DecalRequest request, Mesh? reuse = null)
    {
        if (surface == null || surface.Triangles.Length < 3) return null;
        int first = 3 * Math.Clamp(request.TriangleIndex, 0, surface.Triangles.Length / 3 - 1);
        var layout = new Layout(surface, request.Shape);
        if (!layout.TryBegin(surface.Triangles.AsSpan(first, 3), request)) return null;
        layout.Walk();
        int settled = layout.AssignUVs(0);
        if (layout.BridgeIslands())
        {
            layout.Walk();
            layout.AssignUVs(settled);
        }
        return BuildPatchMesh(surface, layout, request, reuse);
    }

    /// <summary>The direction from which an artwork's turn is counted, on a face with this normal.</summary>
    public static Vector3 GeneratorZeroTangent(Vector3 normal)
    {
        const float tooShort = 1e-6f;
        Vector3 tangent = Vector3.Cross(normal, Vector3.Up);
        if (tangent.LengthSquared() < tooShort) tangent = Vector3.Right - normal * normal.X;
        if (tangent.LengthSquared() < tooShort) tangent = Vector3.Forward - normal * normal.Z;
        return tangent.Normalized();
    }

    static Mesh? BuildPatchMesh(SurfaceData surface, Layout layout, in DecalRequest request, Mesh? reuse)
    {
        Patch.Clear();
        Emitted.Clear();
        bindingMissing = false;
        var size = new Vector2(Math.Max(request.Width, Smallest), Math.Max(request.Height, Smallest));
        var indices = Patch.Indices();
        Span<Vector2> uv = stackalloc Vector2[3];
        for (int i = 0; i + 2 < surface.Triangles.Length; i += 3)
        {
            ReadOnlySpan<int> corners = surface.Triangles.AsSpan(i, 3);
            if (!layout.Has(surface.Weld[corners[0]]) || !layout.Has(surface.Weld[corners[1]]) || !layout.Has(surface.Weld[corners[2]]))
                continue;
            for (int corner = 0; corner < 3; corner++)
            {
                uv[corner] = layout.UvOf(surface.Weld[corners[corner]]) / size + new Vector2(0.5f);
                if (request.FlipHorizontal) uv[corner].X = 1 - uv[corner].X;
            }
            Vector2 low = Vector2.Min(uv[0], Vector2.Min(uv[1], uv[2])), high = Vector2.Max(uv[0], Vector2.Max(uv[1], uv[2]));
            if (low.X > 1 + Border || low.Y > 1 + Border || high.X < -Border || high.Y < -Border) continue;
            for (int corner = 0; corner < 3; corner++) indices.Add(EmitVertex(surface, layout, request, corners[corner], uv[corner]));
        }
        if (indices.Count == 0) return null;
        if (bindingMissing)
        {
            Log.Error("[Body Sculpt] A sticker corner has no baked decal binding. The DecalBindings asset on this car does not match its "
                + "body mesh - re-bake the rig and re-assign it on CarDecalSurfaces.");
            return null;
        }
        Mesh mesh = reuse ?? new Mesh { Name = "Decal Patch" };
        Patch.WriteTo(mesh);
        return mesh;
    }

    /// <summary>uv0 is the place on the artwork, uv1 the skin's own first set, and uv2 the way to the artwork's right.</summary>
    static int EmitVertex(SurfaceData surface, Layout layout, in DecalRequest request, int corner, Vector2 uv)
    {
        if (Emitted.TryGetValue(corner, out int known)) return known;
        Vector3 normal = surface.Normals[corner], right = layout.RightOf(surface.Weld[corner]);
        Patch.Normals.Add(normal);
        Patch.Uvs(0).Add(new Vector4(uv, 0, 0));
        Patch.Uvs(1).Add(corner < surface.UV0.Length ? surface.UV0[corner] : default);
        Patch.Uvs(2).Add(new Vector4(request.FlipHorizontal ? -right : right, 0));
        if (request.BodyBindings is { } bindings) Bind(bindings, request.BodyInfluences, corner);
        return Emitted[corner] = Patch.AddVertex(surface.Vertices[corner] + normal * request.NormalOffset);
    }

    static void Bind(PackedPartBindings bindings, InfluenceCount influences, int corner)
    {
        bindingMissing |= !bindings.TryGet(corner, influences, out Vector4 data0, out var data1, out var data2, out var data3, out _);
        Patch.Uvs(4).Add(data0);
        Patch.Uvs(5).Add(data1);
        Patch.Uvs(6).Add(data2);
        Patch.Uvs(7).Add(data3);
    }
}
