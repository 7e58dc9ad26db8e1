using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vantor.Bakery.Levels;

/// <summary>Turns the models that meshers copy into plain arrays, once each. The arrays are shared and must not be changed.</summary>
public static class ModelCache
{
    /// <summary>The vertices of one mesh and the triangles of each of its submeshes; <c>colors</c> is absent when it has none.</summary>
    public sealed record MeshData(Vector3[] vertices, Vector3[] normals, Vector2[] uv, Color32[] colors, int[][] submeshes);

    /// <summary>All meshes of a model in one set of arrays: a piece for each submesh, with the material that the model gives it.</summary>
    public sealed record Flat(Vector3[] vertices, Vector3[] normals, Vector2[] uv, Color32[] colors, int[][] pieces, Material[] materials)
    {
        public Bounds bounds => Bounds.Around(vertices);

        /// <summary>Changes with anything that a copy of the model shows.</summary>
        public uint Hash { get; } = HashOf(vertices, normals, uv, colors, pieces, materials);
    }

    /// <summary>One mesh as a body and, for a lamp, its lens.</summary>
    public sealed record Model(Vector3[] vertices, Vector3[] normals, Vector2[] uv, Color32[] colors, int[] body, int[] lens)
    {
        public Vector3 lensCentre => lens.Length == 0 ? default : Bounds.Around([.. lens.Select(i => vertices[i])]).Center;
    }

    static readonly ConditionalWeakTable<Template, Flat> Flats = [];
    static readonly ConditionalWeakTable<Mesh, MeshData> Meshes = [];

    /// <summary>None for an absent model and for one without vertices.</summary>
    public static Flat Of(Template model)
    {
        if (model == null) return null;

        // Reading a node's pose refreshes its matrices, so two levels must not flatten one model at once.
        lock (Flats) return Flats.GetValue(model, Flatten);
    }

    /// <summary>A lamp's first submesh is its body and its second the lens; none for a lamp with fewer.</summary>
    public static Model Of(Mesh mesh, bool lamp)
    {
        if (mesh == null || lamp && mesh.SubMeshes.Length < 2) return null;
        bool known = Meshes.TryGetValue(mesh, out var data) && data.vertices.Length == mesh.VertexCount;
        if (!known) Meshes.AddOrUpdate(mesh, data = Read(mesh));

        int[] body = lamp ? data.submeshes[0] : [.. data.submeshes.SelectMany(triangles => triangles)];
        return new Model(data.vertices, data.normals, data.uv, data.colors, body, lamp ? data.submeshes[1] : []);
    }

    public static void Forget(Template model)
    {
        if (model != null) Flats.Remove(model);
    }

    public static void ClearFlats() => Flats.Clear();

    /// <summary>Normals and texture coordinates that the mesh lacks are zero.</summary>
    public static MeshData Read(Mesh mesh) => new(
        mesh.ReadPositions(),
        mesh.Layout.Has(VertexChannel.Normal) ? mesh.ReadNormals() : new Vector3[mesh.VertexCount],
        mesh.Layout.Has(VertexChannel.Uv0)
            ? Array.ConvertAll(mesh.Read(VertexChannel.Uv0), uv => uv.AsVector2())
            : new Vector2[mesh.VertexCount],
        mesh.Layout.Has(VertexChannel.Color) ? Array.ConvertAll(mesh.Read(VertexChannel.Color), color => (Color32)(Color)color) : null,
        [.. Enumerable.Range(0, mesh.SubMeshes.Length).Select(mesh.ReadIndices)]);

    /// <summary>Triangles whose vertices have moved to <paramref name="first"/>; mirrored ones are rewound to face outward.</summary>
    public static int[] Renumbered(int[] triangles, int first, bool mirrored)
    {
        int[] moved = Array.ConvertAll(triangles, vertex => vertex + first);
        for (int i = 0; mirrored && i + 2 < moved.Length; i += 3) (moved[i + 1], moved[i + 2]) = (moved[i + 2], moved[i + 1]);
        return moved;
    }

    static uint HashOf(Vector3[] vertices, Vector3[] normals, Vector2[] uv, Color32[] colors, int[][] pieces, Material[] materials)
    {
        uint h = BuildHash.Basis;
        MixArray(vertices);
        MixArray(normals);
        MixArray(uv);
        MixArray(colors);
        Array.ForEach(pieces, MixArray);
        foreach (Material material in materials) BuildHash.MixU(ref h, BuildHash.Text(material?.Name ?? ""));
        return h;

        void MixArray<T>(T[] values) where T : unmanaged => h = Fnv.Hash32(MemoryMarshal.AsBytes<T>(values), h);
    }

    /// <summary>The root's own turn and scale are kept; its position is not.</summary>
    static Flat Flatten(Template model)
    {
        var flat = new MeshBuilder();
        List<(int[] triangles, Material material)> pieces = [];
        var toOrigin = Matrix4x4.CreateTranslation(-model.Root.Position);
        foreach (var renderer in model.Root.FindAllInChildren<MeshRenderer>().Where(renderer => renderer.Mesh != null))
        {
            var toModel = renderer.Node.LocalToWorld * toOrigin;
            var data = Read(renderer.Mesh);
            foreach (var (slot, triangles) in data.submeshes.Index())
            {
                int[] piece = Renumbered(triangles, flat.VertexCount, mirrored: toModel.GetDeterminant() < 0);
                pieces.Add((piece, renderer.Materials.ElementAtOrDefault(slot)));
            }
            for (int i = 0; i < data.vertices.Length; i++)
            {
                var normal = Vector3.TransformNormal(data.normals[i], toModel).NormalizedOr(Vector3.Up);
                flat.AddVertex(Vector3.Transform(data.vertices[i], toModel), normal, data.uv[i], data.colors?[i]);
            }
        }
        if (flat.VertexCount == 0) return null;

        var uncoloured = Enumerable.Repeat(Color32.White, flat.VertexCount - flat.Colors.Count);
        Color32[] colors = flat.Colors.Count == 0 ? null : [.. flat.Colors, .. uncoloured];
        return new Flat(
            [.. flat.Positions], [.. flat.Normals], [.. flat.Uvs().Select(uv => uv.AsVector2())], colors,
            [.. pieces.Select(piece => piece.triangles)], [.. pieces.Select(piece => piece.material)]);
    }
}
