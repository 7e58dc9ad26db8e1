/*
 * Resolves the ids and settings of a GhostMetadata through the registries and catalogs, for Dress
 * to put on a car. The look is assembled from the build alone, and for the player's own car two
 * garage values are laid over it.
 */
using Vantor.Car;
using Vantor.Online;

namespace Vantor.Replay;

// Turns a recorded build back into parts and a look. What this copy of the game does not know falls back to a default.
public sealed partial class GhostCar
{
    /// <summary>
    /// An unknown wheel gives way to the one now selected for this car, whereas an unknown exhaust
    /// gives way to the factory part.
    /// </summary>
    public static WheelDefinition? ResolveWheel(in GhostMetadata build, CarDefinition car) =>
        ContentRegistry.GetWheelById(build.WheelId) ?? SelectionState.GetSelectedWheel(car);

    public static ExhaustDefinition? ResolveExhaust(in GhostMetadata build, CarDefinition car) =>
        ContentRegistry.GetExhaustById(build.ExhaustId) ?? FactoryParts.Exhaust(car);

    public static CarVisualCustomization ResolveLook(in GhostMetadata build)
    {
        // Resolved first because the paint colour below is looked up by the id of the resulting
        // preset, not by the recorded id.
        PaintPreset paint = PaintPresetCatalog.Resolve(build.PaintPresetId, build.PaintShiftColorId);
        PaintPreset rimFinish = RimFinishCatalog.GetById(build.RimFinishId);
        var hangers = new CarHangerCustomization(
            ResolveHanger(build.FrontHangerId, build.FrontHangerRingColorId, build.FrontHangerStrapColorId),
            ResolveHanger(build.RearHangerId, build.RearHangerRingColorId, build.RearHangerStrapColorId));
        return new(
            paint, PaintColorCatalog.Resolve(paint.Id, build.PaintColorId), ResolveStance(build.Stance),
            rimFinish, RimColorCatalog.Resolve(build.RimFinishId, build.RimColorId), ResolveWear(build.WearJson),
            UnderglowCustomization.FromIds(build.UnderglowPresetId, build.UnderglowColorId), hangers)
        {
            Tires = build.Tires,
            LightWeave = ResolveLightWeave(build),
            RimLip = RimLip.FromIds(build.RimLipColorId, build.RimLipFinishId, rimFinish),
        };
    }

    /// <summary>A build tells neither of single panels nor of the number. The player's own car has them as in the garage.</summary>
    public static CarVisualCustomization ResolveLook(in GhostMetadata build, bool isOwn)
    {
        if (!isOwn) return ResolveLook(build);
        CarDefinition? car = ContentRegistry.GetCarById(build.CarId);
        // Stays in force until the method returns, so both garage reads below happen under the key
        // of the owned car of this model.
        using var loadout = CarLoadoutKey.Use(CarInventory.OfModel(build.CarId));
        return ResolveLook(build) with
        {
            PaintElements = GarageCustomizationStore.GetPaintElements(car),
            LicensePlate = GarageCustomizationStore.GetLicensePlate(car),
        };
    }

    /// <summary>
    /// Recorded values are normalized before they reach a car.
    /// </summary>
    public static StanceSettings ResolveStance(StanceSettings stance) => stance.Normalized();

    /// <summary>
    /// Read as nullable, so that a result without settings is null and becomes Clean, while
    /// settings that were read are sanitized first.
    /// </summary>
    public static VehicleWearSettings ResolveWear(string json) =>
        WireJson.ReadOrDefault<VehicleWearSettings?>(json)?.Sanitized() ?? VehicleWearSettings.Clean;

    /// <summary>
    /// Only the three ids come from the build; the vector is zero for front and rear alike.
    /// </summary>
    public static HangerSlotCustomization ResolveHanger(string hangerId, string ringColorId, string strapColorId) =>
        HangerSlotCustomization.FromIds(hangerId, ringColorId, strapColorId, Vector3.Zero);

    public static LightWeaveCustomization ResolveLightWeave(in GhostMetadata build) => new(
        new(build.FrontLightWeaveAnimationId, build.FrontLightWeaveColorId),
        new(build.RearLightWeaveAnimationId, build.RearLightWeaveColorId));
}
