namespace Vantor.Online;

/// <summary>
/// What the relay itself and the players tell each other, by the first byte. All else it passes on unread, from seat to seat.
/// Each goes reliably and in order.
/// </summary>
public static class RelayMessage
{
    /// <summary>To the host: client id, player id and handle as the server knows them, and the payload. It waits for a verdict.</summary>
    public const byte GuestArrived = 0xF0;

    /// <summary>To the host: client id.</summary>
    public const byte GuestLeft = 0xF1;

    /// <summary>From the host: client id, and whether the guest is let in.</summary>
    public const byte Verdict = 0xF2;

    /// <summary>To the guest who was let in: the host's player id and handle.</summary>
    public const byte Welcome = 0xF3;

    /// <summary>To the guest: the host's connection is gone, though the host may yet come back.</summary>
    public const byte HostSilent = 0xF4;

    /// <summary>To both: how many seats are taken. A host who came back has by then heard of every guest who is still there.</summary>
    public const byte Seats = 0xF5;

    /// <summary>The last word of a player who closes the game. Without it the relay keeps the seat for a while.</summary>
    public const byte Farewell = 0xF6;

    public const int IdSize = 64, HandleSize = 32, LargestPayload = 128;

    public static bool IsForRelay(byte kind) => kind >= 0xF0;
}
