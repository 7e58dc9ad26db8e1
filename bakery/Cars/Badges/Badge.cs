using Vantor.Bakery.Places;
using Vantor.Rendering;

namespace Vantor.Bakery.Cars;

/// <summary>
/// Raised letters on the tail: "badge METRES HEIGHT WORDS [tall .04]", so far round from the middle, to the right if positive. The word
/// "code" stands for the car's engine code.
/// </summary>
public sealed class Badge
{
    /// <summary>Of the node that carries it wherever the body is pulled.</summary>
    public const string MountEnding = "BadgeMount";

    const float CapitalsPerSize = 0.7f, Lift = .002f;

    /// <summary>Between the letters, in ems: their rims need the room.</summary>
    const float Gap = .04f;

    /// <summary>Tells the shader to leave a place unlit.</summary>
    static readonly Vector2 DarkUv = new(-1f, 0f);
    static readonly Matrix4x4 TurnedRound = Matrix4x4.CreateRotationY(MathF.PI);

    readonly BeveledTextMeshBuilder.Settings settings;

    /// <summary>Letters mirror the pale horizon however the tail leans, or they would be dull on half the cars.</summary>
    readonly Vector3 towardsTheHorizon;

    public Badge(CarStatement statement, BodyShape body, CarText text)
    {
        double aside = statement.Number(0), height = statement.Number(1);
        float size = (float)statement.Number("tall", .042) / CapitalsPerSize;
        IsEngineCode = statement.Word(2) == "code";
        Words = !IsEngineCode ? statement.Word(2).Replace('_', ' ')
            : text.EngineCode ?? throw statement.Error("the car's definition has no 'badgeSpec'");
        settings = new(Words, text.TitleFace, size, size * .11f, size * .07f, size * .05f);

        // The tail bends away under the letters' ends, so they lie on a flat that touches it where it stands out most.
        double reach = size * Words.Length * .28, rise = size * CapitalsPerSize / 2;
        Point On(double round, double y) => body.Face(End.Rear, Math.Abs(round), y) is var place && round < 0 ? place with { X = -place.X } : place;
        Vector3 middle = On(aside, height), across = On(aside + reach, height) - On(aside - reach, height);
        Vector3 outwards = Vector3.Cross(across, On(aside, height + rise) - On(aside, height - rise)).Normalized();
        if (outwards.Z > 0) outwards = -outwards;
        var under = Enumerable.Range(-4, 9).SelectMany(step => new[] { -rise, 0, rise }.Select(up => On(aside + reach * step / 4, height + up)));
        float proud = under.Max(place => Vector3.Dot(place - middle, outwards));
        Position = middle + outwards * (proud + Lift);
        Rotation = Turn.Look(outwards);
        towardsTheHorizon = Rotation.Inverted() * outwards.Flat.Normalized().WithY(-.4f).Normalized();
    }

    public string Words { get; }
    public bool IsEngineCode { get; }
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
        // With fewer triangles letters lose their corners, and their rims grow spikes.
        var raised = settings with { TrianglesPerCharacter = 200, Density = 40, LetterSpacing = Gap * ArcadeTextRenderer.DesignSize };
        Mesh letters = BeveledTextMeshBuilder.Build(raised, out _);
        var places = letters.ReadPositions();
        var shape = new SolidShape();
        foreach (int[] corners in letters.ReadIndices(0).Chunk(3)) shape.AddFace([.. corners.Select(i => new ShapeCorner(places[i]))]);
        mesh.Positions.AddRange(places);
        mesh.Normals.AddRange(letters.ReadNormals().Select(normal => (normal + towardsTheHorizon * horizonShare).Normalized()));
        mesh.Uvs().AddRange(letters.Read(VertexChannel.Uv0));
        mesh.Indices().AddRange(letters.ReadIndices(0));
        Add(mesh, LetterRim.Round(shape.Transformed(TurnedRound), RimWidth, raised: true), settings.BaseThickness / 4, DarkUv);
    }

    /// <summary>For a car on the road, where nobody sees bevels.</summary>
    void WriteFlat(MeshBuilder mesh)
    {
        float lean = MathF.Tan(float.DegreesToRadians(-settings.SlantDegrees)), front = settings.BaseThickness + settings.BevelDepth;
        SolidShape letters = Lettering.Write(settings.Font, Words, settings.CapHeight * CapitalsPerSize, lean, Gap);
        Add(mesh, LetterRim.Round(letters, RimWidth, raised: false), front / 2, DarkUv);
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
