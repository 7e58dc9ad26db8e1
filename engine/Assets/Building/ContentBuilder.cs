using System.Collections.Concurrent;
using System.Diagnostics;
using System.Security.Cryptography;
using System.Text;

namespace Vantor.Engine;

/// <summary>Builds the sources whose text, inputs or recipe changed since they were last built, on all cores.</summary>
public sealed class ContentBuilder(IReadOnlyList<ContentRecipe> recipes, string contentFolder, string builtFolder)
{
    const string StampEnding = ".stamp";

    // What nearly every recipe computes with, so that none has to list it.
    static readonly string[] SharedCode = ["engine/Maths", "engine/Graphics/Meshes", "engine/Solids", "engine/Assets/Text"];

    static readonly AsyncLocal<ContentJob?> currentJob = new();

    readonly ConcurrentDictionary<string, string> hashes = new();

    public readonly record struct Result(int Built, int Failed);

    /// <summary>Hears one line for each source that is built.</summary>
    public Action<string>? Progress { get; init; }

    /// <summary>Limits the work to some sources, named as in <see cref="ContentJob.File"/>.</summary>
    public Func<string, bool> Filter { get; init; } = _ => true;

    /// <summary>Builds even what is up to date.</summary>
    public bool Force { get; init; }

    string StampFolder => Path.Combine(builtFolder, ".stamps");

    public Result Build()
    {
        hashes.Clear();
        RemoveOrphans();
        var stale = Sources().AsParallel().AsOrdered().Where(source => Force || !IsFresh(source.Recipe, source.File)).ToList();
        int done = 0, failed = 0;
        Log.Written += BlameCurrentJob;
        foreach (var stage in stale.GroupBy(source => source.Recipe.Stage).OrderBy(stage => stage.Key))
        {
            Parallel.ForEach(Partitioner.Create(stage.ToList(), loadBalance: true), source =>
            {
                var clock = Stopwatch.StartNew();
                if (!Run(source.Recipe, source.File)) Interlocked.Increment(ref failed);
                Progress?.Invoke($"[{Interlocked.Increment(ref done)}/{stale.Count}] {source.File} ({clock.Elapsed.TotalSeconds:0.0} s)");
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
        var job = new ContentJob(file, contentFolder, builtFolder);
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
        new Stamp(job.HasFaults ? "faulty" : HashOf(recipe, job.Inputs), [.. job.Inputs], [.. job.Outputs]).Write(StampOf(file));
        return !job.HasFaults;
    }

    bool IsFresh(ContentRecipe recipe, string file) =>
        Stamp.Read(StampOf(file)) is { } stamp && stamp.Hash == HashOf(recipe, stamp.Inputs)
        && stamp.Outputs.All(output => IsSound(Path.Combine(builtFolder, output), StampOf(file)));

    // A file without a checksum is trusted as long as nothing has touched it since it was built.
    static bool IsSound(string output, string stamp) => output.EndsWith(AssetFile.Ending)
        ? AssetFile.IsCurrent(output)
        : File.Exists(output) && File.GetLastWriteTimeUtc(output) <= File.GetLastWriteTimeUtc(stamp);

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

    string StampOf(string file) => Path.Combine(StampFolder, file + StampEnding);

    string HashOf(ContentRecipe recipe, IEnumerable<string> inputs) => Hash(
        recipe.Code.Concat(SharedCode).Select(code => Path.Combine(Folders.Root, code))
            .Concat(inputs.Select(input => Path.Combine(contentFolder, input)))
            .Select(path => hashes.GetOrAdd(path, HashOfFiles)));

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
