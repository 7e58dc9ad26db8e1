using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>A rival that comes between the camera and the player's car dissolves, so that the road stays in sight. So does a car that an arrival leaves out.</summary>
public sealed class NearCarFade : Component
{
    /// <summary>From the lens to the rival's middle line: nearer it is gone, farther it is whole. A car alongside stays whole.</summary>
    const float GoneWithin = 2.5f, WholeBeyond = 3.3f, HalfLength = 2f;

    readonly Dictionary<CarController_V2, CarDissolve> seen = [];

    protected override int Order => HookOrder.AfterCameras;

    protected override void OnLateFrame()
    {
        // After a race its cars are still listed, and each would keep the whole road in memory.
        if (RaceSession.Instance?.Entrants is not [var first, ..] entrants || !first.Car.IsAlive() || GameManager.GameplayCamera is not { } camera)
        {
            seen.Clear();
            return;
        }
        for (int i = 0; i < entrants.Count; i++) Fade(entrants[i].Car, camera);
    }

    void Fade(CarController_V2 car, ChaseCameraController camera)
    {
        if (!car.IsAlive()) return;
        Vector3 lens = camera.Node.Position, reach = car.Node.Forward * HalfLength, middle = car.Node.Position;
        float distance = Vector3.Distance(lens, Spheres.ClosestOnSegment(lens, middle - reach, middle + reach));
        bool follows = !camera.ListenAtLens && camera.Target != car.Node;
        float fade = camera.LeavesOut(car.Node) ? 1f : follows ? 1f - Maths.SmoothRamp(GoneWithin, WholeBeyond, distance) : 0f;
        if (!seen.TryGetValue(car, out CarDissolve look))
        {
            if (fade <= 0f) return;
            seen[car] = look = new CarDissolve(car.Node);
        }
        look.Show(fade);
    }
}
