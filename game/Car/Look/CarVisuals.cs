namespace Vantor.Car.Look;

/// <summary>Presents a car: its lamps, and how its body and wheels move.</summary>
public sealed partial class CarVisuals : Component
{
    protected override void OnCreate() => InitializeLamps();
}
