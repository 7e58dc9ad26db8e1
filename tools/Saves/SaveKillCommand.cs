/*
 * Plays both sides of a kill test. With "victim" the process only writes saves into the given
 * folder until it is killed; without it, KillTest runs the rounds and gathers load results and
 * faults, which decide the exit code.
 */
namespace Vantor.Tools;

public sealed class SaveKillCommand : ICommand
{
    public string Name => "savekill";
    public string Purpose => "Kills a saving process again and again, and fails if a commit was lost or torn.";
    public string Usage => "[--rounds 300] [--uploads]";

    public int Run(Arguments arguments)
    {
        if (arguments.Has("victim"))
        {
            // A killed process cannot tidy up after itself.
            Directory.Delete(Folders.Persistent);
            KillTest.WriteForEver(arguments.Get("victim", ""), arguments.Has("uploads"));
            // Reached only if the writing returns, which counts as a failure.
            return 1;
        }

        var test = new KillTest(Path.Combine(Folders.Persistent, "Save"), arguments.Has("uploads"));
        int rounds = arguments.Get("rounds", 300);
        for (int round = 0; round < rounds; round++) test.RunRound();
        foreach (var (status, count) in test.Loads) Console.WriteLine($"{status,-20} {count,6}");
        test.Faults.ForEach(Console.WriteLine);
        Console.WriteLine($"{rounds} kills, {test.Faults.Count} faults");
        return test.Faults.Count == 0 ? 0 : 1;
    }
}
