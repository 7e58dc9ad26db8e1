using System.Text;
using System.Text.Json;

namespace Vantor.Save;

/// <summary>
/// One computer's save in a shared folder. For each computer it counts how far the history that it contains reaches, so that
/// of any two saves it can be told whether one contains the other.
/// </summary>
public sealed record FolderSave(IReadOnlyDictionary<string, long> Counters, string Description, long PlaySeconds, byte[] Bytes)
{
    const int ChecksumLength = 64;

    /// <summary>Computers count by their clocks, which never come near. What counts further could not be counted on from.</summary>
    const long HighestCount = long.MaxValue / 2;

    internal sealed record Header(Dictionary<string, long> counters, string description, long playSeconds);

    /// <summary>A checksum of all the rest, a line about the save, the save.</summary>
    public byte[] ToFile()
    {
        var header = new Header(new(Counters), Description, PlaySeconds);
        byte[] rest = [.. JsonSerializer.SerializeToUtf8Bytes(header, SaveJson.Default.Header), (byte)'\n', .. Bytes];
        return [.. Encoding.ASCII.GetBytes(SaveSerializer.Sha256Hex(rest)), (byte)'\n', .. rest];
    }

    /// <summary>Nothing when the file is damaged, or only part of it is there.</summary>
    public static FolderSave? FromFile(byte[] file)
    {
        if (file is not { Length: > ChecksumLength + 1 }) return null;
        byte[] rest = file[(ChecksumLength + 1)..];
        int end = Array.IndexOf(rest, (byte)'\n');
        if (end < 0 || SaveSerializer.Sha256Hex(rest) != Encoding.ASCII.GetString(file, 0, ChecksumLength)) return null;
        try
        {
            Header? header = JsonSerializer.Deserialize(rest.AsSpan(0, end), SaveJson.Default.Header);
            if (header?.counters?.Values.All(count => count < HighestCount) != true) return null;
            return new(header.counters, header.description, header.playSeconds, rest[(end + 1)..]);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    public bool Contains(FolderSave other) =>
        other.Counters.All(counter => Counters.GetValueOrDefault(counter.Key) >= counter.Value);

    /// <summary>Two copies of a computer's disk may have counted alike and still hold different saves.</summary>
    public bool IsCopyOf(FolderSave other) => Contains(other) && other.Contains(this) && Bytes.AsSpan().SequenceEqual(other.Bytes);
}
