/*
 * Defines what a slot stores and decides whether text read back can be used. Serialize stamps a
 * checksum over the other fields and writes JSON; TryParse hands the text to Fault, which parses
 * it and returns the first reason to reject it, or null. A rejected record never reaches the
 * caller.
 */
using System.Text;
using System.Text.Json;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// What one slot holds, and how it is told from damage.
public static partial class SupabaseSessionStore
{
    public sealed record Record
    {
        public int version = CurrentVersion;
        /// <summary>
        /// The default of 0 fails the check in Fault, so a record must get a generation of at least
        /// 1 before it is stored.
        /// </summary>
        public long generation;
        public string accessToken = "", refreshToken = "", previousRefreshToken = "", userId = "";
        public long expiresAt;    // Unix seconds
        public bool isAnonymous = true;
        public long updatedAt;
        public string checksum = "";

        /// <summary>
        /// Replaces the generated text of a record, which would list the public fields and so put
        /// the tokens in the log.
        /// </summary>
        public override string ToString() => $"generation {generation}, user {userId}";
    }

    /// <summary>
    /// Texts are Base64-encoded, so a "|" inside one cannot pass for a separator: "a|b" becomes
    /// "YXxi". Changing the fields, their order or their form makes records already stored fail
    /// their check.
    /// </summary>
    public static string ComputeChecksum(Record record)
    {
        static string Encoded(string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(text ?? ""));
        return Digest.Sha256Hex(
            string.Join('|', record.version, record.generation, Encoded(record.accessToken), Encoded(record.refreshToken),
            Encoded(record.previousRefreshToken), Encoded(record.userId), record.expiresAt, record.isAnonymous ? 1 : 0, record.updatedAt));
    }

    public static string Serialize(Record record)
    {
        // This changes the caller's record too; Save later reads the checksum from it.
        record.checksum = ComputeChecksum(record);
        return WireJson.Write(record);
    }

    public static bool TryParse(string json, string label, [NotNullWhen(true)] out Record? record)
    {
        record = null;
        string slot = $"Credential slot '{label}'";
        if (string.IsNullOrWhiteSpace(json))
        {
            Think(Session, $"{slot} is empty.");
            return false;
        }
        if (Fault(json, out Record? read) is { } fault)
        {
            Warn(Session, $"{slot} {fault}");
            return false;
        }
        record = read!;
        Think(Session, $"{slot} is valid: {record}, "
            + $"written {UnixMoment(record.updatedAt)}, expires {UnixMoment(record.expiresAt)}.");
        return true;
    }

    /// <summary>
    /// The record may be set even when a fault is returned, so only a null result makes it usable.
    /// </summary>
    static string? Fault(string json, out Record? record)
    {
        record = null;
        try
        {
            record = WireJson.Read<Record>(json);
        }
        catch (JsonException exception)
        {
            return "threw while parsing: " + exception.Message;
        }
        if (record == null) return "did not deserialize into a record.";
        if (record.version != CurrentVersion) return $"is version {record.version}, expected {CurrentVersion}.";
        if (record.generation < 1) return $"has generation {record.generation}; a real record starts at 1.";
        if (!IsValidUserId(record.userId)) return $"has an invalid user id {Quote(record.userId)}.";
        if (string.IsNullOrWhiteSpace(record.refreshToken)) return "has no refresh token, so it could never restore a session.";
        string computed = ComputeChecksum(record);
        if (computed == record.checksum) return null;
        return $"failed its checksum (stored {Head(record.checksum)}, computed {Head(computed)}): the bytes were edited or truncated.";
    }

    /// <summary>
    /// The limit lets a damaged checksum shorter than 8 characters be logged without throwing.
    /// </summary>
    static string Head(string value) => string.IsNullOrEmpty(value) ? "<empty>" : value[..Math.Min(8, value.Length)];
}
