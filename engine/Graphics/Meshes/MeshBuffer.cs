namespace Vantor.Engine;

/// <summary>
/// The bytes of one vertex stream or of the indices, and the range that the graphics card has not seen yet. Large ones from a built file
/// leave memory once the card has them.
/// </summary>
internal sealed class MeshBuffer
{
    [Stored] StoredBytes bytes = new([]);
    [Stored] int length;

    int staleFrom, staleTo = int.MaxValue;
    bool isSpent;

    public int Length => length;
    public int Capacity => bytes.Length;
    public ReadOnlySpan<byte> Bytes => bytes.Read()[..length];

    /// <summary>Keeps the content. A buffer that grows again and again soon stops allocating.</summary>
    public void Resize(int newLength)
    {
        if (newLength > bytes.Length)
        {
            byte[] larger = new byte[Math.Max(newLength, bytes.Length * 2)];
            bytes.Read().CopyTo(larger);
            bytes = new StoredBytes(larger);
        }
        length = newLength;
    }

    public Span<byte> Edit(int start, int count)
    {
        Span<byte> range = bytes.Edit()[..length].Slice(start, count);
        (staleFrom, staleTo) = (Math.Min(staleFrom, start), Math.Max(staleTo, start + count));
        return range;
    }

    /// <summary>Until the card has them, whoever reads them is seldom the last, so they stay in memory.</summary>
    public StoredBytes.Lease Lend() => isSpent ? bytes.Lend() : new StoredBytes.Lease(bytes.Read());

    /// <summary>All that it has room for. For a single pass, which need not bring them into memory.</summary>
    public StoredBytes.Lease LendForUpload() => bytes.Lend();

    /// <summary>Hardly anybody asks for them from now on.</summary>
    public void LetGo()
    {
        if (!bytes.CanBeReadAgain) return;
        isSpent = true;
        bytes.Release();
    }

    public (int Start, int Count) TakeStaleRange()
    {
        (int start, int end) = (staleFrom, Math.Min(staleTo, length));
        (staleFrom, staleTo) = (int.MaxValue, 0);
        return end > start ? (start, end - start) : (0, 0);
    }
}
