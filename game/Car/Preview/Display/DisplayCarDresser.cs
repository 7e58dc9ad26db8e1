using Vantor.Car.Decals;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Car.Preview;

/// <summary>Gives a car on show the parts and the look that a request names. Dressing it again leaves nothing of the last look.</summary>
public static class DisplayCarDresser
{
    /// <summary>The car of a request, standing at a socket on a floor with its lamps on.</summary>
    public static CarController_V2 Show(in CarPreviewRequest request, Node socket, float groundY, string namePrefix)
    {
        var car = PreviewCarStaging.Spawn(request.Car, socket);
        car.Node.Name = namePrefix + request.Car.Id;
        Dress(car, request);
        PreviewCarStaging.RestOnGround(car, groundY);
        PreviewCarStaging.InitializePhotoLights(car, headlightsOn: true, headlightIntensityScale: 1f);
        return car;
    }

    public static void Dress(CarController_V2 car, in CarPreviewRequest request)
    {
        FitParts(car, request);
        ApplyLook(car, request);
    }

    internal static void FitParts(CarController_V2 car, in CarPreviewRequest request)
    {
        WheelVisualApplicator.ApplyToCar(car, request.Wheel, refreshTires: true);
        ExhaustVisualApplicator.ApplyToCar(
            car, request.Exhaust ?? ExhaustVisualApplicator.ResolveStock(request.Car), request.ExhaustFinish);
        SpoilerVisualApplicator.ApplyToCar(car, request.OverrideSpoiler ? request.Spoiler : request.Car.StockSpoiler);
    }

    internal static void ApplyLook(CarController_V2 car, in CarPreviewRequest request)
    {
        CarVisualCustomizationApplicator.ApplyAll(car, request.Customization);
        BodySculptApplicator.Apply(car.Node, request.BodyState);

        // They hang from bumpers that may have just moved, and a picture does not wait until they settle.
        CarVisualCustomizationApplicator.ApplyHangers(car, request.Customization.Hangers);
        CarDecalApplicator.Replace(car.Node, request.Decals);
        FabricationApplicator.Apply(car.Node, request.FabricationState);
    }
}
