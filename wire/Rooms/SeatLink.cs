using System.Globalization;
using System.Net;
using System.Net.Sockets;
using LiteNetLib;

namespace Vantor.Online;

/// <summary>A player's connection to the relay. Its events are raised within <see cref="Poll"/>.</summary>
public sealed class SeatLink : INetEventListener, IDisposable
{
    const int HeartbeatMs = 500, ConnectMs = 1000, MostFragments = 160;

    /// <summary>After so long without a word the other end counts as gone, here and at the relay. A test gives both more time.</summary>
    public static int LongestSilenceMs { get; set; } = 10_000;

    readonly NetManager transport;
    readonly SealedWay way;
    readonly NetPeer peer;

    public SeatLink(RoomSeat seat, IPEndPoint relay, ReadOnlySpan<byte> payload)
    {
        way = new SealedWay(ulong.Parse(seat.ticket, NumberStyles.HexNumber), Convert.FromHexString(seat.key), atRelay: false);
        transport = new NetManager(this, new SeatLayer(way))
        {
            AutoRecycle = true,
            PingInterval = HeartbeatMs,
            ReconnectDelay = ConnectMs,
            MaxConnectAttempts = LongestSilenceMs / ConnectMs,
            DisconnectTimeout = LongestSilenceMs,
            MaxFragmentsCount = MostFragments,
            IPv6Enabled = relay.AddressFamily == AddressFamily.InterNetworkV6,
        };
        if (!transport.Start()) throw new IOException("There is no free UDP port.");
        peer = transport.Connect(relay, payload);
    }

    public delegate void Receiver(ReadOnlySpan<byte> message, bool reliable);

    public event Action? Connected;

    /// <summary>With true when the relay ended the connection, as it does for a room that is over.</summary>
    public event Action<bool>? Disconnected;

    public event Receiver? Received;

    public bool IsConnected => peer.ConnectionState == ConnectionState.Connected;
    public int RoundTripMs => peer.RoundTripTime;

    public void Poll() => transport.PollEvents();

    public void Send(ReadOnlySpan<byte> message, bool reliable)
    {
        if (IsConnected) peer.Send(message, reliable ? DeliveryMethod.ReliableOrdered : DeliveryMethod.Unreliable);
    }

    /// <summary>Sends now what would otherwise wait for the transport's next round.</summary>
    public void Flush() => transport.TriggerUpdate();

    /// <summary>Ends the connection for good: the relay does not wait for this player to come back.</summary>
    public void LeaveSeat() => peer.Disconnect([RelayMessage.Farewell]);

    public void Dispose()
    {
        transport.Stop();
        way.Dispose();
    }

    void INetEventListener.OnPeerConnected(NetPeer connected) => Connected?.Invoke();

    void INetEventListener.OnPeerDisconnected(NetPeer disconnected, DisconnectInfo info) =>
        Disconnected?.Invoke(info.Reason is DisconnectReason.RemoteConnectionClose or DisconnectReason.ConnectionRejected);

    void INetEventListener.OnNetworkReceive(NetPeer sender, NetPacketReader reader, byte channel, DeliveryMethod delivery) =>
        Received?.Invoke(reader.GetRemainingBytesSpan(), delivery == DeliveryMethod.ReliableOrdered);

    void INetEventListener.OnConnectionRequest(ConnectionRequest request) => request.RejectForce();

    void INetEventListener.OnNetworkError(IPEndPoint endPoint, SocketError error) { }

    void INetEventListener.OnNetworkReceiveUnconnected(IPEndPoint sender, NetPacketReader reader, UnconnectedMessageType type) { }

    void INetEventListener.OnNetworkLatencyUpdate(NetPeer measured, int latency) { }
}
