/*
 * Stores a shape as a little-endian byte record and reads it back for a rig that matches the one
 * it was written for. TryWrite tests the state against Constraints, then writes head, quantized
 * controls and checksum through U32 and I16, which carry one position forward by reference.
 * TryRead walks the same layout with the matching read helpers, fills the caller's scratch and
 * hands it to the destination after the last test. A change to the layout must be made in both
 * methods and in the size constants.
 */
using System.Buffers.Binary;

namespace Vantor.BodySculpt;

/// <summary>
/// TryRead returns the first failure it meets, so a record for another rig gives RigMismatch even
/// when its checksum is wrong too.
/// </summary>
public enum DecodeResult { Ok, BufferSize, Header, RigMismatch, Checksum, InvalidState }

/// <summary>
/// The stored form of a shape, "BKS1": a head that names the rig, three numbers of 16 bits for each control, and a checksum.
/// Nothing here allocates or throws, whatever the bytes say.
/// </summary>
public static class Codec
{
    public const int LargestRecord = Overhead + RigAsset.Capacity * ControlBytes;

    const uint Magic = 0x31534B42;
    /// <summary>
    /// The 32 head bytes are magic 4, then version, count, influences and a zero of 1 each,
    /// revision 4, signature 16 and a zero word of 4. Ten controls thus make a record of 36 + 60 =
    /// 96 bytes.
    /// </summary>
    const int Version = 1, HeaderBytes = 32, ControlBytes = 6, Overhead = HeaderBytes + sizeof(uint), Steps = short.MaxValue, SignatureWords = 4;
    const float EnvelopeTolerance = .001f, NeighborTolerance = .002f;

    public static int Size(RigAsset rig) => Overhead + rig.controls.Length * ControlBytes;

    /// <summary>
    /// Scales to -32767..32767, so short.MinValue is never a stored value for a finite ratio. With
    /// an extent of 0.2, a value of 0.05 gives 0.25 * 32767 = 8191.75, stored as 8192 and read back
    /// as about 0.0500015.
    /// </summary>
    public static short Quantize(float value, float extent) =>
        (short)Math.Round((double)(Math.Clamp(value / extent, -1f, 1f) * Steps), MidpointRounding.ToEven);

    public static float Dequantize(short stored, float extent) => extent / Steps * stored;

    public static bool TryWrite(State state, byte[] buffer, int offset, out int length)
    {
        length = 0;
        // All tests come before the first byte is written, so a refused write leaves the buffer as
        // it was and the length at 0.
        if (state == null || buffer == null || offset < 0 || offset > buffer.Length || buffer.Length - offset < Size(state.Rig)) return false;
        RigAsset rig = state.Rig;
        for (int i = 0; i < rig.controls.Length; i++)
        {
            if (!Constraints.InEnvelope(rig.controls[i], state.Get(i), EnvelopeTolerance)) return false;
        }
        if (!Constraints.ValidNeighbors(rig, state.Values, NeighborTolerance)) return false;

        int at = offset;
        U32(buffer, ref at, Magic);
        buffer[at++] = Version;
        buffer[at++] = (byte)rig.controls.Length;
        buffer[at++] = (byte)rig.influences;
        buffer[at++] = 0;
        U32(buffer, ref at, (uint)rig.revision);
        for (int word = 0; word < SignatureWords; word++) U32(buffer, ref at, rig.Signature(word));
        U32(buffer, ref at, 0);
        for (int i = 0; i < rig.controls.Length; i++)
        {
            Vector3 value = state.Get(i), extent = rig.controls[i].quantizationExtent;
            for (int axis = 0; axis < 3; axis++) I16(buffer, ref at, Quantize(value[axis], extent[axis]));
        }
        // The sum covers everything from the offset up to here, zero fields included, but not
        // itself.
        U32(buffer, ref at, Crc32(buffer, offset, at - offset));
        length = at - offset;
        return true;
    }

    /// <param name="scratch">64 slots to work in. The destination only changes when all is well.</param>
    public static DecodeResult TryRead(byte[] buffer, int offset, int length, State destination, Vector4[] scratch)
    {
        // The least length takes in the head and the checksum, so the fixed reads below stay
        // inside the buffer.
        if (buffer == null || destination == null || length < Overhead || offset < 0 || scratch == null
            || scratch.Length < RigAsset.Capacity || offset > buffer.Length || buffer.Length - offset < length)
            return DecodeResult.BufferSize;

        RigAsset rig = destination.Rig;
        int at = offset, count = buffer[offset + 5];
        if (ReadU32(buffer, ref at) != Magic || buffer[offset + 4] != Version || buffer[offset + 7] != 0
            || count is 0 or > RigAsset.Capacity || length != Overhead + count * ControlBytes)
            return DecodeResult.Header;

        // The magic test left the position at byte 4, but the revision begins at byte 8. Reading
        // it in the next condition moves the position on to the signature.
        at = offset + 8;
        if (count != rig.controls.Length || buffer[offset + 6] != (byte)rig.influences || ReadU32(buffer, ref at) != (uint)rig.revision)
            return DecodeResult.RigMismatch;
        for (int word = 0; word < SignatureWords; word++)
        {
            if (ReadU32(buffer, ref at) != rig.Signature(word)) return DecodeResult.RigMismatch;
        }
        if (ReadU32(buffer, ref at) != 0) return DecodeResult.Header;
        // A second position reads the checksum, so that the first one stays at the control data.
        int end = offset + length - sizeof(uint);
        if (ReadU32(buffer, ref end) != Crc32(buffer, offset, length - sizeof(uint))) return DecodeResult.Checksum;

        for (int i = 0; i < count; i++)
        {
            Vector3 value = default, extent = rig.controls[i].quantizationExtent;
            for (int axis = 0; axis < 3; axis++)
            {
                short stored = ReadI16(buffer, ref at);
                // Quantize cannot give this value, which would also lie just beyond the negative
                // extent.
                if (stored == short.MinValue) return DecodeResult.InvalidState;
                value[axis] = Dequantize(stored, extent[axis]);
            }
            if (!Constraints.InEnvelope(rig.controls[i], value, EnvelopeTolerance)) return DecodeResult.InvalidState;
            // A later failure leaves scratch partly overwritten; only the destination is kept
            // whole.
            scratch[i] = new Vector4(value, 0);
        }
        if (!Constraints.ValidNeighbors(rig, scratch, NeighborTolerance)) return DecodeResult.InvalidState;
        destination.Replace(scratch);
        return DecodeResult.Ok;
    }

    /// <summary>The checksum of zip files.</summary>
    public static uint Crc32(byte[] bytes, int start, int length)
    {
        if (length <= 0) return 0;
        uint sum = ~0u;
        for (int i = start; i < start + length; i++)
        {
            sum ^= bytes[i];
            // Works from the lowest bit up; the shift binds tighter than the exclusive or.
            for (int bit = 0; bit < 8; bit++) sum = (sum & 1) != 0 ? sum >> 1 ^ 0xEDB88320 : sum >> 1;
        }
        return ~sum;
    }

    public static void U32(byte[] buffer, ref int at, uint value)
    {
        BinaryPrimitives.WriteUInt32LittleEndian(buffer.AsSpan(at), value);
        at += sizeof(uint);
    }

    public static void I16(byte[] buffer, ref int at, short value)
    {
        BinaryPrimitives.WriteInt16LittleEndian(buffer.AsSpan(at), value);
        at += sizeof(short);
    }

    public static uint ReadU32(byte[] buffer, ref int at)
    {
        // Moves the position first, so the read has to step back by the same size.
        at += sizeof(uint);
        return BinaryPrimitives.ReadUInt32LittleEndian(buffer.AsSpan(at - sizeof(uint)));
    }

    public static short ReadI16(byte[] buffer, ref int at)
    {
        at += sizeof(short);
        return BinaryPrimitives.ReadInt16LittleEndian(buffer.AsSpan(at - sizeof(short)));
    }
}
