using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Vantor.Replay;

/// <summary>Where a car stood in one physics step, and whether its nitro burned.</summary>
public readonly record struct GhostRecordingFrame(Vector3 Position, Quaternion Rotation, bool Nitro = false);

/// <summary>What the server checks a claimed result against.</summary>
/// <param name="Steered">
/// For which share of the run the driver steered to the side to which they steered less: 0 for whoever only held one key.
/// </param>
public readonly record struct GhostMeasure(string CarId, double Seconds, double Metres, double Steered = 0);

/// <summary>
/// The bytes of a ghost, little-endian: magic, version, the car's build, drift score splits, one frame for each physics step, and a
/// checksum, which older files lack. The game and the server read them with these same checks.
/// </summary>
public static class GhostFormat
{
    public const int Magic = 0x56475447;    // "VGTG"
    public const int Version = 19;
    public const int FrameSize = 31;
    public const int MaxScoreSplits = 512;
    public const int MaxFrames = 200_000;
    public const int ChecksumSize = sizeof(int) + HashSize;
    const int ChecksumMagic = 0x4B434756;    // "VGCK"
    const int HashSize = 8, FrameInputsSize = 3;
    const float ShortestInterval = 0.001f;

    // The build's fields after the car id: a Text, or four bytes of a Number.
    const string BuildFields = "TTTNNNNNNTTTTTTNTTTTTTTTTTNNNNNNNNNTTTTTTT";

    public static BinaryReader Open(byte[] bytes)
    {
        if (HasChecksum(bytes) && !Hash(bytes.AsSpan()[..^ChecksumSize]).SequenceEqual(bytes.AsSpan()[^HashSize..]))
            throw new InvalidDataException("Ghost has a wrong checksum.");
        return new BinaryReader(new MemoryStream(bytes ?? [], writable: false), Encoding.UTF8);
    }

    public static void WriteChecksum(BinaryWriter writer, ReadOnlySpan<byte> ghost)
    {
        writer.Write(ChecksumMagic);
        writer.Write(Hash(ghost));
    }

    /// <summary>The checksum, which no two runs share; empty for an older file.</summary>
    public static string IdOf(byte[] ghost) => HasChecksum(ghost) ? Convert.ToHexStringLower(ghost.AsSpan()[^HashSize..]) : "";

    /// <summary>Whether reading threw because of what the bytes hold.</summary>
    public static bool IsDamage(Exception exception) => exception is InvalidDataException or IOException or FormatException;

    public static int ReadVersion(BinaryReader reader) =>
        reader.ReadInt32() == Magic ? reader.ReadInt32() : throw new InvalidDataException("Ghost has no VGTG header.");

    public static bool IsOfLaterVersion(ReadOnlySpan<byte> ghost) => ghost.Length >= 2 * sizeof(int)
        && BinaryPrimitives.ReadInt32LittleEndian(ghost) == Magic && BinaryPrimitives.ReadInt32LittleEndian(ghost[sizeof(int)..]) > Version;

    public static void RequireCurrent(int version)
    {
        if (version != Version) throw new InvalidDataException($"Ghost format v{version} is not the current v{Version}.");
    }

    public static int ReadScoreSplitCount(BinaryReader reader)
    {
        int count = reader.ReadInt32();
        if ((uint)count > MaxScoreSplits || BytesLeft(reader.BaseStream) < count * sizeof(int))
            throw new InvalidDataException($"Ghost score split count {count} rejected.");
        return count;
    }

    public static void SkipScoreSplits(BinaryReader reader) =>
        reader.BaseStream.Seek(ReadScoreSplitCount(reader) * sizeof(int), SeekOrigin.Current);

    public static bool IsPlausibleFrameHeader(int count, float interval, Stream stream) =>
        count is >= 2 and <= MaxFrames && interval is >= ShortestInterval and <= 1 && BytesLeft(stream) >= count * FrameSize;

    public static bool IsFinite(Vector3 v) => float.IsFinite(v.X) && float.IsFinite(v.Y) && float.IsFinite(v.Z);

    public static bool IsFinitePose(Vector3 p, Quaternion q) => IsFinite(p) && IsFinite(new(q.X, q.Y, q.Z)) && float.IsFinite(q.W);

    /// <summary>Reads steer, drift and nitro, and tells whether a recorder could have written them.</summary>
    public static bool ReadFrameInputs(BinaryReader reader, out bool nitro)
    {
        (sbyte steer, byte drift, byte burning) = (reader.ReadSByte(), reader.ReadByte(), reader.ReadByte());
        nitro = burning == 1;
        return (steer, drift, burning) is ( > sbyte.MinValue, <= 1, <= 1);
    }

    /// <summary>Reads on from the end of the build to the last frame.</summary>
    public static GhostRecordingFrame[] ReadFrames(BinaryReader reader, out float interval)
    {
        SkipScoreSplits(reader);
        int count = reader.ReadInt32();
        interval = reader.ReadSingle();
        if (!IsPlausibleFrameHeader(count, interval, reader.BaseStream))
            throw new InvalidDataException($"Ghost header rejected ({count} frames, interval {interval}).");

        var frames = new GhostRecordingFrame[count];
        for (int i = 0; i < count; i++)
        {
            var position = new Vector3(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());
            var rotation = new Quaternion(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());
            if (!IsFinitePose(position, rotation)) throw new InvalidDataException($"Ghost frame {i} is not finite.");
            if (!ReadFrameInputs(reader, out bool nitro)) throw new InvalidDataException($"Ghost frame {i} has invalid input bytes.");
            frames[i] = new(position, rotation, nitro);
        }
        return frames;
    }

    /// <summary>Null for bytes that the game would not play.</summary>
    public static GhostMeasure? Measure(byte[] bytes, out GhostRecordingFrame[] frames)
    {
        frames = [];
        try
        {
            using BinaryReader reader = Open(bytes);
            RequireCurrent(ReadVersion(reader));
            string carId = reader.ReadString();
            foreach (char field in BuildFields)
            {
                if (field == 'T') reader.ReadString();
                else reader.ReadInt32();
            }
            frames = ReadFrames(reader, out float interval);
            double metres = 0;
            for (int i = 1; i < frames.Length; i++) metres += Vector3.Distance(frames[i - 1].Position, frames[i].Position);
            int end = (int)reader.BaseStream.Position;
            int[] sides = [.. Enumerable.Range(0, frames.Length).Select(i => Math.Sign((sbyte)bytes[end - i * FrameSize - FrameInputsSize]))];
            int steered = Math.Min(sides.Count(side => side < 0), sides.Count(side => side > 0));
            return new GhostMeasure(carId, (frames.Length - 1) * (double)interval, metres, (double)steered / frames.Length);
        }
        catch (Exception exception) when (IsDamage(exception))
        {
            return null;
        }
    }

    static bool HasChecksum(ReadOnlySpan<byte> ghost) =>
        ghost.Length > ChecksumSize && BinaryPrimitives.ReadInt32LittleEndian(ghost[^ChecksumSize..]) == ChecksumMagic;

    static ReadOnlySpan<byte> Hash(ReadOnlySpan<byte> ghost) => SHA256.HashData(ghost).AsSpan(0, HashSize);

    static long BytesLeft(Stream stream) => stream.Length - stream.Position;
}
