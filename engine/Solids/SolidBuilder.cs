namespace Vantor.Engine;

/// <summary>How a shape looks: a colour for its vertices, and the material that draws it, or none for the plain one.</summary>
public readonly record struct SolidMaterial(Color Color, Material? Material = null);

/// <summary>Gathers shapes into one mesh with normals, texture coordinates and colours, and one sub-mesh for each material.</summary>
public sealed class SolidBuilder
{
    /// <summary>Faces that meet at less than this many degrees are shaded as one curved surface.</summary>
    public const float UsualCrease = 40f;

    const string PlainMaterial = "Materials/Basic/Plain";
    const float WeldCellsPerMetre = 50_000f;

    readonly MeshBuilder mesh = new();
    readonly List<Material?> materials = [];

    /// <summary>In the order of the sub-meshes.</summary>
    public Material?[] Materials => [.. materials.Select(material => material ?? Assets.Load<Material>(PlainMaterial))];

    public SolidBuilder Add(SolidShape shape, SolidMaterial look, float crease = UsualCrease)
    {
        if (!materials.Contains(look.Material)) materials.Add(look.Material);
        int subMesh = materials.IndexOf(look.Material);
        ILookup<Int3, Vector3> areasAt = shape.Faces
            .SelectMany(face => face.Select(corner => (Cell: CellOf(corner), Area: SolidShape.AreaVector(face))))
            .ToLookup(touch => touch.Cell, touch => touch.Area);
        var known = new Dictionary<(ShapeCorner, Vector3), int>();
        foreach (ShapeCorner[] face in shape.Faces)
        {
            Vector3 facing = Vector3.Normalize(SolidShape.AreaVector(face));
            int[] vertices = [.. face.Select(corner => VertexFor(corner, SmoothNormal(facing, areasAt[CellOf(corner)], crease)))];
            for (int i = 2; i < vertices.Length; i++) mesh.AddTriangle(vertices[0], vertices[i - 1], vertices[i], subMesh);
        }
        return this;

        int VertexFor(ShapeCorner corner, Vector3 normal) => known.TryGetValue((corner, normal), out int vertex)
            ? vertex
            : known[(corner, normal)] = mesh.AddVertex(corner.Position, normal, corner.Uv, look.Color);
    }

    public Mesh ToMesh(string name = "") => mesh.ToMesh(name);

    public MeshRenderer AddTo(Node node) => node.Add(new MeshRenderer { Mesh = ToMesh(node.Name), Materials = Materials });

    static Int3 CellOf(ShapeCorner corner) => Int3.Round(corner.Position * WeldCellsPerMetre);

    // Weighted by area, so that a large face stays flat and the narrow rounding beside it takes the whole curve.
    static Vector3 SmoothNormal(Vector3 facing, IEnumerable<Vector3> areas, float crease)
    {
        const float RoundingDegrees = 0.1f;
        float least = MathF.Cos((Maths.Clamp(crease, 0f, 89f) + RoundingDegrees) * Maths.Deg2Rad);
        return Vector3.Normalize(areas.Where(area => Vector3.Dot(area, facing) >= least * area.Length()).Aggregate(Vector3.Add));
    }
}
