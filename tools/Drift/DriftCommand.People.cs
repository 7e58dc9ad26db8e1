/*
 * Plays the chosen entries of Story as real battles and prints one row for each input device, with
 * the scores of its tries and how many beat the rival. PrintPeople lets the simple driver bring
 * the battle to its first attempt, then switches it off and gives the car to a Person. ScoreOf
 * plays one try and leaves the battle in Verdict or Retrying; the next call goes on from there, so
 * the devices and tries of an entry share one battle.
 */
using Vantor.Race;
using Vantor.Vehicle;
using static Vantor.Race.DriftBattlePrototypeController;

namespace Vantor.Tools;

// What a beginner scores with the real controls on the stretches of the story, against the rival of each.
public sealed partial class DriftCommand
{
    static readonly (string Section, string Rival, int Parts)[] Story =
    [
        ("AkebiDeroduLesson", "Derodu", 0), ("DadoruriHorseshoe", "Sezu", 1), ("AkebiVine", "DeroduCup", 1), ("AkebiFang", "DeroduCup", 1),
        ("AkebiReed", "DeroduCup", 1), ("DadoruriBrake", "Tuva", 2), ("DadoruriHorseshoe", "Tuva", 2), ("DadoruriChicane", "Tuva", 2),
    ];

    static void PrintPeople(string[] names, Arguments arguments)
    {
        InputDevice[] devices = arguments.OneOrAll<InputDevice>("device");
        foreach (var (name, rival, parts) in Story.Where(story => names.Length == 0 || names.Contains(story.Section)))
        {
            DriftBattleSectionDefinition section = TestBattle.Section(name);
            DriveSetup setup = DriveSetup.From(section.stageId, arguments);
            TestBattle test = TestBattle.Open(setup, Assets.Load<BotDriverDefinition>("BotDrivers/" + rival), 1, section);
            test.Drive.Car.ApplyUpgrades(CarUpgradePlan.For(setup.Car).InstalledAt(parts));
            test.Until(battle => battle.Phase == BattlePhase.Attempt, TestBattle.Style.Grips);
            // Until adds this driver if the car has none, so it is fetched only after that call.
            // Left enabled, it would go on driving beside the person.
            test.Drive.Car.Node.Get<SimpleDriver>().Enabled = false;
            foreach (InputDevice device in devices)
            {
                var person = Person.AtTheWheel(device, slides: true, arguments.Get("late", 1000f * Person.UsualReaction) / 1000f);
                int[] scores = [.. Enumerable.Range(0, arguments.Get("tries", 5)).Select(_ => ScoreOf(person, test, arguments.Has("each")))];
                int rivals = test.Battle.RivalTotal;
                Console.WriteLine($"{name,-18}{rival,-10}{rivals,5}  {device,-8} wins {scores.Count(score => score > rivals)}  {string.Join(' ', scores)}");
            }
        }
    }

    static int ScoreOf(Person person, TestBattle test, bool tell)
    {
        DriftBattlePrototypeController battle = test.Battle;
        // The first try finds the battle in Attempt already and passes straight through; a later
        // one finds Verdict, which needs the button, or Retrying, which is only waited out.
        if (battle.Phase == BattlePhase.Verdict) battle.OnRetryPressed();
        while (battle.Phase != BattlePhase.Attempt) GameLoop.Advance();
        while (battle.Phase is not (BattlePhase.Verdict or BattlePhase.Retrying))
        {
            person.Act(Time.Frame);
            GameLoop.Advance();
        }
        Input.ReleaseAll();
        if (tell) Report(battle.CurrentSection.Name, "", battle.PlayerPoints, battle.PlayerJudge, battle.PlayerZones);
        // A run that ends in Retrying got no verdict and counts as 0.
        return battle.Phase == BattlePhase.Verdict ? battle.PlayerTotal : 0;
    }
}
