using Vantor.Car.Decals;
using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>Turns a freshly spawned car into the one that the player built.</summary>
public static class PlayerCarLook
{
    /// <summary>The parts go on first, since paint and tyres are made for them.</summary>
    public static void ApplySaved(CarController_V2 car, CarDefinition definition)
    {
        if (!car.IsAlive() || definition == null) return;
        WheelVisualApplicator.ApplyToCar(car, SelectionState.GetSelectedWheel(definition), refreshTires: true);
        ExhaustVisualApplicator.ApplySaved(car, definition);
        SpoilerVisualApplicator.ApplySaved(car, definition);
        CarVisualCustomizationApplicator.ApplyAll(car, SelectionState.GetVisualCustomization(definition));
        BodySculptApplicator.ApplySaved(car.Node, definition);
        CarDecalApplicator.ApplySaved(car.Node, definition);
    }
}
