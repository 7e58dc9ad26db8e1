/*
 * Seals outgoing datagrams and opens incoming ones in place, with the SealedWay that a subclass
 * picks; where it has none, the length becomes 0.
 */
using System.Net;
using LiteNetLib.Layers;

namespace Vantor.Online;

/// <summary>Lies between the transport and the socket, so that nothing unsealed passes either way.</summary>
public abstract class SealedLayer() : PacketLayerBase(SealedWay.Overhead)
{
    public sealed override void ProcessInboundPacket(ref IPEndPoint endPoint, ref byte[] data, ref int length) =>
        length = WayFrom(endPoint, SealedWay.TicketOf(data.AsSpan(0, length))) is { } way ? Open(way, endPoint, data.AsSpan(0, length)) : 0;

    /// <summary>
    /// The span runs to the array's end, since Seal needs 32 bytes more than the contents: 100
    /// become 132.
    /// </summary>
    public sealed override void ProcessOutBoundPacket(ref IPEndPoint endPoint, ref byte[] data, ref int offset, ref int length) =>
        length = WayTo(endPoint)?.Seal(data.AsSpan(offset), length) ?? 0;

    /// <summary>
    /// The ticket is read before the tag is checked, so it is only a claim until Open succeeds.
    /// </summary>
    protected abstract SealedWay? WayFrom(IPEndPoint sender, ulong ticket);

    protected abstract SealedWay? WayTo(IPEndPoint receiver);

    protected virtual int Open(SealedWay way, IPEndPoint sender, Span<byte> datagram) => way.Open(datagram);
}

/// <summary>A player's side, which knows one way only.</summary>
public sealed class SeatLayer(SealedWay way) : SealedLayer
{
    /// <summary>
    /// The ticket can be ignored here, as SealedWay.Open itself returns 0 for a foreign one.
    /// </summary>
    protected override SealedWay WayFrom(IPEndPoint sender, ulong ticket) => way;

    protected override SealedWay WayTo(IPEndPoint receiver) => way;
}
