/*
 * Carries the outcome of decoding a save to recovery, which picks among a folder's files by Status
 * and reads Envelope for their place in the history.
 */
namespace Vantor.Save;

public enum SaveDecodeStatus { Ok, Missing, Corrupt, UnsupportedNewer }

/// <summary>What came of reading one save file.</summary>
public sealed class SaveDecodeResult
{
    public SaveDecodeStatus Status { get; init; }
    public PlayerSaveEnvelope? Envelope { get; init; }
    /// <summary>
    /// Decoded from the UTF-8 payload on first use and then kept; without a payload it stays null.
    /// </summary>
    public string? PayloadJson => field ??= Payload == null ? null : System.Text.Encoding.UTF8.GetString(Payload);
    public PlayerSaveData? Data { get; init; }
    public string? Error { get; init; }

    /// <summary>The rules that the stored tree broke, when it had to be repaired.</summary>
    public string? RepairedFrom { get; init; }

    [MemberNotNullWhen(true, nameof(Envelope), nameof(Data), nameof(Payload))]
    public bool Ok => Status == SaveDecodeStatus.Ok;
    public bool Repaired => RepairedFrom != null;

    internal byte[]? Payload { get; init; }
    internal string Failure => $"{Status}: {Error}";

    /// <summary>
    /// Takes the envelope along when there is one, because SaveRecovery compares its versions
    /// before it believes an UnsupportedNewer result.
    /// </summary>
    public static SaveDecodeResult Fail(SaveDecodeStatus status, string? error, PlayerSaveEnvelope? envelope = null) =>
        new() { Status = status, Error = error, Envelope = envelope };
}
