/*
 * Turns the bytes of a save file back into an envelope and a tree, and reports damage as a status
 * with a reason. Decode runs the stages in a fixed order: the header, the version check, the
 * payload's size and hash, unzipping, migration of older text, and last ReadTree with validation
 * and repair. Each stage leans on what the earlier ones have established, such as an offset within
 * the array or text known to be UTF-8. The two peek methods stop after the header, so they tell
 * nothing about the payload.
 */
using System.Text;
using System.Text.Json;

namespace Vantor.Save;

public static partial class SaveSerializer
{
    const int MinHeaderBytes = 3;
    const int MinPayloadBytes = 2;

    /// <summary>
    /// A stored length of 300 puts the payload at 8 + 300 = 308. Use payloadOffset only on true, as
    /// a refusal can leave it set.
    /// </summary>
    public static bool TryReadHeader(byte[]? bytes, [NotNullWhen(true)] out PlayerSaveEnvelope? envelope, out int payloadOffset, out string? error)
    {
        envelope = null;
        payloadOffset = 0;
        if (bytes == null || bytes.Length < EnvelopeOffset) return Refusal.Of("truncated container", out error);
        if (!bytes.AsSpan().StartsWith(FileMagic)) return Refusal.Of("not a Vantor save", out error);

        int length = ReadInt32(bytes, LengthOffset);
        payloadOffset = EnvelopeOffset + length;
        // The length comes straight from the file, so its range is tested first: near int.MaxValue
        // the sum above can wrap to a negative offset, which the second test alone would let
        // through.
        if (!IsPlausibleHeader(length) || bytes.Length < payloadOffset) return Refusal.Of("truncated or implausible header", out error);

        PlayerSaveEnvelope? header;
        try
        {
            header = JsonSerializer.Deserialize(Utf8.GetString(bytes, EnvelopeOffset, length), SaveJson.Default.PlayerSaveEnvelope);
        }
        catch (Exception exception) when (exception is JsonException or DecoderFallbackException)
        {
            return Refusal.Of("header: " + exception.Message, out error);
        }
        // The JSON text null parses without an exception and gives a null header, which is refused
        // here.
        if (!IsComplete(header)) return Refusal.Of("header fields missing", out error);

        envelope = header;
        error = null;
        return true;
    }

    public static PlayerSaveEnvelope? PeekEnvelope(byte[] bytes) => TryReadHeader(bytes, out var envelope, out _, out _) ? envelope : null;

    /// <summary>Reads only the head of a file. Nothing when it has no readable envelope, for whatever reason.</summary>
    public static PlayerSaveEnvelope? PeekEnvelopeFile(string path)
    {
        if (!File.Exists(path)) return null;
        try
        {
            using var file = File.OpenRead(path);
            var head = new byte[EnvelopeOffset];
            file.ReadExactly(head);
            int length = ReadInt32(head, LengthOffset);
            // Bounds the buffer before it grows, so a damaged length cannot ask for a huge one.
            if (!IsPlausibleHeader(length)) return null;

            // Resizing keeps the first eight bytes, because TryReadHeader checks the magic and the
            // length again.
            Array.Resize(ref head, EnvelopeOffset + length);
            file.ReadExactly(head, EnvelopeOffset, length);
            return PeekEnvelope(head);
        }
        catch (Exception exception) when (SaveFiles.IsFileError(exception))
        {
            return null;
        }
    }

    /// <summary>Checks a whole file, and with <paramref name="deserialize"/> also builds, validates and repairs its tree.</summary>
    public static SaveDecodeResult Decode(byte[]? bytes, bool deserialize = true)
    {
        if (bytes == null || bytes.Length == 0) return SaveDecodeResult.Fail(SaveDecodeStatus.Missing, "empty");
        if (!TryReadHeader(bytes, out var envelope, out int offset, out string? error)) return Corrupt(error, null);

        const int Current = SaveSchema.CurrentSchemaVersion;
        int schema = envelope.schemaVersion;
        // Tested before the payload, so a save from a newer game is reported as newer even when
        // its payload would fail the checks below.
        if (schema > Current || envelope.minimumReaderVersion > Current)
        {
            string newer = $"schema {schema} (min reader {envelope.minimumReaderVersion}) is newer than {Current}";
            return SaveDecodeResult.Fail(SaveDecodeStatus.UnsupportedNewer, newer, envelope);
        }
        if (schema < 1) return Corrupt($"invalid schema {schema}", envelope);
        if (!TryReadPayload(bytes, offset, envelope, out byte[]? payload, out error)) return Corrupt(error, envelope);
        // The hash covers the stored bytes, so migration has to come after it. The result then
        // carries the migrated text, while the envelope still gives the schema and sizes of the
        // file as read.
        if (schema < Current && !TryMigrate(ref payload, schema, out error)) return Corrupt(error, envelope);

        return deserialize ? ReadTree(payload, envelope) : new SaveDecodeResult { Envelope = envelope, Payload = payload };
    }

    static bool TryMigrate(ref byte[] payload, int schema, out string? error)
    {
        if (!SaveSchema.TryMigrate(Utf8.GetString(payload), schema, out string migrated, out _, out error)) return false;
        payload = Utf8.GetBytes(migrated);
        return true;
    }

    static bool TryReadPayload(byte[] bytes, int offset, PlayerSaveEnvelope envelope, [NotNullWhen(true)] out byte[]? payload, out string? error)
    {
        payload = null;
        int count = bytes.Length - offset;
        if (count != envelope.compressedPayloadBytes)
            return Refusal.Of($"payload is {count} bytes, envelope says {envelope.compressedPayloadBytes}", out error);
        // Decompress allocates this many bytes up front, so the claimed size is limited first.
        if (envelope.uncompressedPayloadBytes is < MinPayloadBytes or > SaveSchema.MaxUncompressedPayloadBytes)
            return Refusal.Of("implausible payload size", out error);
        if (Sha256Hex(bytes, offset, count) != envelope.payloadSha256) return Refusal.Of("SHA-256 mismatch", out error);

        try
        {
            payload = Decompress(bytes, offset, count, envelope.uncompressedPayloadBytes);
            if (payload == null) return Refusal.Of("payload length mismatch", out error);
            Utf8.GetCharCount(payload);    // throws on what is not UTF-8
            error = null;
            return true;
        }
        catch (Exception exception) when (exception is InvalidDataException or IOException)
        {
            return Refusal.Of("gzip: " + exception.Message, out error);
        }
        catch (DecoderFallbackException exception)
        {
            return Refusal.Of("utf8: " + exception.Message, out error);
        }
    }

    static SaveDecodeResult ReadTree(byte[] payload, PlayerSaveEnvelope envelope)
    {
        PlayerSaveData? data;
        try
        {
            data = JsonSerializer.Deserialize(payload, SaveJson.Default.PlayerSaveData);
        }
        catch (JsonException exception)
        {
            return Corrupt("json: " + exception.Message, envelope);
        }
        if (data == null) return Corrupt("json: empty root", envelope);

        string? repairedFrom = null;
        // A tree that passes is returned as parsed; only a failing one is normalized and checked a
        // second time.
        if (!SaveValidator.Validate(data).IsValid)
        {
            data.Normalize();
            var result = SaveValidator.ValidateWithRepairs(data, out int danglingFitments, out _, out string? brokenRules);
            if (!result.IsValid) return Corrupt("invalid: " + result.Summary, envelope);
            repairedFrom = brokenRules ?? $"{danglingFitments} fitted part(s) without their car";
        }
        // Payload keeps the text from before the repair, so it can differ from Data when
        // RepairedFrom is set.
        return new SaveDecodeResult { Envelope = envelope, Payload = payload, Data = data, RepairedFrom = repairedFrom };
    }

    static bool IsPlausibleHeader(int length) => length is >= MinHeaderBytes and <= SaveSchema.MaxHeaderBytes;

    /// <summary>
    /// A null header or string fails the pattern too. The envelope version must match exactly, so
    /// raising that constant makes files written before it unreadable.
    /// </summary>
    static bool IsComplete([NotNullWhen(true)] PlayerSaveEnvelope? header) => header is
    {
        magic: SaveSchema.Magic,
        envelopeVersion: SaveSchema.EnvelopeVersion,
        lineageId.Length: > 0,
        commitId.Length: > 0,
        payloadSha256.Length: > 0,
    };

    static SaveDecodeResult Corrupt(string? error, PlayerSaveEnvelope? envelope) =>
        SaveDecodeResult.Fail(SaveDecodeStatus.Corrupt, error, envelope);
}
