namespace Vantor.Online;

/// <summary>
/// Keeps apart what the game knows of each server, so that no token, marker, cached answer or waiting result reaches another.
/// The private server's things go by their plain names, and a server with the same certificate is the same one at any address.
/// </summary>
public static class ServerScope
{
    public const string Private = "private";
    const string CurrentKey = "Vantor.Server", OriginKey = "Vantor.ServerOrigin", PinKey = "Vantor.ServerPin", KnownPinKey = "Vantor.ServerOfPin.";

    /// <summary>The origin at which the game first met the chosen server, or <see cref="Private"/>. Known before the client is made.</summary>
    public static string Current
    {
        get => Preferences.GetString(CurrentKey, Private);
        set => Preferences.SetString(CurrentKey, value);
    }

    public static bool IsPrivate => Current == Private;

    /// <summary>False for a server chosen by a version that kept its certificate only in the vault.</summary>
    public static bool IsNoted => Preferences.Has(Key(OriginKey));

    /// <summary>Where others find the server now.</summary>
    public static string Origin => OriginOf(Current);

    /// <summary>What every computer calls this server, whenever they met.</summary>
    public static string Identity => Preferences.GetString(Key(PinKey), Current);

    /// <summary>Where this server's cache and outboxes lie.</summary>
    public static string Folder =>
        IsPrivate ? Folders.Persistent : Path.Combine(Folders.Persistent, "Servers", Digest.Sha1Hex(Current)[..16]);

    /// <summary>A key of the preferences or the vault, for this server.</summary>
    public static string Key(string key) => IsPrivate ? key : KeyOf(Current, key);

    public static void Choose(ServerAddress address)
    {
        // Another server may have moved to where this one was.
        string newcomer = OriginOf(address.Origin) == address.Origin ? address.Origin : $"{address.Origin}#{address.Pin}";
        Current = address.Pin.Length > 0 ? Preferences.GetString(KnownPinKey + address.Pin, newcomer) : newcomer;
        Note(address);
    }

    /// <summary>Remembers by what the chosen server will be known again.</summary>
    public static void Note(ServerAddress address)
    {
        // Its host may have to say localhost, where an invite would lead nobody else.
        if (!address.IsLoopback || new Uri(Origin).IsLoopback) Preferences.SetString(Key(OriginKey), address.Origin);
        if (address.Pin.Length == 0) return;
        Preferences.SetString(Key(PinKey), address.Pin);
        Preferences.SetString(KnownPinKey + address.Pin, Current);
    }

    static string KeyOf(string server, string key) => $"{key}@{server}";

    static string OriginOf(string server) => Preferences.GetString(KeyOf(server, OriginKey), server);
}
