using System.Collections.Concurrent;
using System.Diagnostics;
using System.Security.Cryptography;
using System.Text;

namespace Vantor.Engine;

/// <summary>Builds the sources whose text, inputs or recipe changed since they were last built, on all cores.</summary>
public sealed class ContentBuilder(IReadOnlyList<ContentRecipe> recipes, string contentFolder, string builtFolder)
{
    const string StampEnding = ".stamp", StampFolderName = ".stamps";

    // What nearly every recipe computes with, so that none has to list it.
    static readonly string[] SharedCode = ["engine/Maths", "engine/Graphics/Meshes", "engine/Solids", "engine/Assets/Text"];

    // Code that was edited since is not what runs here.
    static readonly DateTime compiled = Directory.GetFiles(AppContext.BaseDirectory, "Vantor*.dll").Max(File.GetLastWriteTimeUtc);

    static readonly AsyncLocal<ContentJob?> currentJob = new();

    readonly ConcurrentDictionary<string, string> hashes = new();

    public readonly record struct Result(int Built, int Failed);

    /// <summary>Hears one line for each source that is built.</summary>
    public Action<string>? Progress { get; init; }

    /// <summary>Limits the work to some sources, named as in <see cref="ContentJob.File"/>.</summary>
    public Func<string, bool> Filter { get; init; } = _ => true;

    /// <summary>Builds even what is up to date.</summary>
    public bool Force { get; init; }

    /// <summary>The built folders of other checkouts. What one of them has made from the same texts and code is copied.</summary>
    public IReadOnlyList<string> Lenders { get; init; } = [];

    string StampFolder => Path.Combine(builtFolder, StampFolderName);

    public Result Build()
    {
        hashes.Clear();
        RemoveOrphans();
        var stale = Sources().AsParallel().AsOrdered().Where(source => Force || FreshStamp(source.Recipe, source.File, builtFolder) == null)
            .ToList();
        int done = 0, failed = 0;
        Log.Written += BlameCurrentJob;
        foreach (var stage in stale.GroupBy(source => source.Recipe.Stage).OrderBy(stage => stage.Key))
        {
            Parallel.ForEach(Partitioner.Create(stage.ToList(), loadBalance: true), source =>
            {
                var clock = Stopwatch.StartNew();
                if (!TryBorrow(source.Recipe, source.File) && !Run(source.Recipe, source.File)) Interlocked.Increment(ref failed);
                // Counted and told in one go, so that the figures never jump back.
                lock (stale) Progress?.Invoke($"[{++done}/{stale.Count}] {source.File} ({clock.Elapsed.TotalSeconds:0.0} s)");
            });
        }
        Log.Written -= BlameCurrentJob;
        return new Result(stale.Count - failed, failed);
    }

    // Any error that is logged while a job runs is that job's, also one from an asset that it loads.
    static void BlameCurrentJob(LogEntry entry)
    {
        if (entry.Level == LogLevel.Error) currentJob.Value?.MarkFaulty();
    }

    IEnumerable<(ContentRecipe Recipe, string File)> Sources() =>
        from file in FilesAt(contentFolder).Select(file => Relative(contentFolder, file))
        from recipe in recipes
        where file.EndsWith(recipe.Ending, StringComparison.Ordinal) && Filter(file)
        select (recipe, file);

    bool Run(ContentRecipe recipe, string file)
    {
        // Each text is hashed before it is read, so that one that is edited meanwhile is seen to differ next time.
        var job = new ContentJob(file, contentFolder, builtFolder) { Reading = input => HashOf(Path.Combine(contentFolder, input)) };
        job.DependOn(file);
        currentJob.Value = job;
        try
        {
            recipe.Build(job);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, file);
        }
        currentJob.Value = null;

        string[] earlier = Stamp.Read(StampOf(file))?.Outputs ?? [];
        if (job.HasFaults) job.Outputs.UnionWith(earlier);
        foreach (string output in earlier.Except(job.Outputs)) DeleteOutput(output);
        bool isCurrent = !job.HasFaults && CodePaths(recipe).SelectMany(FilesAt).All(code => File.GetLastWriteTimeUtc(code) <= compiled);
        new Stamp(isCurrent ? HashOf(recipe, job.Inputs) : "to be built again", [.. job.Inputs], [.. job.Outputs]).Write(StampOf(file));
        return !job.HasFaults;
    }

    bool TryBorrow(ContentRecipe recipe, string file)
    {
        foreach (string lender in Force ? [] : Lenders)
        {
            if (FreshStamp(recipe, file, lender) is not { } stamp) continue;
            foreach (string output in Stamp.Read(StampOf(file))?.Outputs ?? []) DeleteOutput(output);
            var job = new ContentJob(file, contentFolder, builtFolder);
            try
            {
                foreach (string output in stamp.Outputs) job.WriteFile(output, File.ReadAllBytes(Path.Combine(lender, output)));
            }
            catch (IOException)
            {
                continue;    // the lender is being built or removed itself
            }
            if (Stamp.Read(StampIn(lender, file))?.Hash != stamp.Hash) continue;
            stamp.Write(StampOf(file));
            return true;
        }
        return false;
    }

    /// <summary>Null when what a folder holds of a source is missing, stale or damaged.</summary>
    Stamp? FreshStamp(ContentRecipe recipe, string file, string folder) =>
        Stamp.Read(StampIn(folder, file)) is { } stamp && stamp.Hash == HashOf(recipe, stamp.Inputs)
        && stamp.Outputs.All(output => IsSound(Path.Combine(folder, output), StampIn(folder, file))) ? stamp : null;

    // A file that is newer than its stamp has been touched since, or is part of a build that has not ended.
    static bool IsSound(string output, string stamp) =>
        File.Exists(output) && File.GetLastWriteTimeUtc(output) <= File.GetLastWriteTimeUtc(stamp)
        && (!output.EndsWith(AssetFile.Ending) || AssetFile.IsCurrent(output));

    void RemoveOrphans()
    {
        foreach (string stamp in FilesAt(StampFolder))
        {
            if (File.Exists(Path.Combine(contentFolder, Path.ChangeExtension(Relative(StampFolder, stamp), null)))) continue;
            foreach (string output in Stamp.Read(stamp)?.Outputs ?? []) DeleteOutput(output);
            File.Delete(stamp);
        }
    }

    void DeleteOutput(string output)
    {
        string path = Path.Combine(builtFolder, output);
        if (File.Exists(path)) File.Delete(path);
        Assets.Refresh(path);
    }

    string StampOf(string file) => StampIn(builtFolder, file);

    static string StampIn(string folder, string file) => Path.Combine(folder, StampFolderName, file + StampEnding);

    static IEnumerable<string> CodePaths(ContentRecipe recipe) => recipe.Code.Concat(SharedCode).Select(code => Path.Combine(Folders.Root, code));

    string HashOf(ContentRecipe recipe, IEnumerable<string> inputs) =>
        Hash(CodePaths(recipe).Concat(inputs.Select(input => Path.Combine(contentFolder, input))).Select(HashOf));

    string HashOf(string path) => hashes.GetOrAdd(path, HashOfFiles);

    static string HashOfFiles(string path) =>
        Hash(FilesAt(path).Select(file => Relative(path, file) + Convert.ToHexString(SHA256.HashData(File.ReadAllBytes(file)))));

    static string Hash(IEnumerable<string> parts) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(string.Join('\n', parts))));

    static string[] FilesAt(string path) => Directory.Exists(path)
        ? [.. Directory.EnumerateFiles(path, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal)]
        : File.Exists(path) ? [path] : [];

    static string Relative(string folder, string file) => Path.GetRelativePath(folder, file).Replace('\\', '/');

    /// <summary>What a source was last built from and into: three lines, the lists set apart by tabs.</summary>
    sealed record Stamp(string Hash, string[] Inputs, string[] Outputs)
    {
        public static Stamp? Read(string file) => File.Exists(file) && File.ReadAllLines(file) is [var hash, var inputs, var outputs]
            ? new Stamp(hash, inputs.Split('\t'), outputs.Split('\t', StringSplitOptions.RemoveEmptyEntries))
            : null;

        public void Write(string file) =>
            SafeFile.Write(file, Encoding.UTF8.GetBytes($"{Hash}\n{string.Join('\t', Inputs)}\n{string.Join('\t', Outputs)}\n"));
    }
}
