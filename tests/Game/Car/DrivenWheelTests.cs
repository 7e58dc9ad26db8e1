/*
 * Runs a simulated car in steps of a sixtieth of a second and checks its wheels, body and tyre
 * marks against the road. Rays cast from the wheels or from the rubber give the real distance to
 * the ground, which is compared with the fitted tyre's radius or with a known height. Tests that
 * change the stance go through DriveWith, which fits it before the autopilot starts.
 */
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Tests.Car;

public sealed class DrivenWheelTests : DriveTest
{
    [Fact]
    public void Through_a_run_of_slides_the_tyres_stay_on_the_road_while_the_wheels_steer_and_the_body_leans()
    {
        const int frames = 60 * 25;
        var car = Drive.Car;
        // A diameter in millimetres divided by 2000 is a radius in metres: 640 mm gives 0.32.
        float radius = TireVisualApplicator.GetFitment(car).OuterDiameterMm / 2000, gaps = 0, steer = 0, lean = 0;
        Drive.StartAutopilot(cornerBias: 1f);
        for (int frame = 0; frame < frames; frame++)
        {
            GameLoop.Advance(1 / 60f);
            // One wheel is measured per frame, in turn, so the mean gap below covers them all
            // without four rays a frame.
            Node wheel = car.WheelAt(frame % CarController_V2.WheelCount).Anchor;
            Assert.True(Physics.Raycast(wheel.Position, -car.Node.Up, out var road, 1, CarController_V2.groundLayers));
            gaps += Math.Abs(road.Distance - radius);
            steer = Math.Max(steer, car.FrontLeftWheel.Anchor.Right.Angle(car.Node.Right));
            lean = Math.Max(lean, car.Node.Get<CarVisuals>().BodyTransform.Right.Angle(car.Node.Right));
        }
        Assert.InRange(gaps / frames, 0, 0.01f);
        Assert.InRange(steer, 10, 60);
        Assert.InRange(lean, 2, 9);
    }

    [Theory]
    [InlineData(0.77f, 0.77f, 0)]
    [InlineData(0.95f, 1.1f, 1)]
    public void On_wheels_of_other_sizes_a_car_stands_on_the_road(float frontScale, float rearScale, float frontDrop)
    {
        var car = DriveWith(StanceSettings.Default with { FrontWheelScale = frontScale, RearWheelScale = rearScale, FrontBodyDrop = frontDrop });
        GameLoop.AdvanceFor(4);
        for (int i = 0; i < CarController_V2.WheelCount; i++)
        {
            Node wheel = car.WheelAt(i).Anchor;
            Assert.True(Physics.Raycast(wheel.Position, -car.Node.Up, out var road, 1, CarController_V2.groundLayers));
            // Wheels 0 and 1 are the front pair, which may have another size than the rear.
            Assert.Equal(TireVisualApplicator.GetFitment(car, front: i < 2).OuterDiameterMm / 2000, road.Distance, 0.012f);
        }
    }

    [Fact]
    public void The_rubber_of_a_car_that_slides_through_a_scene_lies_on_the_road()
    {
        var (car, road) = (Drive.Car, Drive.Road);
        for (int frame = 0; frame < 60; frame++)
        {
            // The lead grows by 0.3 a frame, which is 18 a second, the same figure that
            // DriveScripted gets. Turning the road's direction by 30 degrees makes the car travel
            // askew, so it leaves rubber.
            road.GetPointAtDistance(car.RoadDistance + 0.3f * frame, out Vector3 point, out Vector3 along, out _);
            car.DriveScripted(point, Turn.AboutUp(30) * along, 18, 1);
            GameLoop.Advance(1 / 60f);
        }
        var rubber = car.Node.Get<TyreMarkController>().Marks.Strips.Where(strip => strip.Count > 0).Select(strip => strip[strip.Count - 1].Position);
        Assert.NotEmpty(rubber);
        foreach (Vector3 place in rubber)
        {
            // The ray starts 1 above the mark, so a distance of 1 means that the mark lies on the
            // surface.
            Assert.True(Physics.Raycast(place + Vector3.Up, Vector3.Down, out var ground, 2, CarController_V2.groundLayers));
            Assert.Equal(1, ground.Distance, 0.02f);
        }
    }

    [Theory]
    [InlineData(0.95f, 0.03f, 0)]
    [InlineData(0.75f, 1, 1)]
    public void However_a_car_is_lowered_it_neither_rocks_nor_sinks_into_the_road_at_speed(float wheelScale, float frontDrop, float rearDrop)
    {
        var car = DriveWith(StanceSettings.Default with { WheelScale = wheelScale, FrontBodyDrop = frontDrop, RearBodyDrop = rearDrop });
        for (int frame = 0; frame < 60 * 32; frame++)
        {
            GameLoop.Advance(1 / 60f);
            // Checked in each of the 1920 frames, because a brief rocking would vanish in an
            // average.
            Assert.InRange(car.ReadStrut(0).Compression, -0.05f, 0.05f);
        }
    }

    CarController_V2 DriveWith(StanceSettings stance)
    {
        CarVisualCustomizationApplicator.ApplyStance(Drive.Car, stance);
        // Comes after the new stance, so that no measurement from the old one is kept for the
        // drive.
        Drive.Car.ForgetSuspensionMeasurement();
        Drive.StartAutopilot(cornerBias: 0);
        return Drive.Car;
    }
}
