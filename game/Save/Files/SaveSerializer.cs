using System.Buffers.Binary;
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Vantor.Save;

/// <summary>The save file: four letters of magic, the envelope's length, the envelope as JSON, the tree as gzipped JSON.</summary>
public static partial class SaveSerializer
{
    const int LengthOffset = 4;
    const int EnvelopeOffset = 8;

    static readonly UTF8Encoding Utf8 = new(encoderShouldEmitUTF8Identifier: false, throwOnInvalidBytes: true);

    public static ReadOnlySpan<byte> FileMagic => "VNSV"u8;

    public static string Serialize(PlayerSaveData data) => JsonSerializer.Serialize(data, SaveJson.Default.PlayerSaveData);

    public static PlayerSaveData Deserialize(string payloadJson)
    {
        var data = JsonSerializer.Deserialize(payloadJson, SaveJson.Default.PlayerSaveData) ?? new PlayerSaveData();
        data.Normalize();
        return data;
    }

    public static byte[] Encode(PlayerSaveData data, PlayerSaveEnvelope envelope, out string payloadJson)
    {
        payloadJson = Serialize(data);
        return EncodePayload(payloadJson, envelope);
    }

    /// <summary>Builds a whole file, and completes the envelope with the payload's sizes and hash.</summary>
    public static byte[] EncodePayload(string payloadJson, PlayerSaveEnvelope envelope)
    {
        byte[] payload = Utf8.GetBytes(payloadJson);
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

    public static byte[] Compress(byte[] payload)
    {
        using var compressed = new MemoryStream(payload.Length / 4 + 64);
        using (var gzip = new GZipStream(compressed, CompressionLevel.Optimal, leaveOpen: true)) gzip.Write(payload);
        return compressed.ToArray();
    }

    /// <summary>Null unless the stream inflates to exactly the expected length.</summary>
    public static byte[] Decompress(byte[] bytes, int offset, int count, int expectedLength)
    {
        using var gzip = new GZipStream(new MemoryStream(bytes, offset, count, writable: false), CompressionMode.Decompress);
        var payload = new byte[Math.Max(expectedLength, 0)];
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
