namespace Vantor.Online;

public enum NetOutcome { Ok, Offline, NotSignedIn, Unauthorized, Rejected, ServerError, UpdateRequired }

/// <summary>How a call ended. Every call gets exactly one.</summary>
/// <param name="Code">The HTTP status; 0 when nothing was received.</param>
/// <param name="Data">The body's bytes, only on success.</param>
public readonly record struct NetResponse(NetOutcome Outcome, long Code, string? Text, byte[]? Data = null)
{
    /// <summary>Stands in until the answer has come, so that a call cut short never counts as a success.</summary>
    public static NetResponse None => new(NetOutcome.ServerError, 0, "no_answer");

    /// <summary>The body, the transport's error, or why nothing was sent.</summary>
    public string Text { get => field ?? ""; } = Text ?? "";

    public bool Ok => Outcome == NetOutcome.Ok;

    /// <summary>The server answered, and asking again would change nothing.</summary>
    public bool IsDefinitive => Outcome is NetOutcome.Unauthorized or NetOutcome.Rejected;

    /// <summary>The trouble is the session's or the server's, so a later try may do better.</summary>
    public bool IsServerSide => Outcome is NetOutcome.NotSignedIn or NetOutcome.Unauthorized or NetOutcome.ServerError;

    /// <summary>The error code in the body; empty when it has none.</summary>
    public string ErrorMessage => WireJson.ReadOrDefault<PostgrestError>(Text)?.message ?? "";

    public bool Mentions(params string[] codes) => codes.Any(Text.Contains);
}
