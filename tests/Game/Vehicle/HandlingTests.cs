/*
 * Drives cars over short generated roads and checks how steering, slide commitment and a driver's
 * cornering show in slip angle, grip and path. The tests place a car, let the inherited Drive run
 * the simulation for some seconds, and renew inputs or sample values in its callback. Figures from
 * one phase often serve as the yardstick for the next, so the phases of a test depend on their
 * order.
 */
using Vantor.Race;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tests.Vehicle;

public sealed class HandlingTests : DrivingTest
{
    /// <summary>
    /// The side is 1 or -1 and mirrors the bend. Its arc is 18 × π, about 57 m, so the corner runs
    /// from 160 m to about 217 m, and a car beyond 220 m has come through.
    /// </summary>
    static RaceTrack Hairpin(float side) =>
        new TestRoad().Straight(160f, -0.06f).Bend(18f, 180f * side, -0.06f).Straight(300f, -0.06f).Spawn();

    [Fact]
    public void ASlideBeginsHoldsAndEndsWithTheThumb()
    {
        var car = Place(Straight(halfWidth: 24f), speed: 20f);
        // All three inputs are renewed at every callback, and the target speed stays at 20, so a
        // change in slip comes from the steering and the commitment.
        void Hold(float steering, float commit, float seconds) => Drive(seconds, () =>
        {
            car.SetSteeringInput(steering);
            car.SetSlideCommit(commit);
            car.SetTargetSpeed(20f);
        });

        Hold(0.3f, 0f, 0.6f);
        // These grip figures are the yardstick for the slide below: with a grip slip of 6, the
        // slide must reach at least 15.
        var (gripSlip, gripTurn) = (car.BodyDriftAngle, car.AppliedGripAcceleration);
        Assert.InRange(gripSlip, 4f, 10f);
        Assert.False(SlideMeter.IsSliding(car));

        Hold(0.3f, 1f, 0.7f);
        Assert.Equal(car.TargetBodySlideAngle, car.BodyDriftAngle, 1f);
        Assert.InRange(car.BodyDriftAngle, 2.5f * gripSlip, car.MaximumDriftAngle + 1f);
        Assert.InRange(car.AppliedGripAcceleration, 0.2f * gripTurn, 0.6f * gripTurn);
        // The steering input is still 0.3, so a negative wheel angle means the wheels point
        // against it.
        Assert.True(car.FrontWheelSteerAngle < -10f, "The front wheels show opposite lock.");
        Assert.True(SlideMeter.IsSliding(car), "Missions count a committed slide as well.");

        Hold(0f, 0f, 0.6f);
        Assert.Equal(0f, car.BodyDriftAngle, 1f);
    }

    [Fact]
    public void TheSteeringForATurnGivesThatTurn()
    {
        var car = Place(Straight(halfWidth: 24f), speed: 25f);
        Drive(1f, () =>
        {
            car.SetTargetSpeed(25f);
            // The turn is a rate: path curvature times speed. At 25 m/s, -0.35 needs a curvature
            // of -0.014, a radius of about 71 m.
            car.SetSteeringInput(car.SteeringForTurn(-0.35f));
        });
        Assert.Equal(-0.35f, car.MeasuredPathCurvature * car.ActualSpeed, 0.07f);
    }

    [Theory]
    [InlineData(DrivetrainLayout.FWD, 0f, 0f)]
    [InlineData(DrivetrainLayout.RWD, 1f, 0f)]
    [InlineData(DrivetrainLayout.AWD, -1f, 1f)]
    public void LeftAndRightHairpinsAreBrakedForAndDrivenAlike(DrivetrainLayout layout, float bias, float wetness)
    {
        (float Slowest, float Distance) Through(float side)
        {
            var road = Hairpin(side);
            var car = Place(road, speed: 35f, definition: Ordinary(layout));
            car.SetWetness(wetness);
            car.Node.Add(new SimpleDriver { cornerBias = bias });
            float slowest = float.MaxValue;
            Drive(9f, () =>
            {
                slowest = MathF.Min(slowest, car.ActualSpeed);
                Assert.False(car.IsWallScraping);
                // Braking for the corner may start no earlier than 100 m before it and must be
                // over soon after its exit at about 217 m.
                if (car.RoadDistance is < 60f or > 240f) Assert.Equal(0f, car.AdaptiveCornerDeceleration);
            });
            var result = (slowest, car.RoadDistance);
            // Car and road go before the mirrored run starts, so the two runs cannot meet.
            car.Node.DestroyNow();
            road.Node.DestroyNow();
            return result;
        }

        var (right, left) = (Through(1f), Through(-1f));
        Assert.InRange(right.Slowest, 13f, 23f);
        Assert.True(right.Distance > 220f);
        Assert.Equal(right.Slowest, left.Slowest, 0.1f);
        Assert.Equal(right.Distance, left.Distance, 0.5f);
    }

    [Fact]
    public void ThePredictionKeepsUpWithTheCarForASecond()
    {
        var car = Place(Straight(halfWidth: 24f), speed: 25f);
        // Three seconds let the car settle before its state is captured.
        Drive(3f, () => car.SetTargetSpeed(25f));
        var (state, parameters) = (car.CapturePredictionState(), car.CapturePredictionParameters(25f));
        var input = new BotInputResponse { Steering = 0.4f, Commitment = 0.3f };
        Drive(1f, () =>
        {
            car.SetSteeringInput(input.Steering);
            car.SetSlideCommit(input.Commitment);
            // The predicted state feeds only on itself and is not corrected from the car, so its
            // errors add up over the whole second.
            state = CarController_V2.PredictStep(state, input, parameters, 0f, 99f, 0f, Time.Step);
        });
        // Without real sideways travel the comparison below would prove little.
        Assert.True(car.LateralOffset > 2f);
        Assert.InRange(Vector3.Distance(state.Position.Flat, car.Rigidbody.WorldCenterOfMass.Flat), 0f, 1f);
        Assert.Equal(car.BodyDriftAngle, state.BodySlip, 1.5f);
    }

    [Fact]
    public void TheCoachPointsIntoTheCornerAndToTheFasterSide()
    {
        var car = Place(new TestRoad().Bend(40f, -270f).Spawn(), speed: 20f);
        var driver = car.Node.Add<SimpleDriver>();
        Drive(2f);
        Assert.True(car.LateralLineAdvice > 0f);
        Assert.InRange(car.RightVisualAngleLimit, 0f, 3f);
        car.SetDesiredSlideAngle(-12f);
        Assert.InRange(car.SteeringInput, -0.9f, -0.2f);

        // A driver left enabled could overwrite the zero steering that the coach is meant to
        // answer.
        driver.Enabled = false;
        car.SetSteeringInput(0f);
        Drive(Time.Step);
        Assert.True(car.CoachHasAdvice);
        Assert.True(car.CoachSteeringInput < -0.2f);
    }
}
