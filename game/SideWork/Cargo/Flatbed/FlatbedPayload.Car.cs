/*
 * Places the customer's car beside the road for collection and builds the display car that later
 * stands on the deck. Both uses share carMount: SpawnCustomerCar hangs the car under it at bind,
 * ShowAtRoadside detaches it and lays it on the ground, and ResetLoad puts it back under the
 * payload. After the mount or the car is moved here, SyncCar has to follow so that the car's
 * frozen bodies match.
 */
using Vantor.Car.Effects;
using Vantor.Car.Preview;
using Vantor.Vehicle;

namespace Vantor.Story;

// The customer's car: by the road until it is collected, then on the deck.
public sealed partial class FlatbedPayload
{
    const int DrivingSurfaceMask = 1 << Layers.DrivingSurface;
    const float ProbeTrack = 1.5f, ProbeWheelbase = 2.6f, ProbeHeight = 1.5f, ProbeReach = 4f;

    [Authored] CarDefinition customerCar;

    /// <summary>What side work's customers drive, so that not the same car breaks down each time.</summary>
    [Authored] CarDefinition[] sideWorkCars = [];

    [Authored] Node carMount;
    [Authored] float supportBottomY = -0.47f;    // of the tyres, from the mount

    CarController_V2 car;
    CarGroundShadowController shadow;    // by the road only: from the deck it would fall through the truck

    public void ShowAtRoadside(Node pose)
    {
        if (!Ready || Loaded || pose == null) return;
        ShowLoad(false);
        // Detached, the car stays by the road while the truck moves.
        carMount.SetParentInPlace(null);
        Quaternion yaw = Turn.Look(JobArrivalDrive.Flat(pose.Forward));
        float Under(int right, int ahead) =>
            SurfaceY(pose.Position + yaw * new Vector3(right * ProbeTrack, 0f, ahead * ProbeWheelbase) / 2f);
        float frontLeft = Under(-1, 1), frontRight = Under(1, 1), rearLeft = Under(-1, -1), rearRight = Under(1, -1);

        // If the front probes average 0.26 m above the rear ones, the pitch is atan(0.26 / 2.6),
        // about 5.7 degrees.
        float pitch = MathF.Atan2((frontLeft + frontRight - rearLeft - rearRight) / 2f, ProbeWheelbase) * Maths.Rad2Deg;
        float roll = MathF.Atan2((frontRight + rearRight - frontLeft - rearLeft) / 2f, ProbeTrack) * Maths.Rad2Deg;
        Quaternion rotation = yaw * Turn.AboutRight(-pitch) * Turn.AboutForward(roll);
        Vector3 ground = pose.Position.WithY((frontLeft + frontRight + rearLeft + rearRight) / 4f);
        // supportBottomY is negative by default, so this raises the mount 0.47 m along its own up
        // axis and the tyres meet the ground.
        carMount.SetPose(ground - rotation.Up * supportBottomY, rotation);
        carMount.Active = shadow.Enabled = true;
        SyncCar();
    }

    public bool TryRoadsideFocus(out Vector3 position)
    {
        position = carMount?.Position ?? Vector3.Zero;
        return carMount is { Active: true } && !Loaded;
    }

    protected override void OnDestroy()
    {
        // A mount left at the roadside is no child of this node, so it has to be destroyed by
        // hand.
        if (carMount.IsAlive() && carMount.Parent != Node) carMount.Destroy();
        base.OnDestroy();
    }

    static float SurfaceY(Vector3 point) =>
        Physics.Raycast(point + Vector3.Up * ProbeHeight, Vector3.Down, out RayHit hit, ProbeReach, DrivingSurfaceMask)
            ? hit.Point.Y : point.Y;

    bool SpawnCustomerCar()
    {
        // Hashing the offer's id gives the same offer the same car on each bind.
        if (StoryRaceContext.Active is { IsSideWork: true } job && sideWorkCars.Length > 0)
            customerCar = sideWorkCars[SideRng.StableHash(job.SideOfferId) % sideWorkCars.Length];

        // Measured upright, whatever slope the truck stands on.
        carMount.Rotation = Quaternion.Identity;
        car = PreviewCarStaging.Spawn(customerCar, carMount);
        car.Node.Name = "CollectCustomerCar_" + customerCar.Id;
        DisplayCarDresser.Dress(car, CarPreviewRequest.ForStockCar(customerCar));
        PreviewCarStaging.SetParkedLightsOff(car);
        shadow = car.Node.FindInChildren<CarGroundShadowController>()!;
        shadow.Enabled = false;
        PreviewCarStaging.GetOrAddSteer(car)!.Enabled = false;

        float contact = PreviewCarStaging.MeasureWheelContactY(car, visibleOnly: true);
        if (!float.IsFinite(contact)) return Refuse("Customer car has no measurable wheels.");
        // Turns a world height into a local one, which holds only while the mount is upright. A
        // contact 0.1 m above the mount gives -0.47 - 0.1 = -0.57, bringing the tyres down to
        // -0.47.
        car.Node.LocalPosition = Vector3.Up * (supportBottomY - (contact - carMount.Position.Y));
        SyncCar();
        return true;
    }

    void SyncCar() => PreviewCarStaging.SyncFrozenBodies(car);
}
