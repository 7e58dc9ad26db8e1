namespace Vantor.Bakery.CityMap;

/// <summary>Halves right-angled triangles where the land misses them most, and parts them into backdrop, mountains and water.</summary>
public sealed class MapLandMesher
{
    const float Tolerance = 8.5f, TileHalf = 900f;
    const int MistCells = 48;

    readonly MapPlan plan;
    readonly MapLand land;
    readonly MapField height, errors;
    readonly List<(int A, int B, int C)> triangles = [];

    public MapLandMesher(MapPlan plan, MapLand land, MapField built)
    {
        (this.plan, this.land, height) = (plan, land, land.Height);
        int last = height.Side - 1;
        errors = new MapField(plan.Area, last);
        MeasureErrors(built);
        Split(0, last * height.Side + last, last);
        Split(last * height.Side + last, 0, last * height.Side);
    }

    /// <summary>The land outside every mountain's tile.</summary>
    public Mesh Backdrop() => Build(triangle => TileOf(triangle) < 0 && Reaches(triangle, 1)).ToMesh("Backdrop");

    public Mesh Water() => Build(triangle => Reaches(triangle, -1)).ToMesh("Water");

    /// <summary>A mountain's tile. Loose vertices, one in each cell of the valley mist's grid, tell it where the ground is.</summary>
    public Mesh Tile(int pass)
    {
        MeshBuilder builder = Build(triangle => TileOf(triangle) == pass && Reaches(triangle, 1));
        var box = Bounds.Around([.. builder.Positions]);
        for (int cell = 0; cell < MistCells * MistCells; cell++)
        {
            Vector3 point = box.Min + box.Size * new Vector3(cell % MistCells + 0.5f, 0f, cell / MistCells + 0.5f) / MistCells;
            builder.AddVertex(point.WithY(height.At(Vector3.Transform(point, Quaternion.Conjugate(plan.ToMap)).XZ)));
        }
        return builder.ToMesh("Terrain");
    }

    // From the finest nodes to the coarsest; on each level the middles of the squares' sides come before the squares' centres.
    void MeasureErrors(MapField built)
    {
        int last = height.Side - 1;
        MapField care = new MapField(plan.Area, 128).Fill((place, _) =>
            1f / (1f + Maths.Square(MathF.Max(plan.passes.Min(pass => Vector2.Distance(place, pass.at)) - 500f, 0f) / 900f)) + 0.1f);

        // A node's error covers those of all nodes that can only appear after it, which keeps the mesh free of cracks.
        void Measure(int x, int z, int dx, int dz, float below)
        {
            Vector2 place = height.PlaceOf(z * height.Side + x);
            float miss = MathF.Abs(height[x, z] - (height[x - dx, z - dz] + height[x + dx, z + dz]) / 2f);
            float sag = Maths.Square(Math.Max(dx, dz) * height.Cell / 55f);    // large triangles must also bend with the horizon

            // Where something is built the land must fit closely, or it would swallow houses and streets.
            float error = miss * (built.At(place) < 30f ? 1.7f : 0.45f * care.At(place)) + sag * care.At(place);
            // Water lies on the same triangles: a large one would carry it up the shore, and the moon's path with it.
            if (land.Shore.At(place) < 0f) error = MathF.Max(error, miss);
            errors.Values[z * height.Side + x] = MathF.Max(error, below);
        }
        for (int half = 1, q = 0; half < last; q = half, half *= 2)
        {
            for (int z = 0; z <= last; z += half)
            {
                bool upright = z / half % 2 == 1;
                for (int x = upright ? 0 : half; x <= last; x += 2 * half)
                    Measure(x, z, upright ? 0 : half, upright ? half : 0,
                        Largest(errors[x - q, z - q], errors[x + q, z - q], errors[x - q, z + q], errors[x + q, z + q]));
            }
            for (int z = half; z < last; z += 2 * half)
                for (int x = half; x < last; x += 2 * half)
                    Measure(x, z, half, (x + z) / (2 * half) % 2 == 1 ? half : -half,
                        Largest(errors[x - half, z], errors[x + half, z], errors[x, z - half], errors[x, z + half]));
        }
    }

    static float Largest(float a, float b, float c, float d) => MathF.Max(MathF.Max(a, b), MathF.Max(c, d));

    // The long side runs from a to b.
    void Split(int a, int b, int c)
    {
        int middle = (a + b) / 2;
        bool smallest = Math.Abs(a - c) == 1 || Math.Abs(a - c) == height.Side;
        if (smallest || errors.Values[middle] <= Tolerance)
        {
            triangles.Add((a, b, c));
            return;
        }
        Split(c, a, middle);
        Split(b, c, middle);
    }

    // Whether some of a triangle lies on the land (side 1) or on the water (side -1).
    bool Reaches((int A, int B, int C) triangle, int side)
    {
        Vector2 corner = height.PlaceOf(triangle.C), a = height.PlaceOf(triangle.A) - corner, b = height.PlaceOf(triangle.B) - corner;
        int count = Maths.CeilToInt(a.Length() / height.Cell);
        for (int i = 0; i <= count; i++)
            for (int j = 0; i + j <= count; j++)
                if (land.Shore.At(corner + (a * i + b * j) / count) * side > -height.Cell) return true;
        return false;
    }

    // Tiles are squares of map space, as the mist expects.
    int TileOf((int A, int B, int C) triangle)
    {
        Vector2 middle = (height.PlaceOf(triangle.A) + height.PlaceOf(triangle.B) + height.PlaceOf(triangle.C)) / 3f;
        return Array.FindIndex(plan.passes, pass =>
            Vector3.Abs(Vector3.Transform((middle - pass.at).AtHeight(0f), plan.ToMap)).Largest < TileHalf);
    }

    // Near triangles come first, so that they hide the far ones before those are shaded.
    MeshBuilder Build(Func<(int A, int B, int C), bool> wanted)
    {
        var builder = new MeshBuilder();
        Dictionary<int, int> numbers = [];
        int Vertex(int node)
        {
            if (numbers.TryGetValue(node, out int number)) return number;
            Vector2 place = height.PlaceOf(node);
            Vector3 point = Vector3.Transform(place.AtHeight(height.Values[node]), plan.ToMap);
            return numbers[node] = builder.AddVertex(point, uv: (place - plan.Area.Min) / plan.size, color: Crowns(place));
        }
        foreach (var (a, b, c) in triangles.Where(wanted).OrderBy(triangle => triangle.C / height.Side / 32))
            builder.AddTriangle(Vertex(a), Vertex(b), Vertex(c));
        return builder;
    }

    Color Crowns(Vector2 place)
    {
        MapPlan.Pass nearest = plan.passes.MinBy(pass => Vector2.DistanceSquared(place, pass.at));
        float drifts = Maths.SmoothRamp(0.4f, 0.62f, land.Swell(place, 210f));
        return nearest.crowns.Faded(drifts * (1f - Maths.SmoothRamp(600f, 900f, Vector2.Distance(place, nearest.at))));
    }
}
