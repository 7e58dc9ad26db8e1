using System.Runtime.CompilerServices;
using System.Text;
using Vantor.BodySculpt;
using Vantor.Car.Look;

namespace Vantor.Car.Decals;

/// <summary>Opens a car's body where its exhaust pipes leave it. Cars of one model with one exhaust share their openings.</summary>
public static class ExhaustExitHoles
{
    public const string MaterialResourcePath = "Materials/ExhaustBodyCutout";

    // By the body's mesh, which is another one whenever a model is read again: the old openings go with it.
    static readonly ConditionalWeakTable<Mesh, Dictionary<string, Patch[]>> StockCache = [];
    static readonly MeshBuilder Combined = new();
    static bool materialMissingReported;

    /// <summary>All openings in one surface, as one mesh in that surface's space.</summary>
    /// <param name="Owned">Whether it was made for this car alone, and goes with it.</param>
    public readonly record struct Patch(int SurfaceIndex, Mesh Mesh, bool Owned);

    /// <summary>For a car that has been given an exhaust or another shape.</summary>
    public static void Refresh(Node? car)
    {
        if (car == null || CarDecalSurfaces.Of(car) is not { } surfaces) return;
        var pipes = CollectPipes(car);
        Resident? body = BodySculptApplicator.Find(car) is { IsWarm: true, State.IsStock: false } shaped ? shaped : null;
        PlaceExhaust(car, surfaces, pipes, body);

        IReadOnlyList<Patch> patches = [];
        Material? material = pipes.Count > 0 ? ResolveMaterial() : null;
        if (material != null && body != null) patches = Build(surfaces, pipes, body);
        else if (material != null)
        {
            string key = StockKey(car, surfaces, pipes);
            var known = StockCache.GetOrCreateValue(surfaces.Surfaces.First(surface => surface?.SharedMesh != null).SharedMesh!);
            if (!known.TryGetValue(key, out var openings)) known[key] = openings = [.. Build(surfaces, pipes, null)];
            patches = openings;
        }

        if (patches.Count == 0)
        {
            CarDecalRenderer.Find(car)?.ClearExhaustHoles();
            return;
        }
        var renderer = CarDecalRenderer.Ensure(car)!;
        renderer.SetExhaustHoles(patches, material);
        renderer.AttachBody(BodySculptApplicator.Find(car));
        renderer.FlushBody();
    }

    internal static void DestroyObject(Entity thing) => thing.OrNull()?.Destroy();

    /// <summary>Moves the exhaust out of the way of a sculpted bumper.</summary>
    static void PlaceExhaust(Node car, CarDecalSurfaces surfaces, List<MeshRenderer> pipes, Resident? body)
    {
        if (car.FindInChildren<ExhaustMount>() is not { } mount) return;
        mount.SetSculptShift(Vector3.Zero);
        if (body == null || pipes.Count == 0) return;
        Vector3 exit = mount.ResolveAnchor().DirectionToWorld(Vector3.Back);
        mount.SetSculptShift(ExhaustExitFinder.MeasureSculptShift(surfaces, pipes, body, exit));
    }

    static List<MeshRenderer> CollectPipes(Node car)
    {
        List<MeshRenderer> pipes = [];
        if (car.FindInChildren<ExhaustMount>()?.ResolveAnchor() is not { } anchor) return pipes;
        foreach (Node art in anchor.Children)
        {
            if (art.Name == ExhaustVisualApplicator.InstanceName && art.Active)
                pipes.AddRange(art.FindAllInChildren<MeshRenderer>().Where(pipe => pipe.Node.Name == ExhaustTipSet.MufflerName));
        }
        return pipes;
    }

    static Material? ResolveMaterial()
    {
        var material = Assets.Load<Material>(MaterialResourcePath);
        if (material == null && !materialMissingReported)
        {
            Log.Warning($"[Exhausts] Missing exit-hole material at {MaterialResourcePath} - exhausts will draw without their bumper holes.");
            materialMissingReported = true;
        }
        return material;
    }

    /// <summary>Names the meshes of the body and of the pipes, and where each pipe sits, to a tenth of a millimetre.</summary>
    static string StockKey(Node car, CarDecalSurfaces surfaces, List<MeshRenderer> pipes)
    {
        const float grid = 10000;
        var key = new StringBuilder(128);
        Node? reference = null;
        foreach (var surface in surfaces.Surfaces)
        {
            if (surface?.SharedMesh is not { } mesh) continue;
            reference ??= surface.Transform;
            key.Append($"{mesh.Id}:{surface.Submesh}:{surface.BodyPart};");
        }
        Matrix4x4.Invert(PlaceIn(car, reference!), out Matrix4x4 bodyInverse);
        foreach (var pipe in pipes)
        {
            key.Append($"|{CarDetail.MeshOf(pipe, CarDetailLevel.Race)?.Id}");
            Matrix4x4 place = PlaceIn(car, pipe.Node) * bodyInverse;
            for (int row = 0; row < 4; row++)
                for (int column = 0; column < 3; column++) key.Append($",{Maths.RoundToInt(place[row, column] * grid)}");
        }
        return key.ToString();
    }

    // By way of the world it would be rounded anew wherever the car stands.
    static Matrix4x4 PlaceIn(Node car, Node part) => part == car ? Matrix4x4.Identity : part.LocalToParent * PlaceIn(car, part.Parent!);

    static List<Patch> Build(CarDecalSurfaces surfaces, List<MeshRenderer> pipes, Resident? body)
    {
        List<ExhaustExitFinder.Hole> holes = [];
        ExhaustExitFinder.Find(surfaces, pipes, body, holes);
        List<Patch> patches = [];
        foreach (var cut in holes.GroupBy(hole => hole.SurfaceIndex))
        {
            Combined.Clear();
            CarDecalSurface surface = surfaces.Surfaces[cut.Key];
            var bindings = surface.BindingsTo(body);
            var shape = GeodesicDecalGenerator.ShapeOf(surface, body);
            foreach (var hole in cut) AddHole(surface.Data, hole, bindings, body?.Rig.influences ?? InfluenceCount.Two, shape);
            if (Combined.VertexCount > 0) patches.Add(new Patch(cut.Key, Combined.ToMesh("ExhaustExitHoles"), Owned: body != null));
        }
        return patches;
    }

    /// <summary>The patch is centred on its anchor, so it is made large enough for an ellipse that is not.</summary>
    static void AddHole(
        GeodesicDecalGenerator.SurfaceData? surface, in ExhaustExitFinder.Hole hole, PackedPartBindings? bindings, InfluenceCount influences,
        GeodesicDecalGenerator.ShapedSurface? shape)
    {
        Vector2 size = new(hole.Width, hole.Height), offset = new(hole.OffsetU, hole.OffsetV), grown = size + 2 * Vector2.Abs(offset);
        var request = new GeodesicDecalGenerator.DecalRequest
        {
            TriangleIndex = hole.TriangleIndex,
            Barycentric = hole.Barycentric,
            RotationDegrees = hole.RotationDegrees,
            Width = grown.X,
            Height = grown.Y,
            BodyBindings = bindings,
            BodyInfluences = influences,
            Shape = shape,
        };
        if (GeodesicDecalGenerator.Generate(surface, request) is not { } mesh) return;
        int first = Combined.VertexCount;
        Combined.Positions.AddRange(mesh.ReadPositions());
        Combined.Normals.AddRange(mesh.ReadNormals());
        foreach (Vector4 uv in mesh.Read(VertexChannel.Uv0))
            Combined.Uvs().Add(new Vector4(((new Vector2(uv.X, uv.Y) - new Vector2(.5f)) * grown - offset) / size + new Vector2(.5f), 0, 0));
        for (int set = 1; set < 8; set++) Combined.Uvs(set).AddRange(mesh.Read(VertexChannel.Uv0 + (byte)set));
        Combined.Indices().AddRange(mesh.ReadIndices(0).Select(corner => first + corner));
        mesh.DestroyNow();
    }
}
