/*
 * Divides one budget of random actions among all pairings of save and held-feature state, plays
 * each pairing on a new Monkey with the same seed, and turns the sum of their faults into the exit
 * code.
 */
using Vantor.Story;

namespace Vantor.Tools;

/// <summary>Plays at random from each prepared save, with the held features closed and open, and reports whatever breaks.</summary>
public sealed class MonkeyCommand : ICommand
{
    public string Name => "monkey";
    public string Purpose => "Plays at random, and reports whatever breaks.";
    public string Usage => "[--actions 20000] [--seed 1] [--save NAME] [--open-held] [--log]";

    public int Run(Arguments arguments)
    {
        if (!arguments.Has("stale")) ContentCommand.BuildStale();
        Log.ConsoleLevel = null;
        Screen.Size = new Int2(540, 1080);
        int actions = arguments.Get("actions", 20000), seed = arguments.Get("seed", 1);
        string[] saves = arguments.Has("save") ? [arguments.Get("save", "")] : [.. PreparedSaves.Names];
        // A named save is played in one state only, as the flag says; without a name both states
        // are played.
        bool[] holds = arguments.Has("save") ? [arguments.Has("open-held")] : [false, true];

        int faults = 0;
        foreach (string save in saves)
        {
            foreach (bool open in holds)
            {
                var monkey = new Monkey(save, open, seed) { Report = Console.WriteLine, Tells = arguments.Has("log") };
                // Whole-number division: 20000 actions over 10 pairings give 2000 to each, while a
                // single named save gets all 20000.
                monkey.Play(actions / (saves.Length * holds.Length));
                faults += monkey.Faults;
                Console.WriteLine($"{save}{(open ? " --open-held" : "")} --seed {seed}: {monkey.Faults} faults; saw {string.Join(", ", monkey.Screens)}");
            }
        }
        return faults == 0 ? 0 : 1;
    }
}
