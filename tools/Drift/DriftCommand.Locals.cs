/*
 * Measures how hard side work's drift battles are for a simulated person. For each stretch,
 * several rounds with generated rivals give a list of totals to beat; then a person on each input
 * device makes several tries, and the share of wins is printed. The tries reuse the battle opened
 * in the last round, so the rounds have to come first.
 */
using Vantor.AI;
using Vantor.Race;
using Vantor.Story;
using Vantor.Vehicle;
using static Vantor.Race.DriftBattlePrototypeController;

namespace Vantor.Tools;

// Side work's drift battles: what its made-up rivals score on every stretch, and what a beginner does.
public sealed partial class DriftCommand
{
    static void PrintLocals(string[] names, Arguments arguments)
    {
        InputDevice[] devices = arguments.OneOrAll<InputDevice>("device");
        int tier = arguments.Get("tier", 5);
        float difficulty = RaceConfigFactory.TierDifficulty(tier);
        // Unless --parts is given, the car gets the upgrades that the difficulty profile expects
        // of a player at this tier.
        int parts = arguments.Get("parts", RaceDifficultyProfile.ForTier(difficulty, RaceScriptShape.None).expectedPlayerStage);
        foreach (DriftBattleSectionDefinition section in SideWork.DriftStretches.Where(section => names.Length == 0 || names.Contains(section.Name)))
        {
            var targets = new List<string>();
            var totals = new List<int>();
            TestBattle test = null;
            for (int round = 0; round < arguments.Get("rounds", 4); round++)
            {
                // The rival is made from a name with tier and round in it, so each round asks for
                // another one, and every stretch asks for the same names.
                BotDriverDefinition rival = SideWork.DriftLocal($"trial.{tier}.{round}", difficulty);
                DriveSetup setup = DriveSetup.From(section.stageId, arguments);
                test = TestBattle.Open(setup, rival, 1, section);
                test.Drive.Car.ApplyUpgrades(CarUpgradePlan.For(setup.Car).InstalledAt(parts));
                test.Until(battle => battle.Phase == BattlePhase.Attempt, TestBattle.Style.Grips);
                totals.Add(test.Battle.RivalTotal);
                targets.Add($"{rival.PreferredCar.Id} {test.Battle.RivalTotal}");
                if (arguments.Has("each"))
                    Report(section.Name, rival.PreferredCar.Id, test.Battle.RivalTargetPoints, test.Battle.RivalTargetJudge, test.Battle.RivalTargetZones);
            }
            Console.WriteLine($"{section.Name,-18}tier {tier}, parts {parts}: rivals {string.Join(", ", targets)}");
            // Takes the automatic driver off the player's car before a person drives it.
            test.Drive.Car.Node.Get<SimpleDriver>().Enabled = false;
            foreach (InputDevice device in devices)
            {
                // The option is in milliseconds and the person wants seconds: --late 300 becomes
                // 0.3.
                var person = Person.AtTheWheel(device, slides: true, arguments.Get("late", 1000f * Person.UsualReaction) / 1000f);
                int[] scores = [.. Enumerable.Range(0, arguments.Get("tries", 4)).Select(_ => ScoreOf(person, test, arguments.Has("each")))];
                // Each score's share of beaten totals, averaged over the tries. Against totals of
                // 80 and 120 a score of 100 counts 0.5, and a tie is no win.
                float wins = scores.Average(score => totals.Count(total => score > total) / (float)totals.Count);
                Console.WriteLine($"{"",-18}{device,-8} wins {wins,4:P0}  {string.Join(' ', scores)}");
            }
        }
    }
}
