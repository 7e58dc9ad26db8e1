/*
 * Puts the opponents through trial races without pictures and prints what came of them. Run
 * prepares the content, makes a DriveSetup for each stage and lets the first word choose the
 * report. The field, passes and wins reports each reuse one TestDrive for their races and end in
 * PrintWorst, while pace times cars alone on a SoloRoad. MatchRival gives the first opponent the
 * player's model where only the driving should differ.
 */
using Vantor.AI;
using Vantor.App;
using Vantor.Race;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Tools;

public sealed class RivalsCommand : ICommand
{
    const float StartBehind = 8f;

    static readonly int[] Tiers = [1, 5, 10];

    public string Name => "rivals";
    public string Purpose => "Races the opponents without drawing, and tells how they behaved and who won.";
    public string Usage => "field|passes|pace|wins|margins [STAGE]... [--skill novice|regular|expert] [--equal] [--log] [--touches] [--rounds N] [options of a drive]"
        + "\n    field STAGE --seed N --trace FILE    writes every car's exact way, to be compared with another build's"
        + "\n    story [RACE]... [--skill SKILL] [--rounds N]    tries each race of the season so often"
        + "\n    people [RACE|STAGE]... [--tier 3] [--rivals 1] [--device pointer|keys|gamepad] [--skill novice|regular] [--rounds N] [--mood N]    the same with the player's own controls"
        + "\n    chases [side|STAGE]... [--tier 5] [--device DEVICE] [--skill SKILL] [--rounds 3]    hunts the story's rivals or side work's"
        + "\n    record [--server ADDRESS] [--limit RUNS]    drives the ranked rivals' runs that this server lacks";

    public int Run(Arguments arguments)
    {
        if (!arguments.Has("stale")) ContentCommand.BuildStale();
        Log.ConsoleLevel = arguments.Has("log") ? LogLevel.Info : LogLevel.Warning;
        // Recording boots a player of its own, so it branches off before the seed is set and the
        // startup stages run.
        if (arguments.Words.FirstOrDefault() == "record")
            return RivalRecording.Run(arguments.Get<string>("server", null), arguments.Get("limit", int.MaxValue));
        TrialRace.Seed = arguments.Get<int?>("seed", null);
        GameStartup.Stages.Run(() => { });
        // Words after the first name stages, except for story, people and chases, which read them
        // as their own. Those three, like a command without stages, get every stage of the tracks
        // that have a world, and use only the first setup.
        string[] stages = arguments.Words.Length > 1 && arguments.Words[0] is not ("story" or "people" or "chases")
            ? arguments.Words[1..]
            : [.. ContentRegistry.Tracks.Where(track => track.HasWorld).SelectMany(track => track.Stages).Select(stage => stage.Id)];
        DriveSetup[] setups = [.. stages.Select(stage => DriveSetup.From(stage, arguments))];
        switch (arguments.Words.FirstOrDefault())
        {
            case "field": PrintConduct(setups, arguments); break;
            case "passes": PrintPasses(setups, arguments); break;
            case "pace": PrintPace(setups, Tiers); break;
            // With --tier the single tier is taken from the first setup, otherwise all of Tiers
            // are raced. The pace report goes through Tiers in either case.
            case "wins": PrintWins(setups, arguments.Has("tier") ? [setups[0].Tier] : Tiers, arguments.Get("rounds", 1), arguments.Has("log")); break;
            case "margins": StoryMargins.Print(); break;
            case "story": StoryMargins.PrintRaces(setups[0], arguments); break;
            case "chases": ChasePeople.Print(setups[0], arguments); break;
            case "people": StoryPeople.Print(setups[0], StoryMargins.Named(arguments), arguments); break;
            default: throw new UsageException($"./tool {Name} {Usage}");
        }
        return 0;
    }

    /// <summary>
    /// One race on each stage with the field that the options ask for, and a line for every car,
    /// the player's included.
    /// </summary>
    static void PrintConduct(DriveSetup[] setups, Arguments arguments)
    {
        PlayerSkill skill = arguments.Get("skill", PlayerSkill.Regular);
        TestDrive drive = TestDrive.Open(setups[0]);
        var rivals = new List<Conduct>();
        using StreamWriter trace = arguments.Has("trace") ? new(arguments.Get("trace", "")) : null;
        foreach (DriveSetup setup in setups)
        {
            // No rivals at all becomes one, because the log reads Cars[1], and PrintWorst cannot
            // take a minimum or maximum of nothing.
            var race = TrialRace.Start(drive, setup with { Rivals = Math.Max(setup.Rivals, 1) }, skill, Match(setup, arguments));
            foreach (Conduct rival in race.Rivals) rival.Entrant.Bot.logDriving = arguments.Has("log");
            // The trace joins the car between Start and Finish. All races share the one writer,
            // which is closed when the method returns.
            if (trace != null) drive.Car.Node.Add(new StepTrace(trace));
            race.Finish();
            Console.WriteLine($"{setup.Stage.Id}: {drive.StageSeconds:0.0} s, the player {race.Margin:+0;-0} m");
            foreach (Conduct car in race.Cars) Console.WriteLine($"  {(car.Entrant.IsPlayer ? "you" : "")}\t{car}");
            if (arguments.Has("log")) Console.WriteLine(race.Cars[1].Entrant.Bot.PredictionReport());
            if (arguments.Has("touches")) TouchTrace.Print(race.Cars);
            rivals.AddRange(race.Rivals);
        }
        PrintWorst(rivals);
    }

    /// <summary>
    /// Needs at least one rival, as Max and Min throw on an empty collection. The first counts are
    /// of rivals and not of events, so one who passed three times adds one to "passed". Each
    /// extreme is taken by itself and may come from a different rival and race. Speeds are turned
    /// from m/s into km/h by 3.6, so 20 becomes 72.
    /// </summary>
    static void PrintWorst(IReadOnlyCollection<Conduct> rivals) => Console.WriteLine(
        $"of {rivals.Count} rivals: tried {rivals.Count(rival => rival.Tries > 0)}, level {rivals.Count(rival => rival.TimesLevel > 0)},"
        + $" passed {rivals.Count(rival => rival.PassesOnPlayer > 0)}, was passed {rivals.Count(rival => rival.PassesByPlayer > 0)};"
        + $" hardest shunt {rivals.Max(rival => rival.HardestShunt):0.0} m/s, cut in {rivals.Max(rival => rival.HardestCutIn):0.0} m/s,"
        + $" run into {rivals.Max(rival => rival.HardestHitFromBehind):0.0} m/s;"
        + $" touching {rivals.Sum(rival => rival.TouchingSeconds):0.0} s, at walls {rivals.Sum(rival => rival.WallSeconds):0.0} s,"
        + $" at most {rivals.Max(rival => rival.WallSeconds):0.0} s; slowest {rivals.Min(rival => rival.SlowestSpeed) * 3.6f:0} km/h,"
        + $" heading {rivals.Max(rival => rival.WorstHeading):0}, reset {rivals.Count(rival => rival.WasReset)}");

    /// <summary>Seconds that each driver needs alone, in the same car.</summary>
    static void PrintPace(DriveSetup[] setups, int[] tiers)
    {
        PlayerSkill[] skills = Enum.GetValues<PlayerSkill>();
        foreach (DriveSetup setup in setups.SelectMany(stage => tiers.Select(tier => stage with { Rivals = 1, Tier = tier })))
        {
            RaceConfig config = setup.ToRace();
            // This has to come before the profile and the cars, which both read the opponent that
            // it replaces. Rivals = 1 above sees to it that there is one.
            MatchRival(config, setup);
            // Disposed at the end of each round, so that one tier's road and cars are gone before
            // the next are built.
            using var road = new SoloRoad(config);
            RaceDifficultyProfile profile = RaceDifficultyResolver.For(config, config.Opponents[0]);
            // The players come first, in the order of skills, and the rival last. Below, Zip
            // therefore pairs each skill with its car and stops short of the rival, who is read as
            // cars[^1].
            CarController_V2[] cars = [.. skills.Select(skill => road.AddPlayer(setup.Car, profile.expectedPlayerStage, skill)),
                road.AddRival(config.Opponents[0].Driver, setup.Car, profile)];
            Dictionary<CarController_V2, float> times = road.Time(cars);
            Console.WriteLine($"{setup.Stage.Id,-14}tier {setup.Tier,2}   "
                + string.Join("   ", skills.Zip(cars, (skill, car) => $"{skill} {times[car]:0.0}")) + $"   rival {times[cars[^1]]:0.0}");
        }
    }

    /// <summary>Duels in which the rival begins close behind the player, in the same model.</summary>
    static void PrintPasses(DriveSetup[] setups, Arguments arguments)
    {
        PlayerSkill[] skills = arguments.OneOrAll("skill", PlayerSkill.Novice, PlayerSkill.Regular);
        TestDrive drive = TestDrive.Open(setups[0]);
        var rivals = new List<Conduct>();
        foreach (var (setup, skill) in setups.SelectMany(stage => skills.Select(skill => (stage with { Rivals = 1 }, skill))))
        {
            var race = TrialRace.Start(drive, setup, skill, config => MatchRival(config, setup), StartBehind);
            race.Cars[1].Entrant.Bot.logDriving = arguments.Has("log");
            race.Finish();
            // Cars holds the player at 0, so with a single rival he is at 1.
            rivals.Add(race.Cars[1]);
            Console.WriteLine($"{setup.Stage.Id,-14}{skill,-8} the player {race.Margin,4:+0;-0} m  {race.Cars[1]}");
        }
        PrintWorst(rivals);
    }

    /// <summary>
    /// Duels against another driver on every stage, in the player's own model so that only the driving differs. Every second round goes
    /// the other way, and each has other rivals.
    /// </summary>
    static void PrintWins(DriveSetup[] setups, int[] tiers, int rounds, bool logs)
    {
        TestDrive drive = TestDrive.Open(setups[0]);
        var duels = new List<(int Tier, PlayerSkill Skill, bool Won, float Margin, Conduct Rival)>();
        foreach (var (stage, round) in setups.SelectMany(stage => Enumerable.Range(0, rounds).Select(round => (stage, round))))
        {
            // Every stage and round is raced for each tier and skill: two stages in one round,
            // with three tiers and three skills, make 18 races.
            foreach (var (tier, skill) in tiers.SelectMany(tier => Enum.GetValues<PlayerSkill>().Select(skill => (tier, skill))))
            {
                // The comparison binds tighter than ^, so odd rounds turn the stage's own
                // direction round. Rounds go in pairs by round / 2: 0 and 1 meet the rival of slot
                // 0, once each way, and 2 and 3 that of slot 1.
                DriveSetup setup = stage with { Rivals = 1, Tier = tier, Reversed = stage.Reversed ^ round % 2 == 1 };
                TrialRace race = TrialRace.Start(drive, setup, skill, config => MatchRival(config, setup, round / 2));
                race.Cars[1].Entrant.Bot.logDriving = logs;
                race.Finish();
                duels.Add((setup.Tier, skill, race.Won, race.Margin, race.Cars[1]));
            }
        }
        foreach (var tier in duels.GroupBy(duel => duel.Tier))
        {
            // A cell reads as wins/duels, the average margin, then the rival's passes on the
            // player before the player's on him.
            var cells = tier.GroupBy(duel => duel.Skill).Select(skill =>
                $"{skill.Key} {skill.Count(duel => duel.Won),2}/{skill.Count()} ({skill.Average(duel => duel.Margin),4:+0;-0} m,"
                + $" passes {skill.Sum(duel => duel.Rival.PassesOnPlayer)}-{skill.Sum(duel => duel.Rival.PassesByPlayer)})");
            Console.WriteLine($"tier {tier.Key,2}   {string.Join("   ", cells)}");
        }
        PrintWorst([.. duels.Select(duel => duel.Rival)]);
    }

    /// <summary>With --equal, the first rival drives the player's own model.</summary>
    public static Action<RaceConfig> Match(DriveSetup setup, Arguments arguments) =>
        arguments.Has("equal") ? config => MatchRival(config, setup) : null;

    /// <summary>
    /// Replaces driver and car of the first opponent and leaves the others alone, so the config
    /// needs at least one. The driver is generated from stage, tier and slot; another slot asks for
    /// another driver under the same stage and tier.
    /// </summary>
    static void MatchRival(RaceConfig config, DriveSetup setup, int slot = 0)
    {
        float difficulty = RaceConfigFactory.TierDifficulty(config.CareerTier);
        RaceOpponent rival = config.Opponents[0];
        rival.Driver = RaceConfigFactory.GeneratedLocal($"{setup.Stage.Id}/{config.CareerTier}", slot, difficulty, "RIVAL");
        rival.Car = setup.Car;
    }
}
