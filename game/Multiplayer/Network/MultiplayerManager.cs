using System.Net;
using System.Text;
using Vantor.Online;

namespace Vantor.Multiplayer;

/// <summary>
/// The connection between the two players of a session, by way of the relay. The host is client 0 and lets guests in;
/// whatever else arrives is handed to the race object of the session.
/// </summary>
public sealed class MultiplayerManager : Component
{
    public const ulong HostId = 0, NoClient = ulong.MaxValue;

    readonly Dictionary<ulong, RemotePlayer> clients = [];
    readonly HashSet<ulong> announced = [];
    readonly MessageWriter writer = new();
    SeatLink? link;
    RoomSeat? seat;
    byte[] connectionData = [];

    /// <summary>Who a client is, as the server knows them.</summary>
    public readonly record struct RemotePlayer(string PlayerId, string Handle);

    /// <summary>Says why a connecting player is refused; empty lets them in.</summary>
    public Func<byte[], ulong, string>? ConnectionApproval { get; set; }

    public event Action<ulong>? ClientConnected, ClientDisconnected;

    /// <summary>The way to the relay is gone, though nobody ended it.</summary>
    public event Action? TransportFailed;

    /// <summary>The session has ended, or the host has refused this device.</summary>
    public event Action? RemovedFromSession;

    /// <summary>The host has lost the relay, and may come back.</summary>
    public event Action? HostSilent;

    /// <summary>How many seats of the session are taken.</summary>
    public event Action<int>? SeatsChanged;

    public static MultiplayerManager? Instance { get; private set; }

    /// <summary>Leads to the relay by another way; tests put a bad network there.</summary>
    internal static Func<IPEndPoint, IPEndPoint> Detour { get; set; } = static relay => relay;

    [MemberNotNullWhen(true, nameof(link))]
    public bool IsListening => link is { IsConnected: true };
    public bool IsServer => seat is { is_host: true };

    /// <summary>For a guest once the host has let them in.</summary>
    [MemberNotNullWhen(true, nameof(link))]
    public bool IsConnectedClient => IsListening && (IsServer || clients.Count > 0);

    public ulong LocalClientId => seat?.client_id ?? NoClient;

    /// <summary>The others, without this device.</summary>
    public IReadOnlyCollection<ulong> RemoteClientIds => clients.Keys;

    /// <summary>To the relay and back, in milliseconds.</summary>
    public int RoundTripMs => link?.RoundTripMs ?? 0;

    /// <summary>What this device shows the host on its way in.</summary>
    public void SetConnectionData(string text) => connectionData = Encoding.UTF8.GetBytes(text);

    /// <summary>Connects a seat to its relay, as host or as guest, in place of any earlier connection.</summary>
    public async Task Connect(MultiplayerSession session)
    {
        IPEndPoint relay = Detour(await SupabaseBootstrap.Instance.FindRelay(session.Seat.port));
        Disconnect();
        // The others have gone nowhere while a host comes back.
        if (!session.IsHost) clients.Clear();
        announced.Clear();
        seat = session.Seat;
        link = new SeatLink(seat, relay, connectionData);
        link.Received += OnReceived;
        link.Disconnected += OnLinkLost;
    }

    /// <summary>Ends the connection and the race object with it.</summary>
    public void Shutdown()
    {
        Disconnect();
        MultiplayerRaceController.Instance?.Despawn();
        seat = null;
        clients.Clear();
    }

    public bool TryGetPlayer(ulong client, out RemotePlayer player) => clients.TryGetValue(client, out player);

    public void Send(ReadOnlySpan<byte> message, bool reliable)
    {
        if (!IsConnectedClient || clients.Count == 0) return;
        link.Send(message, reliable);
    }

    public override string ToString() => $"{base.ToString()}, client {LocalClientId}";

    protected override void OnCreate() => Instance = this;

    // Before the race object's frame, so that it works with the newest news.
    protected override int Order => HookOrder.Input;

    protected override void OnFrame() => link?.Poll();

    protected override void OnDestroy()
    {
        link?.LeaveSeat();
        Disconnect();
        if (Instance == this) Instance = null;
    }

    internal void Flush() => link?.Flush();

    void Disconnect()
    {
        link?.Dispose();
        link = null;
    }

    void OnLinkLost(bool sentAway)
    {
        Disconnect();
        if (sentAway) RemovedFromSession.Raise();
        else TransportFailed.Raise();
    }

    void OnReceived(ReadOnlySpan<byte> message, bool reliable)
    {
        if (message.IsEmpty) return;
        if (RelayMessage.IsForRelay(message[0])) ReadNews(message);
        else if (clients.Count > 0) Deliver(message);
    }

    void Deliver(ReadOnlySpan<byte> message)
    {
        if (MultiplayerRaceController.Instance == null && !IsServer && MultiplayerRaceController.IsSpawning(message))
            MultiplayerRaceController.Create().Spawn(this);
        MultiplayerRaceController.Instance?.Receive(IsServer ? clients.Keys.Last() : HostId, message);
    }

    void ReadNews(ReadOnlySpan<byte> message)
    {
        var reader = new MessageReader(message);
        switch (reader.Byte())
        {
            case RelayMessage.GuestArrived when IsServer:
                ulong guest = reader.ULong();
                var player = new RemotePlayer(reader.Fixed(RelayMessage.IdSize), reader.Fixed(RelayMessage.HandleSize));
                byte[] payload = new byte[reader.Byte()];
                for (int i = 0; i < payload.Length; i++) payload[i] = reader.Byte();
                if (reader.IsWhole) Judge(guest, player, payload);
                break;
            case RelayMessage.GuestLeft when IsServer:
                Drop(reader.ULong());
                break;
            case RelayMessage.Welcome when !IsServer:
                clients[HostId] = new RemotePlayer(reader.Fixed(RelayMessage.IdSize), reader.Fixed(RelayMessage.HandleSize));
                ClientConnected.Raise(LocalClientId);
                break;
            case RelayMessage.HostSilent when !IsServer:
                HostSilent.Raise();
                break;
            case RelayMessage.Seats:
                if (IsServer) DropTheMissing();
                SeatsChanged.Raise(reader.Byte());
                break;
        }
    }

    /// <summary>Those who have gone or come back anew while the host was away.</summary>
    void DropTheMissing() => Array.ForEach([.. clients.Keys.Except(announced)], Drop);

    void Drop(ulong guest)
    {
        if (clients.Remove(guest)) ClientDisconnected.Raise(guest);
    }

    void Judge(ulong guest, RemotePlayer player, byte[] payload)
    {
        // Their old places would leave no room for a guest who lost the connection together with the host.
        if (!clients.ContainsKey(guest)) DropTheMissing();
        bool admitted = clients.ContainsKey(guest) || string.IsNullOrEmpty(ConnectionApproval?.Invoke(payload, guest));
        link!.Send(writer.Start(RelayMessage.Verdict).ULong(guest).Bool(admitted).Written, reliable: true);
        if (!admitted) return;
        announced.Add(guest);
        clients[guest] = player;
        ClientConnected.Raise(guest);
    }
}
