/*
 * Sets the lamps of a still car for parking or for a photograph. Both ways switch headlights and
 * glows first and end in SettleLamps, which turns the real lights off, suppresses the beams, and
 * brings lettering and pop-up lamps up to date at once.
 */
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Rendering;

namespace Vantor.Car.Preview;

// A car on show has glowing lamps, but lights nothing round it.
public static partial class PreviewCarStaging
{
    public static void SetParkedLightsOff(Component car)
    {
        if (!car.IsAlive()) return;
        car.Node.Get<CarVisuals>()?.SetHeadlightsOn(false);
        car.Node.FindAllInChildren<LampGlowController>().ForEach(glow => glow.SetLightsOn(false));
        car.Node.FindAllInChildren<VehicleLightFlareEmitter>().ForEach(flares => flares.SetLightsOn(false));
        SettleLamps(car.Node);
    }

    public static void InitializePhotoLights(Component car, bool headlightsOn, float headlightIntensityScale)
    {
        if (!car.IsAlive()) return;
        // Comes first, so the searches below also find what the rebuild makes.
        car.Node.FindAllInChildren<CarLightController>().ForEach(lights => lights.Rebuild());
        var visuals = car.Node.Get<CarVisuals>();
        visuals?.SetHeadlightsOn(headlightsOn);
        visuals?.SetHeadlightIntensityScale(headlightIntensityScale);
        // Rear lamps glow even when the headlights are off.
        car.Node.FindAllInChildren<LampGlowController>().ForEach(glow => glow.SetLightsOn(headlightsOn || glow is RearLightGlowController));
        SettleLamps(car.Node);
    }

    public static void AimPhotoFlares(Component car, Camera camera) => VehicleLightFlareManager.BuildPhotoFlares(car, camera);

    /// <summary>
    /// Must follow the switching of the headlights, which could otherwise leave a light or beam on.
    /// </summary>
    static void SettleLamps(Node car)
    {
        car.FindAllInChildren<Light>().ForEach(light => light.Enabled = false);
        car.FindAllInChildren<VantorHeadlightEmitter>().ForEach(beam => beam.SetSuppressed(true));
        car.FindAllInChildren<Engine.UI.WorldText>(Search.ActiveOnly).ForEach(plate => plate.Rebuild());
        car.FindAllInChildren<PopUpHeadlamps>().ForEach(pods => pods.Snap());
    }
}
