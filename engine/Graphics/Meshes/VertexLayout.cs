using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>A shader reads channel X as "aX": position and normal as vec3, the others as vec4.</summary>
public enum VertexChannel : byte { Position, Normal, Tangent, Color, Uv0, Uv1, Uv2, Uv3, Uv4, Uv5, Uv6, Uv7 }

/// <summary>The normalised formats read as 0 to 1 and -1 to 1.</summary>
public enum VertexFormat : byte { Float, Half, UNorm8, SNorm8, UNorm16, SNorm16 }

/// <param name="Count">Components, 1 to 4.</param>
/// <param name="Stream">0 or 1, or <see cref="VertexLayout.InstanceStream"/>.</param>
public readonly record struct VertexField(VertexChannel Channel, VertexFormat Format, byte Count, byte Stream = 0)
{
    public int Size => Count * Format switch { VertexFormat.Float => 4, VertexFormat.UNorm8 or VertexFormat.SNorm8 => 1, _ => 2 };

    /// <summary>The value at the start of these bytes; absent components are 0.</summary>
    public Vector4 Decode(ReadOnlySpan<byte> bytes)
    {
        Vector4 value = default;
        for (int i = 0; i < Count; i++)
        {
            value[i] = Format switch
            {
                VertexFormat.Float => MemoryMarshal.Read<float>(bytes[(4 * i)..]),
                VertexFormat.Half => (float)MemoryMarshal.Read<Half>(bytes[(2 * i)..]),
                VertexFormat.UNorm8 => bytes[i] / 255f,
                VertexFormat.SNorm8 => Math.Max((sbyte)bytes[i] / 127f, -1f),
                VertexFormat.UNorm16 => MemoryMarshal.Read<ushort>(bytes[(2 * i)..]) / 65535f,
                _ => Math.Max(MemoryMarshal.Read<short>(bytes[(2 * i)..]) / 32767f, -1f),
            };
        }
        return value;
    }
}

/// <summary>How a mesh's vertices lie in memory: in each stream the fields follow each other as declared, without gaps.</summary>
public sealed class VertexLayout(params VertexField[] fields)
{
    /// <summary>Its fields advance once an instance, not once a vertex.</summary>
    public const byte InstanceStream = 2;

    internal const int StreamCount = 3;

    [Stored] readonly VertexField[] fields = fields;

    public ReadOnlySpan<VertexField> Fields => fields;

    public int Stride(int stream = 0)
    {
        int stride = 0;
        foreach (VertexField field in fields)
            if (field.Stream == stream) stride += field.Size;
        return stride;
    }

    public bool Has(VertexChannel channel) => TryFind(channel, out _, out _);

    /// <param name="offset">Bytes from the start of a vertex in the field's stream.</param>
    public bool TryFind(VertexChannel channel, out VertexField field, out int offset)
    {
        Span<int> offsets = stackalloc int[StreamCount];
        foreach (VertexField other in fields)
        {
            (field, offset) = (other, offsets[other.Stream]);
            if (other.Channel == channel) return true;
            offsets[other.Stream] += other.Size;
        }
        (field, offset) = (default, 0);
        return false;
    }
}
