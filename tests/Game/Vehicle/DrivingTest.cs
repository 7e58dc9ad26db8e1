using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tests.Vehicle;

/// <summary>Bare cars on bare roads.</summary>
public abstract class DrivingTest : SceneTest
{
    /// <summary>Most rules are tested on neutral balance, so that tuning the game breaks none of them.</summary>
    protected DrivingTest(string balance = "{}")
    {
        if (balance != null) WriteContent("PerformanceBalanceSettings.json", balance);
    }

    protected static RaceTrack Straight(float halfWidth = 3.5f) => new TestRoad { HalfWidth = halfWidth }.Straight(1200f).Spawn();

    /// <summary>An ordinary car whose figures no balancing of the real ones will change.</summary>
    protected static CarDefinition Ordinary(DrivetrainLayout layout = DrivetrainLayout.RWD) => new()
    {
        drivetrain = layout, weightKg = 1100f, gearRatios = [3.5f, 2f, 1.4f, 1f, 0.8f], finalDriveRatio = 4.2f, drivenWheelRadiusM = 0.3f,
        idleRpm = 900f, redlineRpm = 8000f, upshiftRpm = 0f, peakTorqueNm = 200f, peakTorqueRpm = 5000f, shiftDuration = 0.16f,
    };

    protected static CarController_V2 Place(
        RaceTrack road, float distance = 20f, float speed = 0f, float lateral = 0f, CarDefinition definition = null)
    {
        var car = CarRig.SpawnBare();
        car.ApplyDefinition(definition ?? Ordinary());
        car.SetRoad(road);
        car.TeleportToDistance(distance, speed, lateral);
        return car;
    }

    /// <summary>Steps for a time, calling back before each step.</summary>
    protected static void Drive(float seconds, Action beforeStep = null)
    {
        for (int step = Maths.RoundToInt(seconds / Time.Step); step > 0; step--)
        {
            beforeStep?.Invoke();
            GameLoop.Advance();
        }
    }

    /// <summary>The root's height above the road's surface: 0 for a car that stands on its tyres.</summary>
    protected static float HeightAboveRoad(CarController_V2 car)
    {
        car.Road.GetRenderSurfaceHeightAtDistance(car.RoadDistance, car.LateralOffset, out float height);
        return car.Rigidbody.Position.Y - height;
    }
}
