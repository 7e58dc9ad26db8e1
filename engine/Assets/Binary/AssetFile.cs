using System.IO.MemoryMappedFiles;
using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>
/// The built form of any asset: its authored fields with all that they hold, meshes, textures and node trees included.
/// Assets that have a path of their own are stored as that path. The same asset always gives the same bytes.
/// </summary>
/// <remarks>A mark, a checksum of the rest, the stored types with hashes of their fields and defaults, then the values.</remarks>
public static class AssetFile
{
    public const string Ending = ".asset";

    const uint Mark = 0x32_41_4E_56;
    const int HeadLength = 8;

    public static byte[] Encode(Asset asset)
    {
        var values = new AssetWriter(asset);
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(Mark);
        writer.Write(0u);
        writer.Write(values.Types.Count);
        foreach (Type type in values.Types)
        {
            writer.Write(StoredTypes.NameOf(type));
            writer.Write(StoredTypes.LayoutOf(type));
            writer.Write(StoredTypes.DefaultsOf(type));
        }
        writer.Write(values.Bytes);
        byte[] bytes = stream.ToArray();
        MemoryMarshal.Write(bytes.AsSpan(sizeof(uint)), Checksum(bytes.AsSpan(HeadLength)));
        return bytes;
    }

    /// <exception cref="InvalidDataException">The bytes are damaged, or were written when a class had other fields.</exception>
    public static Asset Decode(byte[] bytes) => Decode(bytes, new MemoryStream(bytes), source: null);

    static Asset Decode(ReadOnlySpan<byte> bytes, Stream sameBytes, AssetSource? source)
    {
        using var reader = new BinaryReader(sameBytes);
        if (bytes.Length < HeadLength || reader.ReadUInt32() != Mark) throw new InvalidDataException("It is not an asset file.");
        if (reader.ReadUInt32() != Checksum(bytes[HeadLength..])) throw new InvalidDataException("The file is damaged.");
        return new AssetReader(reader, ReadTypes(reader).ConvertAll(stored => stored.Type), source).ReadRoot();
    }

    public static void Write(string file, Asset asset)
    {
        SafeFile.Write(file, Encode(asset));
        Assets.Refresh(file);
    }

    /// <summary>
    /// The file is mapped, not copied: a race collects no garbage, so a level's bytes would lie about for as long as it runs.
    /// Pictures stay in it until they are drawn.
    /// </summary>
    public static unsafe Asset Read(string file)
    {
        using FileStream source = SafeFile.OpenRead(file);
        if (source.Length < HeadLength) return Decode([]);
        using var map = MemoryMappedFile.CreateFromFile(source, null, 0, MemoryMappedFileAccess.Read, HandleInheritability.None, true);
        using MemoryMappedViewAccessor view = map.CreateViewAccessor(0, source.Length, MemoryMappedFileAccess.Read);
        var start = (byte*)view.SafeMemoryMappedViewHandle.DangerousGetHandle();
        return Decode(new ReadOnlySpan<byte>(start, (int)source.Length), new UnmanagedMemoryStream(start, source.Length), new AssetSource(file));
    }

    /// <summary>Null for a file that <see cref="Read"/> would refuse.</summary>
    internal static Asset? TryRead(string file)
    {
        try
        {
            return Read(file);
        }
        catch (Exception exception) when (exception is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    /// <summary>Whether the file is whole, and its classes still have the fields and defaults that it was written with.</summary>
    public static bool IsCurrent(string file)
    {
        try
        {
            using var reader = new BinaryReader(File.OpenRead(file));
            if (reader.ReadUInt32() != Mark) return false;
            uint checksum = reader.ReadUInt32();
            if (checksum != ChecksumOfRest(reader.BaseStream)) return false;
            reader.BaseStream.Position = HeadLength;
            return ReadTypes(reader).TrueForAll(stored => stored.Defaults == StoredTypes.DefaultsOf(stored.Type));
        }
        catch (Exception exception) when (exception is IOException or InvalidDataException or FormatException)
        {
            return false;
        }
    }

    static List<(Type Type, uint Defaults)> ReadTypes(BinaryReader reader)
    {
        var types = new List<(Type, uint)>();
        for (int left = reader.ReadInt32(); left > 0; left--)
        {
            string name = reader.ReadString();
            Type? type = Type.GetType(name);
            if (type == null || StoredTypes.LayoutOf(type) != reader.ReadUInt32())
                throw new InvalidDataException($"It was built for another version of the game ({name.Split(',')[0]} has changed).");
            types.Add((type, reader.ReadUInt32()));
        }
        return types;
    }

    static uint ChecksumOfRest(Stream stream)
    {
        Span<byte> block = stackalloc byte[1 << 16];
        uint sum = ~0u;
        while (stream.Read(block) is > 0 and int count) sum = Checksum(block[..count], sum);
        return sum;
    }

    internal static uint Checksum(ReadOnlySpan<byte> bytes, uint sum = ~0u)
    {
        foreach (ulong word in MemoryMarshal.Cast<byte, ulong>(bytes)) sum = BitOperations.Crc32C(sum, word);
        foreach (byte rest in bytes[(bytes.Length & ~7)..]) sum = BitOperations.Crc32C(sum, rest);
        return sum;
    }
}
