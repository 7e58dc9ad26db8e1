using System.Security.Cryptography;
using System.Text;

namespace Vantor.Online;

/// <summary>Hashes and secrets as lower-case hexadecimal digits.</summary>
public static class Digest
{
    public static string Sha256Hex(ReadOnlySpan<byte> bytes) => Convert.ToHexStringLower(SHA256.HashData(bytes));

    public static string Sha256Hex(string text) => Sha256Hex(Encoding.UTF8.GetBytes(text));

    /// <summary>For names of cached things only.</summary>
    public static string Sha1Hex(string text) => Convert.ToHexStringLower(SHA1.HashData(Encoding.UTF8.GetBytes(text)));

    public static string NewSecret() => RandomNumberGenerator.GetHexString(64, lowercase: true);
}
