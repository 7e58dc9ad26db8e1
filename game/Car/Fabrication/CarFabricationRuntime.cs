using Vantor.BodySculpt;
using Vantor.Car.Decals;
using Vantor.Car.Look;

namespace Vantor.Car;

/// <summary>
/// Shows the fabricated parts of a car: each stands on a triangle of the body, follows its sculpted shape, and is merged with the
/// others on the same piece of it into one mesh. Change <see cref="State"/>, then call <see cref="Rebuild"/>.
/// </summary>
public sealed partial class CarFabricationRuntime : Component
{
    const int MaxGroups = 4;

    static readonly FabricationMeshBuffer Scratch = new();

    /// <summary>Kept with the car, so that a copy of it can build its own parts.</summary>
    [Authored] string worn = "";

    readonly List<Group> groups = [];
    readonly Shown[] shown = new Shown[FabricationState.MaxObjects];

    List<CarDecalSurface?>? anchors;
    BodySculptShape[] shapes;
    Resident? body;
    Color? paintColor;
    bool hidden;

    /// <summary>Where a part was put in the last rebuild.</summary>
    struct Shown
    {
        public bool IsThere;
        public Vector3 Position, Normal;
        public float Radius;
    }

    public FabricationState State { get; } = new();
    public int CompiledTriangles { get; private set; }

    /// <summary>Some parts were left out, for they are more than a car may carry.</summary>
    public bool OverBudget { get; private set; }

    /// <summary>
    /// What parts can stand on: the surfaces that take stickers, then the rest of the same meshes. It is always the version that
    /// races, so that a stored triangle means the same everywhere.
    /// </summary>
    public IReadOnlyList<CarDecalSurface?> AnchorSurfaces => anchors is { Count: > 0 } ? anchors : anchors = FindAnchors();

    public uint Signature => FabricationState.SurfaceSignature(AnchorSurfaces);

    /// <summary>A car's parts, if it ever had any.</summary>
    public static CarFabricationRuntime? Find(Node car) => car.OrNull()?.FindInChildren<CarFabricationRuntime>();

    /// <summary>Null for a car to which nothing can be fixed.</summary>
    public static CarFabricationRuntime? Ensure(Node? car) =>
        car.OrNull()?.FindInChildren<CarDecalSurfaces>() is { HasAnyValidSurface: true } surfaces
            ? surfaces.Node.GetOrAdd<CarFabricationRuntime>()
            : null;

    /// <summary>Parts that were made for another body, or a text that cannot be read, leave the car without any.</summary>
    public void Apply(string? text, Resident? resident)
    {
        worn = text ?? "";
        bool isSound = State.TryDecode(text);
        if (!isSound || (State.Count > 0 && State.Signature != Signature)) State.Clear();
        State.Signature = Signature;
        body = resident is { IsWarm: true } ? resident : null;
        Rebuild();
    }

    public void AttachBody(Resident? resident)
    {
        Resident? warm = resident is { IsWarm: true } ? resident : null;
        if (warm == body) return;
        body = warm;
        Rebuild();
    }

    public void Rebuild()
    {
        BindLights();
        paintColor ??= FindPaint();
        foreach (Group group in groups) group.Clear();
        Array.Clear(shown);
        shapes = new BodySculptShape[AnchorSurfaces.Count];
        (OverBudget, CompiledTriangles) = (false, 0);
        int complexity = 0;
        for (int i = 0; i < State.Count; i++)
        {
            if (FabricationCatalog.Instance?.Get(State[i].Part) is { } part) Build(i, part, ref complexity);
        }
        foreach (Group group in groups) group.Upload();
        ApplySignals();
    }

    /// <summary>While the body is pulled about, its parts would lag behind.</summary>
    public void SetHidden(bool value)
    {
        hidden = value;
        foreach (Group group in groups) group.SetHidden(hidden);
    }

    /// <summary>For parts in the body's own colour.</summary>
    public void SetPaint(Color colour)
    {
        paintColor = colour;
        PushProperties();
    }

    public bool TryGetObject(int index, out Vector3 position, out Vector3 normal, out float radius)
    {
        bool isThere = index >= 0 && index < State.Count && shown[index].IsThere;
        (position, normal, radius) = isThere ? (shown[index].Position, shown[index].Normal, shown[index].Radius) : (Vector3.Zero, Vector3.Up, 0);
        return isThere;
    }

    protected override void OnCreate()
    {
        if (worn.Length > 0 && State.Count == 0) Apply(worn, BodySculptApplicator.Find(Node));
    }

    protected override void OnDestroy()
    {
        lights.OrNull()?.SignalsChanged -= ApplySignals;
        foreach (Group group in groups) group.Dispose();
    }

    void Build(int index, FabricationPartDefinition part, ref int complexity)
    {
        FabricationObject placed = State[index];
        if (complexity + part.Complexity > FabricationState.MaxComplexity)
        {
            OverBudget = true;
            return;
        }
        // Another player's car may come with parts that no workshop makes, as large as a house.
        placed.Shape = Vector4.Clamp(placed.Shape, part.MinShape, part.MaxShape);
        placed.Lift = Math.Clamp(placed.Lift, 0, FabricationEditing.MostLift);
        if (!TryFrame(placed, out Vector3 place, out Quaternion turn, out float unit)) return;
        FabricationArt.Shape(Scratch, part, placed.Shape);
        if (CompiledTriangles + Scratch.TriangleCount > FabricationState.MaxTriangles)
        {
            OverBudget = true;
            return;
        }
        Node surface = AnchorSurfaces[placed.Surface]!.Transform;
        if (GroupOn(surface) is not { } group) return;

        float scale = part.IsAuthored ? Maths.Clamp(placed.Scale, part.MinScale, part.MaxScale) : 1;
        FabricationArt.Append(group.Builder, Scratch, placed, place, turn, unit * scale);
        if (placed.Light != FabricationLightChannel.Off && part.IsLamp) AddFlares(group, part, placed, place, turn, unit * scale);
        shown[index] = new Shown
        {
            IsThere = true,
            Position = surface.PointToWorld(place),
            Normal = surface.DirectionToWorld(Vector3.Transform(Vector3.Forward, turn)),
            Radius = RadiusOf(part, placed) * scale * Math.Abs(Node.Scale.X),
        };
        complexity += part.Complexity;
        CompiledTriangles += Scratch.TriangleCount;
    }

    static float RadiusOf(FabricationPartDefinition part, in FabricationObject placed) => part.IsAuthored
        ? Math.Max(.02f, part.Vertices.Select(static vertex => vertex.Length()).DefaultIfEmpty().Max())
        : placed.Shape.AsVector3().Largest * .5f;

    /// <summary>Where a part stands, in its surface's space: z along the normal, y to the car's front.</summary>
    bool TryFrame(in FabricationObject placed, out Vector3 place, out Quaternion turn, out float unit)
    {
        (place, turn, unit) = (default, Quaternion.Identity, 1);
        if (AnchorSurfaces.ElementAtOrDefault(placed.Surface) is not { IsValid: true, Data: { } data } surface) return false;
        if (placed.Triangle < 0 || placed.Triangle >= data.Triangles.Length / 3) return false;

        Vector2 bary = Vector2.Clamp(placed.Bary, Vector2.Zero, Vector2.One);
        bary /= Math.Max(bary.X + bary.Y, 1);
        var weights = new Vector3(bary, 1 - bary.X - bary.Y);
        BodySculptShape shape = ShapeOf(placed.Surface, surface);
        int triangle = placed.Triangle;
        Vector3 Corner(int corner) => shape.Apply(data.Vertices[VertexAt(corner)], VertexAt(corner));
        int VertexAt(int corner) => data.Triangles[3 * triangle + corner];
        Vector3 a = Corner(0), b = Corner(1), c = Corner(2), face = Vector3.Cross(b - a, c - a), normal = face;
        if (!shape.Deforming)
        {
            Vector3 smooth = data.Normals[VertexAt(0)] * weights.X + data.Normals[VertexAt(1)] * weights.Y + data.Normals[VertexAt(2)] * weights.Z;
            if (smooth.LengthSquared() >= 1e-10f) normal = smooth;
        }
        if (normal.LengthSquared() < 1e-12f) return false;
        normal = Vector3.Normalize(normal);

        Node node = surface.Transform;
        float scale = Math.Abs(node.Scale.X);
        if (scale > 1e-6f) unit = Math.Abs(Node.Scale.X) / scale;
        place = a * weights.X + b * weights.Y + c * weights.Z + normal * (placed.Lift * unit);
        Vector3 ahead = node.DirectionToLocal(Node.Forward).ProjectOnPlane(normal);
        if (ahead.LengthSquared() < 1e-4f) ahead = node.DirectionToLocal(Node.Up).ProjectOnPlane(normal);
        turn = Turn.Look(normal, ahead) * Turn.AboutForward(placed.Yaw) * Turn.AboutRight(placed.Tilt) * Turn.AboutUp(placed.Roll);
        return true;
    }

    BodySculptShape ShapeOf(int index, CarDecalSurface surface)
    {
        if (shapes[index] is { } known) return known;
        shapes[index] = new BodySculptShape();
        shapes[index].Prepare(body, surface.BodyPart, CarDetailLevel.Race);
        return shapes[index];
    }

    List<CarDecalSurface?> FindAnchors()
    {
        CarDecalSurface[] skin = [.. Node.Get<CarDecalSurfaces>()?.Surfaces ?? []];
        List<CarDecalSurface?> found = [.. skin.Select(static surface => surface == null ? null : On(surface, surface.Label, surface.Submesh))];
        foreach (CarDecalSurface first in skin.Where(static surface => surface is { IsValid: true }).DistinctBy(static surface => surface.Holder))
        {
            for (int submesh = 0; submesh < first.Holder.Materials.Length; submesh++)
            {
                bool isCovered = Array.Exists(skin, surface => surface?.Holder == first.Holder && surface.Submesh == submesh);
                bool isRibbon = first.Holder.Materials[submesh]?.Name == "Gaps";
                if (!isCovered && !isRibbon) found.Add(On(first, $"{first.Label} trim {submesh}", submesh));
            }
        }
        return found;
    }

    static CarDecalSurface On(CarDecalSurface surface, string label, int submesh) =>
        new() { Label = label, Holder = surface.Holder, Submesh = submesh, BodyPart = surface.BodyPart };

    Color FindPaint() => CarVisualCustomizationApplicator.FindPaint(Node) ?? new Color(.75f, .75f, .75f);

    Group? GroupOn(Node surface)
    {
        if (groups.Find(group => group.Target == surface) is { } known) return known;
        if (groups.Count >= MaxGroups) return null;
        groups.Add(new Group(surface));
        groups[^1].SetHidden(hidden);
        return groups[^1];
    }
}
