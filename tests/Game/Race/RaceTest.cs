using Vantor.AI;
using Vantor.Race;
using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tests;

/// <summary>Races on the real first stage, whose cars a test moves about by hand.</summary>
public abstract class RaceTest : DriveTest
{
    protected static GameManager Game => GameManager.Instance;
    protected static FinishLineTrigger Run => FinishLineTrigger.Instance;
    protected static RaceSession Session => RaceSession.Instance;
    protected static CarController_V2 Player => Game.PlayerCar;
    protected static RaceTrack Road => Game.Track;

    /// <summary>Spawns the drive's race again, changed, and leaves it at the start of its roll-in.</summary>
    protected void Spawn(Action<RaceConfig> change = null)
    {
        RaceConfig config = Drive.Setup.ToRace();
        change?.Invoke(config);
        StoryRaceContext.Begin(config);
        Game.SpawnAndBeginRace();
        AwaitSpawn();
    }

    protected void Race(Action<RaceConfig> change = null)
    {
        Spawn(change);
        Game.StartAtOnce();
    }

    /// <summary>An opponent that stands still until it is moved.</summary>
    protected static CarController_V2 AddRival(string name, float ahead, float lateral = 3f)
    {
        CarController_V2 car = BareCar(ahead, lateral);
        Session.RegisterDynamicEntrant(car, car.Node.Add<BotDriver>(), name);
        return car;
    }

    protected static CarController_V2 BareCar(float ahead, float lateral)
    {
        CarController_V2 car = CarRig.SpawnBare();
        car.SetRoad(Road);
        car.TeleportToDistance(Road.AdvanceRaceDistance(Player.RoadDistance, ahead), 0f, lateral);
        car.SetFrozen(true);
        return car;
    }

    /// <summary>Carries cars along the road together, in hops short enough to count as forwards.</summary>
    protected static void Move(float metres, params CarController_V2[] cars)
    {
        int hops = (int)(MathF.Abs(metres) / 200f) + 1;
        for (int hop = 0; hop < hops; hop++)
        {
            foreach (CarController_V2 car in cars)
                car.TeleportToDistance(Road.AdvanceRaceDistance(car.RoadDistance, metres / hops), car.ActualSpeed, car.LateralOffset);
            GameLoop.Advance(Time.Step);
        }
    }

    /// <returns>The real seconds that it took.</returns>
    protected static float Until(Func<bool> done, float limit = 30f)
    {
        float start = Time.UnscaledNow;
        while (!done() && Time.UnscaledNow - start < limit) GameLoop.Advance();
        Assert.True(done(), $"Still waiting after {limit} s.");
        return Time.UnscaledNow - start;
    }

    protected static void TapAnywhere()
    {
        Input.SendPointer(new PointerInput(0, PointerAction.Down, new Vector2(270f, 700f)));
        GameLoop.Advance();
        Input.SendPointer(new PointerInput(0, PointerAction.Up, new Vector2(270f, 700f)));
    }
}
