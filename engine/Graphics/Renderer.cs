namespace Vantor.Engine;

/// <summary>A component that cameras draw, with one material for each sub-mesh.</summary>
public abstract class Renderer : Component
{
    static readonly List<Renderer> running = [];

    [Authored] Material?[] materials = [];
    [Authored] int sortingOrder;
    [Authored] uint lightLayers = 1;

    PropertyBlock? block;
    PropertyBlock?[] slotBlocks = [];
    int placeInRunning;

    /// <summary>A slot without a material is not drawn. The array is the renderer's own: writing to it takes effect.</summary>
    public Material?[] Materials { get => materials; set => materials = value; }

    /// <summary>The first slot.</summary>
    public Material? Material
    {
        get => materials is [var first, ..] ? first : null;
        set
        {
            if (materials.Length == 0) materials = [value];
            else materials[0] = value;
        }
    }

    /// <summary>A second off switch, for culling, that leaves <see cref="Component.Enabled"/> to the owner.</summary>
    public bool ForcedOff { get; set; }

    /// <summary>Among the opaque and among the transparent, lower orders draw first, before queues count.</summary>
    public int SortingOrder { get => sortingOrder; set => sortingOrder = value; }

    /// <summary>Which lights may reach it; shaders read it as uLightLayers.</summary>
    public uint LightLayers { get => lightLayers; set => lightLayers = value; }

    /// <summary>Values over those of all its materials. Write to it directly.</summary>
    public PropertyBlock Block => block ??= new PropertyBlock();

    public abstract Bounds WorldBounds { get; }

    /// <summary>Whether a camera drew it in this frame or the last.</summary>
    public bool IsVisible => Time.FrameCount - DrawnInFrame <= 1;

    internal static List<Renderer> Running => running;
    internal int DrawnInFrame { get; set; } = -2;

    /// <summary>Values over <see cref="Block"/> for one material slot.</summary>
    public PropertyBlock SlotBlock(int slot)
    {
        if (slot >= slotBlocks.Length) Array.Resize(ref slotBlocks, slot + 1);
        return slotBlocks[slot] ??= new PropertyBlock();
    }

    /// <summary>The slot's material as a copy that only this renderer uses, made on the first call.</summary>
    public Material? OwnMaterial(int slot = 0)
    {
        if (materials[slot] is { } material && material.Owner != this) (materials[slot] = material.Copy()).Owner = this;
        return materials[slot];
    }

    /// <summary>Called for each camera that sees the bounds: hand what is to be drawn to <see cref="SubmitMesh"/>.</summary>
    protected internal abstract void Submit(DrawList list);

    /// <summary>Called under the cover of a scene that is about to be played: take the memory that it will need.</summary>
    protected internal virtual void Prepare()
    {
    }

    protected void SubmitMesh(DrawList list, Mesh mesh, in Matrix4x4 toWorld)
    {
        var item = new DrawItem(mesh, null!, toWorld) { Block = block, SortingOrder = sortingOrder, LightLayers = lightLayers };
        Bounds bounds = WorldBounds;
        for (int i = 0; i < materials.Length && i < mesh.SubMeshes.Length; i++)
        {
            if (materials[i] is not { } material) continue;
            list.Add(item with { Material = material, SubMesh = i, SlotBlock = i < slotBlocks.Length ? slotBlocks[i] : null }, bounds);
        }
    }

    protected override void OnEnable()
    {
        placeInRunning = running.Count;
        running.Add(this);
    }

    protected override void OnDisable()
    {
        (running[placeInRunning] = running[^1]).placeInRunning = placeInRunning;
        running.RemoveAt(running.Count - 1);
    }
}
