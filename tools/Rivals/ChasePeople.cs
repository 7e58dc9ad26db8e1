using Vantor.Race;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// Has people hunt the rivals of the story's chase, or of side work's, with the player's own controls. Whoever has lost is helped in his
/// next try, as in the game.
/// </summary>
public static class ChasePeople
{
    const float LongestChase = 900f;
    const int MostTries = 5;

    public static void Print(DriveSetup setup, Arguments arguments)
    {
        TestDrive drive = TestDrive.Open(setup);
        InputDevice[] devices = arguments.OneOrAll<InputDevice>("device");
        PlayerSkill[] skills = arguments.OneOrAll("skill", PlayerSkill.Novice, PlayerSkill.Regular);
        foreach (var (name, build) in Named(arguments))
        {
            foreach (var (device, skill) in devices.SelectMany(device => skills.Select(skill => (device, skill))))
            {
                var tries = new List<int>();
                for (int hunter = 0; hunter < arguments.Get("rounds", 3); hunter++)
                {
                    SaveCoordinator.Data.onboarding.driverSupport = 0f;
                    SaveCoordinator.Data.onboarding.eventAttempts.Clear();
                    int losses = 0;
                    for (bool won = false; !won && losses < MostTries; losses += won ? 0 : 1)
                    {
                        RaceConfig config = build(losses);
                        (config.LoanerCar, config.AttemptIndex) = (setup.Car, losses);
                        DriveSetup here = StoryMargins.Begin(drive, setup, config);
                        float reaction = StoryPeople.ReactionOf(skill, arguments), mood = 370f * hunter + 37f * losses;
                        int parts = arguments.Get("parts", RaceDifficultyResolver.For(config, config.Opponents[0]).expectedPlayerStage);
                        string outcome = Chase(drive, here, skill, parts, () => Person.AtTheWheel(device, slides: true, reaction, mood), arguments.Has("log"), out won);
                        Console.WriteLine($"{name,-26}{device,-8} {skill,-8} support {config.SupportLevel,5:0.00}  {outcome}");
                    }
                    tries.Add(losses + 1);
                }
                Console.WriteLine($"{name,-26}{device,-8} {skill,-8} caught them in try {string.Join(' ', tries)}");
            }
        }
    }

    /// <summary>The story's chase, or with stages' names or "side" those that begin there. Each is built anew for so many losses in a row.</summary>
    static IEnumerable<(string Name, Func<int, RaceConfig> Build)> Named(Arguments arguments)
    {
        string[] wanted = arguments.Words[1..];
        if (wanted.Length == 0 || wanted.Contains(MapCareerEvents.TurnoutChaseId)) yield return (MapCareerEvents.TurnoutChaseId, BuildOwls);
        foreach (ChaseRoute route in ChaseRoutes.All.Where(route => wanted.Contains("side") || wanted.Contains(route.StageId)))
        {
            foreach (bool ladder in new[] { true, false })
            {
                int rival = Enumerable.Range(0, 99).First(number => SideWork.ChaseIsLadder($"{SideWork.IdPrefix}trial{number}") == ladder);
                yield return ($"{route.StageId} {(ladder ? "ladder" : "pack")}", losses =>
                    SideTrials.Build(SideWorkKind.Chase, route.TrackId, route.StageId, arguments.Get("tier", 5), rival, losses));
            }
        }
    }

    static RaceConfig BuildOwls(int losses)
    {
        RaceConfig config = MapCareerEvents.BuildConfig(MapCareerEvents.Find(MapCareerEvents.TurnoutChaseId));
        config.SupportLevel = PlayerSupport.LevelFor(losses);
        return config;
    }

    static string Chase(
        TestDrive drive, DriveSetup setup, PlayerSkill skill, int parts, Func<Person> sitDown, bool trace, out bool won)
    {
        while (drive.Manager.SpawnInProgress) GameLoop.Advance();
        drive.Car.ApplyUpgrades(CarUpgradePlan.For(setup.Car).InstalledAt(parts));
        drive.Manager.StartAtOnce();
        Person person = sitDown();
        var chase = Scenes.Find<ChaseSessionDirector>();
        float readySeconds = 0f, wallSeconds = 0f;
        List<string> caughtAt = [], gaps = [];
        ChaseSessionDirector.RivalCaught += Note;
        for (int second = 0; FinishLineTrigger.IsRunUnderWay && drive.StageSeconds < LongestChase;)
        {
            CarController_V2 car = drive.Car;
            readySeconds = car.Nitro is { Active: false, ReadyShots: > 0 } ? readySeconds + Time.Step : 0f;
            if (readySeconds > 0f && skill.Fires(car, RaceSession.Instance.TrackData, readySeconds)) car.TryActivateNitro();
            if (car.IsWallScraping) wallSeconds += Time.Step;
            person.Act(Time.Step);
            GameLoop.Advance(Time.Step);
            if (drive.StageSeconds < second) continue;
            if (second++ % 10 == 0) gaps.Add($"{chase.LogicalGap:0}{(chase.Duel.Spent ? "*" : "")}");
            if (trace && chase.ActiveRivalBot is { } bot) Console.WriteLine($"   {second,3} s  {chase.Duel.Phase,-8} {Describe(car)}  {chase.LogicalGap,4:0} m  {Describe(bot.Car)}");
        }
        Input.ReleaseAll();
        ChaseSessionDirector.RivalCaught -= Note;
        won = chase.CareerGoalReached;
        return $"{(won ? "won " : "LOST")} {chase.RivalsCaught} of {chase.TargetRivalCount} {chase.FailureCause,-13} after {drive.StageSeconds,5:0.0} s"
            + $"  caught after {string.Join(", ", caughtAt)}  walls {wallSeconds:0.0} s  gaps {string.Join(' ', gaps)}";

        void Note() => caughtAt.Add($"{drive.StageSeconds:0} s");
    }

    static string Describe(CarController_V2 car) =>
        $"{car.ActualSpeed * 3.6f,4:0} km/h{(car.Nitro.IsActive ? " nitro" : "      ")}{(car.IsWallScraping ? " wall" : "     ")}";
}
