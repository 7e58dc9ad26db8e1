using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>A shader reads a channel that the format lacks as 0, alpha as 1.</summary>
public enum TextureFormat : byte { Rgba8, R8, Rg8, R16, Rg16, RgbaHalf }

/// <summary>Bilinear reads the nearest mip level, and costs much less in software than trilinear.</summary>
public enum TextureFilter : byte { Point, Bilinear, Trilinear }

public enum TextureWrap : byte { Clamp, Repeat, Mirror }

/// <summary>None; averaged at every upload; or every level written by the caller.</summary>
public enum Mips : byte { None, Automatic, Authored }

/// <summary>A picture for shaders, kept in memory and uploaded when it is next drawn. Rows run from the bottom up.</summary>
public class Texture : Asset
{
    const int CubeFaces = 6;

    // Smaller pictures are not worth letting go of.
    const int LeastReleased = 64 * 64;

    // What was let go of is only free once it is collected, which the runtime alone puts off for long. A cover does it unseen, if one comes.
    const int WorthCollecting = 32 << 20, MostUncollected = 4 * WorthCollecting;

    static int released;

    [Stored] readonly StoredBytes[] levels = [];
    [Stored] readonly int width, height;
    [Stored] readonly TextureFormat format;
    [Stored] readonly Mips mips;
    [Stored] bool isCube, drawnOnly;
    [Stored] TextureFilter filter = TextureFilter.Bilinear;
    [Stored] TextureWrap wrapU, wrapV;
    byte[] opacities = [];
    int firstStaleRow, endOfStaleRows;
    bool knowsOpacities;

    public Texture(int width, int height, TextureFormat format = TextureFormat.Rgba8, Mips mips = Mips.None)
    {
        this.width = width;
        this.height = height;
        this.format = format;
        this.mips = mips;
        levels = new StoredBytes[mips == Mips.Authored ? BitOperations.Log2((uint)Math.Max(width, height)) + 1 : 1];
        for (int level = 0; level < levels.Length; level++) levels[level] = new StoredBytes(new byte[LengthOf(level)]);
    }

    /// <summary>Without pixels in memory.</summary>
    private protected Texture(Int2 size) => (width, height) = size;

    // For what reads stored assets.
    Texture() => CameFromFile = true;

    Texture(Texture whole)
    {
        (width, height) = whole.SizeOf(1);
        format = whole.format;
        mips = whole.mips;
        isCube = whole.isCube;
        drawnOnly = whole.drawnOnly;
        filter = whole.filter;
        wrapU = whole.wrapU;
        wrapV = whole.wrapV;
        CameFromFile = whole.CameFromFile;
        levels = whole.levels[1..];
    }

    public static Texture White { get; } = Solid(Color32.White);
    public static Texture Black { get; } = Solid(Color32.Black);
    public static Texture Grey { get; } = Solid(new Color32(128, 128, 128));
    public static Texture Transparent { get; } = Solid(Color32.Clear);

    public int Width => width;
    public int Height => height;
    public TextureFormat Format => format;
    public Mips Mips => mips;
    public bool IsCube => isCube;

    /// <summary>The same picture without its finest level, for where it is only seen small; itself if it has no other.</summary>
    public Texture Half => levels.Length > 1 ? field ??= new Texture(this) : this;

    /// <summary>The levels that are kept in memory.</summary>
    public int LevelCount => levels.Length;

    /// <summary>
    /// Its pixels leave memory once the graphics card has them; after that they cannot be read, and an edit starts from nothing.
    /// Those of a built file are only in memory for whoever reads them. Pictures keep their <see cref="OpacityAt">opacity</see>.
    /// </summary>
    public bool DrawnOnly { get => drawnOnly; set => drawnOnly = value; }

    public TextureFilter Filter { get => filter; set => filter = value; }
    public TextureWrap WrapU { get => wrapU; set => wrapU = value; }
    public TextureWrap WrapV { get => wrapV; set => wrapV = value; }
    public TextureWrap Wrap { get => wrapU; set => wrapU = wrapV = value; }

    public int BytesPerPixel => format switch
    {
        TextureFormat.R8 => 1,
        TextureFormat.Rg8 or TextureFormat.R16 => 2,
        TextureFormat.RgbaHalf => 8,
        _ => 4,
    };

    /// <summary>How many of its finest levels would not show on this screen. A graphics card is not given those that a built file holds.</summary>
    public int UnseenLevels { get; set; }

    /// <summary>Its size on the graphics card.</summary>
    internal long BytesHeld =>
        (long)width * height * BytesPerPixel * (isCube ? CubeFaces : 1) * (mips == Mips.None ? 3 : 4) / 3 >> 2 * SkippedLevels;

    internal int SkippedLevels => mips == Mips.Authored && CanBeReadAgain ? Math.Min(UnseenLevels, levels.Length - 1) : 0;

    /// <summary>Its pixels are in a built file. The coarsest mip levels are small enough to stay in memory.</summary>
    internal bool CanBeReadAgain => levels is [{ CanBeReadAgain: true }, ..];

    /// <summary>The graphics card keeps it even while nothing is drawn with it.</summary>
    internal bool IsKept { get; set; }

    internal bool CameFromFile { get; init; }
    internal int Version { get; private set; }
    internal IDisposable? Uploaded { get; set; }

    /// <summary>Its pixels are the six faces one after another: +x, -x, +y, -y, +z, -z.</summary>
    public static Texture Cube(int size, TextureFormat format = TextureFormat.Rgba8)
    {
        var cube = new Texture(size, size, format, Mips.Automatic) { isCube = true };
        cube.levels[0] = new StoredBytes(new byte[cube.LengthOf(level: 0)]);
        return cube;
    }

    /// <summary>One pixel of this colour.</summary>
    public static Texture Solid(Color32 color)
    {
        var texture = new Texture(1, 1) { Wrap = TextureWrap.Repeat };
        texture.Edit<Color32>()[0] = color;
        return texture;
    }

    public Int2 SizeOf(int level) => new(Math.Max(1, width >> level), Math.Max(1, height >> level));

    /// <summary>The pixels to write, as a type that suits the format. The texture is uploaded again.</summary>
    public Span<T> Edit<T>(int level = 0) where T : unmanaged
    {
        MarkStale(0, height);
        if (levels[level].Length == 0) levels[level] = new StoredBytes(new byte[LengthOf(level)]);
        return MemoryMarshal.Cast<byte, T>(levels[level].Edit());
    }

    /// <summary>Some whole rows to write. Of a texture without mips only the changed rows are uploaded again.</summary>
    public Span<T> EditRows<T>(int first, int count) where T : unmanaged
    {
        MarkStale(first, first + count);
        return MemoryMarshal.Cast<byte, T>(levels[0].Edit().Slice(first * width * BytesPerPixel, count * width * BytesPerPixel));
    }

    /// <summary>Averages the smaller levels of a painted picture, of four channels or one, so that its upload need not.</summary>
    public void FillLevels()
    {
        for (int level = 1; level < levels.Length; level++)
        {
            if (format == TextureFormat.R8) MipLevels.Halve(Pixels<byte>(level - 1), SizeOf(level - 1), Edit<byte>(level));
            else MipLevels.Halve(Pixels<uint>(level - 1), SizeOf(level - 1), Edit<uint>(level));
        }
    }

    /// <summary>On another thread, for an upload to come: has the system fetch its built file's pixels from the disk.</summary>
    public void ReadAhead()
    {
        const int PageBytes = 4096;
        int sum = 0;
        for (int level = SkippedLevels; level < levels.Length && levels[level].CanBeReadAgain; level++)
        {
            using StoredBytes.Lease lent = Lend(level);
            for (int at = 0; at < lent.Span.Length; at += PageBytes) sum += lent.Span[at];
        }
        GC.KeepAlive(sum);
        if (CanBeReadAgain) KeepOpacities();
    }

    public ReadOnlySpan<T> Pixels<T>(int level = 0) where T : unmanaged => MemoryMarshal.Cast<byte, T>(levels[level].Read());

    /// <summary>How solid a picture of four channels is there, to within two pixels; 1 when it is no longer known.</summary>
    public float OpacityAt(int x, int y)
    {
        if (opacities.Length > 0) return opacities[Math.Min(y / 2, height / 2 - 1) * (width / 2) + Math.Min(x / 2, width / 2 - 1)] / 255f;
        return levels is [{ Length: > 0 }, ..] ? Pixels<Color32>()[y * width + x].A / 255f : 1f;
    }

    protected override void OnDestroy() => Uploaded?.Dispose();

    /// <summary>For a single pass, such as an upload, which need not bring them into memory.</summary>
    internal StoredBytes.Lease Lend(int level) => levels[level].Lend();

    internal void NoteUploaded()
    {
        bool isSpent = !CanBeReadAgain
            && (drawnOnly || (CameFromFile && format is not (TextureFormat.R8 or TextureFormat.R16) && width * height >= LeastReleased));
        if (!isSpent && !CanBeReadAgain) return;
        KeepOpacities();
        foreach (StoredBytes level in levels.Where(level => isSpent || level.CanBeReadAgain))
        {
            released += level.LengthInMemory;
            level.Release();
        }
        if (released < MostUncollected) return;
        released = 0;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    /// <summary>Whether there is much to collect. The caller then does it.</summary>
    internal static bool TakeReleased()
    {
        bool isMuch = released >= WorthCollecting;
        if (isMuch) released = 0;
        return isMuch;
    }

    internal static Texture? Named(string name) =>
        name switch { "white" => White, "black" => Black, "grey" => Grey, "clear" => Transparent, _ => null };

    internal (int First, int Count) TakeStaleRows()
    {
        (int first, int end) = (firstStaleRow, endOfStaleRows);
        (firstStaleRow, endOfStaleRows) = (height, 0);
        return (first, end - first);
    }

    int LengthOf(int level) => SizeOf(level).X * SizeOf(level).Y * BytesPerPixel * (isCube ? CubeFaces : 1);

    // Every second pixel of every second row, or its second level; none for a picture without holes.
    void KeepOpacities()
    {
        if (knowsOpacities || drawnOnly || format != TextureFormat.Rgba8 || isCube) return;
        int step = mips == Mips.Authored ? 1 : 2;
        using StoredBytes.Lease lent = Lend(level: 2 - step);
        ReadOnlySpan<Color32> pixels = MemoryMarshal.Cast<byte, Color32>(lent.Span);
        byte[] kept = new byte[width / 2 * (height / 2)];
        for (int y = 0; y < height / 2; y++)
        {
            ReadOnlySpan<Color32> row = pixels[(y * step * (step * width / 2))..];
            Span<byte> keptRow = kept.AsSpan(y * (width / 2), width / 2);
            for (int x = 0; x < keptRow.Length; x++) keptRow[x] = row[x * step].A;
        }
        if (kept.AsSpan().ContainsAnyExcept(byte.MaxValue)) opacities = kept;
        knowsOpacities = true;
    }

    void MarkStale(int first, int end)
    {
        Version++;
        knowsOpacities = false;
        PropertyBlock.NoteChange();
        (firstStaleRow, endOfStaleRows) = (Math.Min(firstStaleRow, first), Math.Max(endOfStaleRows, end));
    }
}
