/*
 * Times single steps of the game loop with cars that drive themselves down a winding road. Measure
 * runs once for one car and once for the full field, each time with a reset loop, a new road and
 * new cars. LineUp sets the starting grid, and does so again whenever the leader nears the end of
 * the road.
 */
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>Whole physics steps, with rays, drivers and contact: one car alone, and a full field that fights over one line.</summary>
public sealed class PhysicsBench : IBench
{
    const int Steps = 10_000;
    const float GridSpacing = 4.4f, GridLane = 0.9f, StartSpeed = 25f;

    public string Name => "physics";

    public void Run(Arguments arguments)
    {
        Measure("physics.one-car", 1);
        Measure("physics.16-cars-in-contact", CollisionSettings.MaxBodies);
    }

    static void Measure(string name, int count)
    {
        GameLoop.Reset();
        var road = Pass();
        CarController_V2[] cars = [.. Enumerable.Range(0, count).Select(_ => CarRig.SpawnBare())];
        foreach (var car in cars)
        {
            car.SetRoad(road);
            car.CollisionPeerGroup = 1;
            car.Node.Add(new SimpleDriver { cornerBias = 0.5f });
        }
        // Comes after the loop above because it looks up each car's SimpleDriver.
        LineUp(cars);
        CarCollisionWorld.ResetPeaks();

        // Counts its own calls, since warming up can add steps to those measured.
        int contacts = 0, steps = 0;
        var timings = Bench.Measure(Steps, () =>
        {
            // The last car starts in the front row, so it is the one to watch for the road's end.
            if (cars[^1].RoadDistance > road.SplineLength - 100f) LineUp(cars);
            GameLoop.Advance();
            contacts += CarCollisionWorld.LastStats.PairContacts;
            steps++;
        }, warmUpSeconds: 1.5);
        Bench.Report($"{name}.median", timings.Median * 1000, "µs");
        Bench.Report($"{name}.95", timings.Percentile(95) * 1000, "µs");
        Bench.Report($"{name}.allocated", timings.BytesEach, "bytes a step");
        if (count > 1) Bench.Report($"{name}.touching", (double)contacts / steps, "pairs a step");
        Bench.Report($"{name}.prediction-error", CarCollisionWorld.PeakPredictionError * 1000, "mm");
    }

    /// <summary>The slowest car leads, so the others lean on it all the way.</summary>
    static void LineUp(CarController_V2[] cars)
    {
        for (int i = 0; i < cars.Length; i++)
        {
            // Two cars to a row: car 0 starts at 20 m with pace 1, car 15 in the eighth row at
            // 50.8 m with pace 0.7.
            cars[i].TeleportToDistance(20f + GridSpacing * (i / 2), StartSpeed, i % 2 == 0 ? -GridLane : GridLane);
            cars[i].Node.Get<SimpleDriver>().pace = 1f - 0.02f * i;
        }
    }

    static LevelTrack Pass()
    {
        var road = new TestRoad();
        for (int turn = 0; turn < 8; turn++)
        {
            // The sharp bend changes sides each turn, so the eight cancel out in pairs and the
            // road does not curl into itself.
            float side = turn % 2 == 0 ? 1f : -1f;
            road.Straight(140f, -0.06f).Bend(70f, 40f, -0.05f).Bend(70f, -40f, -0.05f).Straight(60f, -0.06f).Bend(22f, 160f * side, -0.04f);
        }
        return road.Spawn();
    }
}
