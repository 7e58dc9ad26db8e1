using System.Text;

namespace Vantor.Online;

public enum NetAuth { Anon, User }

/// <summary>One call to the server.</summary>
public sealed class NetRequest
{
    public const int DefaultTimeoutSeconds = 15;
    public const int TransferTimeoutSeconds = 45;

    public string Channel = SupabaseLog.Rpc;
    public string Label = "";
    public string Method = "POST";

    /// <summary>From "/" on. A whole address is sent only when it is the server's own.</summary>
    public required string Path;

    public byte[]? Body;

    /// <summary>What the log shows in place of the body.</summary>
    public string? LogBody;

    public string ContentType = "application/json";
    public NetAuth Auth = NetAuth.User;
    public int TimeoutSeconds = DefaultTimeoutSeconds;

    /// <summary>Name, value, name, value.</summary>
    public string[]? Headers;

    public bool BinaryResponse;

    /// <summary>Tests the connection or makes the session, so it goes out even when other calls are held back.</summary>
    public bool Probe;

    /// <summary>Goes out even when this build is too old or the server is under maintenance.</summary>
    public bool AllowWhenOutdated;

    public string Json
    {
        init => (Body, LogBody) = (Encoding.UTF8.GetBytes(value), value);
    }

    public static NetRequest Rpc(string function, string? json = null, string? channel = null) =>
        new() { Channel = channel ?? SupabaseLog.Rpc, Label = function, Path = "/rest/v1/rpc/" + function, Json = json ?? "{}" };
}
