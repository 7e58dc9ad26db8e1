using System.Buffers.Binary;
using System.Text;

namespace Vantor.Online;

/// <summary>Writes a message little-endian into a buffer that is used again for the next.</summary>
public sealed class MessageWriter
{
    byte[] buffer = new byte[256];
    int length;

    public ReadOnlySpan<byte> Written => buffer.AsSpan(0, length);

    public MessageWriter Start(byte kind)
    {
        length = 0;
        return Byte(kind);
    }

    public MessageWriter Byte(byte value)
    {
        Room(1)[0] = value;
        return this;
    }

    public MessageWriter Bool(bool value) => Byte(value ? (byte)1 : (byte)0);

    public MessageWriter UShort(ushort value)
    {
        BinaryPrimitives.WriteUInt16LittleEndian(Room(2), value);
        return this;
    }

    public MessageWriter UInt(uint value)
    {
        BinaryPrimitives.WriteUInt32LittleEndian(Room(4), value);
        return this;
    }

    public MessageWriter ULong(ulong value)
    {
        BinaryPrimitives.WriteUInt64LittleEndian(Room(8), value);
        return this;
    }

    public MessageWriter Float(float value)
    {
        BinaryPrimitives.WriteSingleLittleEndian(Room(4), value);
        return this;
    }

    public MessageWriter Half(float value)
    {
        BinaryPrimitives.WriteHalfLittleEndian(Room(2), (Half)value);
        return this;
    }

    public MessageWriter Double(double value)
    {
        BinaryPrimitives.WriteDoubleLittleEndian(Room(8), value);
        return this;
    }

    /// <summary>Seven bits a byte, the lowest first.</summary>
    public MessageWriter Packed(ulong value)
    {
        for (; value > 0x7F; value >>= 7) Byte((byte)(value | 0x80));
        return Byte((byte)value);
    }

    /// <summary>UTF-8 that fits in a field of this many bytes, three of which are not text. It is never cut inside a character.</summary>
    public MessageWriter Fixed(string text, int size)
    {
        text = Fit(text, size);
        int bytes = Encoding.UTF8.GetByteCount(text);
        UShort((ushort)bytes);
        Encoding.UTF8.GetBytes(text, Room(bytes));
        return this;
    }

    /// <summary>A long text of two-byte characters; null stays null.</summary>
    public MessageWriter Text(string text)
    {
        Bool(text != null);
        if (text == null) return this;
        UInt((uint)text.Length);
        Encoding.Unicode.GetBytes(text, Room(text.Length * 2));
        return this;
    }

    public MessageWriter Raw(ReadOnlySpan<byte> bytes)
    {
        bytes.CopyTo(Room(bytes.Length));
        return this;
    }

    /// <summary>As much of a text as a fixed field of this size holds.</summary>
    public static string Fit(string text, int size)
    {
        if (text == null) return "";
        int left = size - 3, kept = 0;
        foreach (Rune rune in text.EnumerateRunes())
        {
            left -= rune.Utf8SequenceLength;
            if (left < 0) return text[..kept];
            kept += rune.Utf16SequenceLength;
        }
        return text;
    }

    Span<byte> Room(int bytes)
    {
        if (length + bytes > buffer.Length) Array.Resize(ref buffer, Math.Max(buffer.Length * 2, length + bytes));
        length += bytes;
        return buffer.AsSpan(length - bytes, bytes);
    }
}
