using Vantor.Car.Preview;
using Vantor.Environment;
using Vantor.Vehicle;

namespace Vantor.Places;

/// <summary>The sunset behind the title, with the player's car in it.</summary>
public sealed class SplashArea : MenuArea, IMenuCarStageHook
{
    /// <summary>The title's car greets with its lamps full on.</summary>
    public void OnCarStaged(CarController_V2 car) =>
        PreviewCarStaging.InitializePhotoLights(car, headlightsOn: true, headlightIntensityScale: 1f);

    protected override void OnCreate() => Node.GetOrAdd<MenuCarStage>();
}
