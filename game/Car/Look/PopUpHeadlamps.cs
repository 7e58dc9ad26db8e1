using Vantor.Car.Effects;

namespace Vantor.Car.Look;

/// <summary>Raises a car's headlamp pods while its low beam is on.</summary>
public sealed class PopUpHeadlamps : Component
{
    const float SecondsToOpen = .45f;

    [Authored] public float openDegrees = 38;

    CarLightController? lights;
    float open;

    float Wanted => lights.IsAlive() && lights.GetSignal(CarLightSignal.LowBeam) > 0 ? 1 : 0;

    /// <summary>Opens or shuts the pods at once.</summary>
    public void Snap()
    {
        lights = Node.FindInParents<CarLightController>();
        Pose(Wanted);
    }

    protected override void OnFirstFrame() => Snap();

    protected override void OnLateFrame()
    {
        if (open != Wanted) Pose(Maths.MoveTowards(open, Wanted, Time.Frame / SecondsToOpen));
    }

    void Pose(float share)
    {
        open = share;
        Node.LocalRotation = Turn.AboutRight(-openDegrees * Maths.SmoothStep(open));
    }
}
