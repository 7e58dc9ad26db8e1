using Vantor.AI;
using Vantor.Race;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// How much slower each story race's quickest rival is than the slowest starter driven flat out on a neutral thumb, each alone
/// on the road and without nitro: at the profile's pace, and a little to either side of it.
/// </summary>
public static class StoryMargins
{
    static readonly float[] PaceSteps = [0f, -0.02f, 0.02f];

    static RaceConfig[] Races
    {
        get
        {
            IEnumerable<RaceConfig> missions =
                from mission in ContentRegistry.StoryMissions
                from stage in mission.stages.Index()
                select RaceConfigFactory.FromMissionStage(mission, stage.Item, stage.Index);
            return [.. missions.Concat(MapCareerEvents.All.Select(MapCareerEvents.BuildConfig)).Where(config =>
                config is { HasOpponents: true, IsDrivingTutorial: false, Mode: StoryRaceMode.Sprint or StoryRaceMode.Battle })];
        }
    }

    /// <summary>Those that the command line names, or all. A stage's name stands for side work's sprint there, against so many rivals in turn.</summary>
    public static IEnumerable<RaceConfig> Named(Arguments arguments) => Named(arguments.Words[1..], arguments);

    public static IEnumerable<RaceConfig> Named(string[] wanted, Arguments arguments)
    {
        IEnumerable<RaceConfig> local =
            from track in ContentRegistry.Tracks
            where track.HasWorld
            from stage in track.Stages
            where wanted.Contains(stage.Id)
            from rival in Enumerable.Range(0, arguments.Get("rivals", 1))
            select SideTrials.Build(SideWorkKind.Sprint, track.Id, stage.Id, arguments.Get("tier", 3), rival);
        return Races.Where(race => wanted.Length == 0 || wanted.Contains(race.MapEventId ?? race.MissionId)).Concat(local);
    }

    public static void Print()
    {
        foreach (RaceConfig config in Races) Print(config);
    }

    /// <summary>
    /// Races each of them in full, or those that are named, in a starter car with the parts of that time, and tells how and when it ended.
    /// Whoever has lost is helped in his next try, as in the game.
    /// </summary>
    public static void PrintRaces(DriveSetup setup, Arguments arguments)
    {
        TestDrive drive = TestDrive.Open(setup);
        PlayerSkill[] skills = arguments.OneOrAll<PlayerSkill>("skill");
        foreach (RaceConfig config in Named(arguments))
        {
            var ends = new List<string>();
            foreach (PlayerSkill skill in skills)
            {
                int losses = 0;
                for (int attempt = 0; attempt < arguments.Get("rounds", 1); attempt++)
                {
                    (config.LoanerCar, config.AttemptIndex, config.SupportLevel) = (setup.Car, attempt, PlayerSupport.EventLevelFor(losses));
                    TrialRace race = Race(drive, setup, config, skill);
                    losses = race.Won ? 0 : losses + 1;
                    ends.Add($"{skill} {(race.Won ? "won" : "lost")} by {MathF.Abs(race.Margin),3:0} m after {drive.StageSeconds,5:0.0} s"
                        + $" ({race.Rivals.Sum(rival => rival.PassesOnPlayer)}-{race.Rivals.Sum(rival => rival.PassesByPlayer)})");
                }
            }
            Console.WriteLine($"{config.MapEventId ?? config.MissionId ?? config.TrackStageId,-32}{string.Join("   ", ends)}");
        }
    }

    static TrialRace Race(TestDrive drive, DriveSetup setup, RaceConfig config, PlayerSkill skill) =>
        TrialRace.SetOff(drive, Begin(drive, setup, config), skill).Finish();

    /// <summary>Spawns one of the story's races, under its own sky.</summary>
    public static DriveSetup Begin(TestDrive drive, DriveSetup setup, RaceConfig config)
    {
        // A scene that is still playing would hold the rivals on the grid.
        config.PreRaceCutsceneSeen = true;
        TrackStageDefinition stage = config.Track.Stages.FirstOrDefault(stage => stage.Id == config.TrackStageId) ?? config.Track.Stages[0];
        DriveSetup here = setup with { Track = config.Track, Stage = stage, Conditions = config.ConditionsFor(config.Track) };
        drive.Start(here, config);
        return here;
    }

    static void Print(RaceConfig config)
    {
        using var road = new SoloRoad(config);
        RaceDifficultyProfile profile = RaceDifficultyResolver.For(config, config.Opponents[0]);
        CarController_V2[] starters =
            [.. StoryStarterCars.GetStarterCars().Select(model => road.AddPlayer(model, profile.expectedPlayerStage, skill: null))];
        CarController_V2[][] rivals = [.. PaceSteps.Select(step => config.Opponents.Select(rival => Rival(rival, step)).ToArray())];
        Dictionary<CarController_V2, float> times = road.Time([.. starters, .. rivals.SelectMany(field => field)]);
        float slowest = starters.Max(car => times[car]);
        var margins = PaceSteps.Zip(rivals, (step, field) =>
            $"{profile.basePace + step:0.00}: {field.Min(car => times[car]) / slowest - 1f,6:P1}");
        Console.WriteLine($"{profile.Name,-34}{slowest,6:0.0} s   {string.Join("   ", margins)}");

        CarController_V2 Rival(RaceOpponent rival, float step)
        {
            RaceDifficultyProfile paced = RaceDifficultyResolver.For(config, rival).CloneForRuntime();
            (paced.basePace, paced.nitro) = (profile.basePace + step, RivalNitroPolicy.None);
            return road.AddRival(rival.Driver, rival.Car, paced);
        }
    }
}
