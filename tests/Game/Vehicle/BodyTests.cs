/*
 * Drives single cars on bare roads to check what holds the body to the road: suspension, speed
 * bounds, recovery after mishaps, freezing, and the handover to and from a script. A test places a
 * car, disturbs it or feeds it inputs, steps the game loop through Drive and then reads the car's
 * public state. Placing a car teleports it once, so a TeleportRevision of 1 means that it has not
 * been set down again since.
 */
using Vantor.Vehicle;

namespace Vantor.Tests.Vehicle;

public sealed class BodyTests : DrivingTest
{
    /// <summary>
    /// A light and a heavy car must come to rest at the same height, within 3 mm, after a drop of
    /// half a metre with the brake full on.
    /// </summary>
    [Theory]
    [InlineData(700f)]
    [InlineData(1900f)]
    public void EveryCarSettlesAtItsRideHeight(float weight)
    {
        var definition = Ordinary();
        definition.weightKg = weight;
        var car = Place(Straight(), definition: definition);
        car.Rigidbody.Position += Vector3.Up * 0.5f;
        Drive(3f, () => car.SetDriveInputs(0f, 1f));
        Assert.Equal(4, car.GroundedWheelCount);
        Assert.Equal(0f, HeightAboveRoad(car), 0.003f);
        Assert.Equal(0f, car.Rigidbody.Velocity.Length(), 0.01f);
    }

    [Fact]
    public void TheStrutsAreAsLongAsTheWheelsThatHangOnThem()
    {
        var car = CarRig.SpawnBare();
        var tyre = new MeshBuilder();
        // The triangle reaches from -0.3 to 0.3 in height, so the wheel measures 0.3 in radius.
        // Only the front left wheel gets a mesh; the front right has nothing to measure and
        // reports the fallback.
        tyre.AddTriangle(tyre.AddVertex(new(0f, -0.3f, 0f)), tyre.AddVertex(new(0f, 0.3f, 0.3f)), tyre.AddVertex(new(0f, 0.3f, -0.3f)));
        car.FrontLeftWheel.Node.Add(new MeshRenderer { Mesh = tyre.ToMesh() });
        string report = car.BuildRideHeightReport();
        Assert.Contains("FL: rest=0.450(measured)", report);
        Assert.Contains("FR: rest=0.530(FALLBACK)", report);
    }

    /// <summary>
    /// These names must match the cases of the switch below: a name without a case would test an
    /// undisturbed car and pass.
    /// </summary>
    public static TheoryData<string> Mishaps => ["no number", "no speed", "on its roof", "thrown off", "buried", "deep under"];

    [Theory]
    [MemberData(nameof(Mishaps))]
    public void AfterAnyMishapTheNextStepHasTheCarOnTheRoad(string mishap)
    {
        var car = Place(new TestRoad().Straight(300f, grade: -0.08f, crossSlope: 0.04f).Spawn(), 100f, 20f);
        Drive(0.2f);
        var body = car.Rigidbody;
        switch (mishap)
        {
            case "no number": body.Position = new(float.NaN); break;
            case "no speed": body.Velocity = new(float.PositiveInfinity); break;
            case "on its roof": body.Rotation *= Turn.AboutForward(170f); break;
            case "thrown off": body.Position += new Vector3(30f, 5f, 0f); break;
            case "buried": body.Position += Vector3.Down * 0.6f; break;
            case "deep under": body.Position += Vector3.Down * 4f; break;
        }
        // One step has to be enough for the recovery. The car had covered about 4 m from 100, so
        // the range also shows that neither the bad position nor the infinite speed moved it along
        // the road.
        Drive(Time.Step);
        Assert.InRange(HeightAboveRoad(car), -0.5f, 0.1f);
        Assert.InRange(car.RoadDistance, 100f, 110f);

        Drive(1.5f);
        Assert.Equal(4, car.GroundedWheelCount);
        Assert.InRange(car.LateralOffset, -1f, 1f);
        Assert.True(car.ForwardSpeed > 5f);
    }

    [Fact]
    public void RunawaySpeedsAreBoundedAndAFallingCarWeighsMore()
    {
        var car = CarRig.SpawnBare();
        (car.Rigidbody.Velocity, car.Rigidbody.AngularVelocity) = (new(150f, -60f, 0f), new(0f, 6f, 0f));
        Drive(Time.Step);
        Assert.Equal(120f, car.ActualSpeed, 2);
        // The fall is first cut from 60 to 40 and the step's gravity, 1.8 times the usual, is
        // added after that, so the result lies just beyond -40. ActualSpeed is 120 in spite of the
        // fall, so it leaves vertical speed out.
        Assert.Equal(-40f - 1.8f * 9.81f * Time.Step, car.Rigidbody.Velocity.Y, 2);
        Assert.InRange(car.Rigidbody.AngularVelocity.Y, 3.9f, 4f);
    }

    [Fact]
    public void AHeldCarStandsOnASlopeWhateverItsDriverDoes()
    {
        var car = Place(new TestRoad().Straight(200f, grade: -0.12f).Spawn(), lateral: 2f);
        car.SetFrozen(true);
        Vector3 place = car.Rigidbody.Position;
        Drive(1f, () => car.SetDriveInputs(1f, 0f));
        // Compared without a tolerance: a frozen car may not creep at all. Its inputs read as no
        // throttle and full brake, whatever was set.
        Assert.Equal(place, car.Rigidbody.Position);
        Assert.Equal((0f, 1f), (car.AcceleratorInput, car.BrakeInput));
        Assert.Equal(2f, car.LateralOffset, 2);

        car.SetFrozen(false);
        Drive(1f);
        // The 12% slope alone would give little more than 1 m/s in this second, so the engine must
        // be pulling again.
        Assert.True(car.ActualSpeed > 4f);
    }

    [Fact]
    public void ACarGoingTheWrongWayIsSetDownWhereItTurned()
    {
        var car = Place(Straight(), 200f, lateral: 1f);
        car.Rigidbody.Rotation = Turn.AboutUp(180f);
        float nearest = 200f;
        for (int step = 0; step < 500 && car.TeleportRevision == 1; step++)
        {
            // Read before the step, so when the loop ends this holds the last distance before the
            // car was set down. That is 25 to 26 m back from where it turned; the 500 steps only
            // keep a failure from looping forever.
            nearest = car.RoadDistance;
            Drive(Time.Step);
        }
        Assert.InRange(nearest, 174f, 175f);
        Assert.Equal(200f, car.RoadDistance, 0.5f);
        Assert.Equal(0f, car.RoadRelativeBodyYaw, 1f);
        Assert.True(car.ForwardSpeed > 4f);
    }

    [Fact]
    public void CrossingTheSeamOfALoopIsNoWrongWay()
    {
        var ring = new TestRoad { Loop = true }.Bend(100f, 360f).Spawn();
        var car = Place(ring, ring.SplineLength - 30f, 25f);
        car.Node.Add<SimpleDriver>();
        // 25 m/s for 4 s is 100 m, which ends about 70 m past the seam. The distance falls from
        // the ring's length to 0 on the way, and that must not count as driving backwards.
        Drive(4f);
        Assert.Equal(1u, car.TeleportRevision);
        Assert.InRange(car.RoadDistance, 60f, 140f);
    }

    [Fact]
    public void AScriptedCarLiesOnTheSlopeShowsItsPedalsAndIsHandedBackWhereItEnded()
    {
        var car = Place(new TestRoad().Straight(400f, grade: 0.1f).Spawn());
        float distance = 50f, speed = 25f;
        // The speed is lowered before it moves the distance and before it is passed on. Losing 3
        // m/s each second for 3 s turns 25 into 16, and this slowing is what shows as a brake of
        // 0.6.
        Drive(3f, () => car.CinematicPlaceOnRoad(distance += (speed -= 3f * Time.Step) * Time.Step, 1f, speed, 0f));
        // A grade of 0.1 gives a unit forward vector a height of 0.1 / √1.01 = 0.0995.
        Assert.Equal(0.0995f, car.Node.Forward.Y, 3);
        Assert.Equal(0.6f, car.Brake, 2);
        Assert.Equal(16f, car.ActualSpeed, 2);
        Assert.Equal(3882f, car.Rpm, 5f);

        car.ClearCinematicDrive();
        Assert.All(Enumerable.Range(0, 4), wheel => Assert.Equal(0f, car.GetWheelVisualOffset(wheel), 0.01f));
        car.SetFrozen(false);
        Drive(0.3f);
        // At the script's 16 m/s the car would be 4.8 m further on after 0.3 s, so it is handed
        // back without that speed.
        Assert.Equal(distance, car.RoadDistance, 1f);
        Assert.Equal(4, car.GroundedWheelCount);
    }

    [Theory]
    [InlineData(-0.08f)]
    [InlineData(0.08f)]
    public void AScriptTakesAFastCarOverAtTheHeightThatItRides(float grade)
    {
        var car = Place(new TestRoad().Straight(600f, grade: grade).Spawn(), 50f, 45f);
        Drive(1f, () => car.SetDriveInputs(1f, 0f));
        float distance = car.RoadDistance, speed = car.ActualSpeed, pressed = Pressed();
        Assert.InRange(pressed, 0.02f, 0.08f);
        for (int frame = 0; frame < 150; frame++)
        {
            car.CinematicPlaceOnRoad(distance += speed * Time.Step, 0f, speed, 0f);
            // The first argument is read before the second assigns, so this compares the last
            // frame with the present one. The offset may fade to 0 over the 150 frames, but not in
            // one jump.
            Assert.Equal(pressed, pressed = Pressed(), 0.005f);
            GameLoop.Advance();
        }
        Assert.Equal(0f, pressed, 0.005f);

        float Pressed() => Enumerable.Range(0, 4).Average(car.SampleGroundedWheelVisualOffset);
    }
}
