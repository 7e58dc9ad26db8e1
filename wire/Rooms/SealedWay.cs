using System.Buffers.Binary;
using System.Security.Cryptography;

namespace Vantor.Online;

/// <summary>
/// Seals the datagrams between one seat and the relay: ticket (8 bytes), counter (8), the contents under AES-256-GCM, tag (16).
/// Whatever was altered, repeated or made up does not open.
/// </summary>
public sealed class SealedWay(ulong ticket, byte[] key, bool atRelay) : IDisposable
{
    public const int Overhead = HeaderSize + TagSize;
    const int HeaderSize = 16, TagSize = 16, NonceSize = 12, Window = 64;

    readonly AesGcm sealing = new(key, TagSize), opening = new(key, TagSize);
    ulong sent, newest, seen;

    public ulong Ticket => ticket;

    /// <summary>The ticket that a datagram names; 0 for one that is too short.</summary>
    public static ulong TicketOf(ReadOnlySpan<byte> datagram) =>
        datagram.Length > Overhead ? BinaryPrimitives.ReadUInt64LittleEndian(datagram) : 0;

    /// <summary>Needs <see cref="Overhead"/> bytes of room behind the contents.</summary>
    /// <returns>The length of the datagram, which starts where the contents did.</returns>
    public int Seal(Span<byte> buffer, int length)
    {
        lock (sealing)
        {
            buffer[..length].CopyTo(buffer[HeaderSize..]);
            BinaryPrimitives.WriteUInt64LittleEndian(buffer, ticket);
            BinaryPrimitives.WriteUInt64LittleEndian(buffer[8..], ++sent);
            Span<byte> contents = buffer.Slice(HeaderSize, length);
            Span<byte> nonce = stackalloc byte[NonceSize];
            WriteNonce(nonce, fromRelay: atRelay, sent);
            sealing.Encrypt(nonce, contents, contents, buffer.Slice(HeaderSize + length, TagSize), buffer[..HeaderSize]);
            return length + Overhead;
        }
    }

    /// <returns>The length of the contents, now at the buffer's start; 0 for a datagram to be dropped.</returns>
    public int Open(Span<byte> buffer)
    {
        if (TicketOf(buffer) != ticket) return 0;
        ulong counter = BinaryPrimitives.ReadUInt64LittleEndian(buffer[8..]);
        int length = buffer.Length - Overhead;
        Span<byte> nonce = stackalloc byte[NonceSize];
        WriteNonce(nonce, fromRelay: !atRelay, counter);
        lock (opening)
        {
            if (!IsFresh(counter)) return 0;
            Span<byte> contents = buffer.Slice(HeaderSize, length);
            try
            {
                opening.Decrypt(nonce, contents, buffer.Slice(HeaderSize + length, TagSize), contents, buffer[..HeaderSize]);
            }
            catch (AuthenticationTagMismatchException)
            {
                return 0;
            }
            Remember(counter);
            contents.CopyTo(buffer);
            return length;
        }
    }

    public void Dispose()
    {
        lock (sealing) sealing.Dispose();
        lock (opening) opening.Dispose();
    }

    static void WriteNonce(Span<byte> nonce, bool fromRelay, ulong counter)
    {
        BinaryPrimitives.WriteInt32LittleEndian(nonce, fromRelay ? 1 : 0);
        BinaryPrimitives.WriteUInt64LittleEndian(nonce[4..], counter);
    }

    bool IsFresh(ulong counter) =>
        counter > newest || (newest - counter < Window && (seen >> (int)(newest - counter) & 1) == 0);

    void Remember(ulong counter)
    {
        if (counter > newest)
        {
            seen = counter - newest < Window ? seen << (int)(counter - newest) : 0;
            newest = counter;
        }
        seen |= 1ul << (int)(newest - counter);
    }
}
