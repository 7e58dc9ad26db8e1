using System.Text;

namespace Vantor.Engine;

/// <summary>The bytes of a ".txt", ".bytes" or ".json" file, for code that reads a format of its own.</summary>
public sealed class DataAsset(byte[] bytes) : Asset
{
    [Stored] readonly byte[] bytes = bytes;

    public ReadOnlySpan<byte> Bytes => bytes;
    public string Text => Encoding.UTF8.GetString(bytes);

    internal static DataAsset Read(string file) => new(SafeFile.Read(file));
}
