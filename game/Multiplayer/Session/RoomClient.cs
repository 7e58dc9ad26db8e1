using Vantor.Online;

namespace Vantor.Multiplayer;

/// <summary>The calls to the server that open, join and leave rooms. Each throws a <see cref="RoomException"/> when it fails.</summary>
static class RoomClient
{
    public static Task<MultiplayerSession> Create(Dictionary<string, string> properties) => Enter("create", new { properties });

    public static Task<MultiplayerSession> Join(string code) => Enter("join", new { code });

    public static Task<MultiplayerSession> Reconnect(MultiplayerSession lost) => Enter("reconnect", new { room_id = lost.Id, lost.Seat.ticket });

    public static Task Leave(MultiplayerSession session) => Ask("leave", new { room_id = session.Id, session.Seat.ticket });

    /// <summary>Gives up the guest's seat that the server still holds in the room of this code. False when there is none.</summary>
    public static async Task<bool> LeaveStale(string code)
    {
        JoinedRoom[] rooms = WireJson.ReadOrDefault<JoinedRoom[]>(await Ask("mine", new { })) ?? [];
        // A player who hosts the room on another computer would close it.
        if (Array.Find(rooms, room => !room.is_host && string.Equals(room.code, code, StringComparison.OrdinalIgnoreCase)) is not { } stale)
            return false;
        await Ask("leave", new { stale.room_id });
        return true;
    }

    static async Task<MultiplayerSession> Enter(string call, object arguments)
    {
        var seat = WireJson.ReadOrDefault<RoomSeat>(await Ask(call, arguments));
        return seat is { room_id: not null, ticket.Length: 16, key.Length: 64 }
            ? new MultiplayerSession(seat)
            : throw new RoomException(MultiplayerFailure.None);
    }

    static async Task<string> Ask(string call, object arguments)
    {
        if (SupabaseBootstrap.Instance is not { } backend) throw new RoomException(MultiplayerFailure.NetworkUnavailable);
        NetResponse response = await backend.AskRooms(call, arguments);
        return response.Ok ? response.Text : throw RoomException.For(response);
    }
}
