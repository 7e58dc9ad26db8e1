using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// Writes each car's way to a file, exact to the last bit and a line a step, so that two builds can be compared. The first line that
/// differs shows where they part.
/// </summary>
sealed class StepTrace(TextWriter file) : Component
{
    readonly int firstStep = Time.StepCount;

    protected override int Order => HookOrder.Last;

    protected override void OnPhysicsStep()
    {
        if (!FinishLineTrigger.IsRunUnderWay) return;
        foreach (Entrant entrant in RaceSession.Instance.Entrants)
        {
            CarController_V2 car = entrant.Car;
            file.WriteLine($"{Time.StepCount - firstStep} {car.Node.Name}:"
                + $" at {car.Node.Position} turned {car.Node.Rotation} v {car.WorldVelocity}"
                + $" steer {car.SteeringInput} slide {car.SlideCommitInput} gas {car.AcceleratorInput} brake {car.BrakeInput}"
                + $" limit {car.TargetSpeed} power {car.ExternalDrivePowerMultiplier} pace {car.ExternalPaceMultiplier}"
                + $" rpm {car.Rpm} gear {car.Gear} nitro {car.Nitro.Active}");
        }
    }
}
