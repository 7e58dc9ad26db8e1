using Vantor.Car.Preview;

namespace Vantor.Car;

/// <summary>A tab of the library.</summary>
public enum FabricationGroup : byte { Parts, Shapes }

/// <summary>Authored parts have a mesh; the others are made from four numbers.</summary>
public enum FabricationPrimitive : byte { Authored, Box, Wedge, Cylinder, Tube, Cone, Louver, VentFrame, Lens }

/// <summary>What a vertex is made of: the part's own finish, or always the same.</summary>
public enum FabricationSlotRole : byte { Primary, Black, Chrome, Lens }

/// <summary>
/// A part of the catalogue. Its own space is that of its place on a car: x across, y to the car's front, z out of the surface.
/// </summary>
public sealed class FabricationPartDefinition : Asset
{
    /// <summary>The solid with the authored parts, each a node of its own.</summary>
    const string ModelPath = "Fabrication/Parts", FlareName = "Flare";

    const int TrianglesInAPoint = 64;
    const float UsualFlareRadius = .04f;

    static readonly Color32[] RoleColours = [new(255, 255, 255), new(0, 0, 0), new(128, 128, 128), new(255, 255, 0)];

    [Authored] ushort numericId;
    [Authored] string displayName = "PART";
    [Authored] FabricationGroup group;
    [Authored] FabricationPrimitive primitive;
    [Authored] FabricationFinish defaultFinish = FabricationFinish.Gloss;
    [Authored] Color defaultColor = new(.08f, .08f, .09f), defaultLensColor = Color.White;
    [Authored] FabricationLightChannel defaultLight;
    [Authored] float minScale = .5f, maxScale = 2;
    [Authored] Vector4 defaultShape = new(.2f, .2f, .05f, .5f), minShape = new(.01f, .01f, .002f, 0), maxShape = new(1.2f, 1.2f, .6f, 1);

    /// <summary>Of an authored part: its node in the model.</summary>
    [Authored] string model;

    Vector3[] vertices = [], normals = [], flarePoints = [], flareDirections = [];
    FabricationSlotRole[] vertexRoles = [];
    ushort[] triangles = [];
    float[] flareRadii = [];
    bool modelRead;

    public ushort NumericId => numericId;
    public string DisplayName => displayName;
    public FabricationGroup Group => group;
    public FabricationPrimitive Primitive => primitive;
    public FabricationFinish DefaultFinish => defaultFinish;
    public Color DefaultColor => defaultColor;
    public Color DefaultLensColor => defaultLensColor;
    public FabricationLightChannel DefaultLight => defaultLight;
    public float MinScale => minScale;
    public float MaxScale => maxScale;
    public Vector4 DefaultShape => defaultShape;
    public Vector4 MinShape => minShape;
    public Vector4 MaxShape => maxShape;
    public Sprite Icon => PartPictures.Of(this);

    public IReadOnlyList<Vector3> Vertices => WithModel().vertices;
    public IReadOnlyList<Vector3> Normals => WithModel().normals;
    public IReadOnlyList<FabricationSlotRole> VertexRoles => WithModel().vertexRoles;
    public IReadOnlyList<ushort> Triangles => WithModel().triangles;

    /// <summary>Where its lamps shine from, and to where.</summary>
    public IReadOnlyList<Vector3> FlarePoints => WithModel().flarePoints;
    public IReadOnlyList<Vector3> FlareDirections => WithModel().flareDirections;
    public IReadOnlyList<float> FlareRadii => WithModel().flareRadii;

    public bool IsAuthored => primitive == FabricationPrimitive.Authored;
    public bool IsLamp => primitive == FabricationPrimitive.Lens || FlarePoints.Count > 0;

    /// <summary>What it takes of a car's build budget.</summary>
    public int Complexity => primitive switch
    {
        FabricationPrimitive.Authored => Math.Max(1, (Triangles.Count / 3 + TrianglesInAPoint - 1) / TrianglesInAPoint),
        FabricationPrimitive.Tube or FabricationPrimitive.VentFrame => 3,
        FabricationPrimitive.Cylinder or FabricationPrimitive.Cone or FabricationPrimitive.Louver => 2,
        _ => 1,
    };

    FabricationPartDefinition WithModel()
    {
        if (modelRead || !IsAuthored) return this;
        modelRead = true;
        Node? node = Assets.Load<Template>(ModelPath)?.Root.Find(model);
        if (node?.Get<MeshRenderer>()?.Mesh is not { } mesh)
        {
            Log.Error($"[Fabrication] {ModelPath} has no \"{model}\".");
            return this;
        }
        (vertices, normals) = (mesh.ReadPositions(), mesh.ReadNormals());
        vertexRoles = Array.ConvertAll(mesh.Read(VertexChannel.Color), RoleOf);
        triangles = Array.ConvertAll(mesh.ReadTriangles(), static index => (ushort)index);
        Node[] flares = [.. node.Children.ToArray().Where(static child => child.Name == FlareName)];
        flarePoints = Array.ConvertAll(flares, static flare => flare.LocalPosition);
        flareDirections = Array.ConvertAll(flares, static flare => Vector3.Transform(Vector3.Forward, flare.LocalRotation));
        flareRadii = Array.ConvertAll(flares, static flare => flare.LocalScale.X == 1 ? UsualFlareRadius : flare.LocalScale.X);
        return this;
    }

    /// <summary>The model's colours only say which role a face has.</summary>
    static FabricationSlotRole RoleOf(Vector4 colour)
    {
        int role = Array.FindIndex(RoleColours, known => Vector4.DistanceSquared((Color)known, colour) < .01f);
        return (FabricationSlotRole)Math.Max(role, 0);
    }
}
