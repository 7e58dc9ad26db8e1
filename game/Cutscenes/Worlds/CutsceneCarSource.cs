/*
 * Turns a character or an explicit car into a staged car with the right look. Resolve picks the
 * car and its driver, and Stage spawns, poses, dresses and grounds it, in that order.
 */
using Vantor.AI;
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Vehicle;

namespace Vantor.Cutscenes;

/// <summary>Finds the car that a character drives, and dresses it as theirs.</summary>
public static class CutsceneCarSource
{
    public static CharacterDefinition? Character(string id) => string.IsNullOrEmpty(id) ? null : ContentRegistry.GetCharacterById(id);

    /// <summary>
    /// The override replaces only the car. The driver is still the character's, so the livery on an
    /// overriding car is theirs; with no character, the driver is null.
    /// </summary>
    public static CarDefinition? Resolve(CharacterDefinition? character, CarDefinition overrideCar, out BotDriverDefinition? driver)
    {
        driver = character?.Driver;
        return overrideCar ?? driver?.PreferredCar;
    }

    public static void ApplyLivery(CarController_V2 car, BotDriverDefinition? driver, CarDefinition definition)
    {
        if (!car.IsAlive() || driver == null || definition == null) return;
        if (BotCarSetup.UsesAuthoredLoadout(driver, definition)) BotCarDress.ApplyAuthoredLook(car, driver, definition);
        else CarVisualCustomizationApplicator.ApplyAll(car, driver.ResolveVisualCustomization(definition));
    }

    /// <summary>A still car on the ground. Without a driver it has its factory look.</summary>
    internal static CarController_V2 Stage(CarDefinition definition, BotDriverDefinition? driver, Vector3 point, Vector3 forward,
        Node? parent)
    {
        var car = PreviewCarStaging.Spawn(definition, parent!);
        car.Node.SetPose(point, Turn.Look(forward));
        ApplyLivery(car, driver, definition);
        // Comes last, so that the car is rested in the pose and with the look that it keeps.
        PreviewCarStaging.RestOnGround(car, point.Y);
        return car;
    }
}
