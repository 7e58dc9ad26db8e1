/*
 * Composes shaders with several sets of keywords and has an external compiler check each result.
 * Run picks the shaders, Variants lists the keyword sets, and Complaints writes one variant's two
 * stages to files and returns the compiler's output if it refuses them. The variants are checked
 * in parallel, sharing a counter, the console and a temporary folder that is deleted at the end
 * even after an exception.
 */
using System.Diagnostics;
using Vantor.Rendering;

namespace Vantor.Tools;

/// <summary>
/// Passes every shader through the reference compiler. Software drivers are lenient, and this finds what a graphics card's would refuse.
/// </summary>
public sealed class ShadersCommand : ICommand
{
    const string Compiler = "glslangValidator";

    public string Name => "shaders";
    public string Purpose => "Passes every shader through the reference compiler.";
    public string Usage => "[PART-OF-PATH...]";

    public int Run(Arguments arguments)
    {
        string[] parts = arguments.Words;
        Shader[] shaders = Array.FindAll(Shader.LoadAll(), shader => parts.Length == 0 || parts.Any(shader.AssetPath!.Contains));
        // A recorded state's shader text is its path followed by keywords, so "P A B" is filed
        // under "P" as [A, B]. A lookup gives an empty sequence for a path that was never
        // recorded.
        ILookup<string, string[]> recorded = ShaderWarmupSet.Recorded
            .Select(state => state.Shader.Split(' ')).ToLookup(words => words[0], words => words[1..]);
        var variants = shaders.SelectMany(shader => Variants(shader, recorded[shader.AssetPath!]), (shader, words) => (shader, words)).ToList();

        int refused = 0;
        DirectoryInfo folder = Directory.CreateTempSubdirectory("vantor-shaders-");
        try
        {
            Parallel.ForEach(variants.Index(), entry =>
            {
                var (shader, words) = entry.Item;
                // The index keeps the file names of parallel checks apart. Null means that the
                // compiler accepted the variant.
                if (Complaints(shader, words, Path.Combine(folder.FullName, $"{entry.Index}")) is not { } complaints) return;
                Interlocked.Increment(ref refused);
                // Holds the heading and its report together, as other threads print too.
                lock (folder)
                {
                    Console.WriteLine($"{shader.AssetPath} [{string.Join(' ', words)}]");
                    shader.Report(complaints);
                }
            });
        }
        finally
        {
            folder.Delete(recursive: true);
        }
        Console.WriteLine($"{variants.Count} variants of {shaders.Length} shaders, {refused} refused");
        return refused == 0 ? 0 : 1;
    }

    // Those that the first minutes draw with, each keyword alone, and all at once.
    static IEnumerable<string[]> Variants(Shader shader, IEnumerable<string[]> recorded)
    {
        string[] all = [.. shader.Keywords.Select(keyword => keyword.Name)];
        // Keywords A and B give [], [A, B], [A] and [B] after the recorded sets. With a single
        // keyword "all" and "alone" are the same, which is one reason for dropping duplicates.
        return recorded.Append([]).Append(all).Concat(all.Select(word => (string[])[word])).DistinctBy(words => string.Join(' ', words));
    }

    static string Complaints(Shader shader, string[] words, string file)
    {
        (string vertex, string fragment) = shader.Compose(words.Select(ShaderId.Of));
        File.WriteAllText(file + ".vert", vertex);
        File.WriteAllText(file + ".frag", fragment);
        var start = new ProcessStartInfo(Compiler, ["-l", file + ".vert", file + ".frag"]) { RedirectStandardOutput = true };
        using Process process = Process.Start(start)!;
        // Read before waiting: a compiler with much to say would block on a full pipe and never
        // exit.
        string output = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        return process.ExitCode == 0 ? null : output;
    }
}
