/*
 * Checks cars that stand in a scene rather than in a photo: how one is set on its floor with its
 * front wheels turned to the camera, and how one car slides out as another slides in. The swap is
 * driven by hand, with BeginExit for the old car, BeginEntry for the new one and then Tick, which
 * moves both by the time it is given.
 */
using Vantor.Car.Preview;

namespace Vantor.Tests.Places;

public sealed class DisplayCarTests : StageTest
{
    /// <summary>
    /// The front wheels turn away from the camera's side, which brings the outer face of the near
    /// rim into view: 14 degrees to the left for a camera on the right, and the other way round. A
    /// camera straight ahead gets the same turn as one on the left.
    /// </summary>
    [Theory]
    [InlineData(5f, 5f, -14f)]
    [InlineData(-5f, 5f, 14f)]
    [InlineData(0f, 5f, 14f)]
    public void ADisplayCarRestsOnItsFloorAndShowsTheCameraARim(float x, float z, float steer)
    {
        new Node("Camera") { Position = new(x, 1f, z) }.Add(new Camera { isMain = true });
        var car = DisplayCarDresser.Show(Stock(), new Node("Socket"), groundY: 2f, "");
        GameLoop.AdvanceFor(0.5f);

        Assert.Equal(2f, PreviewCarStaging.MeasureWheelContactY(car, visibleOnly: true), 0.002f);
        Assert.Equal(steer, Turn.Heading(car.FrontRightWheel.Anchor.Forward), 0.5f);
        var pose = car.Node.Get<DisplaySteerPose>();
        // The pose remembers how a front wheel stood before it was steered. Rear wheels aren't
        // steered, so it has no answer for them.
        Assert.True(pose.TryGetUnsteeredRotation(car.FrontLeftWheel, out Quaternion rest) && MathF.Abs(Turn.Heading(rest.Forward)) < 0.5f);
        Assert.False(pose.TryGetUnsteeredRotation(car.RearLeftWheel, out _));
    }

    [Fact]
    public void SwappedCarsTravelTheSameWayAndTheOldOneIsGone()
    {
        var camera = new Node("Camera") { Position = new(0f, 1f, -8f) }.Add<Camera>();
        var spot = new Node("Spot");
        var (leaving, arriving) = (PreviewCarStaging.Spawn(Stock().Car, null), PreviewCarStaging.Spawn(Stock("Akira").Car, null));
        var swap = new PreviewCarSwapAnimator();
        swap.BeginExit(leaving.Node, 1, spot, camera);
        swap.BeginEntry(arriving.Node, 1, spot, camera);
        Assert.True(camera.WorldToViewport(BoxOf(arriving).Center).X > 1f);

        swap.Tick(0.18f, 0f);
        // Both cars travel to the left for direction 1: the old one is already left of the spot
        // while the new one is still on its right.
        Assert.True(leaving.Node.Position.X < -1f && arriving.Node.Position.X > 1f);
        // Five seconds overshoot the end of the swap, which must then land exactly on the spot and
        // not merely near it.
        swap.Tick(5f, extraYawDegrees: 40f);
        GameLoop.Advance();

        Assert.False(leaving.IsAlive() || swap.IsSwapping);
        Assert.Equal((Vector3.Zero, Vector3.One), (arriving.Node.Position, arriving.Node.LocalScale));
        Assert.Equal(40f, Turn.Heading(arriving.Node.Forward), 0.01f);
    }

    [Fact]
    public void Whoever_goes_through_the_cars_quickly_sees_none_vanish()
    {
        var camera = new Node("Camera") { Position = new(0f, 1f, -8f) }.Add<Camera>();
        var spot = new Node("Spot");
        var swap = new PreviewCarSwapAnimator();
        Node first = Car(), second = Car(), third = Car(), secondAgain = Car();
        swap.PlaceAtRest(first, spot);
        Change(first, second, 1);
        Change(second, third, 1);
        GameLoop.Advance();
        Assert.True(first.IsAlive() && first.Position.X < second.Position.X && second.Position.X < third.Position.X);

        Vector3 stood = second.Position;
        swap.BeginExit(third, -1, spot, camera);
        swap.BeginEntry(secondAgain, -1, spot, camera);
        Assert.Equal(stood.X, secondAgain.Position.X, 0.01f);

        static Node Car() => PreviewCarStaging.Spawn(Stock().Car, null).Node;

        void Change(Node leaves, Node comes, int direction)
        {
            swap.BeginExit(leaves, direction, spot, camera);
            swap.BeginEntry(comes, direction, spot, camera);
            // So short a tick leaves the swap unfinished, and the next change starts while earlier
            // cars are still on their way out.
            swap.Tick(0.15f, 0f);
        }
    }
}
