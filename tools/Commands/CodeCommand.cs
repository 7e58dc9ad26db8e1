using System.Diagnostics;
using System.Text.RegularExpressions;
using Vantor.App;

namespace Vantor.Tools;

/// <summary>
/// Records the methods that the running game still has to compile, most of them the runtime's own for the game's types. A copy of this
/// program, compiled ahead as the game is, plays the first hours meanwhile. Run it again when much code has changed.
/// </summary>
public sealed partial class CodeCommand : ICommand
{
    const string Play = "play", JobCourse = "vuzezad.deliver_depot";
    const float FrameSeconds = 1f / 30f;

    // What is met for the first time in each of them.
    static readonly string[] StepsPlayed =
    [
        "intro_02_first_run", "intro_03_first_upgrade", "s1.kit.tow_job", "redline_01_kenjis_challenge", "s1.kit.lower_turnout",
        "s1.rival.reina_race", "s1.rival.ren_battle", "s1.cup.drift_final",
    ];

    // What the runtime makes up as it goes cannot be asked for by name.
    static readonly string[] unnamed = ["Vantor.Tools", "Vantor.Bakery", "<PrivateImplementationDetails>", "(dynamicClass)", "IL_STUB"];

    public string Name => "code";
    public string Purpose => "Records what the running game still has to compile, so that a start does it ahead.";
    public string Usage => "";

    public int Run(Arguments arguments)
    {
        if (arguments.Words.Contains(Play))
        {
            PlayTheFirstHours(arguments);
            return 0;
        }
        string listing = Path.GetTempFileName();
        var start = new ProcessStartInfo(System.Environment.ProcessPath, [System.Environment.GetCommandLineArgs()[0], Name, Play]);
        (start.Environment["DOTNET_JitStdOutFile"], start.Environment["DOTNET_JitDisasmSummary"]) = (listing, "1");
        start.Environment["LP_NO_RAST"] = "1";    // nobody looks at the pictures
        using var copy = Process.Start(start);
        copy.WaitForExit();
        string[] lines = [.. File.ReadLines(listing).Select(line => Compiled().Match(line)).Where(match => match.Success)
            .Select(match => (Type: match.Groups[1].Value, Method: match.Groups[2].Value))
            .Where(entry => !unnamed.Any((entry.Type + entry.Method).Contains))
            .Distinct().GroupBy(entry => entry.Type, entry => entry.Method).OrderBy(type => type.Key, StringComparer.Ordinal)
            .Select(type => string.Join('\t', [type.Key, .. type.Order(StringComparer.Ordinal)]))];
        File.Delete(listing);
        File.WriteAllLines(Path.Combine(Folders.Content, CodeWarmup.Path + ".txt"), lines);
        Console.WriteLine($"{lines.Length} types");
        return copy.ExitCode;
    }

    static void PlayTheFirstHours(Arguments arguments)
    {
        WarmupCommand.PlayFirstMinutes();
        GameLoop.Reset();
        WarmupCommand.LookRoundMap();
        GameLoop.Reset();
        WarmupCommand.FightDriftBattle();
        GameLoop.Reset();
        WarmupCommand.LookRoundGarage();
        GameLoop.Reset();
        WarmupCommand.VisitCarShop();
        GameLoop.Reset();
        WarmupCommand.RaceToTheEnd();
        GameLoop.Reset();
        foreach (string step in StepsPlayed)
        {
            WarmupCommand.PlayStep(step);
            GameLoop.Reset();
        }
        var job = new JobVisit(arguments);
        (job.Player.Draws, job.Player.FrameSeconds) = (true, FrameSeconds);
        job.Start(JobCourse).DriveToTheEnd().Leave();
    }

    // Some methods are optimised at once, and those take longest.
    [GeneratedRegex(@"JIT compiled ([^:]+):(.+?)\(.*\[(?:Tier0|FullOpts)")]
    private static partial Regex Compiled();
}
