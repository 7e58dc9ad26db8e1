using System.IO.MemoryMappedFiles;

namespace Vantor.Engine;

/// <summary>
/// The bulk of an asset, such as a picture's pixels. What comes from a built file is read when somebody asks for it, and can be let go
/// of again. In an asset file it looks like an array of bytes.
/// </summary>
internal sealed class StoredBytes
{
    /// <summary>Less is read at once, which is cheaper than opening the file again.</summary>
    public const int LeastDeferred = 1 << 14;

    readonly long start;
    AssetSource? source;
    byte[]? memory;

    public StoredBytes(byte[] bytes) => (memory, Length) = (bytes, bytes.Length);

    public StoredBytes(AssetSource source, long start, int length) => (this.source, this.start, Length) = (source, start, length);

    /// <summary>0 once they are gone for good.</summary>
    public int Length { get; private set; }

    public int LengthInMemory => memory?.Length ?? 0;

    /// <summary>They still are as in their file.</summary>
    public bool CanBeReadAgain => source != null;

    public ReadOnlySpan<byte> Read()
    {
        // Another thread may let go of them meanwhile.
        byte[]? held = memory;
        if (held != null) return held;
        using Lease bytes = Lend();
        return memory = bytes.Span.ToArray();
    }

    /// <summary>From now on they differ from the file's.</summary>
    public Span<byte> Edit()
    {
        Read();
        source = null;
        return memory;
    }

    /// <summary>Frees the memory, for good unless they <see cref="CanBeReadAgain"/>.</summary>
    public void Release()
    {
        memory = CanBeReadAgain ? null : [];
        if (!CanBeReadAgain) Length = 0;
    }

    /// <summary>For a single pass, which need not bring them into memory.</summary>
    public Lease Lend() => memory is { } held ? new Lease(held) : source!.Open(start, Length);

    public readonly unsafe ref struct Lease
    {
        readonly MemoryMappedViewAccessor? view;

        public Lease(ReadOnlySpan<byte> span) => Span = span;

        public Lease(MemoryMappedViewAccessor view, int length)
        {
            this.view = view;
            Span = new ReadOnlySpan<byte>((byte*)view.SafeMemoryMappedViewHandle.DangerousGetHandle() + view.PointerOffset, length);
        }

        public ReadOnlySpan<byte> Span { get; }

        public void Dispose() => view?.Dispose();
    }
}

/// <summary>A built file that assets read more of later.</summary>
internal sealed class AssetSource(string file)
{
    readonly DateTime written = File.GetLastWriteTimeUtc(file);

    /// <summary>If the file was built anew since, nothing in it is where it was, so there are only zeros.</summary>
    public StoredBytes.Lease Open(long start, int length)
    {
        try
        {
            if (File.GetLastWriteTimeUtc(file) != written) throw new IOException("it has changed on the disk, so it shows only after a restart");
            using FileStream stream = SafeFile.OpenRead(file);
            using var map = MemoryMappedFile.CreateFromFile(stream, null, 0, MemoryMappedFileAccess.Read, HandleInheritability.None, true);
            return new StoredBytes.Lease(map.CreateViewAccessor(start, length, MemoryMappedFileAccess.Read), length);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Error($"[Assets] {Assets.ShortName(file)} cannot be read: {exception.Message}");
            return new StoredBytes.Lease(new byte[length]);
        }
    }
}
