/*
 * Gives driver tests their road, a bot ready to race, other cars and a way to drive up to a given
 * point. Bot has to come before Traffic, which takes the road from the bot's car and enters that
 * car in the race.
 */
using Vantor.AI;
using Vantor.Race;
using Vantor.Tests.Vehicle;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tests.AI;

/// <summary>Drivers in bare cars on bare roads.</summary>
public abstract class BotTest() : DrivingTest(balance: null)
{
    /// <summary>Two hairpins with an S between them, in 900 m.</summary>
    protected static RaceTrack Pass() => new TestRoad().Straight(150f).Bend(25f, 170f).Straight(120f).Bend(45f, -70f).Straight(15f)
        .Bend(45f, 70f).Straight(100f).Bend(22f, -160f).Straight(500f).Spawn();

    protected static BotDriver Bot(RaceTrack road, RaceDifficultyProfile difficulty = null, BotDriverDefinition driver = null)
    {
        CarController_V2 car = Place(road, definition: ContentRegistry.GetCarById("Citizen"));
        BotDriver bot = car.Node.Add<BotDriver>();
        bot.Configure(driver ?? new(), RaceTrackData.Build(road, "test"), car, car, difficulty ?? RaceDifficultyProfile.CleanAutopilot, 0);
        // Without this the bot holds its car at a standstill.
        bot.SetRaceActive(true);
        return bot;
    }

    /// <summary>
    /// The distance is a place on the road and not a length to cover. Going step by step overshoots
    /// it by one step at most, and the limit of 90 simulated seconds turns a stuck car into a
    /// failed test.
    /// </summary>
    protected static void DriveTo(BotDriver bot, float distance, Action eachStep = null)
    {
        for (float time = 0f; time < 90f && bot.Car.RoadDistance < distance; time += Time.Step) Drive(Time.Step, eachStep);
        Assert.True(bot.Car.RoadDistance >= distance, $"Stuck at {bot.Car.RoadDistance:0} m.");
    }

    /// <summary>A car in the same race that holds its lane and its speed.</summary>
    protected static CarController_V2 Traffic(BotDriver bot, float distance, float lane, float speed)
    {
        RaceSession session = RaceSession.Instance ?? new Node("Session").Add<RaceSession>();
        // Enters the bot once, with the first car of traffic; later calls find the list filled.
        if (session.Entrants.Count == 0) session.RegisterDynamicEntrant(bot.Car, bot, null);
        CarController_V2 car = Place(bot.Car.Road, distance, speed, lane);
        car.Node.Add(new SimpleDriver { lane = lane });
        car.ExternalPaceMultiplier = 0.5f;
        car.SetTargetSpeed(speed);
        session.RegisterDynamicEntrant(car, null, null);
        return car;
    }
}
