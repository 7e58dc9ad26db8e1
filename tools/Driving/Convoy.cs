using Vantor.Car.Look;
using Vantor.Data;
using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// Has the player's car driven, behind a row of others that keep their places. The nearest two show their middle version.
/// </summary>
// Awaits BotDriver: DriveSetup.Rivals then fills the grid; drop this class and drive the pictures and benches with that.
public sealed class Convoy : Component
{
    const float Gap = 8f, Lane = 1.2f;
    const int MiddleVersions = 2;

    /// <summary>The player holds back, so that the others have pace in hand.</summary>
    const float PlayerPace = 0.88f;

    /// <summary>Each metre that a car is out of its place is made up at this many m/s.</summary>
    const float PlaceResponse = 0.6f;

    readonly List<CarController_V2> rivals = [];
    CarController_V2 player;

    /// <summary>The others whose bodies were drawn in the last frame.</summary>
    public int RivalsInView
    {
        get
        {
            int count = 0;
            foreach (CarController_V2 rival in rivals) count += rival.Node.Find("Car/Body/Shell").Get<Renderer>().IsVisible ? 1 : 0;
            return count;
        }
    }

    protected override int Order => HookOrder.Input + 1;

    public static Convoy Start(FreeDrive drive, int rivalCount, float cornerBias)
    {
        drive.StartAutopilot(cornerBias);
        if (rivalCount > 0) drive.Car.ExternalPaceMultiplier = drive.Car.Node.Get<SimpleDriver>().pace = PlayerPace;
        Convoy convoy = new Node("Convoy").Add(new Convoy { player = drive.Car });
        CarDefinition[] others = Array.FindAll(DriveSetup.Cars, car => car != drive.Setup.Car);
        for (int i = 0; i < rivalCount; i++)
        {
            CarController_V2 rival =
                new PlayerEntry(others[i % others.Length], null, null, null).Spawn(drive.Setup.Track, drive.Road, null);
            float lane = i % 2 == 0 ? Lane : -Lane;
            rival.TeleportToDistance(drive.Road.RaceStartDistance + Gap * (i + 1), 0f, lane);
            SimpleDriver driver = rival.Node.Add(new SimpleDriver { cornerBias = cornerBias, lane = lane });
            RaceSession.Instance.RegisterDynamicEntrant(rival, driver, null);
            rival.ExternalDrivePowerMultiplier = 1.3f;
            rival.SetFrozen(false);
            convoy.rivals.Add(rival);
        }
        return convoy;
    }

    // After the drivers, whose pedals it overrules for a car that runs away from its place.
    protected override void OnPhysicsStep()
    {
        for (int i = 0; i < rivals.Count; i++)
        {
            CarController_V2 rival = rivals[i];
            float behindPlace = Gap * (i + 1) - player.Road.SignedDistanceDelta(player.RoadDistance, rival.RoadDistance);
            float tooFast = rival.ActualSpeed - (player.ActualSpeed + PlaceResponse * behindPlace);
            if (tooFast > 0f) rival.SetDriveInputs(0f, tooFast > 1f ? 0.5f : 0f);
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
