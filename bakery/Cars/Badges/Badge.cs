using Vantor.Bakery.Places;
using Vantor.Engine.UI;

namespace Vantor.Bakery.Cars;

/// <summary>Raised letters on the tail: "badge METRES HEIGHT WORDS [tall .04]", so far round from the middle, to the right if positive.</summary>
public sealed class Badge
{
    /// <summary>Of the node that carries it wherever the body is pulled.</summary>
    public const string MountEnding = "BadgeMount";

    const float CapitalsPerSize = 0.7f, Lift = .002f;

    readonly BeveledTextMeshBuilder.Settings settings;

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
    }

    public string Words { get; }
    public Vector3 Position { get; }

    /// <summary>Forward is the way the letters look.</summary>
    public Quaternion Rotation { get; }

    /// <summary>Flat letters for a car on the road, whose bevels nobody sees. Null for a version that is only seen from far away.</summary>
    public Mesh BuildMesh(CarVersion version)
    {
        if (!version.IsNear) return null;
        return version == CarVersion.All[0] ? BeveledTextMeshBuilder.Build(settings with { TrianglesPerCharacter = 56, Density = 30 }, out _) : Flat();
    }

    Mesh Flat()
    {
        float lean = MathF.Tan(float.DegreesToRadians(-settings.SlantDegrees));
        SolidShape letters = Lettering.Write(settings.Font, Words, settings.CapHeight * CapitalsPerSize, lean, gap: 0f);
        var front = Matrix4x4.CreateRotationY(MathF.PI) * Matrix4x4.CreateTranslation(0f, 0f, settings.BaseThickness + settings.BevelDepth);
        Vector3 towardsTheSky = new Vector3(0f, .5f, 1f).Normalized();
        var mesh = new MeshBuilder();
        foreach (var face in letters.Transformed(front).Faces)
        {
            int first = mesh.VertexCount;
            foreach (var corner in face) mesh.AddVertex(corner.Position, towardsTheSky, uv: corner.Uv);
            for (int i = 2; i < face.Length; i++) mesh.AddTriangle(first, first + i - 1, first + i);
        }
        return mesh.ToMesh("FlatText");
    }
}
