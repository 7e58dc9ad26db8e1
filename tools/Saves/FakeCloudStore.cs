namespace Vantor.Tools;

/// <summary>Saves of several players in memory and, with a folder, on the disk too.</summary>
public sealed class FakeCloudStore
{
    const string Ending = ".dat";

    readonly Dictionary<string, List<byte[]>> slots = new(StringComparer.Ordinal);
    readonly string directory;

    public FakeCloudStore(string directory = null)
    {
        this.directory = directory;
        if (!Directory.Exists(directory)) return;
        foreach (string path in Directory.GetFiles(directory, "*" + Ending))
            slots[Path.GetFileNameWithoutExtension(path)] = [File.ReadAllBytes(path)];
    }

    /// <summary>How often something was put.</summary>
    public int Writes { get; set; }

    public static string Key(string player) =>
        string.Concat((player ?? "anon").Select(letter => char.IsLetterOrDigit(letter) ? letter : '_'));

    public List<byte[]> Versions(string player) => slots.GetValueOrDefault(Key(player)) ?? [];

    public void Put(string player, byte[] bytes)
    {
        slots[Key(player)] = [bytes];
        Writes++;
        if (directory == null) return;
        Directory.CreateDirectory(directory);
        File.WriteAllBytes(FileOf(player), bytes);
    }

    public void PutConflict(string player, params IEnumerable<byte[]> versions) => slots[Key(player)] = [.. versions];

    public void Clear(string player)
    {
        slots.Remove(Key(player));
        if (directory != null) File.Delete(FileOf(player));
    }

    string FileOf(string player) => Path.Combine(directory, Key(player) + Ending);
}
