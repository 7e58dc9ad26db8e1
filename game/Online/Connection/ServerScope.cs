namespace Vantor.Online;

/// <summary>
/// Keeps apart what the game knows of each server, so that no token, marker, cached answer or waiting result reaches another.
/// The private server's things go by their plain names.
/// </summary>
public static class ServerScope
{
    public const string Private = "private";
    const string CurrentKey = "Vantor.Server";

    /// <summary>The chosen server's origin, or <see cref="Private"/>. It is set before the client is made, and remembered.</summary>
    public static string Current
    {
        get => Preferences.GetString(CurrentKey, Private);
        set => Preferences.SetString(CurrentKey, value);
    }

    public static bool IsPrivate => Current == Private;

    /// <summary>Where this server's cache and outboxes lie.</summary>
    public static string Folder =>
        IsPrivate ? Folders.Persistent : Path.Combine(Folders.Persistent, "Servers", Digest.Sha1Hex(Current)[..16]);

    /// <summary>A key of the preferences or the vault, for this server.</summary>
    public static string Key(string key) => IsPrivate ? key : $"{key}@{Current}";
}
