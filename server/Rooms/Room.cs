using System.Buffers.Binary;
using System.Security.Cryptography;
using LiteNetLib;

namespace Vantor.Server;

/// <summary>A meeting of two: the host, who opened it, and one guest.</summary>
public sealed class Room(string code, Dictionary<string, string> properties)
{
    public const int MostSeats = 2;

    ulong nextClient;

    public string Id { get; } = Guid.NewGuid().ToString();
    public string Code => code;
    public Dictionary<string, string> Properties => properties;
    public List<Seat> Seats { get; } = [];

    public Seat? Host => Seats.Find(seat => seat.IsHost);
    public Seat? Guest => Seats.Find(seat => !seat.IsHost);

    /// <summary>The host is client 0; a guest is a new client each time.</summary>
    /// <param name="former">The seat to which the same computer comes back.</param>
    public Seat Add(string player, string handle, bool isHost, long now, Seat? former = null)
    {
        var seat = new Seat(this, player, handle, isHost ? 0 : ++nextClient, now, former);
        Seats.Add(seat);
        return seat;
    }
}

/// <summary>One player's place in a room, with the secret that seals their datagrams.</summary>
public sealed class Seat
{
    readonly byte[] key = RandomNumberGenerator.GetBytes(32);

    internal Seat(Room room, string player, string handle, ulong client, long now, Seat? former)
    {
        Room = room;
        Player = player;
        Handle = handle;
        Client = client;
        SilentSince = now;
        Way = new SealedWay(BinaryPrimitives.ReadUInt64LittleEndian(RandomNumberGenerator.GetBytes(8)) | 1, key, atRelay: true);
        Tickets = [.. former?.Tickets ?? [], Ticket];
    }

    public Room Room { get; }
    public string Player { get; }
    public string Handle { get; }
    public ulong Client { get; }
    public SealedWay Way { get; }
    public string Ticket => $"{Way.Ticket:x16}";

    /// <summary>With those of the seats before it: their computer may not have heard of this one.</summary>
    public string[] Tickets { get; }

    public bool IsHost => Client == 0;

    /// <summary>None while the player is silent.</summary>
    public NetPeer? Peer { get; set; }
    public long SilentSince { get; set; }
    public byte[] Payload { get; set; } = [];

    /// <summary>The host has let this guest in.</summary>
    public bool IsApproved { get; set; }

    public RoomSeat ToWire(int port) => new()
    {
        room_id = Room.Id,
        code = Room.Code,
        is_host = IsHost,
        client_id = Client,
        properties = Room.Properties,
        players = Room.Seats.Count,
        port = port,
        ticket = Ticket,
        key = Convert.ToHexStringLower(key),
    };
}
