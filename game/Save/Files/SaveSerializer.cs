using System.Buffers;
using System.Buffers.Binary;
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Vantor.Save;

/// <summary>The save file: four letters of magic, the envelope's length, the envelope as JSON, the tree as gzipped JSON.</summary>
public static partial class SaveSerializer
{
    const int LengthOffset = 4;
    const int EnvelopeOffset = 8;

    static readonly UTF8Encoding Utf8 = new(encoderShouldEmitUTF8Identifier: false, throwOnInvalidBytes: true);

    // Garage slots hold JSON of their own, whose every quote the default encoder would spell in six bytes.
    static readonly JsonWriterOptions Compact = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, SkipValidation = true };

    // A career's text is large enough that a new buffer for each commit sets off full collections.
    [ThreadStatic] static ArrayBufferWriter<byte>? payloadBuffer;

    public static ReadOnlySpan<byte> FileMagic => "VNSV"u8;

    public static string Serialize(PlayerSaveData data) => Utf8.GetString(BorrowPayload(data));

    /// <summary>The tree's JSON as UTF-8, good only until the next tree is written.</summary>
    internal static ReadOnlySpan<byte> BorrowPayload(PlayerSaveData data)
    {
        (payloadBuffer ??= new()).ResetWrittenCount();
        using (var writer = new Utf8JsonWriter(payloadBuffer, Compact))
            JsonSerializer.Serialize(writer, data, SaveJson.Default.PlayerSaveData);
        return payloadBuffer.WrittenSpan;
    }

    public static PlayerSaveData Deserialize(string payloadJson) => Deserialize(Utf8.GetBytes(payloadJson));

    internal static PlayerSaveData Deserialize(ReadOnlySpan<byte> payload)
    {
        var data = JsonSerializer.Deserialize(payload, SaveJson.Default.PlayerSaveData) ?? new PlayerSaveData();
        data.Normalize();
        return data;
    }

    public static byte[] Encode(PlayerSaveData data, PlayerSaveEnvelope envelope, out string payloadJson)
    {
        payloadJson = Serialize(data);
        return EncodePayload(payloadJson, envelope);
    }

    public static byte[] Encode(PlayerSaveData data, PlayerSaveEnvelope envelope) => EncodePayload(BorrowPayload(data), envelope);

    public static byte[] EncodePayload(string payloadJson, PlayerSaveEnvelope envelope) =>
        EncodePayload(Utf8.GetBytes(payloadJson), envelope);

    /// <summary>Builds a whole file, and completes the envelope with the payload's sizes and hash.</summary>
    internal static byte[] EncodePayload(ReadOnlySpan<byte> payload, PlayerSaveEnvelope envelope)
    {
        byte[] compressed = Compress(payload);
        envelope.magic = SaveSchema.Magic;
        envelope.envelopeVersion = SaveSchema.EnvelopeVersion;
        envelope.uncompressedPayloadBytes = payload.Length;
        envelope.compressedPayloadBytes = compressed.Length;
        envelope.payloadSha256 = Sha256Hex(compressed);
        return Assemble(envelope, compressed);
    }

    internal static byte[] Assemble(PlayerSaveEnvelope envelope, ReadOnlySpan<byte> compressed)
    {
        byte[] header = JsonSerializer.SerializeToUtf8Bytes(envelope, SaveJson.Default.PlayerSaveEnvelope);
        byte[] file = [.. FileMagic, 0, 0, 0, 0, .. header, .. compressed];
        WriteInt32(file, LengthOffset, header.Length);
        return file;
    }

    public static byte[] Compress(ReadOnlySpan<byte> payload)
    {
        using var compressed = new MemoryStream(payload.Length / 4 + 64);
        using (var gzip = new GZipStream(compressed, CompressionLevel.Optimal, leaveOpen: true)) gzip.Write(payload);
        return compressed.ToArray();
    }

    /// <summary>The stream must inflate to exactly the expected length.</summary>
    public static byte[]? Decompress(byte[] bytes, int offset, int count, int expectedLength)
    {
        using var gzip = new GZipStream(new MemoryStream(bytes, offset, count, writable: false), CompressionMode.Decompress);
        var payload = GC.AllocateUninitializedArray<byte>(Math.Max(expectedLength, 0));
        bool filled = gzip.ReadAtLeast(payload, payload.Length, throwOnEndOfStream: false) == payload.Length;
        return filled && gzip.ReadByte() < 0 ? payload : null;
    }

    public static string Sha256Hex(byte[] bytes) => Sha256Hex(bytes, 0, bytes.Length);

    public static string Sha256Hex(byte[] bytes, int offset, int count) =>
        Convert.ToHexStringLower(SHA256.HashData(bytes.AsSpan(offset, count)));

    public static void WriteInt32(byte[] buffer, int offset, int value) =>
        BinaryPrimitives.WriteInt32LittleEndian(buffer.AsSpan(offset), value);

    public static int ReadInt32(byte[] buffer, int offset) => BinaryPrimitives.ReadInt32LittleEndian(buffer.AsSpan(offset));
}
