/*
 * Turns bodies, URLs, times and sizes into short text for log lines. Body passes its text through
 * Scrub, which runs MaskField for each name in SecretFields, and then flattens and cuts it.
 * MaskField puts a length and a fingerprint in place of the value.
 */
using System.Text.RegularExpressions;

namespace Vantor.Online;

// How values are worded, so that no secret and no host reaches the log.
public static partial class SupabaseLog
{
    const int NormalBodyLimit = 300, VerboseBodyLimit = 4000;

    /// <summary>
    /// Matched exactly, including case, as JSON field names. A new secret field must be added here
    /// to be masked.
    /// </summary>
    static readonly string[] SecretFields =
    [
        "access_token", "refresh_token", "previousRefreshToken", "accessToken", "refreshToken", "id_token", "provider_token",
        "provider_refresh_token", "p_device_hash", "serverAuthCode", "ticket", "key",
    ];

    public static string Body(string body)
    {
        if (string.IsNullOrEmpty(body)) return "<empty>";
        // Masking comes before the cut, so length and fingerprint describe the whole value. A line
        // of 350 characters at a limit of 300 ends in "... (+50 chars)".
        string line = Scrub(body).Replace("\r", "").Replace('\n', ' ');
        int limit = IsVerbose ? VerboseBodyLimit : NormalBodyLimit;
        return line.Length <= limit ? line : $"{line[..limit]}... (+{line.Length - limit} chars)";
    }

    public static string Scrub(string json) => string.IsNullOrEmpty(json) ? json : SecretFields.Aggregate(json, MaskField);

    public static string MaskField(string json, string field)
    {
        if (!json.Contains(field)) return json;
        // An escaped character is taken as a pair, so \" does not end the value early. Only string
        // values match, and the closing quote stays in place: "ticket":"abc" becomes
        // "ticket":"<ticket len 3, id ...>".
        string pattern = $"""("{Regex.Escape(field)}"\s*:\s*")((?:[^"\\]|\\.)*)""";
        return Regex.Replace(
            json, pattern, hit => $"{hit.Groups[1]}<{field} len {hit.Groups[2].Length}, id {Fingerprint(hit.Groups[2].Value)}>");
    }

    /// <summary>Equal secrets give equal fingerprints, so lines can be compared without showing one.</summary>
    public static string Fingerprint(string value) => string.IsNullOrEmpty(value) ? "--------" : Digest.Sha256Hex(value)[..8];

    public static string Shorten(string url)
    {
        if (string.IsNullOrEmpty(url)) return "<no url>";
        int scheme = url.IndexOf("://", StringComparison.Ordinal);
        int path = scheme < 0 ? -1 : url.IndexOf('/', scheme + 3);
        return path < 0 ? url : url[path..];
    }

    public static string UnixMoment(long unixSeconds)
    {
        // FromUnixTimeSeconds throws beyond this upper limit.
        if (unixSeconds < 1 || unixSeconds > DateTimeOffset.MaxValue.ToUnixTimeSeconds()) return "unknown";
        long ahead = unixSeconds - OnlineClock.NowUnix;
        // With the clock at 1000, 1060 gives "in 60s", 940 gives "60s ago" and 1000 gives "0s
        // ago".
        string distance = ahead > 0 ? $"in {ahead}s" : $"{-ahead}s ago";
        return $"{unixSeconds} ({DateTimeOffset.FromUnixTimeSeconds(unixSeconds).ToLocalTime():HH:mm:ss}, {distance})";
    }

    public static string Quote(string? value) => string.IsNullOrEmpty(value) ? "<empty>" : $"'{value}'";

    /// <summary>
    /// 1023 gives "1023 B"; 1536 gives "1.5 KiB (1536 B)".
    /// </summary>
    public static string Bytes(long count) => count < 1024 ? $"{count} B" : $"{count / 1024.0:F1} KiB ({count} B)";
}
