/*
 * Checks how a rigid body turns forces, hand-set poses and its node's movement into motion. Forces
 * and accelerations gather on the body until GameLoop runs a physics step, which uses them up and
 * moves the body. With interpolation the node then glides between the body's poses. Each test
 * starts with a new body of 1200 kg without gravity or angular damping, so that only what the test
 * adds has an effect.
 */
namespace Vantor.Engine.Tests;

public class BodyTests : SceneTest
{
    readonly Body body;

    public BodyTests() => body = new Node("Car").Add(new Body { Mass = 1200f, UseGravity = false, AngularDamping = 0f });

    /// <summary>
    /// The prediction has to be made before Advance, as the step empties the gathered force and
    /// torque.
    /// </summary>
    [Fact]
    public void AStepIsExactlyWhatCanBePredictedFromTheGatheredForce()
    {
        body.Node.Add(new BoxCollider { Size = new(2f, 1f, 4f) });
        (body.LinearDamping, body.AngularDamping, body.UseGravity) = (0.5f, 2f, true);
        body.CenterOfMass = new(0f, -0.25f, 0.3f);
        body.SetPose(new(10f, 0f, 5f), Turn.AboutUp(40f));
        (body.Velocity, body.AngularVelocity) = (new(3f, 0f, 30f), new(0f, 2f, 0f));
        // The force acts 1 m ahead of the centre of mass, so besides 6000 / 1200 = 5 m/s² it gives
        // a torque of 6000 about the up axis.
        body.AddForceAt(new(6000f, 0f, 0f), body.WorldCenterOfMass + Vector3.Forward);
        body.AddAcceleration(new(0f, 0f, 2f));
        body.AddAngularAcceleration(new(1f, 0f, 0f));
        // An acceleration is gathered as a force, 2 * 1200 = 2400. Gravity is not included and so
        // is added by hand in the prediction.
        Near.Equal(new(6000f, 0f, 2400f), body.GatheredForce);
        // The order matters: forces change the velocity, damping then takes its share (0.5 * 0.02
        // leaves 0.99), and the position moves by the new velocity.
        Vector3 velocity = 0.99f * (body.Velocity + new Vector3(5f, -9.81f, 2f) * Time.Step);
        Vector3 spin = 0.96f * (body.AngularVelocity + body.AngularAccelerationOf(body.GatheredTorque) * Time.Step);
        Vector3 centre = body.WorldCenterOfMass + velocity * Time.Step;

        GameLoop.Advance();

        Near.Equal(velocity, body.Velocity, 1e-5f);
        Near.Equal(spin, body.AngularVelocity, 1e-6f);
        Near.Equal(centre, body.WorldCenterOfMass, 1e-5f);
        Assert.Equal(Vector3.Zero, body.GatheredForce + body.GatheredTorque);
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(25, 70, -40)]
    public void InertiaFollowsTheSolidColliders(float x, float y, float z)
    {
        Quaternion turn = Turn.Euler(x, y, z);
        // About its own centre the box has 1700, 2000 and 500. Its centre lies 0.5 m up, which
        // adds 1200 * 0.25 = 300 about x and z, making 2000, 2000 and 800. A torque of that size
        // must therefore give exactly 1 rad/s², also when the box is turned.
        new Node("Box", body.Node) { LocalRotation = turn }.Add(new BoxCollider { Size = new(2f, 1f, 4f), Center = new(0f, 0.5f, 0f) });
        // A trigger has no mass; if this large one counted, the moments would be far off.
        body.Node.Add(new BoxCollider { Size = new(9f), IsTrigger = true });
        // m (b² + c²) / 12, and m d² about the two axes that miss the box's centre.
        foreach ((Vector3 axis, float moment) in new[] { (turn.Right, 2000f), (turn.Up, 2000f), (turn.Forward, 800f) })
            Near.Equal(axis, body.AngularAccelerationOf(axis * moment));
    }

    [Fact]
    public void ABodyThatGoesOnFromWhereItWasMovedByHandDoesNotHalt()
    {
        body.Interpolate = true;
        // Leaves the clock between two steps, where an interpolated node does not stand on a
        // step's pose.
        GameLoop.Advance(0.013f);
        body.SetPose(new(0f, 0f, 5f), Quaternion.Identity);
        body.Velocity = new(0f, 0f, 10f);
        // From here the node has to stand at the placed pose at once and gain 0.1 m in each 0.01
        // s, without waiting for the next step.
        body.GoOn();
        for (float place = 5f; place < 6f; place += 0.1f)
        {
            Assert.Equal(place, body.Node.Position.Z, 1e-3f);
            GameLoop.Advance(0.01f);
        }
    }

    [Fact]
    public void AngularAccelerationIgnoresInertiaAndStopsAtTheLimit()
    {
        // The box is off centre in two axes, so a plain torque would turn the body about other
        // axes too; the acceleration has to make up for that.
        body.Node.Add(new BoxCollider { Size = new(2f, 1f, 4f), Center = new(0f, 1f, 1f) });
        body.MaxAngularSpeed = 4f;
        body.AddAngularAcceleration(new(0f, 50f, 0f));
        GameLoop.Advance();
        Near.Equal(Vector3.Up, body.AngularVelocity);
        // 50 rad/s² over a step of 0.02 s gives 1 rad/s, and the same step already turns the body
        // by it, 0.02 rad.
        Assert.Equal(Time.Step * Maths.Rad2Deg, Turn.Heading(body.Rotation.Forward), 1e-3f);

        // Would add 100 rad/s, but the spin is cut to the limit of 4.
        body.AddAngularAcceleration(new(0f, 5000f, 0f));
        GameLoop.Advance();
        Near.Equal(Vector3.Up * 4f, body.AngularVelocity);
    }

    [Fact]
    public void AFrozenBodyDropsWhatPushedIt()
    {
        (body.Frozen, body.UseGravity) = (FrozenAxes.All, true);
        // Pushes off centre, for force and torque at once. Neither these nor gravity may be saved
        // up and let loose when the body is freed.
        body.AddForceAt(new(0f, 9e5f, 0f), Vector3.One);
        GameLoop.Advance();
        (body.Frozen, body.UseGravity) = (FrozenAxes.None, false);
        GameLoop.Advance();
        Assert.Equal((Vector3.Zero, Quaternion.Identity), (body.Position, body.Rotation));
    }

    [Fact]
    public void TheNodeGlidesEvenlyBetweenStepsAndJumpsWhenPlaced()
    {
        (body.Interpolate, body.Velocity) = (true, new(0f, 0f, 10f));
        // The first step takes the body to 0.2 m while its node is still at 0: the node runs one
        // step behind, so that it has two poses to move between.
        GameLoop.Advance();
        for (int frame = 1; frame <= 20; frame++)
        {
            GameLoop.Advance(0.007f);
            Assert.Equal(frame * 0.07f, body.Node.Position.Z, 1e-4f);
        }

        // A pose set by hand is no movement to be smoothed, so the node must be there in the next
        // frame.
        body.Position = new(500f, 0f, 0f);
        GameLoop.Advance(0.005f);
        Assert.Equal(500f, body.Node.Position.X);
        // Moving the node takes the body along but leaves its velocity, hence the 0.2 m gained in
        // one step.
        body.Node.Position = new(-80f, 0f, 0f);
        GameLoop.Advance();
        Near.Equal(new(-80f, 0f, 0.2f), body.Position);
    }

    [Fact]
    public void AKinematicBodyOnlyFollowsItsNode()
    {
        (body.Velocity, body.UseGravity, body.IsKinematic) = (Vector3.One, true, true);
        body.Node.SetPose(new(1f, 2f, 3f), Turn.AboutUp(90f));
        GameLoop.AdvanceFor(0.1f);
        Assert.Equal(new Vector3(1f, 2f, 3f), body.Position);
        Near.Equal(Vector3.Right, body.Rotation.Forward);
    }
}
