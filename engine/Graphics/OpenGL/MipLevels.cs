using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;
using Silk.NET.OpenGL;

namespace Vantor.Engine;

/// <summary>The smaller versions of a picture, made here because a software driver takes ten times as long over them.</summary>
static class MipLevels
{
    const ushort Whole = 256;
    const ulong EachChannel = 0x0001_0001_0001_0001;

    /// <summary>Uploads all levels but the first.</summary>
    public static unsafe void Upload(GL gl, TextureTarget target, ReadOnlySpan<uint> pixels, Int2 size)
    {
        Int2 half = SizeBelow(size);
        // The runtime's pools would keep this for good.
        uint* memory = (uint*)NativeMemory.Alloc((nuint)(half.X * half.Y), sizeof(uint));
        for (int level = 1; size != Int2.One; level++)
        {
            half = SizeBelow(size);
            var smaller = new Span<uint>(memory, half.X * half.Y);
            Halve(level == 1 ? pixels : new ReadOnlySpan<uint>(memory, size.X * size.Y), size, smaller);
            gl.TexImage2D(target, level, InternalFormat.Rgba8, (uint)half.X, (uint)half.Y, 0, PixelFormat.Rgba, PixelType.UnsignedByte,
                MemoryMarshal.AsBytes(smaller));
            size = half;
        }
        NativeMemory.Free(memory);
    }

    public static Int2 SizeBelow(Int2 size) => new(Math.Max(size.X / 2, 1), Math.Max(size.Y / 2, 1));

    /// <summary>
    /// Each new pixel mixes the four round its middle; in a picture of odd size they weigh differently. The target may begin where the
    /// source does: no pixel is read again once its place is written.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]      // it is needed most while the game starts, when nothing else is optimised
    public static void Halve(ReadOnlySpan<uint> source, Int2 size, Span<uint> target)
    {
        Int2 smaller = SizeBelow(size);
        int stepX = (size.X << 16) / smaller.X, stepY = (size.Y << 16) / smaller.Y;
        var half = Vector128.Create((ushort)(Whole / 2));
        for (int y = 0, v = (stepY - 0x10000) / 2; y < smaller.Y; y++, v += stepY)
        {
            ReadOnlySpan<uint> upper = source.Slice((v >> 16) * size.X, size.X);
            ReadOnlySpan<uint> lower = source.Slice(Math.Min((v >> 16) + 1, size.Y - 1) * size.X, size.X);
            ushort share = (ushort)(v >> 8 & 0xFF);
            Vector128<ushort> lowerShare = Vector128.Create(share), upperShare = Vector128.Create((ushort)(Whole - share));
            Span<uint> row = target.Slice(y * smaller.X, smaller.X);
            for (int x = 0, u = (stepX - 0x10000) / 2; x < row.Length; x++, u += stepX)
            {
                Vector128<ushort> pair = PairAt(upper, u >> 16) * upperShare + PairAt(lower, u >> 16) * lowerShare + half >> 8;
                ulong right = (ulong)(u >> 8 & 0xFF), left = Whole - right;
                Vector128<ushort> weighed = pair * Vector128.Create(left * EachChannel, right * EachChannel).AsUInt16();
                Vector128<ushort> sum = weighed + Vector128.Shuffle(weighed.AsUInt64(), Vector128.Create(1ul, 0ul)).AsUInt16() + half >> 8;
                row[x] = Vector128.Narrow(sum, sum).AsUInt32().ToScalar();
            }
        }
    }

    /// <summary>For pictures of one channel whose sides are powers of two.</summary>
    public static void Halve(ReadOnlySpan<byte> source, Int2 size, Span<byte> target)
    {
        Int2 smaller = SizeBelow(size);
        for (int y = 0; y < smaller.Y; y++)
        {
            ReadOnlySpan<byte> lower = source.Slice(2 * y * size.X, size.X);
            ReadOnlySpan<byte> upper = source.Slice(Math.Min(2 * y + 1, size.Y - 1) * size.X, size.X);
            for (int x = 0; x < smaller.X; x++)
            {
                int right = Math.Min(2 * x + 1, size.X - 1);
                target[y * smaller.X + x] = (byte)((lower[2 * x] + lower[right] + upper[2 * x] + upper[right] + 2) / 4);
            }
        }
    }

    /// <summary>The channels of a pixel and of the one to its right.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static Vector128<ushort> PairAt(ReadOnlySpan<uint> row, int x)
    {
        ulong pair = row[x] | (ulong)row[Math.Min(x + 1, row.Length - 1)] << 32;
        return Vector128.WidenLower(Vector128.CreateScalar(pair).AsByte());
    }
}
