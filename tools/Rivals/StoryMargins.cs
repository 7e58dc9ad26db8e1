using Vantor.AI;
using Vantor.Data;
using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// How much slower each story race's quickest rival is than the slowest starter driven flat out on a neutral thumb, each alone
/// on the road and without nitro: at the profile's pace, and a little to either side of it.
/// </summary>
public static class StoryMargins
{
    static readonly float[] PaceSteps = [0f, -0.02f, 0.02f];

    public static void Print()
    {
        IEnumerable<RaceConfig> missions =
            from mission in ContentRegistry.StoryMissions
            from stage in mission.stages.Index()
            select RaceConfigFactory.FromMissionStage(mission, stage.Item, stage.Index);
        foreach (RaceConfig config in missions.Concat(MapCareerEvents.All.Select(MapCareerEvents.BuildConfig)).ToArray())
            if (config is { HasOpponents: true, IsDrivingTutorial: false, Mode: StoryRaceMode.Sprint or StoryRaceMode.Battle })
                Print(config);
    }

    static void Print(RaceConfig config)
    {
        StoryRaceContext.Begin(config);
        var world = new Node("Trial");
        RaceTrack road = config.Track.Spawn(world);
        RaceCourse.Configure(road, config.Track, config, config.TrackStageId, config.ReverseDirection, false);
        road.DriveReversed = config.ReverseDirection;
        var data = RaceTrackData.Build(road, config.Track.Name);
        RaceDifficultyProfile profile = RaceDifficultyResolver.For(config, config.Opponents[0]);

        CarController_V2[] starters = [.. StoryStarterCars.GetStarterCars().Select(model => Starter(model))];
        CarController_V2[][] rivals = [.. PaceSteps.Select(step => config.Opponents.Select(rival => Rival(rival, step)).ToArray())];
        Dictionary<CarController_V2, float> times = TimeAll([.. starters, .. rivals.SelectMany(field => field)], road);
        float slowest = starters.Max(car => times[car]);
        var margins = PaceSteps.Zip(rivals, (step, field) =>
            $"{profile.basePace + step:0.00}: {field.Min(car => times[car]) / slowest - 1f,6:P1}");
        Console.WriteLine($"{profile.Name,-34}{slowest,6:0.0} s   {string.Join("   ", margins)}");
        world.DestroyNow();

        CarController_V2 Starter(CarDefinition model)
        {
            CarController_V2 car = new Race.PlayerEntry(model, config, null, null).Spawn(config.Track, road, world);
            car.ApplyUpgrades(CarUpgradePlan.For(model).InstalledAt(profile.expectedPlayerStage));
            car.Node.Add(new SimpleDriver { pace = SimpleDriver.FlatOut });
            car.SetFrozen(false);
            return car;
        }

        CarController_V2 Rival(RaceOpponent rival, float step)
        {
            RaceDifficultyProfile paced = RaceDifficultyResolver.For(config, rival).CloneForRuntime();
            (paced.basePace, paced.nitro) = (profile.basePace + step, RivalNitroPolicy.None);
            BotDriver bot = BotCarFactory.Spawn(rival.Driver, rival.Car, data, config.Track, world, road.RaceStartDistance, paced);
            bot.SetRaceActive(true);
            return bot.Car;
        }
    }

    static Dictionary<CarController_V2, float> TimeAll(CarController_V2[] cars, RaceTrack road)
    {
        const float Interval = 0.1f;
        var times = new Dictionary<CarController_V2, float>();
        float[] covered = new float[cars.Length];
        for (float time = Interval; times.Count < cars.Length; time += Interval)
        {
            GameLoop.Advance(Interval);
            foreach (var (i, car) in cars.Index())
            {
                covered[i] += road.SignedDistanceDelta(road.AdvanceRaceDistance(road.RaceStartDistance, covered[i]), car.RoadDistance);
                if (covered[i] >= road.RaceLength && times.TryAdd(car, time)) car.Node.Active = false;
            }
        }
        return times;
    }
}
