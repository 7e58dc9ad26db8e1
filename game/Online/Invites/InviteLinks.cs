using System.Text.RegularExpressions;
using Vantor.Race;

namespace Vantor.Online;

/// <summary>The links with which players invite each other. They arrive as "./play LINK" or as text dropped on the window.</summary>
public static class InviteLinks
{
    const string Scheme = "vantor";
    const int LongestLink = 300;

    /// <summary>The server's host and port. The private server has none, and its links begin "vantor://".</summary>
    public static string? Host => ServerScope.IsPrivate ? null : new Uri(ServerScope.Origin).Authority;

    /// <summary>The link that the game was started with.</summary>
    public static string? LaunchUrl { get; set; }

    static string Start => ServerScope.IsPrivate ? Scheme + "://" : ServerScope.Origin + "/";

    public static string FriendLink(string handle) => $"{Start}friend?name={Encode(handle)}";

    public static string LobbyLink(string joinCode, string hostHandle) => $"{Start}lobby?code={Encode(joinCode)}&host={Encode(hostHandle)}";

    public static void Install()
    {
        if (ExplorerTestSession.Active) return;
        Window.TextDropped -= Receive;
        Window.TextDropped += Receive;
        Receive(LaunchUrl);
        LaunchUrl = null;
        InstallReferrer.ReadOnce(Receive);
    }

    /// <summary>Takes the link in a text, which may be the whole message that came with it. Anything else is ignored.</summary>
    public static void Receive(string? text)
    {
        if (WordsOf(text).FirstOrDefault(word => TryParse(word, out _, out _, out _)) is not { } link)
        {
            if (WordsOf(text).Any(LeadsElsewhere)) InviteInbox.AddForeign();
            return;
        }
        TryParse(link, out string? kind, out string? handle, out string? code);
        if (kind == "friend") InviteInbox.AddFriend(handle!);
        else InviteInbox.SetLobby(code!, handle);
    }

    /// <summary>The driver whom a shared message names, by handle or link.</summary>
    public static string? HandleIn(string text) => WordsOf(text)
        .Select(word => SupabaseBootstrap.NormalizeFriendHandle(word) ?? (TryParse(word, out _, out string? handle, out _) ? handle : null))
        .FirstOrDefault(handle => handle != null);

    /// <summary>The code in a shared lobby link.</summary>
    public static string? LobbyCodeIn(string text) =>
        WordsOf(text).Select(word => TryParse(word, out _, out _, out string? code) ? code : null).FirstOrDefault(code => code != null);

    public static bool TryParse(string url, out string? kind, out string? handle, out string? code)
    {
        kind = handle = code = null;
        if (string.IsNullOrWhiteSpace(url) || url.Length > LongestLink) return false;
        if (PathAndQuery(url.Trim())?.Split('?', 2) is not [var path, var query] || ValuesOf(query) is not { } values) return false;

        switch (path.Trim('/').ToLowerInvariant())
        {
            case "friend" or "friend.html" when SupabaseBootstrap.NormalizeFriendHandle(values.GetValueOrDefault("name")) is { } friend:
                (kind, handle) = ("friend", friend);
                return true;
            case "lobby" or "lobby.html"
                when values.GetValueOrDefault("code") is { Length: >= 4 and <= 12 } typed && typed.All(char.IsAsciiLetterOrDigit):
                (kind, code) = ("lobby", typed.ToUpperInvariant());
                handle = SupabaseBootstrap.NormalizeFriendHandle(values.GetValueOrDefault("host"));
                return true;
            default:
                return false;
        }
    }

    internal static string? Decode(string text) => Regex.IsMatch(text, "%(?![0-9A-Fa-f]{2})") ? null : Uri.UnescapeDataString(text);

    /// <summary>An invite to a server on which the player is not.</summary>
    static bool LeadsElsewhere(string word) =>
        word.Split("://", 2) is ["http" or "https", var rest] && rest.Split('/', 2) is [_, var path] && TryParse(path, out _, out _, out _);

    static IEnumerable<string> WordsOf(string? text) =>
        (text ?? "").Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries).Select(ServerAddress.Bare);

    static string Encode(string value) => Uri.EscapeDataString((value ?? "").Replace('#', '-'));

    static string? PathAndQuery(string url)
    {
        if (url.Split("://", 2) is not [var scheme, var rest]) return url;
        scheme = scheme.ToLowerInvariant();
        if (scheme == Scheme) return rest;
        if (scheme is not ("https" or "http") || Host == null || rest.Split('/', 2) is not [var host, var path]) return null;
        host = host.ToLowerInvariant();
        return host == Host || host == "www." + Host ? path : null;
    }

    static Dictionary<string, string>? ValuesOf(string query)
    {
        var values = new Dictionary<string, string>();
        foreach (string piece in query.Split('&'))
        {
            if (piece.Split('=', 2) is not [{ Length: > 0 } key, var value]) continue;
            if (Decode(value.Replace('+', ' ')) is not { } decoded) return null;
            values[key.ToLowerInvariant()] = decoded;
        }
        return values;
    }
}
