using System.Security.Cryptography.X509Certificates;
using System.Text.RegularExpressions;
using System.Web;

namespace Vantor.Online;

/// <summary>What a player needs to join a server, in one text: "https://HOST:7440/#key=…+pin=…".</summary>
/// <remarks>Whoever forgets the quotes must not lose half of it to the shell, so it holds no sign that a shell takes for its own.</remarks>
/// <param name="Key">Without it nobody signs up.</param>
/// <param name="Pin">The one public key to accept, as <see cref="PinOf"/> gives it; empty leaves it to the system's trust.</param>
public sealed record ServerAddress(string Origin, string Key, string Pin = "")
{
    public bool IsLoopback { get; } = new Uri(Origin).IsLoopback;

    /// <summary>The whole address, key and all.</summary>
    public string Text => $"{Origin}/#key={Key}{(Pin.Length > 0 ? "+pin=" + Pin : "")}";

    /// <summary>Null for anything but HTTPS, or plain HTTP to this computer, with a key.</summary>
    public static ServerAddress? Parse(string? text)
    {
        if (!Uri.TryCreate(Bare(text), UriKind.Absolute, out Uri? uri) || uri.UserInfo.Length > 0) return null;
        if (uri.Scheme != Uri.UriSchemeHttps && !(uri.Scheme == Uri.UriSchemeHttp && uri.IsLoopback)) return null;
        var values = HttpUtility.ParseQueryString(uri.Fragment.TrimStart('#').Replace('+', '&'));
        string key = values["key"] ?? "", pin = values["pin"] ?? "";
        if (key.Length == 0 || !key.All(char.IsAsciiLetterOrDigit) || !pin.All(char.IsAsciiHexDigit)) return null;
        return new ServerAddress(uri.GetLeftPart(UriPartial.Authority), key, pin.ToLowerInvariant());
    }

    /// <summary>
    /// An address, link or driver's tag without what shells and chats leave round it: quotes, a sentence's full stop, invisible marks.
    /// </summary>
    public static string Bare(string? text) => Regex.Match(text ?? "", "[A-Za-z0-9](.*[A-Za-z0-9])?", RegexOptions.Singleline).Value;

    public static string PinOf(X509Certificate2 certificate) => Digest.Sha256Hex(certificate.PublicKey.ExportSubjectPublicKeyInfo());

    public override string ToString() => Origin;
}
