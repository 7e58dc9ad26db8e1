/*
 * Reads through to the seat that RoomClient checked for a room id; only PlayerCount is kept here
 * and changes later.
 */
using Vantor.Online;

namespace Vantor.Multiplayer;

/// <summary>The room that this device is in.</summary>
public sealed class MultiplayerSession(RoomSeat seat)
{
    public string Id => seat.room_id!;
    public string Code => seat.code ?? "";
    public bool IsHost => seat.is_host;
    public IReadOnlyDictionary<string, string> Properties => seat.properties ?? [];
    public int PlayerCount { get; internal set; } = seat.players;

    internal RoomSeat Seat => seat;
}
