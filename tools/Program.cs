/*
 * Runs the command named by the first argument on a save folder of its own and returns its result
 * as the exit code. A call that WarmupHelpers serves ends before any command is looked up. Wrong
 * usage gives 2.
 */
using Vantor.Rendering;
using Vantor.Tools;

if (WarmupHelpers.Serve(new Arguments(args))) return 0;

ICommand[] commands = Catalog.All<ICommand>();
if (Array.Find(commands, command => command.Name == args.FirstOrDefault()) is not { } chosen)
{
    foreach (ICommand command in commands) Console.WriteLine($"{command.Name,-12} {command.Purpose}");
    Console.WriteLine("\n\"./tool picture --help\" shows a command's arguments and examples.");
    // A bare call only asks for the list and succeeds; an unknown name is an error.
    return args.Length == 0 ? 0 : 2;
}

if (args[1..].Any(argument => argument is "--help" or "-h"))
{
    Console.WriteLine($"{chosen.Purpose}\n./tool {chosen.Name} {chosen.Usage}");
    return 0;
}

// The makers' runs must never touch a player's save.
DirectoryInfo persistent = Directory.CreateTempSubdirectory("vantor-tool-");
Folders.Persistent = persistent.FullName;
try
{
    var arguments = new Arguments(args[1..]);
    (Graphics.ActsAsCard, Graphics.LinkMilliseconds) = (arguments.Has("card"), arguments.Get("link-ms", 0));
    int result = chosen.Run(arguments);
    // Looked at only after the run, so an unknown option does not stop the command but turns even
    // a success into 2.
    if (arguments.Unknown.FirstOrDefault() is not { } unknown) return result;
    Console.Error.WriteLine($"--{unknown} did nothing: ./tool {chosen.Name} does not know it.");
    return 2;
}
catch (Exception exception) when (exception is UsageException or PlatformNotSupportedException)
{
    Console.Error.WriteLine(exception.Message);
    return 2;
}
finally
{
    persistent.Delete(recursive: true);
}
