namespace Vantor.Engine;

/// <summary>The FNV-1a hash, which is the same on every run and machine. Pass a result back in to go on hashing.</summary>
public static class Fnv
{
    public const uint Offset32 = 2166136261;
    public const uint Prime32 = 16777619;
    public const ulong Offset64 = 14695981039346656037;
    public const ulong Prime64 = 1099511628211;

    public static uint Hash32(ReadOnlySpan<byte> bytes, uint hash = Offset32)
    {
        foreach (byte value in bytes) hash = (hash ^ value) * Prime32;
        return hash;
    }

    /// <summary>One round for each UTF-16 unit.</summary>
    public static uint Hash32(ReadOnlySpan<char> text, uint hash = Offset32)
    {
        foreach (char value in text) hash = (hash ^ value) * Prime32;
        return hash;
    }

    public static ulong Hash64(ReadOnlySpan<byte> bytes, ulong hash = Offset64)
    {
        foreach (byte value in bytes) hash = (hash ^ value) * Prime64;
        return hash;
    }
}
