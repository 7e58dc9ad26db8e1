namespace Vantor.Car.Look;

/// <summary>
/// The end of a car's boot or roof, and how spoilers are bent to it. They are modelled on a level deck at y = 0 that ends at z = 0:
/// what is low follows the bodywork, and what is high stays straight.
/// </summary>
public sealed class SpoilerSeat : Component
{
    public const int Columns = 9, Rows = 5;
    public const float RowStep = 0.09f;

    const float ModelHalfWidth = 0.7f, HuggingHeight = 0.11f, FreeHeight = 0.2f;

    /// <summary>The right half of the deck: rows from its rear edge forwards, each from the middle outwards.</summary>
    [Authored] public Vector3[] deck = [];

    /// <summary>Wings on a roof stand lower.</summary>
    [Authored] public float heightScale = 1;

    /// <summary>Shared by all cars of a model, which is known by the corner of its deck.</summary>
    static readonly Dictionary<(Mesh Model, Vector3 Corner), Mesh> bent = [];

    float WidthScale => deck[Columns - 1].X / ModelHalfWidth;

    /// <summary>Gives a node the model's meshes, bent to this car and in its paint.</summary>
    public void Furnish(Node wing, Template model)
    {
        if (model.Root.FindInChildren<MeshRenderer>() is not { } source) return;
        var paint = Node.Parent!.FindAllInChildren<Renderer>().SelectMany(renderer => renderer.Materials)
            .FirstOrDefault(CarVisualCustomizationApplicator.IsBodyColorMaterial);
        Material? Painted(Material? slot) => CarVisualCustomizationApplicator.IsBodyColorMaterial(slot) ? paint ?? slot : slot;

        Mesh[] versions = [.. PartModel.VersionsOf(source).Select(Bent)];
        var renderer = wing.Add(new MeshRenderer { Mesh = versions[0], Materials = [.. source.Materials.Select(Painted)] });
        Node.FindInParents<CarDetail>()?.Add(renderer, [.. versions, versions[^1]]);
    }

    Mesh Bent(Mesh model)
    {
        if (bent.GetValueOrDefault((model, deck[^1])).OrNull() is { } known) return known;
        var builder = new MeshBuilder();
        builder.Positions.AddRange(model.ReadPositions().Select(Bend));
        builder.Normals.AddRange(model.ReadNormals());
        builder.Colors.AddRange(model.Read(VertexChannel.Color).Select(colour => (Color32)(Color)colour));
        builder.Uvs().AddRange(model.Read(VertexChannel.Uv0));
        for (int i = 0; i < model.SubMeshes.Length; i++) builder.Indices(i).AddRange(model.ReadIndices(i));
        return bent[(model, deck[^1])] = builder.ToMesh(model.Name);
    }

    Vector3 Bend(Vector3 point)
    {
        float row = Maths.Clamp(point.Z / RowStep, 0, Rows - 1);
        Vector3 below = DeckAt(Math.Min(Math.Abs(point.X) / ModelHalfWidth, 1) * (Columns - 1), row);
        var hugging = new Vector2(below.Y, below.Z - row * RowStep);
        var free = new Vector2(deck[Columns].Y, deck[0].Z);
        var shift = Vector2.Lerp(hugging, free, Maths.SmoothRamp(HuggingHeight, FreeHeight, point.Y));
        return new Vector3(point.X * WidthScale, point.Y * heightScale + shift.X, point.Z + shift.Y);
    }

    Vector3 DeckAt(float column, float row)
    {
        int x = Math.Min((int)column, Columns - 2), z = Math.Min((int)row, Rows - 2);
        Vector3 Along(int first) => Vector3.Lerp(deck[first + x], deck[first + x + 1], column - x);
        return Vector3.Lerp(Along(z * Columns), Along((z + 1) * Columns), row - z);
    }
}
