/*
 * Plays each chosen story stretch with its rival and prints a line with the seconds his run was
 * watched and the ghost's lead in metres through the attempt. No names means every stretch.
 */
using Vantor.Race;
using static Vantor.Race.DriftBattlePrototypeController;

namespace Vantor.Tools;

// How long the rival of each story stretch is watched, and how far his ghost is then ahead of the player.
public sealed partial class DriftCommand
{
    const int PrintedEvery = 10;

    static void PrintGhosts(string[] names, Arguments arguments)
    {
        foreach (var (name, rival, parts) in Story.Where(story => names.Length == 0 || names.Contains(story.Section)))
        {
            DriftBattleSectionDefinition section = TestBattle.Section(name);
            DriveSetup setup = DriveSetup.From(section.stageId, arguments);
            TestBattle test = TestBattle.Open(setup, Assets.Load<BotDriverDefinition>("BotDrivers/" + rival), 1, section);
            test.Drive.Car.ApplyUpgrades(CarUpgradePlan.For(setup.Car).InstalledAt(parts));
            test.Until(battle => battle.Phase == BattlePhase.RivalRun, TestBattle.Style.TakesZones);
            // The time is the game's own, taken from the start of the rival's run until the
            // player's grid.
            float from = Time.Now;
            test.Until(battle => battle.Phase == BattlePhase.AttemptGrid, TestBattle.Style.TakesZones);
            float watched = Time.Now - from;
            float[] leads = [.. test.GhostLeads(TestBattle.Style.TakesZones)];
            // Thins out the leads: of 25 values those at 0, 10 and 20 are printed.
            Console.WriteLine($"{name,-18}{rival,-10} watched {watched,4:0.0} s, ahead by "
                + string.Join(' ', leads.Where((_, i) => i % PrintedEvery == 0).Select(lead => $"{lead:0}")) + " m");
        }
    }
}
