using Vantor.Online;

namespace Vantor.Multiplayer;

public enum MultiplayerFailure : byte
{
    None, InvalidCode, SessionNotFound, SessionFull, HostUnavailable, NetworkUnavailable, RelayFailure, Timeout, IncompatibleVersion,
    ServiceFailure,
}

/// <summary>How hosting or joining went, with a sentence for the player when it did not.</summary>
public readonly record struct MultiplayerOperationResult(bool Success, MultiplayerFailure Failure, string Message)
{
    public static MultiplayerOperationResult Ok => new(true, MultiplayerFailure.None, "");

    public static MultiplayerOperationResult Fail(MultiplayerFailure failure, string message) => new(false, failure, message);
}

/// <summary>The other player's game speaks another version.</summary>
sealed class MultiplayerVersionException : Exception;

/// <summary>A room could not be had. The kind of failure is told by the server's code, never by the wording of a message.</summary>
sealed class RoomException(MultiplayerFailure failure, bool alreadyMember = false) : Exception($"Room call failed: {failure}.")
{
    /// <summary>None when the server only said that it did not work.</summary>
    public MultiplayerFailure Failure => failure;

    /// <summary>The server still holds this player's seat from an earlier visit.</summary>
    public bool AlreadyMember => alreadyMember;

    public static RoomException For(NetResponse response) => response.ErrorMessage switch
    {
        "room_full" => new(MultiplayerFailure.SessionFull),
        "room_not_found" or "invalid_request" => new(MultiplayerFailure.SessionNotFound),
        "relay_unavailable" => new(MultiplayerFailure.RelayFailure),
        "already_member" => new(MultiplayerFailure.None, alreadyMember: true),
        _ => new(response.Outcome == NetOutcome.Offline ? MultiplayerFailure.NetworkUnavailable : MultiplayerFailure.None),
    };
}
