namespace Vantor.Bakery.Places;

/// <summary>What the baker does with a material, as its tag "Bake" says.</summary>
enum BakeKind
{
    /// <summary>Takes light and casts shadows.</summary>
    Lit,

    /// <summary>The same, and all of it shares one chart, so that paint lies in the light of the floor under it.</summary>
    Floor,

    /// <summary>Takes light and casts no shadow: goods that come and go.</summary>
    Loose,

    /// <summary>Shines by itself, and lets light through.</summary>
    Glow,

    /// <summary>Only drawn: sky, glass, halos.</summary>
    None,

    /// <summary>Casts shadows, and is not drawn.</summary>
    Shade,
}

/// <summary>A vertex of a place before baking, in the space of the place's root.</summary>
sealed record Corner(Vector3 Position, Vector3 Normal, Vector2 Uv, Color Color)
{
    /// <summary>Of a corner of small patches, once it has been worked out.</summary>
    public Vector4? Light { get; set; }
}

/// <summary>Triangles that hang together in one plane, and the rectangle round them.</summary>
sealed class Patch
{
    public Patch(Node owner, Material material, Corner[] corners)
    {
        Owner = owner;
        Material = material;
        Corners = corners;
        Kind = KindOf(material);
        Vector3 edge = corners[1].Position - corners[0].Position;
        Normal = Vector3.Normalize(Vector3.Cross(edge, corners[2].Position - corners[0].Position));
        Across = Kind == BakeKind.Floor ? Vector3.Right : Vector3.Normalize(edge);
        Along = Vector3.Cross(Normal, Across);
        Vector2[] flat = Array.ConvertAll(corners, corner => InPlane(corner.Position));
        Min = flat.Aggregate(Vector2.Min);
        Size = Vector2.Max(flat.Aggregate(Vector2.Max) - Min, new Vector2(1e-4f));
    }

    public Node Owner { get; }
    public Material Material { get; }
    public BakeKind Kind { get; }

    /// <summary>Three for each triangle.</summary>
    public Corner[] Corners { get; }

    public Vector3 Normal { get; }
    public Vector3 Across { get; }
    public Vector3 Along { get; }
    public Vector2 Min { get; }
    public Vector2 Size { get; }

    /// <summary>Its texels in the light map; none for a small patch, which is lit at its corners.</summary>
    public Int2 ChartSize { get; set; }
    public Int2 ChartAt { get; set; }
    public Vector4 MeanLight { get; set; }

    public bool TakesLight => Kind is BakeKind.Lit or BakeKind.Floor or BakeKind.Loose;
    public bool HasChart => ChartSize.X > 0;
    public bool IsFlat => Array.TrueForAll(Corners, corner => Vector3.Dot(corner.Normal, Normal) > 0.999f);
    public float Length => MathF.Max(Size.X, Size.Y);
    public Vector3 Centre => PointAt(new Vector2(0.5f));

    /// <summary>A flat rectangle, which gets a drawn line round it.</summary>
    public bool IsPanel => Corners.Length == 6 && IsFlat
        && Array.TrueForAll(Corners, corner => Vector2.GreaterThanAll(Vector2.Abs(ShareOf(corner) - new Vector2(0.5f)), new(0.49f)));

    public static BakeKind KindOf(Material material) => Enum.TryParse(material.Tag("Bake"), out BakeKind kind) ? kind : BakeKind.Lit;

    /// <summary>From 0 to 1 across the rectangle.</summary>
    public Vector2 ShareOf(Corner corner) => (InPlane(corner.Position) - Min) / Size;

    public Vector3 PointAt(Vector2 share)
    {
        Vector2 flat = Min + share * Size;
        return Corners[0].Position + Across * flat.X + Along * flat.Y;
    }

    /// <summary>The smooth normal, carried on from the first triangle.</summary>
    public Vector3 NormalAt(Vector2 share)
    {
        Vector2 a = ShareOf(Corners[0]), toB = ShareOf(Corners[1]) - a, toC = ShareOf(Corners[2]) - a;
        float b = (share - a).PerpDot(toC) / toB.PerpDot(toC), c = toB.PerpDot(share - a) / toB.PerpDot(toC);
        Vector3 normal = (Corners[0].Normal * (1f - b - c) + Corners[1].Normal * b + Corners[2].Normal * c).NormalizedOr(Normal);
        return Vector3.Dot(normal, Normal) > 0.6f ? normal : Normal;
    }

    /// <summary>The patches of a solid's mesh.</summary>
    public static IEnumerable<Patch> Of(MeshRenderer renderer, Func<Material, Material> dress)
    {
        (Mesh mesh, Node node) = (renderer.Mesh, renderer.Node);
        Vector3[] normals = mesh.ReadNormals();
        Vector4[] uvs = mesh.Read(VertexChannel.Uv0), colors = mesh.Read(VertexChannel.Color);
        Corner[] corners = [.. mesh.ReadPositions().Select((position, i) =>
            new Corner(node.PointToWorld(position), node.DirectionToWorld(normals[i]), uvs[i].AsVector2(), colors[i]))];
        foreach ((int part, Material material) in renderer.Materials.Select(dress).Index())
        {
            int[][] triangles = [.. mesh.ReadIndices(part).Chunk(3)];

            // The highest paint comes first, and hides the floor under it before that is shaded.
            IEnumerable<IEnumerable<int[]>> groups = KindOf(material) == BakeKind.Floor
                ? [triangles.OrderByDescending(triangle => corners[triangle[0]].Position.Y)]
                : InOnePlane(triangles, corners);
            foreach (var group in groups)
                yield return new Patch(node, material, [.. group.SelectMany(triangle => triangle).Select(i => corners[i])]);
        }
    }

    static IEnumerable<IEnumerable<int[]>> InOnePlane(int[][] triangles, Corner[] corners)
    {
        int[] leaders = [.. Enumerable.Range(0, triangles.Length)];
        int LeaderOf(int triangle) => leaders[triangle] == triangle ? triangle : leaders[triangle] = LeaderOf(leaders[triangle]);
        var firstAt = new Dictionary<(int Corner, Int3 Normal), int>();
        List<int> kept = [];
        foreach ((int number, int[] triangle) in triangles.Index())
        {
            Vector3 a = corners[triangle[0]].Position;
            Vector3 area = Vector3.Cross(corners[triangle[1]].Position - a, corners[triangle[2]].Position - a);
            if (area.LengthSquared() < 1e-14f) continue;
            kept.Add(number);
            Int3 normal = Int3.Round(Vector3.Normalize(area) * 101f);
            foreach (int corner in triangle)
                if (!firstAt.TryAdd((corner, normal), number)) leaders[LeaderOf(number)] = LeaderOf(firstAt[(corner, normal)]);
        }
        return kept.GroupBy(LeaderOf, number => triangles[number]);
    }

    Vector2 InPlane(Vector3 point) =>
        new(Vector3.Dot(point - Corners[0].Position, Across), Vector3.Dot(point - Corners[0].Position, Along));
}
