using Vantor.Car.Look;

namespace Vantor.Car.Decals;

/// <summary>
/// The stickers of one car, the lowest first, each drawn as a patch of its skin. A placement belongs to the renderer once it is
/// added: change it, then ask for <see cref="Rebuild"/>.
/// </summary>
public sealed partial class CarDecalRenderer : Component
{
    /// <summary>More than anyone places; it keeps what a file or a peer brings along from holding up the game.</summary>
    public const int MostStickers = 64;

    const string PatchName = "Decal";

    /// <summary>How far patches stand off the skin, as a share of the surface's size. The shader draws them in front in any case.</summary>
    [Authored] public float NormalOffset;
    [Authored] public float AlphaCutoff = 0.5f;

    /// <summary>Kept with the car, so that a copy of a dressed car can make its own patches.</summary>
    [Authored] List<DecalPlacement> placements = [];

    readonly List<Instance> _instances = [];
    CarDecalSurfaces _surfaces;
    bool _patchesHidden;

    sealed class Instance
    {
        public Node Node;
        public MeshRenderer Renderer;
        public Material? Material;
        public Mesh Mesh;
        public Texture TextTexture;
        public string TextKey;
    }

    public IReadOnlyList<DecalPlacement> Placements => placements;
    public int Count => _instances.Count;
    public int SurfaceCount => _surfaces.OrNull()?.Surfaces.Count ?? 0;

    /// <summary>The car's renderer, made if need be; null for a car to which nothing sticks.</summary>
    public static CarDecalRenderer? Ensure(Node? car)
    {
        if (CarDecalSurfaces.Of(car) is not { } surfaces) return null;
        var renderer = surfaces.Node.GetOrAdd<CarDecalRenderer>();
        renderer.Initialize(surfaces);
        return renderer;
    }

    public static CarDecalRenderer? Find(Node? car) => car.OrNull()?.FindInChildren<CarDecalRenderer>();

    public void Initialize(CarDecalSurfaces carSurfaces) => _surfaces = carSurfaces;

    public DecalPlacement? PlacementAt(int index) => index >= 0 && index < Count ? placements[index] : null;

    /// <summary>Puts a sticker on top. Answers its place, or -1 if there is none for it on the car.</summary>
    public int Add(DecalPlacement placement)
    {
        if (!TryAdd(placement)) return -1;
        FlushBody();
        return Count - 1;
    }

    /// <summary>Brings a sticker's patch in line with its placement. If that fails, the old one stays.</summary>
    public void Rebuild(int index)
    {
        if (PlacementAt(index) is { } placement) BuildInstance(placement, _instances[index], index);
    }

    public void RemoveAt(int index)
    {
        if (PlacementAt(index) == null) return;
        _bodyBindingStale = true;
        DestroyInstance(_instances[index]);
        placements.RemoveAt(index);
        _instances.RemoveAt(index);
        for (int layer = index; layer < Count; layer++) _instances[layer].Material?.Queue = QueueOf(placements[layer], layer);
        FlushBody();
    }

    public void Clear()
    {
        _bodyBindingStale = true;
        foreach (var instance in _instances) DestroyInstance(instance);
        _instances.Clear();
        placements.Clear();
    }

    /// <summary>Replaces all stickers by copies of these. Those that find no place on this car are left out.</summary>
    public void SetPlacements(IEnumerable<DecalPlacement> wanted)
    {
        DecalPlacement[] copies = [.. wanted?.Where(placement => placement != null).Take(MostStickers).Select(placement => placement.Copy()) ?? []];
        Clear();
        _placedVersion = BodyVersion;
        foreach (var copy in copies)
        {
            if (copy.HasDirection) copy.Barycentric = Vector3.Zero;
            TryAdd(copy);
        }
        FlushBody();
    }

    /// <summary>While the body is being pulled about, its patches would lag behind.</summary>
    public void SetPatchesHidden(bool hidden)
    {
        _patchesHidden = hidden;
        foreach (var instance in _instances) instance.Renderer?.Enabled = !hidden;
        foreach (var hole in _holes) hole.Renderer.Enabled = !hidden;
    }

    protected override void OnCreate()
    {
        _surfaces ??= Node.Get<CarDecalSurfaces>()!;
        if (Count == 0) RestoreOnCopy();
    }

    protected override void OnDestroy()
    {
        Clear();
        ClearExhaustHoles();
        _bodyBinding?.Dispose();
        _template?.Destroy();
    }

    /// <summary>A copy of a dressed car arrives with the other's patches, which may go at any time.</summary>
    void RestoreOnCopy()
    {
        if (_surfaces == null) return;
        foreach (var surface in _surfaces.Surfaces)
        {
            foreach (Node child in surface?.Transform?.Children.ToArray() ?? [])
            {
                if (child.Name is PatchName or HoleName) child.DestroyNow();
            }
        }
        if (placements.Count > 0) SetPlacements([.. placements]);
    }

    bool TryAdd(DecalPlacement placement)
    {
        var instance = new Instance();
        if (Count >= MostStickers || !BuildInstance(placement, instance, Count))
        {
            DestroyInstance(instance);
            return false;
        }
        placements.Add(placement);
        _instances.Add(instance);
        return _bodyBindingStale = true;
    }

    bool BuildInstance(DecalPlacement placement, Instance instance, int layer)
    {
        if (!ResolveAnchor(placement) || GetSurface(placement.SurfaceIndex) is not { } surface) return false;
        ApplyPortableSize(placement);
        float offset = NormalOffset * SurfaceSize(placement.SurfaceIndex);
        var shape = ShapeFor(placement.SurfaceIndex);
        if (surface.Generate(placement, offset, BodyBindingsFor(surface), BodyInfluences, instance.Mesh, shape) is not { } mesh) return false;
        instance.Mesh = mesh;
        if (instance.Node == null) CreatePatch(instance, surface);
        else if (instance.Node.Parent != surface.Transform) instance.Node.SetParent(surface.Transform);
        instance.Material?.Queue = QueueOf(placement, layer);
        instance.Renderer.Enabled = !_patchesHidden;
        ApplyMaterial(placement, instance);
        return true;
    }

    void CreatePatch(Instance instance, CarDecalSurface surface)
    {
        instance.Node = new Node(PatchName, surface.Transform) { Layer = surface.Transform.Layer };
        instance.Material = CreateMaterial();
        instance.Renderer = AddPatchRenderer(instance.Node, surface, instance.Mesh, instance.Material);
    }

    /// <summary>Lit as the skin is, and gone from the version for far away.</summary>
    static MeshRenderer AddPatchRenderer(Node node, CarDecalSurface surface, Mesh mesh, Material? material)
    {
        var renderer = node.Add(new MeshRenderer { Mesh = mesh, Material = material, LightLayers = surface.Holder.LightLayers });
        renderer.Block.Merge(surface.Holder.Block);
        node.FindInParents<CarDetail>()?.Add(renderer, [mesh, mesh, mesh, null]);
        return renderer;
    }

    static void DestroyInstance(Instance instance)
    {
        instance.Node?.Active = false;
        instance.Node?.Destroy();
        instance.TextTexture?.Destroy();
        instance.Material?.Destroy();
        instance.Mesh?.Destroy();
    }
}
