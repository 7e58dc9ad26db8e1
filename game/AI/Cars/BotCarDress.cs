using Vantor.Audio;
using Vantor.Car;
using Vantor.Car.Decals;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.AI;

/// <summary>Gives a car the look of an opponent, in a race, a replay or a scene.</summary>
public static class BotCarDress
{
    /// <param name="partsFitted">Runs between the parts and the paint, so that whatever it adds is painted too.</param>
    public static void ApplyAuthoredLook(CarController_V2 car, BotDriverDefinition driver, CarDefinition model, Action? partsFitted = null)
    {
        if (!car.IsAlive() || driver == null || model == null) return;
        car.Node.FindInChildren<ProceduralEngineAudio>()?.SetMuffler(driver.ResolveMuffler(model));
        WheelVisualApplicator.ApplyToCar(car, driver.ResolveWheel(model), refreshTires: true);
        ExhaustVisualApplicator.ApplyToCar(car, driver.ResolveExhaust(model), driver.ResolveExhaustFinish(model));
        SpoilerVisualApplicator.ApplyToCar(car, driver.ResolveSpoiler(model));
        partsFitted?.Invoke();
        CarVisualCustomizationApplicator.ApplyAll(car, driver.ResolveVisualCustomization(model));
        BodySculptApplicator.Apply(car.Node, driver.BodyState);
        CarDecalApplicator.Apply(car.Node, driver.Decals);
        FabricationApplicator.Apply(car.Node, driver.FabricationState);
    }

    public static void ApplyPlayersLook(CarController_V2 car, CarDefinition model)
    {
        car.Node.FindInChildren<ProceduralEngineAudio>()?.SetMuffler(SelectionState.GetSelectedMuffler(model));
        PlayerCarLook.ApplySaved(car, model);
    }
}
