/*
 * Turns an authored tree model into the plain arrays and settled values that a TreeField holds.
 * Snapshot divides the mesh's sub-meshes between trunk and canopy and calls Compact for each.
 * Compact keeps the vertices in use, renumbers the triangles to match, and then has CardNormals
 * work out the flat normals from the result.
 */
namespace Vantor.Environment;

// Copying a model's mesh into the form that the game draws from.
public sealed partial class TreeFieldData
{
    /// <summary>
    /// Gives null for a variant without a mesh. Values that cannot be drawn are replaced: a size
    /// under 0.5 becomes 0.5, an empty card rectangle becomes the full square, and a hull of fewer
    /// than three corners is dropped.
    /// </summary>
    public static TreeField.Variant? Snapshot(Variant source, bool tinted, bool rootFade)
    {
        const float LeastSize = 0.5f;
        if (source.mesh == null) return null;
        int[] subMeshes = [.. Enumerable.Range(0, source.mesh.SubMeshes.Length)];
        return new TreeField.Variant
        {
            trunk = Compact(source.mesh, subMeshes.Where(subMesh => subMesh == source.trunkSubmesh)),
            canopy = Compact(source.mesh, subMeshes.Where(subMesh => subMesh != source.trunkSubmesh)),
            height = Math.Max(LeastSize, source.height),
            width = Math.Max(LeastSize, source.width),
            impostorUv = source.impostorUv is { Width: > 0f, Height: > 0f } ? source.impostorUv : new Rect(0f, 0f, 1f, 1f),
            impostorViews = source.impostorMode == ImpostorMode.FourCardinal ? 4 : 1,
            hull = source.impostorHull is { Length: >= 3 } ? source.impostorHull : null,
            materialSet = source.materialSet,
            tinted = tinted,
            rootFade = rootFade,
            leafColour = source.leafColour,
            barkColour = source.barkColour,
        };
    }

    /// <summary>The triangles of some sub-meshes with just the vertices that they use, in the order of first use.</summary>
    public static TreeField.Part Compact(Mesh mesh, IEnumerable<int> subMeshes)
    {
        var whole = new TreeField.Part();
        whole.CopyVertices(mesh);
        int[] indices = [.. subMeshes.SelectMany(mesh.ReadIndices)], used = [.. indices.Distinct()];
        // Maps each old vertex number to its new one: indices 7, 2, 5, 5, 2, 9 use vertices 7, 2,
        // 5, 9 and so become 0, 1, 2, 2, 1, 3.
        var placeOf = used.Index().ToDictionary(entry => entry.Item, entry => entry.Index);
        T[] Used<T>(T[] all) => Array.ConvertAll(used, vertex => all[vertex]);

        var part = new TreeField.Part
        {
            positions = Used(whole.positions),
            normals = Used(whole.normals),
            uvs = Used(whole.uvs),
            colors = Used(whole.colors),
            indices = Array.ConvertAll(indices, vertex => placeOf[vertex]),
        };
        // Must follow the renumbering, because it looks up the compacted positions by the new
        // indices.
        part.cardNormals = CardNormals(part);
        return part;
    }

    /// <summary>
    /// A vertex shared by several faces keeps the normal of the first one, in index order. The
    /// indices must come in threes.
    /// </summary>
    static Vector3[] CardNormals(TreeField.Part part)
    {
        var found = new Vector3?[part.positions.Length];
        foreach (int[] triangle in part.indices.Chunk(3))
        {
            var corner = part.positions[triangle[0]];
            var normal = Vector3.Cross(part.positions[triangle[1]] - corner, part.positions[triangle[2]] - corner);
            // The cross product is twice the triangle's area long, so a sliver has no dependable
            // direction. Its corners wait for another triangle, or fall back to the mesh's own
            // normal.
            if (normal.LengthSquared() < 1e-12f) continue;
            foreach (int vertex in triangle) found[vertex] ??= normal.Normalized();
        }
        return [.. found.Select((normal, vertex) => normal ?? part.normals[vertex].NormalizedOr(Vector3.Up))];
    }
}
