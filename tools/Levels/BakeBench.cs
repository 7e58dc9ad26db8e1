/*
 * Times the baking of all levels in a temporary copy of the content: from nothing, with nothing
 * changed, after an added side line and after a moved anchor. The order matters, because one
 * recipe with its cache and one output folder serve all four, and each bake starts from what the
 * last one left. In between, a bake with one worker goes to a folder of its own, and its assets
 * are compared with the first ones byte for byte.
 */
using System.Diagnostics;
using Vantor.Bakery.Levels;

namespace Vantor.Tools;

/// <summary>Bakes a copy of the levels: all from nothing, one again after an edit, and all on one thread.</summary>
public sealed class BakeBench : IBench
{
    const string EditedLevel = "Vuzezad";

    public string Name => "bake";

    public void Run(Arguments arguments)
    {
        // Levels are made from these, so they are built beforehand, outside the timings.
        LevelsCommand.BuildIngredients();
        string folder = Directory.CreateTempSubdirectory("vantor-bake-").FullName;
        try
        {
            Measure(CopyOfContent(folder), folder);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    static void Measure(string content, string folder)
    {
        string built = Path.Combine(folder, "built"), alone = Path.Combine(folder, "alone");
        var recipe = new LevelRecipe { Cache = new LevelCache(Path.Combine(folder, "cache")) };
        // Processor time adds up over all threads, so it can exceed the elapsed time: four threads
        // busy for 10 s make 40 s.
        TimeSpan before = Process.GetCurrentProcess().TotalProcessorTime;
        Bench.Report("bake.all-levels", Seconds(recipe, content, built), "s");
        Bench.Report("bake.all-levels-processor", (Process.GetCurrentProcess().TotalProcessorTime - before).TotalSeconds, "s");
        Bench.Report("bake.nothing-changed", Seconds(recipe, content, built), "s");

        // The time is thrown away here; only the assets count. The recipe is not given the cache
        // of the other one, so it can't simply take its results.
        Seconds(new LevelRecipe { Workers = 1 }, content, alone);
        string[] assets = Directory.GetFiles(alone, "*" + AssetFile.Ending, SearchOption.AllDirectories);
        // The counterpart has the same path below the other folder. If it is missing, the read
        // throws instead of counting as a difference.
        bool Differs(string file) => !File.ReadAllBytes(file).SequenceEqual(File.ReadAllBytes(file.Replace(alone, built)));
        Bench.Report("bake.assets-that-differ-with-one-worker", assets.Count(Differs), $"of {assets.Length}");
        Bench.Report("bake.assets-size", assets.Sum(file => new FileInfo(file).Length) / 1e6, "MB");

        string text = Path.Combine(content, LevelDraft.FileOf(EditedLevel));
        // Only the temporary copy is edited, never the project's own text.
        File.AppendAllText(text, "side LR @900..@1000 half=4.4\n");
        Bench.Report("bake.edited-side-line", Seconds(recipe, content, built), "s");

        // Moving the anchor changes every sector.
        File.WriteAllText(text, File.ReadAllText(text).Replace("anchor 0 ", "anchor 1 "));
        Bench.Report("bake.edited-road-to-picture", Seconds(recipe, content, built) + SecondsToShow(built), "s");
    }

    /// <summary>
    /// Any failed level throws, so no time of an incomplete bake is reported.
    /// </summary>
    static double Seconds(LevelRecipe recipe, string content, string built) => Bench.Milliseconds(() =>
    {
        if (new ContentBuilder([recipe], content, built).Build().Failed > 0) throw new UsageException("Mend the levels' faults first.");
    }) / 1000;

    static double SecondsToShow(string built)
    {
        // Mounting and unmounting lie outside the measured time.
        Assets.Mount(built);
        double taken = Bench.Milliseconds(() => PictureCommand.Draw($"road:{EditedLevel}+900", new Arguments()));
        Assets.Unmount(built);
        return taken / 1000;
    }

    static string CopyOfContent(string folder)
    {
        string content = Path.Combine(folder, "content");
        foreach (string file in Directory.EnumerateFiles(Folders.Content, "*", SearchOption.AllDirectories))
            SafeFile.Write(Path.Combine(content, Path.GetRelativePath(Folders.Content, file)), File.ReadAllBytes(file));
        return content;
    }
}
