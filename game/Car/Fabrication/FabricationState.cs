/*
 * Keeps a car's parts in a fixed array, of which the first Count are in use, and turns them to and
 * from text. TryAdd, Replace, RemoveAt and Clear raise ChangeVersion when they take effect;
 * setting Signature does not. Encode sends header, records and checksum through a Writer that
 * moves along the bytes; TryDecode clears the state, checks the header, length and checksum, and
 * only then fills the array through a Reader. Write and Read must keep the same fields in the same
 * order and widths, or the later fields shift.
 */
using System.Buffers.Binary;
using Vantor.BodySculpt;
using Vantor.Car.Decals;

namespace Vantor.Car;

/// <summary>
/// The fabricated parts of one car, and their stored form: "FBR1", a record of 42 bytes for each part and a checksum, as Base64.
/// </summary>
public sealed class FabricationState
{
    public const int MaxObjects = 64, MaxComplexity = 96, MaxTriangles = 4096;
    public const uint Magic = 0x31524246;
    /// <summary>
    /// The header is 4 bytes of magic, 1 of version, 1 of count, 2 of record size and 4 of
    /// signature. TryDecode refuses text with another record size, so changing RecordBytes shuts
    /// out text stored before.
    /// </summary>
    public const int Version = 1, HeaderBytes = 12, RecordBytes = 42;
    /// <summary>
    /// Base64 makes 4 characters of every 3 bytes begun, so the 2704 bytes of a full state give
    /// 3608.
    /// </summary>
    public const int LongestText = (Overhead + MaxObjects * RecordBytes + 2) / 3 * 4;

    const int Overhead = HeaderBytes + sizeof(uint);
    const float Millimetres = 1000, Centidegrees = 100;

    readonly FabricationObject[] objects = new FabricationObject[MaxObjects];

    public int Count { get; private set; }

    /// <summary>Of the surfaces on which the parts stand; see <see cref="SurfaceSignature"/>.</summary>
    public uint Signature { get; set; }
    public uint ChangeVersion { get; private set; }

    /// <summary>
    /// Returns a copy, so a changed part has to go back through Replace. Slots from Count on may
    /// still hold removed parts.
    /// </summary>
    public FabricationObject this[int index] => objects[index];

    public bool TryAdd(in FabricationObject added)
    {
        if (Count >= MaxObjects) return false;
        objects[Count++] = added;
        ChangeVersion++;
        return true;
    }

    public void Replace(int index, in FabricationObject by)
    {
        // As a uint a negative index is huge, so one comparison refuses both ends.
        if ((uint)index >= (uint)Count) return;
        objects[index] = by;
        ChangeVersion++;
    }

    public void RemoveAt(int index)
    {
        if ((uint)index >= (uint)Count) return;
        // Count drops before the length is worked out: with 5 parts and index 1, the 3 parts from
        // 2 on move down to 1 and keep their order.
        objects.AsSpan(index + 1, --Count - index).CopyTo(objects.AsSpan(index));
        ChangeVersion++;
    }

    public void Clear()
    {
        (Count, Signature) = (0, 0);
        ChangeVersion++;
    }

    public int Complexity(FabricationCatalog? catalog)
    {
        int sum = 0;
        for (int i = 0; i < Count; i++) sum += catalog?.Get(objects[i].Part)?.Complexity ?? 0;
        return sum;
    }

    /// <summary>No parts are "".</summary>
    public string Encode()
    {
        if (Count == 0) return "";
        byte[] bytes = new byte[Overhead + Count * RecordBytes];
        var writer = new Writer(bytes);
        writer.U32(Magic);
        writer.U8(Version);
        writer.U8((byte)Count);
        writer.U16(RecordBytes);
        writer.U32(Signature);
        for (int i = 0; i < Count; i++) Write(ref writer, objects[i]);
        // Covers all bytes before it: 2 parts make 100 bytes, of which the first 96 are summed.
        writer.U32(Codec.Crc32(bytes, 0, bytes.Length - sizeof(uint)));
        return Convert.ToBase64String(bytes);
    }

    /// <summary>What cannot be read leaves no parts.</summary>
    public bool TryDecode(string? text)
    {
        // Comes first so that every refusal below leaves an empty state. It is also the only rise
        // of ChangeVersion here, even on success.
        Clear();
        if (string.IsNullOrEmpty(text)) return true;
        byte[] bytes = new byte[Overhead + MaxObjects * RecordBytes];
        if (text.Length > LongestText || !Convert.TryFromBase64String(text, bytes, out int length) || length < Overhead) return false;

        var reader = new Reader(bytes);
        if (reader.U32() != Magic || reader.U8() != Version) return false;
        int count = reader.U8();
        if (reader.U16() != RecordBytes || count > MaxObjects || length != Overhead + count * RecordBytes) return false;
        int end = length - sizeof(uint);
        // Read straight from the end, as the reader still stands at the signature. A mismatch
        // returns before any slot is written.
        if (BinaryPrimitives.ReadUInt32LittleEndian(bytes.AsSpan(end)) != Codec.Crc32(bytes, 0, end)) return false;

        uint signature = reader.U32();
        for (int i = 0; i < count; i++) objects[i] = Read(ref reader);
        (Count, Signature) = (count, signature);
        return true;
    }

    /// <summary>Tells bodies apart: a stored triangle only means something on the body that it was taken from.</summary>
    public static uint SurfaceSignature(IReadOnlyList<CarDecalSurface?> surfaces)
    {
        uint hash = Fnv.Offset32;
        foreach (CarDecalSurface? surface in surfaces ?? [])
        {
            // A missing surface, mesh or submesh still mixes in -1 three times, so each surface's
            // place in the list counts. Vertex positions stay out, so a mesh reshaped with the
            // same counts keeps its signature.
            var (submesh, triangles, vertices) =
                surface?.SharedMesh is { } mesh && surface.Submesh >= 0 && surface.Submesh < mesh.SubMeshes.Length
                    ? (surface.Submesh, mesh.SubMeshes[surface.Submesh].IndexCount / 3, mesh.VertexCount)
                    : (-1, -1, -1);
            Mix(ref hash, submesh);
            Mix(ref hash, triangles);
            Mix(ref hash, vertices);
        }
        return hash;
    }

    static void Mix(ref uint hash, int value) => hash = (hash ^ (uint)value) * Fnv.Prime32;

    static void Write(ref Writer to, in FabricationObject part)
    {
        to.U16(part.Part);
        to.U8(part.Surface);
        to.U8((byte)part.Finish);
        to.U32((uint)part.Triangle);
        // A share takes 16 bits: .5 is stored as 32768 and comes back as about .500008.
        to.Share(part.Bary.X);
        to.Share(part.Bary.Y);
        to.I16(part.Lift * Millimetres);
        // Hundredths of a degree in a short reach about 327 degrees either way; larger angles are
        // held there, not wrapped.
        to.I16(part.Yaw * Centidegrees);
        to.I16(part.Tilt * Centidegrees);
        to.I16(part.Roll * Centidegrees);
        to.U16(part.Scale * Millimetres);
        to.U16(part.Shape.X * Millimetres);
        to.U16(part.Shape.Y * Millimetres);
        to.U16(part.Shape.Z * Millimetres);
        to.Share(part.Shape.W);
        to.Color(part.Color);
        to.Color(part.LensColor);
        to.U8((byte)part.Light);
        to.U8(part.MirrorLink);
        to.U8(part.Flags);
        to.U8(0);
    }

    // In the order of the record: initialisers run as they are written.
    static FabricationObject Read(ref Reader from)
    {
        // Finish and Light are held at their last known value, so a Finish of 9 becomes Chrome. A
        // Triangle of -1 is stored as 4294967295 and comes back as int.MaxValue.
        var part = new FabricationObject
        {
            Part = from.U16(),
            Surface = from.U8(),
            Finish = (FabricationFinish)Math.Min(from.U8(), (byte)FabricationFinish.Chrome),
            Triangle = (int)Math.Min(from.U32(), int.MaxValue),
            Bary = new(from.Share(), from.Share()),
            Lift = from.I16() / Millimetres,
            Yaw = from.I16() / Centidegrees,
            Tilt = from.I16() / Centidegrees,
            Roll = from.I16() / Centidegrees,
            Scale = from.U16() / Millimetres,
            Shape = new(from.U16() / Millimetres, from.U16() / Millimetres, from.U16() / Millimetres, from.Share()),
            Color = from.Color(),
            LensColor = from.Color(),
            Light = (FabricationLightChannel)Math.Min(from.U8(), (byte)FabricationLightChannel.Brake),
            MirrorLink = from.U8(),
            Flags = from.U8(),
        };
        // Skips the spare byte that Write ends with; without this the next record would start one
        // byte early.
        from.U8();
        return part;
    }

    /// <summary>
    /// Handed on by ref, since each write shortens the span and a copy would leave the caller's
    /// position behind.
    /// </summary>
    ref struct Writer(Span<byte> left)
    {
        Span<byte> left = left;

        public void U8(byte value)
        {
            left[0] = value;
            left = left[1..];
        }

        public void U16(ushort value)
        {
            BinaryPrimitives.WriteUInt16LittleEndian(left, value);
            left = left[2..];
        }

        public void U32(uint value)
        {
            BinaryPrimitives.WriteUInt32LittleEndian(left, value);
            left = left[4..];
        }

        public void U16(float value) => U16((ushort)Rounded(value, ushort.MinValue, ushort.MaxValue));

        public void I16(float value) => U16((ushort)(short)Rounded(value, short.MinValue, short.MaxValue));

        public void Share(float value) => U16(Maths.Clamp01(value) * ushort.MaxValue);

        public void Color(Color32 value)
        {
            U8(value.R);
            U8(value.G);
            U8(value.B);
            U8(value.A);
        }

        /// <summary>
        /// NaN becomes 0 and an infinity becomes the least value before the cast to int. Other
        /// values are held in range, so 40000 ends as 32767 in a short.
        /// </summary>
        static int Rounded(float value, int least, int most) =>
            float.IsNaN(value) ? 0 : !float.IsFinite(value) ? least : (int)Math.Clamp(Math.Round((double)value), least, most);
    }

    ref struct Reader(ReadOnlySpan<byte> left)
    {
        ReadOnlySpan<byte> left = left;

        public byte U8()
        {
            byte value = left[0];
            left = left[1..];
            return value;
        }

        /// <summary>
        /// Operands run left to right, so the low byte is read first: 0x34 then 0x12 gives 0x1234.
        /// </summary>
        public ushort U16() => (ushort)(U8() | U8() << 8);

        public short I16() => (short)U16();

        public uint U32() => U16() | (uint)U16() << 16;

        public float Share() => U16() / (float)ushort.MaxValue;

        public Color32 Color() => new(U8(), U8(), U8(), U8());
    }
}
