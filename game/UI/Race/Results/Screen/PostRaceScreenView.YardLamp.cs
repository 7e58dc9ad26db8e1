/*
 * Hangs one point light beside the parked car, on the camera's side, and takes it away again; both
 * methods share yardLamp and rebuild the light manager's cache after each change.
 */
using Vantor.Environment;
using Vantor.Rendering;
using Vantor.Vehicle;

namespace Vantor.UI.Race;

// Cars are delivered to yards, which are dark at night: a lamp between the camera and the parked car shows its side.
public sealed partial class PostRaceScreenView
{
    const float YardLampAside = 3.5f, YardLampHeight = 3.5f, YardLampRange = 14f, YardLampStrength = 4f;

    static readonly Color YardLampColor = new(0.82f, 0.93f, 1f);

    FakeLightPoint yardLamp;

    void LightParkedCar(CarController_V2 car)
    {
        if (!TrackConditionApplier.Current.LightsOn || !car.IsAlive() || !chaseCamera.IsAlive()) return;
        yardLamp = new Node("YardLamp").Add<FakeLightPoint>();
        // Only the horizontal direction counts, so the lamp stands 3.5 out and 3.5 up from the car
        // whatever the camera's height. Straight overhead there is none, and the car's forward is
        // used.
        Vector3 towardsCamera = (chaseCamera.Node.Position - car.Node.Position).Flat.NormalizedOr(car.Node.Forward);
        yardLamp.Node.Position = car.Node.Position + YardLampAside * towardsCamera + YardLampHeight * Vector3.Up;
        yardLamp.Configure(YardLampColor, YardLampRange, YardLampStrength);
        FakeLightManager.Active?.RebuildCache();
    }

    void RemoveYardLamp()
    {
        if (!yardLamp.IsAlive()) return;
        yardLamp.Node.Active = false;
        yardLamp.Node.Destroy();
        FakeLightManager.Active?.RebuildCache();
    }
}
