using System.Buffers.Binary;
using System.Text;

namespace Vantor.Online;

/// <summary>Reads what <see cref="MessageWriter"/> wrote. Past the end everything is zero, and the message counts as faulty.</summary>
public ref struct MessageReader(ReadOnlySpan<byte> message)
{
    ReadOnlySpan<byte> rest = message;
    bool faulty;

    /// <summary>The message held what was read, and nothing more.</summary>
    public readonly bool IsWhole => !faulty && rest.IsEmpty;

    public byte Byte() => Take(1)[0];

    public bool Bool() => Byte() != 0;

    public ushort UShort() => BinaryPrimitives.ReadUInt16LittleEndian(Take(2));

    public uint UInt() => BinaryPrimitives.ReadUInt32LittleEndian(Take(4));

    public ulong ULong() => BinaryPrimitives.ReadUInt64LittleEndian(Take(8));

    public float Float() => BinaryPrimitives.ReadSingleLittleEndian(Take(4));

    public float Half() => (float)BinaryPrimitives.ReadHalfLittleEndian(Take(2));

    public double Double() => BinaryPrimitives.ReadDoubleLittleEndian(Take(8));

    public ulong Packed()
    {
        ulong value = 0;
        for (int shift = 0; shift < 64; shift += 7)
        {
            byte next = Byte();
            value |= (ulong)(next & 0x7F) << shift;
            if (next < 0x80) return value;
        }
        faulty = true;
        return 0;
    }

    public string Fixed(int size)
    {
        int bytes = UShort();
        if (bytes > size - 3) faulty = true;
        return faulty || !Has(bytes) ? "" : Encoding.UTF8.GetString(Take(bytes));
    }

    public string? Text()
    {
        if (!Bool()) return null;
        long bytes = 2L * UInt();
        return Has(bytes) ? Encoding.Unicode.GetString(Take((int)bytes)) : null;
    }

    bool Has(long bytes)
    {
        faulty |= bytes > rest.Length;
        return !faulty;
    }

    ReadOnlySpan<byte> Take(int bytes)
    {
        // Only the numbers, of eight bytes at most, are asked for without a look at what is left.
        if (!Has(bytes)) return "\0\0\0\0\0\0\0\0"u8[..bytes];
        ReadOnlySpan<byte> taken = rest[..bytes];
        rest = rest[bytes..];
        return taken;
    }
}
