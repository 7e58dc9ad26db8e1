using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>One sub-mesh with one material at one pose.</summary>
public record struct DrawItem(Mesh Mesh, Material Material, Matrix4x4 ToWorld)
{
    public int SubMesh;
    public PropertyBlock? Block, SlotBlock;
    public int SortingOrder;
    public uint LightLayers = 1;
}

/// <summary>
/// What one camera is about to draw. The opaque come first; within each range sorting order, queue, then distance. Among opaque things
/// that are about as far away, those of one material follow each other, since changing it costs the driver more than many triangles.
/// </summary>
public sealed class DrawList
{
    readonly List<DrawItem> items = [];
    readonly List<Place> order = [];

    readonly record struct Place(ulong Key, int Item) : IComparable<Place>
    {
        public int CompareTo(Place other) => Key != other.Key ? Key.CompareTo(other.Key) : Item.CompareTo(other.Item);
    }

    public Camera Camera { get; private set; } = null!;

    internal int Count => items.Count;

    /// <summary>Adds without culling; the bounds only give its distance.</summary>
    public void Add(in DrawItem item, in Bounds worldBounds)
    {
        if (item.SubMesh >= item.Mesh.SubMeshes.Length || item.Mesh.SubMeshes[item.SubMesh].IndexCount == 0) return;
        int queue = Math.Clamp(item.Material.Queue, 0, short.MaxValue);
        bool transparent = queue > RenderQueue.LastOpaque;
        Vector3 eye = Camera.Node.Position;
        // Positive floats sort like their bits.
        uint distance = transparent
            ? ~BitConverter.SingleToUInt32Bits(Vector3.DistanceSquared(eye, worldBounds.Center))
            : ByMaterial(BitConverter.SingleToUInt32Bits(worldBounds.SqrDistance(eye)), item.Material);
        ulong sorting = (ulong)(Math.Clamp(item.SortingOrder, short.MinValue, short.MaxValue) - short.MinValue);
        order.Add(new Place((transparent ? 1ul << 63 : 0) | sorting << 47 | (ulong)queue << 32 | distance, items.Count));
        items.Add(item);
    }

    // The highest bits are the distance in steps of two; then 6 bits each for shader and material, which may coincide harmlessly.
    static uint ByMaterial(uint sqrDistance, Material material) =>
        sqrDistance & 0xFF000000 | ((uint)material.Shader.Id & 63) << 18 | ((uint)material.Id & 63) << 12 | sqrDistance >> 12 & 0xFFF;

    internal void Begin(Camera camera)
    {
        Camera = camera;
        items.Clear();
        order.Clear();
    }

    /// <summary>Differs when anything that cannot be seen through has moved, come or gone, or another part of the picture is in sight.</summary>
    internal int HashOfSolids()
    {
        var hash = new HashCode();
        hash.Add((Camera.SeenPart, Camera.HiddenPart));
        foreach (ref readonly DrawItem item in CollectionsMarshal.AsSpan(items))
        {
            if (item.Material.Queue > RenderQueue.LastOpaque) continue;
            hash.Add((item.Mesh.Id, item.SubMesh, item.Material.Id));
            Matrix4x4 pose = item.ToWorld;
            hash.AddBytes(MemoryMarshal.AsBytes(new ReadOnlySpan<Matrix4x4>(in pose)));
        }
        return hash.ToHashCode();
    }

    internal void Sort() => order.Sort();

    internal ref readonly DrawItem InOrder(int index) => ref CollectionsMarshal.AsSpan(items)[order[index].Item];
}
