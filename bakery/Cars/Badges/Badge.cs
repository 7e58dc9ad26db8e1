using Vantor.Bakery.Places;
using Vantor.Engine.UI;

namespace Vantor.Bakery.Cars;

/// <summary>Raised letters on the tail: "badge METRES HEIGHT WORDS [tall .04]", so far round from the middle, to the right if positive.</summary>
public sealed class Badge
{
    /// <summary>Of the node that carries it wherever the body is pulled.</summary>
    public const string MountEnding = "BadgeMount";

    const float CapitalsPerSize = 0.7f, Lift = .002f;

    /// <summary>Tells the shader to leave a place unlit.</summary>
    static readonly Vector2 DarkUv = new(-1f, 0f);
    static readonly Matrix4x4 TurnedRound = Matrix4x4.CreateRotationY(MathF.PI);

    readonly BeveledTextMeshBuilder.Settings settings;

    /// <summary>Letters mirror the pale horizon however the tail leans, or they would be dull on half the cars.</summary>
    readonly Vector3 towardsTheHorizon;

    public Badge(CarStatement statement, BodyShape body, Typeface face)
    {
        double aside = statement.Number(0), height = statement.Number(1);
        float size = (float)statement.Number("tall", .042) / CapitalsPerSize;
        Words = statement.Word(2).Replace('_', ' ');
        settings = new(Words, face, size, size * .11f, size * .07f, size * .05f);

        // The tail bends away under the letters' ends, so they lie on a flat that touches it in the middle.
        const double reach = .05;
        Point On(double round, double y) => body.Face(End.Rear, Math.Abs(round), y) is var place && round < 0 ? place with { X = -place.X } : place;
        Vector3 across = On(aside + reach, height) - On(aside - reach, height), up = On(aside, height + .02) - On(aside, height - .02);
        Vector3 outwards = Vector3.Cross(across, up).Normalized();
        if (outwards.Z > 0) outwards = -outwards;
        Position = (Vector3)On(aside, height) + outwards * Lift;
        Rotation = Turn.Look(outwards);
        towardsTheHorizon = Rotation.Inverted() * outwards.Flat.Normalized().WithY(-.4f).Normalized();
    }

    public string Words { get; }
    public Vector3 Position { get; }

    /// <summary>Forward is the way the letters look.</summary>
    public Quaternion Rotation { get; }

    float RimWidth => .14f * CapitalsPerSize * settings.CapHeight;

    /// <summary>Bright letters on a dark rim. Null for a version that is only seen from far away.</summary>
    public Mesh BuildMesh(CarVersion version)
    {
        if (!version.IsNear) return null;
        var mesh = new MeshBuilder();
        if (version == CarVersion.All[0]) WriteRaised(mesh);
        else WriteFlat(mesh);
        return mesh.ToMesh("Badge_" + Words);
    }

    void WriteRaised(MeshBuilder mesh)
    {
        const float horizonShare = 3.5f;
        Mesh letters = BeveledTextMeshBuilder.Build(settings with { TrianglesPerCharacter = 56, Density = 30 }, out _);
        var places = letters.ReadPositions();
        var shape = new SolidShape();
        foreach (int[] corners in letters.ReadIndices(0).Chunk(3)) shape.AddFace([.. corners.Select(i => new ShapeCorner(places[i]))]);
        mesh.Positions.AddRange(places);
        mesh.Normals.AddRange(letters.ReadNormals().Select(normal => (normal + towardsTheHorizon * horizonShare).Normalized()));
        mesh.Uvs().AddRange(letters.Read(VertexChannel.Uv0));
        mesh.Indices().AddRange(letters.ReadIndices(0));
        Add(mesh, LetterRim.Round(shape.Transformed(TurnedRound), RimWidth), settings.BaseThickness / 4, DarkUv);
    }

    /// <summary>For a car on the road, where nobody sees bevels.</summary>
    void WriteFlat(MeshBuilder mesh)
    {
        float lean = MathF.Tan(float.DegreesToRadians(-settings.SlantDegrees)), front = settings.BaseThickness + settings.BevelDepth;
        SolidShape letters = Lettering.Write(settings.Font, Words, settings.CapHeight * CapitalsPerSize, lean, gap: .04f);
        Add(mesh, LetterRim.Round(letters, RimWidth), front / 2, DarkUv);
        Add(mesh, letters, front, uv: default);
    }

    void Add(MeshBuilder mesh, SolidShape shape, float height, Vector2 uv)
    {
        foreach (var face in shape.Transformed(TurnedRound * Matrix4x4.CreateTranslation(0f, 0f, height)).Faces)
        {
            int first = mesh.VertexCount;
            foreach (var corner in face) mesh.AddVertex(corner.Position, towardsTheHorizon, uv: uv);
            for (int i = 2; i < face.Length; i++) mesh.AddTriangle(first, first + i - 1, first + i);
        }
    }
}
