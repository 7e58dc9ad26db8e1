using System.Collections.Concurrent;

namespace Vantor.Engine;

/// <summary>
/// Loads assets by path: a file's place below "content" or "built", without its ending. Each loads once and is shared.
/// Any thread may ask.
/// </summary>
public static partial class Assets
{
    /// <summary>In a folder that holds a list of its files, only they count: a new version may have been unpacked over an older one.</summary>
    public const string ListOfFiles = "files.list";

    static readonly Lock gate = new();
    static readonly List<string> mounted = [];
    static readonly Dictionary<string, Asset> loaded = [];
    static readonly HashSet<string> loading = [];

    // What was asked for before is answered without the gate, which another thread may hold for as long as it reads a whole stage.
    static readonly ConcurrentDictionary<(string Path, Type Type), Asset> answered = [];
    static Dictionary<string, List<string>>? filesByPath;

    static Dictionary<string, List<string>> Index => filesByPath ??= Scan();
    static IEnumerable<string> Roots => [.. mounted, Folders.Built, Folders.Content];

    /// <summary>The asset at a path; null when there is none, it is of another kind, or its file is damaged (which is logged).</summary>
    public static T? Load<T>(string? path) where T : Asset => (T?)Load(path, typeof(T));

    public static Asset? Load(string? path, Type type) => Load(path, type, onlyIfItFits: false);

    /// <summary>Every asset of a kind in a folder and the folders below it, in order of their paths.</summary>
    public static T[] LoadAll<T>(string folder) where T : Asset =>
        [.. PathsIn(folder).Select(path => Load(path, typeof(T), onlyIfItFits: true)).OfType<T>()];

    /// <summary>
    /// Reads built assets side by side, so that later calls find them loaded. What they refer to is still read one by one.
    /// A path that is missing or damaged is passed over here, and reported to whoever asks for it.
    /// </summary>
    public static Asset[] Preload(params string[] paths) => [.. paths.AsParallel().Select(ReadAhead).OfType<Asset>()];

    /// <summary>
    /// For a picture that is wanted while frames are seen: another thread reads it, and a later frame is handed it. If it is loaded, it is
    /// handed over at once.
    /// </summary>
    public static void LoadAside<T>(string path, Action<T?> use) where T : Asset
    {
        bool waits;
        lock (gate) waits = Index.TryGetValue(path, out List<string>? files) && !files.Exists(loaded.ContainsKey);
        if (!waits)
        {
            use(Load<T>(path));
            return;
        }
        // The first frame that shows what asked for it has enough to do without its upload.
        Background.RunAfter(Task.Run(() => ReadAhead(path)), () => MainThread.Post(() => MainThread.Post(() => use(Load<T>(path)))));
    }

    /// <summary>Answers without loading.</summary>
    public static bool Exists(string path)
    {
        lock (gate) return Index.ContainsKey(path);
    }

    /// <summary>The asset paths below a folder ("" for all), in order; if an ending such as ".xml" is given, only of those files.</summary>
    public static string[] PathsIn(string folder, string ending = "")
    {
        string prefix = folder == "" || folder.EndsWith('/') ? folder : folder + "/";
        lock (gate)
        {
            return [.. Index
                .Where(entry => entry.Key.StartsWith(prefix, StringComparison.Ordinal))
                .Where(entry => entry.Value.Exists(file => file.EndsWith(ending, StringComparison.Ordinal)))
                .Select(entry => entry.Key).Order(StringComparer.Ordinal)];
        }
    }

    /// <summary>The place on the disk of a content file, named with its ending; null when there is none.</summary>
    public static string? Locate(string file)
    {
        lock (gate) return Roots.Select(root => Path.Combine(root, file)).FirstOrDefault(File.Exists);
    }

    /// <summary>Lays a folder over the game's content until <see cref="Unmount"/>.</summary>
    public static void Mount(string folder)
    {
        lock (gate)
        {
            mounted.Insert(0, folder);
            answered.Clear();
            filesByPath = null;
        }
    }

    /// <summary>Takes a mounted folder away. Everything loads afresh after it, since anything may have referred to its assets.</summary>
    public static void Unmount(string folder)
    {
        lock (gate)
        {
            mounted.Remove(folder);
            loaded.Clear();
            answered.Clear();
            filesByPath = null;
        }
    }

    /// <summary>Notices new and deleted files. If a changed file is named, it is read again when next asked for.</summary>
    public static void Refresh(string? changedFile = null)
    {
        lock (gate)
        {
            if (changedFile != null) loaded.Remove(Path.GetFullPath(changedFile));
            answered.Clear();
            filesByPath = null;
        }
    }

    /// <summary>What is loaded, by kind, with the size of its files.</summary>
    public static List<(string Name, int Count, long Bytes)> Census()
    {
        lock (gate)
        {
            return [.. loaded.GroupBy(entry => entry.Value.GetType().Name, entry => new FileInfo(entry.Key))
                .Select(kind => (kind.Key, kind.Count(), kind.Where(file => file.Exists).Sum(file => file.Length)))];
        }
    }

    /// <summary>A file's name as an author knows it: below the content folder.</summary>
    internal static string ShortName(string file)
    {
        string? root = Roots.FirstOrDefault(root => file.StartsWith(root, StringComparison.Ordinal));
        return root == null ? file : Path.GetRelativePath(root, file).Replace('\\', '/');
    }

    /// <summary>Makes an asset known before its fields are read, so that assets may refer to each other in a circle.</summary>
    internal static void Announce(string file, Asset asset) => loaded[file] = asset;

    static Asset? Load(string? path, Type type, bool onlyIfItFits)
    {
        if (string.IsNullOrEmpty(path)) return null;
        if (answered.TryGetValue((path, type), out Asset? known) && known.IsAlive()) return known;
        lock (gate)
        {
            Asset? asset = Find(path, type, onlyIfItFits);
            // While others are being read that it refers to, it is not complete.
            if (asset != null && loading.Count == 0) answered[(path, type)] = asset;
            return asset;
        }
    }

    static Asset? Find(string path, Type type, bool onlyIfItFits)
    {
        if (!Index.TryGetValue(path, out List<string>? files)) return null;
        foreach (string file in files)
        {
            Asset? asset = loaded.GetValueOrDefault(file).OrNull();
            if (type.IsInstanceOfType(asset)) return asset;

            // A definition that names no class is of whichever asks for it, so the first to ask may have been mistaken.
            bool isDefinition = file.EndsWith(".json", StringComparison.Ordinal);
            if (asset != null && !isDefinition) continue;
            if (asset != null && !AssetFormats.Fits(file, type)) continue;
            if (asset != null) answered.Clear();
            asset = Read(file, path, type, onlyIfItFits);
            if (type.IsInstanceOfType(asset)) return asset;
        }
        return null;
    }

    static Asset? ReadAhead(string path)
    {
        if ((Locate(path + AssetFile.Ending) ?? Locate(path + Jpeg.Ending)) is not { } found) return null;
        string file = Path.GetFullPath(found);
        lock (gate)
        {
            if (loaded.GetValueOrDefault(file).OrNull() is { } known) return known;
        }
        if ((found.EndsWith(Jpeg.Ending, StringComparison.Ordinal) ? Jpeg.TryRead(found) : AssetFile.TryRead(found)) is not { } asset) return null;
        asset.PlaceAt(path);
        lock (gate)
        {
            if (loaded.TryAdd(file, asset)) asset.OnLoaded();
            return loaded[file];
        }
    }

    static Asset? Read(string file, string path, Type wanted, bool onlyIfItFits)
    {
        if (!loading.Add(file))
        {
            Log.Fault(ShortName(file), 1, "this file refers to itself, directly or through others");
            return null;
        }
        try
        {
            if (AssetFormats.Read(file, path, wanted, onlyIfItFits) is not { } asset) return null;
            asset.PlaceAt(path);
            loaded[file] = asset;
            asset.OnLoaded();
            return asset;
        }
        catch (Exception exception) when (exception is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Log.Error($"[Assets] {ShortName(file)} cannot be loaded: {exception.Message}");
            if (file.StartsWith(Folders.Built, StringComparison.Ordinal)) AskForRebuild();
            return null;
        }
        finally
        {
            loading.Remove(file);
        }
    }

    // The start script builds the content again when anything in the built folder has changed.
    static void AskForRebuild()
    {
        try
        {
            Directory.SetLastWriteTimeUtc(Folders.Built, DateTime.UtcNow);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Assets] The next start will not mend it: {exception.Message}");
        }
    }

    static Dictionary<string, List<string>> Scan()
    {
        var index = new Dictionary<string, List<string>>();
        foreach (string folder in Roots.Where(Directory.Exists))
        {
            string root = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder));
            foreach (string file in FilesIn(root).Where(AssetFormats.Knows))
            {
                string path = file[(root.Length + 1)..^Path.GetExtension(file).Length].Replace('\\', '/');
                if (!index.TryGetValue(path, out List<string>? files)) index[path] = files = [];
                files.Add(file);
            }
        }
        return index;
    }

    static IEnumerable<string> FilesIn(string root)
    {
        string list = Path.Combine(root, ListOfFiles);
        return File.Exists(list)
            ? File.ReadLines(list).Select(name => Path.GetFullPath(Path.Combine(root, name)))
            : Directory.EnumerateFiles(root, "*", SearchOption.AllDirectories);
    }
}
