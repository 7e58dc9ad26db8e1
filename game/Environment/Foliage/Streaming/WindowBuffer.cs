namespace Vantor.Environment;

/// <summary>
/// One large mesh that sectors are written into and blanked out of piecewise. Its indices lie in one or two regions, A and B,
/// with a material each; slots that nobody holds are 0 and draw nothing.
/// </summary>
public sealed class WindowBuffer : IDisposable
{
    public const int MostNarrowVertices = 65536;

    const int LeastScratch = 4096, LeastGrownRegion = 1024;

    /// <summary>What one sector holds. Index slots count from the start of their region.</summary>
    public record struct Range(int vStart, int vCount, int aStart, int aCount, int bStart, int bCount);

    readonly TreeWindow.RangeAllocator vertices = new(), a = new(), b = new();
    readonly Mesh mesh;
    readonly VertexLayout layout;
    int[] intScratch;
    bool topsDirty, warned;

    public WindowBuffer(Node parent, string name, VertexLayout layout, Material[] materials, BufferSize capacity, int scratchIndices = 0)
    {
        (this.layout, Regions) = (layout, materials.Length < 2 ? 1 : 2);
        intScratch = new int[Maths.NextPowerOfTwo(Math.Max(LeastScratch, scratchIndices))];
        mesh = new Mesh { Name = name, Bounds = Mesh.NeverCulled };
        Renderer = new Node(name, parent).Add(new MeshRenderer { Mesh = mesh, Materials = materials, Enabled = false });
        Allocate(Regions == 2 ? capacity : capacity with { b = 0 });
    }

    public MeshRenderer Renderer { get; }
    public string Name => mesh.Name;
    public int Regions { get; }
    public int Batches { get; private set; }
    public int LiveVertices => vertices.Used;
    public int PeakVertices { get; private set; }
    public long UploadBytes { get; private set; }

    /// <summary>Its capacity was measured for the level, so that growing is worth a warning.</summary>
    public bool Measured { get; set; }

    public int VertexCapacity => vertices.Capacity;
    public int UsedA => a.Used;
    public int UsedB => b.Used;
    public int TopA => a.Top;
    public int TopB => b.Top;
    public long BufferBytes => new BufferSize(vertices.Capacity, a.Capacity, b.Capacity).Bytes(layout.Stride());
    public bool Drawing => Renderer.Enabled;

    public void ReserveBatches(int batches)
    {
        vertices.ReserveBlocks(batches + 1);
        a.ReserveBlocks(batches + 1);
        b.ReserveBlocks(batches + 1);
    }

    /// <summary>Takes all that is asked for, or nothing. A need without vertices always succeeds and takes nothing.</summary>
    public bool TryTake(BufferSize need, out Range range)
    {
        range = default;
        if (need.vertices == 0) return true;
        if (!vertices.TryAllocate(need.vertices, out int vStart)) return false;

        int aStart = 0, bStart = 0;
        bool tookA = need.a < 1 || a.TryAllocate(need.a, out aStart);
        if (!tookA || (need.b >= 1 && !b.TryAllocate(need.b, out bStart)))
        {
            vertices.Free(vStart, need.vertices);
            if (tookA) a.Free(aStart, need.a);
            return false;
        }
        range = new Range(vStart, need.vertices, aStart, need.a, bStart, need.b);
        (Batches, PeakVertices, topsDirty) = (Batches + 1, Math.Max(PeakVertices, LiveVertices), true);
        return true;
    }

    /// <summary>The range's vertices, to be written in place; only they are uploaded.</summary>
    public Span<T> WriteVertices<T>(in Range range) where T : unmanaged
    {
        UploadBytes += range.vCount * layout.Stride();
        return mesh.EditVertices<T>(range.vStart, range.vCount);
    }

    /// <summary>Scratch to fill with vertex slots before <see cref="WriteIndices"/>.</summary>
    public int[] Indices(int count) => count <= intScratch.Length ? intScratch : intScratch = new int[Maths.NextPowerOfTwo(count)];

    public void WriteIndices(int region, in Range range)
    {
        var (start, count) = region == 0 ? (range.aStart, range.aCount) : (a.Capacity + range.bStart, range.bCount);
        if (count < 1) return;
        UploadBytes += count * (int)mesh.IndexFormat;
        if (mesh.IndexFormat == IndexFormat.Bits32)
        {
            intScratch.AsSpan(0, count).CopyTo(mesh.EditIndices<int>(start, count));
            return;
        }
        var narrow = mesh.EditIndices<ushort>(start, count);
        for (int i = 0; i < count; i++) narrow[i] = (ushort)intScratch[i];
    }

    public void Release(in Range range)
    {
        if (range.vCount == 0) return;
        Array.Clear(Indices(Math.Max(range.aCount, range.bCount)));
        WriteIndices(0, range);
        WriteIndices(1, range);
        vertices.Free(range.vStart, range.vCount);
        a.Free(range.aStart, range.aCount);
        b.Free(range.bStart, range.bCount);
        (Batches, topsDirty) = (Batches - 1, true);
    }

    /// <summary>Drops all batches and makes room for the totals. False when there was room all along, only in pieces.</summary>
    public bool GrowTo(BufferSize total)
    {
        var capacity = new BufferSize(vertices.Capacity, a.Capacity, b.Capacity);
        if (BufferSize.Max(capacity, total) == capacity)
        {
            Allocate(capacity);
            return false;
        }
        if (Measured && !warned)
            Log.Warning($"[Foliage] {Name} grew: needed {total.vertices}/{total.a}/{total.b}, "
                + $"capacity {capacity.vertices}/{capacity.a}/{capacity.b}");
        warned |= Measured;
        Allocate(new BufferSize(Grown(capacity.vertices, total.vertices, 1), Grown(capacity.a, total.a), Grown(capacity.b, total.b)));
        return true;
    }

    /// <summary>The range ends a region of which more than a share is free, and would fit lower down.</summary>
    public bool IsTopOfLooseRegion(in Range range, float share)
    {
        static bool Ends(TreeWindow.RangeAllocator region, int start, int count, float share) =>
            count > 0 && start + count == region.Top && region.FreeBelowTop > share * region.Top;

        return (Ends(b, range.bStart, range.bCount, share) || Ends(a, range.aStart, range.aCount, share))
            && vertices.LargestFree >= range.vCount && a.LargestFree >= range.aCount && b.LargestFree >= range.bCount;
    }

    public void Apply()
    {
        if (topsDirty) WriteTops();
        Renderer.Enabled = Batches > 0;
    }

    public void Dispose()
    {
        mesh.Destroy();
        Renderer.Node.Destroy();
    }

    static int Grown(int capacity, int total, int least = LeastGrownRegion)
    {
        while (capacity < total * 5L / 4) capacity = Math.Max(2 * capacity, least);
        return capacity;
    }

    void Allocate(BufferSize capacity)
    {
        vertices.Reset(capacity.vertices);
        a.Reset(capacity.a);
        b.Reset(capacity.b);
        mesh.AllocateVertices(layout, capacity.vertices);
        mesh.AllocateIndices(capacity.vertices > MostNarrowVertices ? IndexFormat.Bits32 : IndexFormat.Bits16, capacity.a + capacity.b);
        Batches = 0;
        WriteTops();
    }

    void WriteTops()
    {
        mesh.SetSubMeshes(((ReadOnlySpan<SubMesh>)[new(0, a.Top), new(a.Capacity, b.Top)])[..Regions]);
        topsDirty = false;
    }
}
