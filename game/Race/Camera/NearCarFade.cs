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

    /// <returns>How much of a car is left out because it stands before a lens: 0 is none of it, and 1 all.</returns>
    public static float Share(Vector3 lens, Node car)
    {
        Vector3 reach = car.Forward * HalfLength, middle = car.Position;
        return 1f - Maths.SmoothRamp(GoneWithin, WholeBeyond, Vector3.Distance(lens, Spheres.ClosestOnSegment(lens, middle - reach, middle + reach)));
    }

    /// <summary>From the bonnet nobody can come in between, and whoever is touched must be seen.</summary>
    public static float Share(Node car) =>
        GameManager.GameplayCamera is { IsBehindCar: true } camera && camera.Target != car ? Share(camera.Node.Position, car) : 0f;

    void Fade(CarController_V2 car, ChaseCameraController camera)
    {
        if (!car.IsAlive()) return;
        float fade = camera.LeavesOut(car.Node) ? 1f : Share(car.Node);
        if (!seen.TryGetValue(car, out CarDissolve? look))
        {
            if (fade <= 0f) return;
            seen[car] = look = new CarDissolve(car.Node);
        }
        look.Show(fade);
    }
}
