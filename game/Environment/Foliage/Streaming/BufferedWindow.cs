namespace Vantor.Environment;

/// <summary>A sector window whose sectors each take one range in each of several buffers.</summary>
public abstract class BufferedWindow : SectorWindow
{
    readonly WindowBuffer[] buffers;
    readonly BufferSize[] needs;

    /// <summary>Sector s holds entry s x the number of buffers + i in buffer i.</summary>
    WindowBuffer.Range[] ranges = [];

    protected BufferedWindow(IEnumerable<WindowBuffer> made, Vector4 fadeRange)
    {
        buffers = [.. made];
        needs = new BufferSize[buffers.Length];
        foreach (var buffer in buffers) buffer.Renderer.Block.Set(FoliageDrawer.FadeRangeId, fadeRange);
        Reach = fadeRange.W;
    }

    public IReadOnlyList<WindowBuffer> WindowBuffers => buffers;
    public int LiveVertices => buffers.Sum(buffer => buffer.LiveVertices);
    public long UploadBytes => buffers.Sum(buffer => buffer.UploadBytes);
    public long BufferBytes => buffers.Sum(buffer => buffer.BufferBytes);
    public int DrawCalls => buffers.Sum(buffer => buffer.Drawing ? buffer.Regions : 0);

    protected override float Reach { get; }

    public override void Dispose() => Array.ForEach(buffers, buffer => buffer.Dispose());

    /// <summary>What a sector needs in each buffer.</summary>
    protected abstract void Measure(int sector, BufferSize[] into);

    /// <summary>Writes those of a sector's plants that belong into one buffer.</summary>
    protected abstract void Fill(int sector, int bufferIndex, WindowBuffer buffer, in WindowBuffer.Range range);

    protected override bool Write(int sector)
    {
        Measure(sector, needs);
        var taken = ranges.AsSpan(sector * buffers.Length, buffers.Length);
        for (int i = 0; i < buffers.Length; i++)
        {
            if (buffers[i].TryTake(needs[i], out taken[i])) continue;

            // Counted before the unloading: the buffer must hold what it has now and this sector too.
            var total = new BufferSize(buffers[i].LiveVertices, buffers[i].UsedA, buffers[i].UsedB) + needs[i];
            Erase(sector);
            UnloadAll();
            if (buffers[i].GrowTo(total)) Regrows++;
            else Repacks++;
            return false;
        }
        for (int i = 0; i < buffers.Length; i++)
            if (taken[i].vCount > 0) Fill(sector, i, buffers[i], taken[i]);
        return true;
    }

    protected override void Erase(int sector)
    {
        var taken = ranges.AsSpan(sector * buffers.Length, buffers.Length);
        for (int i = 0; i < buffers.Length; i++) buffers[i].Release(taken[i]);
        taken.Clear();
    }

    protected override void Apply()
    {
        foreach (var buffer in buffers) buffer.Apply();
    }

    protected override void OnSectorCount(int count)
    {
        ranges = new WindowBuffer.Range[count * buffers.Length];
        foreach (var buffer in buffers) buffer.ReserveBatches(count);
    }
}
