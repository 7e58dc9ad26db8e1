using Vantor.Car.Look;
using Vantor.Data;
using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>Has the player's car driven, behind a row of others of its kind in power. The nearest two show their middle version.</summary>
public sealed class Convoy : Component
{
    const float Gap = 9f, Lane = 1.3f;
    const int MiddleVersions = 2;

    readonly List<CarController_V2> rivals = [];
    CarController_V2 player;

    public static void Start(FreeDrive drive, int rivalCount, float cornerBias)
    {
        drive.StartAutopilot(cornerBias);
        Convoy convoy = new Node("Convoy").Add(new Convoy { player = drive.Car });
        CarDefinition[] others = Array.FindAll(DriveSetup.Cars, car => car != drive.Setup.Car);
        for (int i = 0; i < rivalCount; i++)
        {
            CarController_V2 rival = CarSpawner.Spawn(others[i % others.Length], drive.Setup.Track, drive.Road);
            // With the player's engine the row stays together, and so in the picture.
            rival.ApplyDefinition(drive.Setup.Car);
            float lane = i % 2 == 0 ? Lane : -Lane;
            CarSpawner.PlaceAtStart(rival, drive.Road.RaceStartDistance + Gap * (i + 1), lane);
            CarSpawner.ApplyConditions(rival, drive.Setup.Conditions);
            rival.Node.Add(new SimpleDriver { cornerBias = cornerBias, lane = lane / 2f });
            rival.SetFrozen(false);
            convoy.rivals.Add(rival);
        }
    }

    protected override void OnFrame()
    {
        foreach (CarController_V2 rival in rivals)
        {
            int nearer = 0;
            foreach (CarController_V2 other in rivals) nearer += DistanceTo(other) < DistanceTo(rival) ? 1 : 0;
            rival.Node.Get<CarDetail>().Level = nearer < MiddleVersions ? CarDetailLevel.Middle : CarDetailLevel.Far;
        }
    }

    float DistanceTo(CarController_V2 rival) => Vector3.DistanceSquared(rival.Node.Position, player.Node.Position);
}
