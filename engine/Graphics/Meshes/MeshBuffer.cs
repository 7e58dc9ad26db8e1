namespace Vantor.Engine;

/// <summary>The bytes of one vertex stream or of the indices, and the range that the graphics card has not seen yet.</summary>
internal sealed class MeshBuffer
{
    [Stored] byte[] bytes = [];
    [Stored] int length;

    int staleFrom, staleTo = int.MaxValue;

    public ReadOnlySpan<byte> Bytes => bytes.AsSpan(0, length);
    public ReadOnlySpan<byte> Capacity => bytes;

    /// <summary>Keeps the content. A buffer that grows again and again soon stops allocating.</summary>
    public void Resize(int newLength)
    {
        if (newLength > bytes.Length) Array.Resize(ref bytes, Math.Max(newLength, bytes.Length * 2));
        length = newLength;
    }

    public Span<byte> Edit(int start, int count)
    {
        Span<byte> range = bytes.AsSpan(0, length).Slice(start, count);
        (staleFrom, staleTo) = (Math.Min(staleFrom, start), Math.Max(staleTo, start + count));
        return range;
    }

    public (int Start, int Count) TakeStaleRange()
    {
        (int start, int end) = (staleFrom, Math.Min(staleTo, length));
        (staleFrom, staleTo) = (int.MaxValue, 0);
        return end > start ? (start, end - start) : (0, 0);
    }
}
