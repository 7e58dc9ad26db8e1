using System.Security.Cryptography;

namespace Vantor.Server;

/// <summary>All two-player rooms. They live in memory, and only while their host does.</summary>
public sealed class Rooms
{
    const int MostRooms = 500, MostRemembered = 2000, CodeLength = 6, TriesPerMinute = 10;
    const string CodeLetters = "ABCDEFGHJKMNPQRSTUVWXYZ23456789";

    /// <summary>A lost player tries for 27 s to come back.</summary>
    const long LongestSilence = 40_000;

    readonly Lock gate = new();
    readonly List<Room> rooms = [];
    readonly RateLimiter tries = new(TriesPerMinute, Moments.Minute);

    // Who met whom, for the results that arrive after their room has ended.
    readonly Queue<(string Room, string Host, string Guest)> meetings = [];

    /// <summary>Null where nobody else could join anyway.</summary>
    public Relay Relay { get; set; }

    public RoomSeat Create(Player host, Dictionary<string, string> properties, long now)
    {
        lock (gate)
        {
            if (Relay == null || rooms.Count >= MostRooms) throw new Refusal("relay_unavailable", 503);
            foreach (Room older in rooms.FindAll(room => room.Host?.Player == host.id)) End(older);
            var room = new Room(NewCode(), properties);
            rooms.Add(room);
            return Admit(room.Add(host.id, host.handle, isHost: true, now));
        }
    }

    public RoomSeat Join(Player guest, string code, long now)
    {
        tries.Admit(guest.id, now);
        lock (gate)
        {
            Room room = rooms.Find(room => room.Code == code) ?? throw new Refusal("room_not_found");
            if (SeatOf(room, guest) != null) throw new Refusal("already_member");
            if (room.Seats.Count >= Room.MostSeats) throw new Refusal("room_full");
            RoomSeat seat = Admit(room.Add(guest.id, guest.handle, isHost: false, now));
            Remember(room);
            Relay.AnnounceSeats(room);
            return seat;
        }
    }

    /// <summary>The same place with a new ticket and key; the old ones open no connection any more.</summary>
    /// <param name="ticket">As for <see cref="Leave"/>.</param>
    public RoomSeat Reconnect(Player player, string roomId, string ticket, long now)
    {
        lock (gate)
        {
            Room? room = rooms.Find(room => room.Id == roomId);
            Seat old = SeatOf(room, player, ticket) ?? throw new Refusal("room_not_found");
            Vacate(old);
            return Admit(old.Room.Add(player.id, player.handle, old.IsHost, now, former: old));
        }
    }

    public JoinedRoom[] Of(Player player)
    {
        lock (gate)
        {
            return [.. from room in rooms
                       let seat = SeatOf(room, player)
                       where seat != null
                       select new JoinedRoom { room_id = room.Id, code = room.Code, is_host = seat.IsHost }];
        }
    }

    /// <param name="ticket">One that the caller's computer has had there, since the player may by now sit there at another. Empty for whichever it is.</param>
    public void Leave(Player player, string roomId, string ticket)
    {
        lock (gate)
        {
            if (SeatOf(rooms.Find(room => room.Id == roomId), player, ticket) is { } seat) Remove(seat);
        }
    }

    public bool IsHostedBy(Player player, string code)
    {
        lock (gate) return rooms.Exists(room => room.Code == code && room.Host?.Player == player.id);
    }

    public bool HasPlaceIn(string code)
    {
        lock (gate) return rooms.Exists(room => room.Code == code && room.Seats.Count < Room.MostSeats);
    }

    public bool HaveMet(string roomId, string one, string other)
    {
        lock (gate)
        {
            return meetings.Any(met => met.Room == roomId && ((met.Host, met.Guest) == (one, other) || (met.Guest, met.Host) == (one, other)));
        }
    }

    /// <summary>Lets go of the seats that have been silent for too long.</summary>
    public void Sweep(long now)
    {
        lock (gate)
        {
            foreach (Seat seat in rooms.SelectMany(room => room.Seats).ToArray())
            {
                if (seat.Peer == null && now - seat.SilentSince > LongestSilence) Remove(seat);
            }
        }
    }

    /// <summary>Runs the relay's work on a room while no call changes it.</summary>
    public void Guarded(Action work)
    {
        lock (gate) work();
    }

    static Seat? SeatOf(Room? room, Player player, string ticket = "") =>
        room?.Seats.Find(seat => seat.Player == player.id && (ticket.Length == 0 || seat.Tickets.Contains(ticket)));

    RoomSeat Admit(Seat seat)
    {
        Relay.Open(seat);
        return seat.ToWire(Relay.Port);
    }

    /// <summary>Within the gate.</summary>
    internal void Remove(Seat seat)
    {
        if (seat.IsHost)
        {
            End(seat.Room);
            return;
        }
        Vacate(seat);
        Relay.AnnounceSeats(seat.Room);
    }

    void End(Room room)
    {
        if (!rooms.Remove(room)) return;
        foreach (Seat seat in room.Seats.ToArray()) Vacate(seat);
    }

    void Vacate(Seat seat)
    {
        seat.Room.Seats.Remove(seat);
        Relay.Close(seat);
    }

    void Remember(Room room)
    {
        meetings.Enqueue((room.Id, room.Host!.Player, room.Guest!.Player));
        if (meetings.Count > MostRemembered) meetings.Dequeue();
    }

    string NewCode()
    {
        string code;
        do code = RandomNumberGenerator.GetString(CodeLetters, CodeLength);
        while (rooms.Exists(room => room.Code == code));
        return code;
    }
}
