namespace Vantor.Save;

/// <summary>
/// A folder that several computers share by any means: a synchronised one, a network drive, a stick. Each computer writes a file of
/// its own, so none is ever written by two, and the saves that no other contains are the ones that count. Files may arrive late,
/// in any order and in pieces.
/// </summary>
/// <param name="computer">Names this computer's file.</param>
/// <param name="memory">A file elsewhere that keeps the last save seen in the folder, which may lose it or be set back.</param>
public sealed class SaveFolder(string root, string computer, string memory)
{
    const string Ending = ".save";

    // A broken file that nobody has written to for longer is not still being copied.
    static readonly TimeSpan LongestCopying = TimeSpan.FromMinutes(10);

    readonly Lock gate = new();

    public string Root => root;

    /// <summary>Whose saves a shared folder holds.</summary>
    public static IEnumerable<string> AccountsIn(string root)
    {
        string slot = Path.Combine(root, SavedGameProvider.SlotName);
        if (!Directory.Exists(slot)) return [];
        return from path in Directory.GetFiles(slot, "*" + Ending)
               let save = FolderSave.FromFile(File.ReadAllBytes(path))
               where save != null
               select SaveSerializer.PeekEnvelope(save.Bytes)?.ownerAccount;
    }

    /// <summary>The saves that no other contains, this computer's first. None means that the folder holds no save at all.</summary>
    /// <exception cref="IOException">The folder is away, or something in it is still being copied.</exception>
    public FolderSave[] Open(string slot)
    {
        lock (gate)
        {
            DemandFolder();
            FolderSave? last = File.Exists(memory) ? FolderSave.FromFile(File.ReadAllBytes(memory)) : null;
            FolderSave[] stored = Read(slot, last);
            FolderSave[] heads = Heads(last == null ? stored : [last, .. stored]);
            if (last != null && heads.Contains(last) && !Array.Exists(stored, last.IsCopyOf)) Store(OwnFile(slot), last);
            if (heads.Length == 1 && heads[0] != last) Store(memory, heads[0]);
            return heads;
        }
    }

    /// <summary>Puts a save in the place of those that were opened. One that has arrived since stays beside it.</summary>
    public void Write(string slot, FolderSave[] opened, byte[] bytes, string description, long playSeconds)
    {
        lock (gate)
        {
            Dictionary<string, long> counters = opened.SelectMany(save => save.Counters)
                .GroupBy(counter => counter.Key).ToDictionary(group => group.Key, group => group.Max(counter => counter.Value));

            // Counting by the clock never uses a number twice, even if the folder has been set back.
            counters[computer] = Math.Max(counters.GetValueOrDefault(computer) + 1, TimeProvider.System.GetUtcNow().Ticks);
            var save = new FolderSave(counters, description, playSeconds, bytes);
            Store(OwnFile(slot), save);
            Store(memory, save);
        }
    }

    string OwnFile(string slot) => Path.Combine(root, slot, computer + Ending);

    void DemandFolder()
    {
        if (!Directory.Exists(root)) throw new DirectoryNotFoundException("the save folder is not there");
    }

    FolderSave[] Read(string slot, FolderSave? last)
    {
        string folder = Path.Combine(root, slot), own = OwnFile(slot);
        if (!Directory.Exists(folder)) return [];
        List<FolderSave> whole = [];
        List<(string Path, byte[] Bytes)> broken = [];
        foreach (string path in Directory.GetFiles(folder, "*" + Ending).OrderBy(path => path != own).ThenBy(path => path))
        {
            byte[] file = File.ReadAllBytes(path);
            if (FolderSave.FromFile(file) is { } save) whole.Add(save);
            else if (path == own && last != null) Store(own, last);
            else broken.Add((path, file));
        }
        foreach ((string path, byte[] bytes) in broken)
        {
            // Known by its content, it can be replaced like any other; once it is mended, it counts anew.
            var content = new Dictionary<string, long> { ["broken " + SaveSerializer.Sha256Hex(bytes)] = 1 };
            var save = new FolderSave(content, "", 0, bytes.Length > 0 ? bytes : [0]);
            if (whole.Exists(other => other.Contains(save))) continue;
            if (TimeProvider.System.GetUtcNow() - File.GetLastWriteTimeUtc(path) < LongestCopying)
                throw new IOException($"{Path.GetFileName(path)} is damaged or still being copied");
            whole.Add(save);
        }
        return [.. whole];
    }

    static FolderSave[] Heads(FolderSave[] saves)
    {
        List<FolderSave> heads = [];
        foreach (FolderSave save in saves)
        {
            bool contained = Array.Exists(saves, other => other.Contains(save) && !save.Contains(other));
            if (!contained && !heads.Exists(save.IsCopyOf)) heads.Add(save);
        }
        return [.. heads];
    }

    void Store(string path, FolderSave save)
    {
        byte[] file = save.ToFile();
        // If it has gone since it was read, writing would make it anew, and the game would go on there.
        DemandFolder();
        SafeFile.WriteDurably(path, file);
    }
}
