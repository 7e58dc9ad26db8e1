/*
 * Carries one car's visible state across the network in a fixed layout. Write and Read handle the
 * same fields in the same order, and the rotation shrinks to one 32-bit word by way of
 * PackRotation and UnpackRotation. Read judges no value itself; IsSound is the separate test for
 * that. Pack, PackSigned and Round turn floats into small integers, and a figure that is not
 * finite becomes 0.
 */
using Vantor.Online;

namespace Vantor.Multiplayer;

/// <summary>What can be seen of a car besides its motion. The numbers travel.</summary>
[Flags]
public enum VehicleVisualFlags : byte
{
    None = 0, Brake = 1, Headlights = 4, Handbrake = 8, Shifting = 16, Scraping = 32, Nitro = 64, Teleport = 128
}

/// <summary>A car at one instant of a two-player race: enough to show, hear and smoke a copy of it. It travels in 53 bytes.</summary>
public record struct VehicleSnapshot
{
    /// <summary>
    /// Without its largest component, a unit quaternion has none beyond 1/√2 in size. The scale,
    /// 1023 / (2 × 0.7071), spreads that range over the codes 0 to 1023.
    /// </summary>
    const float SmallestThreeRange = 0.70710677f, SmallestThreeScale = 723.37024f, LeastLength = 0.0001f, FarthestMetres = 100_000f;
    const int LargestCode = 1023;

    /// <summary>
    /// Wraps from 65535 to 0. IsNewer takes the difference as a signed 16-bit number, so 2 follows
    /// 65534 by 4.
    /// </summary>
    public ushort Sequence;
    public double Timestamp;    // on the race clock
    public Vector3 Position;
    public Quaternion Rotation;
    public Vector3 LinearVelocity, AngularVelocity;    // m/s and radians a second
    public float Progress;    // metres along the route
    public VehicleVisualFlags Flags;
    public byte Slip;
    public ushort EngineRpm, EngineRedlineRpm;
    public byte Throttle, EngineLoad, Brake, Gear;
    public sbyte Steer, DriftAngle, SlipYaw;
    public byte Burnout, LimiterPulse;

    public readonly bool IsTeleport => (Flags & VehicleVisualFlags.Teleport) != 0;

    /// <summary>Every figure is one that a car can have, on any road.</summary>
    public readonly bool IsSound => Position.LengthSquared() < FarthestMetres * FarthestMetres && MathF.Abs(Progress) < FarthestMetres
        && LinearVelocity.IsFinite() && AngularVelocity.IsFinite()
        && double.IsFinite(Timestamp) && Rotation.LengthSquared() is > 0.25f and < float.PositiveInfinity;

    /// <summary>Whether one sequence number follows another, also past their turn.</summary>
    public static bool IsNewer(ushort candidate, ushort baseline) => (short)(candidate - baseline) > 0;

    /// <summary>0 to 1 as a byte.</summary>
    public static byte Pack(float share) => (byte)Round(Maths.Clamp01(share.OrIfNotFinite(0f)) * byte.MaxValue);

    /// <summary>-1 to 1 as a signed byte.</summary>
    public static sbyte PackSigned(float share) => (sbyte)Round(Maths.ClampSigned(share.OrIfNotFinite(0f)) * sbyte.MaxValue);

    /// <summary>
    /// Halves go to the even neighbour, so 2.5 gives 2. The clamp works in double, which holds both
    /// int limits exactly, so the cast cannot overflow.
    /// </summary>
    public static int Round(float value, int least = int.MinValue, int most = int.MaxValue) =>
        (int)Math.Clamp(Math.Round(value.OrIfNotFinite(0f), MidpointRounding.ToEven), least, most);

    /// <summary>The three smaller components in ten bits each, and which one is left out.</summary>
    public static uint PackRotation(Quaternion rotation)
    {
        float length = rotation.Length();
        // The negated test also catches a NaN length, before the division.
        if (!(length >= LeastLength)) return 0xC0000000;
        rotation *= 1f / length;
        int largest = 0;
        for (int i = 1; i < 4; i++)
        {
            if (MathF.Abs(rotation[i]) > MathF.Abs(rotation[largest])) largest = i;
        }
        // A quaternion and its negative are the same turn. Flipping the signs makes the left-out
        // component positive, as the root in UnpackRotation assumes.
        float sign = rotation[largest] < 0f ? -1f : 1f;
        uint word = (uint)largest;
        for (int i = 0; i < 4; i++)
        {
            // Each step pushes the index of the largest up by ten bits, so it ends in bits 30 and
            // 31.
            if (i != largest) word = word << 10 | Quantize(rotation[i] * sign);
        }
        return word;
    }

    public static Quaternion UnpackRotation(uint word)
    {
        float a = Dequantize(word >> 20 & LargestCode), b = Dequantize(word >> 10 & LargestCode), c = Dequantize(word & LargestCode);
        // Rounded codes, or a word of arbitrary bits, can bring the squares above 1; without the
        // floor of 0 the root would be NaN.
        float left = MathF.Sqrt(MathF.Max(0f, 1f - a * a - b * b - c * c));
        return (word >> 30) switch
        {
            0 => new(left, a, b, c),
            1 => new(a, left, b, c),
            2 => new(a, b, left, c),
            _ => new(a, b, c, left),
        };
    }

    public readonly void Write(MessageWriter message)
    {
        // The clock travels in whole milliseconds: 12.3456 s is sent as 12346 and read as 12.346.
        message.UShort(Sequence).UInt((uint)(long)Math.Round(Timestamp * 1000, MidpointRounding.ToEven));
        message.Float(Position.X).Float(Position.Y).Float(Position.Z).UInt(PackRotation(Rotation));
        message.Half(LinearVelocity.X).Half(LinearVelocity.Y).Half(LinearVelocity.Z);
        message.Half(AngularVelocity.X).Half(AngularVelocity.Y).Half(AngularVelocity.Z);
        message.Float(Progress).Byte((byte)Flags).Byte(Slip).UShort(EngineRpm).UShort(EngineRedlineRpm);
        message.Byte(Throttle).Byte(EngineLoad).Byte(Brake).Byte(Gear);
        message.Byte((byte)Steer).Byte((byte)DriftAngle).Byte((byte)SlipYaw).Byte(Burnout).Byte(LimiterPulse);
    }

    /// <summary>
    /// The initialisers run from top to bottom, so their order is the byte order of Write. Change
    /// both together.
    /// </summary>
    public static VehicleSnapshot Read(ref MessageReader message) => new()
    {
        Sequence = message.UShort(),
        Timestamp = message.UInt() * 0.001,
        Position = new(message.Float(), message.Float(), message.Float()),
        Rotation = UnpackRotation(message.UInt()),
        LinearVelocity = new(message.Half(), message.Half(), message.Half()),
        AngularVelocity = new(message.Half(), message.Half(), message.Half()),
        Progress = message.Float(),
        Flags = (VehicleVisualFlags)message.Byte(),
        Slip = message.Byte(),
        EngineRpm = message.UShort(),
        EngineRedlineRpm = message.UShort(),
        Throttle = message.Byte(),
        EngineLoad = message.Byte(),
        Brake = message.Byte(),
        Gear = message.Byte(),
        Steer = (sbyte)message.Byte(),
        DriftAngle = (sbyte)message.Byte(),
        SlipYaw = (sbyte)message.Byte(),
        Burnout = message.Byte(),
        LimiterPulse = message.Byte(),
    };

    /// <summary>
    /// 0.5 becomes code 873, which Dequantize returns as about 0.4997. The clamp keeps a rounding
    /// overshoot from spilling into the neighbouring ten bits.
    /// </summary>
    static uint Quantize(float component) => (uint)Math.Clamp(
        Math.Round((double)((component + SmallestThreeRange) * SmallestThreeScale), MidpointRounding.ToEven), 0, LargestCode);

    static float Dequantize(uint code) => code / SmallestThreeScale - SmallestThreeRange;
}
