/*
 * Builds the game's content from its sources, both as a command and, through BuildStale, for other
 * commands before they start the game. Progress and faults go to the error stream, which keeps
 * standard output free.
 */
using Vantor.Bakery;

namespace Vantor.Tools;

public sealed class ContentCommand : ICommand
{
    public string Name => "content";
    public string Purpose => "Builds the content that is stale.";
    public string Usage => "[PART-OF-PATH...] [--full]";

    /// <summary>Builds the stale sources whose path holds one of these texts, or all. False when one has faults.</summary>
    public static bool BuildStale(params string[] only) => Build(only, force: false);

    /// <summary>
    /// The exit code is 1 as soon as one source has faults.
    /// </summary>
    public int Run(Arguments arguments) => Build(arguments.Words, arguments.Has("full")) ? 0 : 1;

    /// <summary>
    /// With no texts each file passes; otherwise its path must hold at least one of them, and case
    /// counts.
    /// </summary>
    static bool Build(string[] only, bool force)
    {
        ContentBuilder.Result result = new ContentBuilder(GameContent.Recipes, Folders.Content, Folders.Built)
        {
            Progress = line => Console.Error.WriteLine("Building content " + line),
            Filter = file => only.Length == 0 || only.Any(file.Contains),
            Lenders = Worktrees.BuiltFolders,
            Force = force,
        }.Build();
        if (result.Failed > 0) Console.Error.WriteLine($"{result.Failed} of {result.Built + result.Failed} sources have faults.");
        return result.Failed == 0;
    }
}
