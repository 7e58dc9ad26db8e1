/*
 * Builds a race's track in a world of its own and measures how long cars take to its finish. Add
 * the cars first, then call Time, which advances the game and sums up each car's way. Dispose
 * destroys the world node, under which road and cars are spawned.
 */
using Vantor.AI;
using Vantor.Race;
using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>A race's road without the race: cars drive it all at once, each as if alone and without nitro, and are timed.</summary>
public sealed class SoloRoad : IDisposable
{
    readonly RaceConfig config;
    readonly Node world = new("Trial");
    readonly RaceTrack road;
    readonly RaceTrackData data;

    public SoloRoad(RaceConfig config)
    {
        this.config = config;
        StoryRaceContext.Begin(config);
        road = config.Track.Spawn(world);
        RaceCourse.Configure(road, config.Track, config, config.TrackStageId, config.ReverseDirection, false);
        road.DriveReversed = config.ReverseDirection;
        // Built from the road, so it comes after course and direction are set.
        data = RaceTrackData.Build(road, config.Track.Name);
    }

    public void Dispose() => world.DestroyNow();

    /// <param name="skill">Null is the simple driver himself, flat out and without a fault.</param>
    public CarController_V2 AddPlayer(CarDefinition model, int partsStage, PlayerSkill? skill)
    {
        CarController_V2 car = new PlayerEntry(model, config, null, null).Spawn(config.Track, road, world);
        car.ApplyUpgrades(CarUpgradePlan.For(model).InstalledAt(partsStage));
        // Teach adds the thumb through driver.Node, so the driver must be on the car before.
        var driver = car.Node.Add(new SimpleDriver { pace = SimpleDriver.FlatOut });
        skill?.Teach(driver);
        car.SetFrozen(false);
        return car;
    }

    public CarController_V2 AddRival(BotDriverDefinition driver, CarDefinition model, RaceDifficultyProfile difficulty)
    {
        BotDriver bot = BotCarFactory.Spawn(driver, model, data, config.Track, world, road.RaceStartDistance, difficulty);
        bot.SetRaceActive(true);
        return bot.Car;
    }

    /// <returns>Seconds to the finish.</returns>
    public Dictionary<CarController_V2, float> Time(params CarController_V2[] cars)
    {
        const float Interval = 0.1f;
        var times = new Dictionary<CarController_V2, float>();
        float[] covered = new float[cars.Length];
        // Arrival is noticed at the end of a step, so 61.23 s counts as about 61.3.
        for (float time = Interval; times.Count < cars.Length; time += Interval)
        {
            GameLoop.Advance(Interval);
            foreach (var (i, car) in cars.Index())
            {
                // Adds the signed way from where the car was last to where it is now: from 100 m,
                // three metres on make 103, and one back 102.
                covered[i] += road.SignedDistanceDelta(road.AdvanceRaceDistance(road.RaceStartDistance, covered[i]), car.RoadDistance);
                // TryAdd succeeds once for each car, which keeps its first time and takes it off
                // the road.
                if (covered[i] >= road.RaceLength && times.TryAdd(car, time)) car.Node.Active = false;
            }
        }
        return times;
    }
}
