using Vantor.Car.Look;
using Vantor.Multiplayer;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>A rival that comes between the camera and the player's car dissolves, so that the road stays in sight. So does a car that an arrival leaves out.</summary>
public sealed class NearCarFade : Component
{
    /// <summary>From the lens to the rival's middle line: nearer it is gone, farther it is whole. A car alongside stays whole.</summary>
    const float GoneWithin = 2.5f, WholeBeyond = 3.3f, HalfLength = 2f;

    /// <summary>A slow car's lens, or one on a rise, is higher than that above whoever follows, and he would never be near it.</summary>
    const float MostAbove = 2.3f;

    /// <summary>Whoever swings to and fro beside the lens would flicker, or stay half there. So it goes at once, and comes back only from here.</summary>
    const float ReturnsBeyond = 4f, FadeSeconds = 0.15f;

    /// <summary>For whoever is abreast of the lens or behind it, and so out of the picture: in a chicane he swings across to the other side.</summary>
    const float ReturnsAsideBeyond = 7f;

    sealed class Rival(Node car)
    {
        public readonly CarDissolve Look = new(car);
        public bool InTheWay;
        public float Fade;
    }

    readonly Dictionary<CarController_V2, Rival> seen = [];

    protected override int Order => HookOrder.AfterCameras;

    protected override void OnLateFrame()
    {
        ChaseCameraController? camera = GameManager.GameplayCamera;
        if (camera != null && MultiplayerRaceController.Instance?.RemoteProxy is { IsRunning: true, Car: { } friend })
        {
            Fade(friend, camera);
            return;
        }
        // After a race its cars are still listed, and each would keep the whole road in memory.
        if (RaceSession.Instance?.Entrants is not [var first, ..] entrants || !first.Car.IsAlive() || camera == null)
        {
            seen.Clear();
            return;
        }
        for (int i = 0; i < entrants.Count; i++) Fade(entrants[i].Car, camera);
    }

    /// <returns>How much of a car is left out because it stands before a lens: 0 is none of it, and 1 all.</returns>
    public static float Share(Vector3 lens, Node car, float goneWithin = GoneWithin, float wholeBeyond = WholeBeyond) =>
        1f - Maths.SmoothRamp(goneWithin, wholeBeyond, Distance(lens, car));

    /// <summary>From the bonnet nobody can come in between, and whoever is touched must be seen.</summary>
    public static float Share(Node car) =>
        GameManager.GameplayCamera is { } camera && CanBeInTheWay(car, camera) ? Share(LensOver(car, camera), car) : 0f;

    static bool CanBeInTheWay(Node car, ChaseCameraController camera) => camera.IsBehindCar && camera.Target != car;

    /// <summary>Behind the line it rises, and whoever follows drives out from under it in full sight.</summary>
    static Vector3 LensOver(Node car, ChaseCameraController camera)
    {
        Vector3 lens = camera.Node.Position;
        return camera.FinishShotActive ? lens : lens with { Y = MathF.Min(lens.Y, car.Position.Y + MostAbove) };
    }

    static float Distance(Vector3 lens, Node car)
    {
        Vector3 reach = car.Forward * HalfLength, middle = car.Position;
        return Vector3.Distance(lens, Spheres.ClosestOnSegment(lens, middle - reach, middle + reach));
    }

    void Fade(CarController_V2 car, ChaseCameraController camera)
    {
        if (!car.IsAlive()) return;
        bool isLeftOut = camera.LeavesOut(car.Node), canBeInTheWay = CanBeInTheWay(car.Node, camera);
        float distance = canBeInTheWay ? Distance(LensOver(car.Node, camera), car.Node) : float.MaxValue;
        if (!seen.TryGetValue(car, out Rival? rival))
        {
            if (!isLeftOut && distance > GoneWithin) return;
            seen[car] = rival = new Rival(car.Node);
        }
        // Behind the line the lens lets the cars go, and whoever follows drives out from under it.
        bool isOutOfPicture = Vector3.Dot(car.Node.Position - camera.Node.Position, camera.Node.Forward) < HalfLength;
        float returnsBeyond = isOutOfPicture ? ReturnsAsideBeyond : ReturnsBeyond;
        rival.InTheWay = distance < (rival.InTheWay && !camera.FinishShotActive ? returnsBeyond : GoneWithin);
        rival.Fade = canBeInTheWay ? Maths.MoveTowards(rival.Fade, rival.InTheWay ? 1f : 0f, Time.UnscaledFrame / FadeSeconds) : 0f;
        rival.Look.Show(isLeftOut ? 1f : rival.Fade);
    }
}
