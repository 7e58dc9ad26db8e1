namespace Vantor.Online;

/// <summary>A player's place in a two-player room, with all that the way to its relay needs.</summary>
public sealed class RoomSeat
{
    public string? room_id, code;
    public bool is_host;
    public ulong client_id;
    public Dictionary<string, string> properties = [];
    public int players;

    /// <summary>The relay's UDP port, on the server's own address.</summary>
    public int port;

    /// <summary>Both in hexadecimal digits.</summary>
    public string ticket = "", key = "";
}

/// <summary>A room in which the caller still holds a seat.</summary>
public sealed class JoinedRoom
{
    public string? room_id, code;
    public bool is_host;
}
