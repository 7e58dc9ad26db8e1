/*
 * Passes tyre settings, quality and material to the CarTireVisuals component on a car. ApplyToCar
 * and SetQuality go through Ensure, which adds the component if need be, while Refit and
 * GetFitment do nothing new on a car that lacks it. One material, loaded at first use, serves all
 * cars.
 */
using Vantor.Car.Effects;
using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>Gives a car tyres that are made to measure, in place of those it was modelled with.</summary>
public static class TireVisualApplicator
{
    public const string MaterialResource = "Materials/TireDynamic";

    static readonly ShaderId AtlasId = "_Atlas";

    /// <summary>
    /// A failed load is remembered as null too, so it is tried and warned about once.
    /// </summary>
    static readonly Lazy<Material?> CachedMaterial = new(LoadMaterial);

    public static void ApplyToCar(CarController_V2 car, TireSettings settings)
    {
        if (Ensure(car) is not { } tires) return;
        tires.SetMaterial(ResolveMaterial());
        tires.SetSettings(settings);
        car.Node.FindInChildren<CarGroundShadowController>()?.RefreshWheelMetrics();
    }

    public static CarTireVisuals? Ensure(CarController_V2 car) => car.OrNull()?.Node.GetOrAdd<CarTireVisuals>();

    public static void Refit(CarController_V2 car) => car.OrNull()?.Node.Get<CarTireVisuals>()?.Refit();

    public static void SetQuality(CarController_V2 car, TireQuality quality) => Ensure(car)?.SetQuality(quality);

    /// <summary>
    /// Without a car or its tyre component the result is the default, whose Measured is false, so
    /// its SizeCode reads "-".
    /// </summary>
    public static TireFitment GetFitment(CarController_V2? car, bool front = true) =>
        car.OrNull()?.Node.Get<CarTireVisuals>()?.FitmentFor(front) ?? default;

    public static Material? ResolveMaterial()
    {
        // Set at every call and not at loading, so that a later change of SparedLevels reaches the
        // atlas.
        CachedMaterial.Value?.Properties.GetTexture(AtlasId)?.UnseenLevels = Graphics.SparedLevels;
        return CachedMaterial.Value;
    }

    static Material? LoadMaterial()
    {
        var material = Assets.Load<Material>(MaterialResource);
        if (material != null) return material;
        Log.Warning($"[TireVisualApplicator] Missing tyre material at {MaterialResource}. "
            + "Tyres will render with whatever material their renderer already carried.");
        return null;
    }
}
