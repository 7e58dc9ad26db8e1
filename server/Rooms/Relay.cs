/*
 * Carries messages over UDP between the host and the guest of a room. RelayLayer, beneath the
 * LiteNetLib transport, tells by address which seat a datagram belongs to. One thread polls the
 * transport, and the event handlers run there within rooms.Guarded. OnConnectionRequest ties a
 * connection to its seat, OnPeerConnected announces it, the host's verdict approves the guest, and
 * OnNetworkReceive then passes messages across. The handlers, Close and AnnounceSeats share one
 * writer, so their calls must not overlap.
 */
using System.Net;
using System.Net.Sockets;
using LiteNetLib;

namespace Vantor.Server;

/// <summary>
/// Passes messages between the two seats of a room, so that neither player opens a port or learns the other's address.
/// A guest hears nothing and is not heard until the host has let them in.
/// </summary>
public sealed class Relay : INetEventListener, IDisposable
{
    const int PingMs = 500, MostFragments = 160, MostWaiting = 2000;
    const int BusyPauseMs = 1, IdlePauseMs = 15;

    // Players can garble what lies under their seal, and must not fill the host's log with it.
    static Relay() => NetDebug.Logger = new NoLog();

    readonly RelayLayer layer = new();
    readonly Rooms rooms;
    readonly Func<long> clock;
    readonly NetManager transport;
    readonly MessageWriter writer = new();
    readonly Thread thread;
    /// <summary>
    /// Dispose sets it on one thread and the loop reads it on another.
    /// </summary>
    volatile bool stopping;

    /// <param name="port">Any free one if this one is taken.</param>
    public Relay(Rooms rooms, Func<long> clock, IPAddress address, int port)
    {
        (this.rooms, this.clock) = (rooms, clock);
        transport = new NetManager(this, layer)
        {
            AutoRecycle = true,
            DisconnectTimeout = SeatLink.LongestSilenceMs,
            PingInterval = PingMs,
            MaxFragmentsCount = MostFragments,
            IPv6Enabled = address.Equals(IPAddress.IPv6Any),
        };
        IPAddress v4 = IPAddress.IsLoopback(address) ? IPAddress.Loopback : IPAddress.Any;
        // The second try, with port 0, takes any free port, so callers must read Port for the one
        // in use.
        if (!transport.Start(v4, IPAddress.IPv6Any, port) && !transport.Start(v4, IPAddress.IPv6Any, 0))
            throw new IOException("The relay found no UDP port.");
        // Starts last, when the fields that the loop uses are set. As a background thread it does
        // not keep the process alive.
        thread = new Thread(Run) { Name = "Relay", IsBackground = true };
        thread.Start();
    }

    public int Port => transport.LocalPort;

    public void Open(Seat seat) => layer.Open(seat);

    /// <summary>Ends the seat's connection, if it has one; its ticket opens no other.</summary>
    public void Close(Seat seat)
    {
        // This only marks the time. The layer lets the seat's datagrams pass a while longer, so
        // the disconnect below can still get through.
        layer.Close(seat);
        if (!seat.IsHost) TellHost(seat, RelayMessage.GuestLeft);
        seat.Peer?.Disconnect();
        // With no peer on the seat, the later OnPeerDisconnected finds none and does not tell the
        // host a second time.
        seat.Peer = null;
    }

    public void AnnounceSeats(Room room) =>
        room.Seats.ForEach(seat => Tell(seat, writer.Start(RelayMessage.Seats).Byte((byte)room.Seats.Count)));

    public void Dispose()
    {
        stopping = true;
        // The loop must have ended before the transport stops. Called on the relay's own thread,
        // this would wait for itself.
        thread.Join();
        transport.Stop();
    }

    void INetEventListener.OnConnectionRequest(ConnectionRequest request)
    {
        Seat? seat = layer.SeatAt(request.RemoteEndPoint);
        // The layer still knows a closed seat for a while, so the room is asked too. The payload
        // is limited because TellHost writes its length as one byte.
        if (seat == null || !seat.Room.Seats.Contains(seat) || request.Data.AvailableBytes > RelayMessage.LargestPayload)
        {
            request.RejectForce();
            return;
        }
        seat.Payload = request.Data.GetRemainingBytes();
        // Once the new peer is in place, SeatOf gives null for the old one, and its late events
        // cannot clear the new connection.
        seat.Peer?.Disconnect();
        seat.Peer = request.Accept();
        seat.Peer.Tag = seat;
    }

    void INetEventListener.OnPeerConnected(NetPeer peer)
    {
        if (SeatOf(peer) is not { } seat) return;
        // Runs when either side connects. If the guest came first, the host hears of them now; if
        // the host is still missing, Send drops the news.
        if (seat.Room.Guest is { Peer: not null } guest) TellHost(guest, RelayMessage.GuestArrived);
        Tell(seat, writer.Start(RelayMessage.Seats).Byte((byte)seat.Room.Seats.Count));
    }

    void INetEventListener.OnPeerDisconnected(NetPeer peer, DisconnectInfo info)
    {
        if (SeatOf(peer) is not { } seat) return;
        (seat.Peer, seat.SilentSince) = (null, clock());
        // A single Farewell byte means the player left on purpose, and the seat goes. After any
        // other loss the relay keeps the seat, and the other side is told.
        if (info.AdditionalData is { AvailableBytes: 1 } word && word.GetByte() == RelayMessage.Farewell) rooms.Remove(seat);
        else if (!seat.IsHost) TellHost(seat, RelayMessage.GuestLeft);
        else if (seat.Room.Guest is { } guest) Tell(guest, writer.Start(RelayMessage.HostSilent));
        // A guest whose connection broke must be let in anew.
        seat.IsApproved = false;
    }

    void INetEventListener.OnNetworkReceive(NetPeer peer, NetPacketReader reader, byte channel, DeliveryMethod delivery)
    {
        // The span lies in the reader's buffer, which AutoRecycle takes back after this method, so
        // it must not be kept.
        ReadOnlySpan<byte> message = reader.GetRemainingBytesSpan();
        if (message.IsEmpty || SeatOf(peer) is not { } seat) return;
        // The first byte decides. Messages meant for the relay are not passed on, and from a guest
        // they are ignored.
        if (RelayMessage.IsForRelay(message[0]))
        {
            if (seat.IsHost) ReadVerdict(seat, message);
        }
        else if (seat.Room.Guest is { IsApproved: true } guest && (seat.IsHost ? guest : seat.Room.Host) is { } other) Send(other, message, delivery);
    }

    void INetEventListener.OnNetworkError(IPEndPoint endPoint, SocketError error) { }

    void INetEventListener.OnNetworkReceiveUnconnected(IPEndPoint sender, NetPacketReader reader, UnconnectedMessageType type) { }

    void INetEventListener.OnNetworkLatencyUpdate(NetPeer peer, int latency) { }

    /// <summary>None for a connection that a newer one has replaced.</summary>
    static Seat? SeatOf(NetPeer peer) => peer.Tag is Seat seat && seat.Peer == peer ? seat : null;

    void Run()
    {
        while (!stopping)
        {
            rooms.Guarded(transport.PollEvents);
            rooms.Sweep(clock());
            layer.Sweep();
            // Sends what the handlers have queued now, without waiting for the transport's next
            // update.
            if (transport.ConnectedPeersCount > 0) transport.TriggerUpdate();
            Thread.Sleep(transport.ConnectedPeersCount > 0 ? BusyPauseMs : IdlePauseMs);
        }
    }

    void ReadVerdict(Seat host, ReadOnlySpan<byte> message)
    {
        var reader = new MessageReader(message);
        (byte kind, ulong client, bool admitted) = (reader.Byte(), reader.ULong(), reader.Bool());
        // The verdict names the client it is about, so a late one for an earlier guest does not
        // admit the next.
        if (kind != RelayMessage.Verdict || !reader.IsWhole || host.Room.Guest is not { Peer: not null } guest || guest.Client != client) return;
        guest.IsApproved = admitted;
        if (admitted)
        {
            Tell(guest, writer.Start(RelayMessage.Welcome)
                .Fixed(host.Player, RelayMessage.IdSize).Fixed(host.Handle, RelayMessage.HandleSize));
        }
        else guest.Peer.Disconnect();
    }

    void TellHost(Seat guest, byte news)
    {
        // The news is lost without a host, but OnPeerConnected repeats an arrival when the host
        // connects.
        if (guest.Room.Host is not { } host) return;
        writer.Start(news).ULong(guest.Client);
        if (news == RelayMessage.GuestArrived)
        {
            writer.Fixed(guest.Player, RelayMessage.IdSize).Fixed(guest.Handle, RelayMessage.HandleSize)
                .Byte((byte)guest.Payload.Length).Raw(guest.Payload);
        }
        Tell(host, writer);
    }

    static void Tell(Seat seat, MessageWriter message) => Send(seat, message.Written, DeliveryMethod.ReliableOrdered);

    static void Send(Seat seat, ReadOnlySpan<byte> message, DeliveryMethod delivery)
    {
        if (seat?.Peer is not { } peer) return;
        bool whole = delivery is DeliveryMethod.ReliableOrdered or DeliveryMethod.ReliableUnordered;
        // LiteNetLib splits only these two reliable kinds and throws on others that are too large.
        // Those are dropped here, as the network might have done.
        if (!whole && message.Length > peer.GetMaxSinglePacketSize(delivery)) return;
        // A player who takes nothing in is as good as gone.
        if (whole && peer.GetPacketsCountInReliableQueue(0, delivery == DeliveryMethod.ReliableOrdered) > MostWaiting) peer.Disconnect();
        else peer.Send(message, delivery);
    }

    sealed class NoLog : INetLogger
    {
        public void WriteNet(NetLogLevel level, string text, params object[] arguments) { }
    }
}
