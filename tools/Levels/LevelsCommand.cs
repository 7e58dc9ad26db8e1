/*
 * Bakes, checks or formats the named levels, or all of them when none is named. Run settles the
 * keys first, so a misspelt one stops the command before anything is built. Each of the three
 * verbs then builds the ingredients and handles its levels one after the other or through a
 * ContentBuilder. The exit code is 0 only if the ingredients and all the chosen levels came
 * through.
 */
using Vantor.Bakery;
using Vantor.Bakery.Levels;

namespace Vantor.Tools;

public sealed class LevelsCommand : ICommand
{
    public string Name => "levels";
    public string Purpose => "Bakes, checks and tidies the level texts.";
    public string Usage => "bake [KEY...] [-j N] [--full] | check [KEY...] [--details] | format [KEY...]";

    /// <summary>The key as it is spelled on the disk.</summary>
    public static string KeyOf(string name) => LevelDraft.Keys.FirstOrDefault(key => key.Equals(name, StringComparison.OrdinalIgnoreCase))
        ?? throw new UsageException($"\"{name}\" is not one of {string.Join(", ", LevelDraft.Keys)}.");

    /// <summary>Builds what levels are made from, such as the models along the road.</summary>
    public static bool BuildIngredients()
    {
        // Only recipes of a stage before the levels' own are run, and of their files only those
        // whose path begins with one of the ingredients.
        int levelStage = new LevelRecipe().Stage;
        ContentRecipe[] earlier = [.. GameContent.Recipes.Where(recipe => recipe.Stage < levelStage)];
        bool Needed(string file) => LevelRecipe.Ingredients.Any(file.StartsWith);
        return new ContentBuilder(earlier, Folders.Content, Folders.Built) { Filter = Needed }.Build().Failed == 0;
    }

    public int Run(Arguments arguments)
    {
        // The first word is the verb, so keys start at the second.
        string[] keys = arguments.Words.Length > 1 ? [.. arguments.Words[1..].Select(KeyOf)] : LevelDraft.Keys;
        // The single & runs both sides, so levels are handled even if an ingredient failed. Count
        // likewise visits every key, where All would stop at the first bad one and hide the faults
        // of the rest.
        bool sound = arguments.Words.FirstOrDefault() switch
        {
            "bake" => BuildIngredients() & Bake(keys, arguments),
            "check" => BuildIngredients() & keys.Count(key => !LevelCheck.Run(key, arguments.Has("details"))) == 0,
            "format" => BuildIngredients() & keys.Count(key => !Format(key)) == 0,
            _ => throw new UsageException("./tool levels " + Usage),
        };
        return sound ? 0 : 1;
    }

    static bool Bake(string[] keys, Arguments arguments)
    {
        int workers = arguments.Get("j", System.Environment.ProcessorCount);
        if (workers < 1) throw new UsageException("-j expects at least 1.");
        var recipe = new LevelRecipe { Workers = workers, Cache = LevelCache.OfProject };
        // A full bake needs both steps: the cache forgets these keys, and Force below makes the
        // builder run. What the cache holds for other levels stays.
        if (arguments.Has("full")) Array.ForEach(keys, recipe.Cache.Forget);
        ContentBuilder.Result result = new ContentBuilder([recipe], Folders.Content, Folders.Built)
        {
            Progress = line => Console.WriteLine("Baked " + line),
            Filter = keys.Select(LevelDraft.FileOf).Contains,
            Force = arguments.Has("full"),
        }.Build();
        // The last number is what remains: of 5 keys with 2 baked and 1 faulty, 2 were up to date.
        Console.WriteLine($"{result.Built} baked, {result.Failed} with faults, {keys.Length - result.Built - result.Failed} up to date.");
        return result.Failed == 0;
    }

    /// <summary>A text with faults is left alone: its legs may not say where a plain distance lies.</summary>
    static bool Format(string key)
    {
        string file = Path.Combine(Folders.Content, LevelDraft.FileOf(key)), text = File.ReadAllText(file);
        LevelSource source = LevelReader.Read(key, text);
        foreach (LevelFault fault in source.Faults.OrderBy(fault => fault.Line)) Log.Fault(LevelDraft.FileOf(key), fault.Line, fault.Text);
        if (source.Faults.Count > 0) return false;

        string tidy = LevelFormatter.Format(text, source.Course);
        // A text that is already tidy is not written, so the file stays untouched.
        if (tidy != text) SafeFile.Write(file, System.Text.Encoding.UTF8.GetBytes(tidy));
        Console.WriteLine($"{LevelDraft.FileOf(key)}: {(tidy == text ? "already tidy" : "tidied")}");
        return true;
    }
}
