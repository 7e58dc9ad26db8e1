/*
 * Carries hangers, light weave, rim lip and exhaust finish between a rival's authored data and the
 * garage. The data is kept as ids and names; the properties and Resolve methods turn them into
 * customizations on request, WriteToGarageStore puts them on a car, and ReadFromGarageStore takes
 * them back. The exhaust is not held here, so the caller passes it in where the finish depends on
 * it.
 */
using Vantor.Car;
using Vantor.Car.Effects;
using Garage = Vantor.Data.GarageCustomizationStore;

namespace Vantor.Data;

/// <summary>What hangs from one bumper of a rival's car.</summary>
public struct BotHangerSlot
{
    public string hangerId;
    public string ringColorId;
    public string strapColorId;
    public Vector3 offset;

    /// <summary>
    /// An empty mount is kept as a blank id, while its colours and offset are still recorded.
    /// </summary>
    public static BotHangerSlot From(HangerSlotCustomization slot) => new()
    {
        hangerId = slot.Definition?.Id ?? "",
        ringColorId = slot.RingColor.Id,
        strapColorId = slot.StrapColor.Id,
        offset = slot.LocalOffset,
    };

    public readonly HangerSlotCustomization Resolve() => HangerSlotCustomization.FromIds(hangerId, ringColorId, strapColorId, offset);
}

/// <summary>The rarer touches on a rival's car.</summary>
public sealed class BotCarExtras
{
    public BotHangerSlot frontHanger, rearHanger;
    public string frontLightAnimationId = "", frontLightColorId = "";
    public string rearLightAnimationId = "", rearLightColorId = "";
    public string rimLipColorId = "", rimLipFinishId = "";
    public string exhaustFinishId = "";

    public CarHangerCustomization Hangers => new(frontHanger.Resolve(), rearHanger.Resolve());
    public LightWeaveCustomization LightWeave =>
        new(new(frontLightAnimationId, frontLightColorId), new(rearLightAnimationId, rearLightColorId));

    /// <summary>
    /// A blank or unknown id looks up as null, and that null is passed on as the mount's hanger.
    /// Colours and offset are written even then.
    /// </summary>
    public static void WriteHanger(CarDefinition car, HangerMountPosition mount, BotHangerSlot slot)
    {
        Garage.SetHanger(car, mount, ContentRegistry.GetHangerById(slot.hangerId));
        Garage.SetHangerColor(car, mount, HangerColorChannel.Ring, slot.ringColorId);
        Garage.SetHangerColor(car, mount, HangerColorChannel.Strap, slot.strapColorId);
        Garage.SetHangerOffset(car, mount, slot.offset);
    }

    public RimLip ResolveRimLip(PaintPreset faceFinish) => RimLip.FromIds(rimLipColorId, rimLipFinishId, faceFinish);

    /// <summary>
    /// A finish name that is blank or not recognised gives way to the exhaust's stock finish, and
    /// without an exhaust to Plain.
    /// </summary>
    public ExhaustFinish ResolveExhaustFinish(ExhaustDefinition? exhaust) => FactoryParts.FinishUnless(exhaustFinishId, exhaust);

    /// <summary>
    /// Pass the exhaust the car really wears, since a blank finish is taken from it and the
    /// resolved value is what gets stored.
    /// </summary>
    public void WriteToGarageStore(CarDefinition car, ExhaustDefinition? exhaust)
    {
        WriteHanger(car, HangerMountPosition.Front, frontHanger);
        WriteHanger(car, HangerMountPosition.Rear, rearHanger);
        Garage.SetLightWeave(car, CarLightLocation.Front, LightWeave.Front);
        Garage.SetLightWeave(car, CarLightLocation.Rear, LightWeave.Rear);
        // The rim lip is stored under the car's loadout key, unlike its neighbours here, which
        // take the car itself.
        Garage.SetRimLipForKey(CarLoadoutKey.For(car), rimLipColorId, rimLipFinishId);
        Garage.SetSelectedExhaustFinish(car, ResolveExhaustFinish(exhaust));
    }

    /// <summary>
    /// Without a car the fields keep what they had.
    /// </summary>
    public void ReadFromGarageStore(CarDefinition car)
    {
        if (car == null) return;
        var look = Garage.GetVisualCustomization(car);
        (frontHanger, rearHanger) = (BotHangerSlot.From(look.Hangers.Front), BotHangerSlot.From(look.Hangers.Rear));
        (frontLightAnimationId, frontLightColorId) = IdsOf(look.LightWeave.Front);
        (rearLightAnimationId, rearLightColorId) = IdsOf(look.LightWeave.Rear);
        (rimLipColorId, rimLipFinishId) = (look.RimLip.ColorId ?? "", look.RimLip.FinishId);
        // Saved as the enum member's name, which ResolveExhaustFinish looks up again; renaming a
        // member would send saved data to the fallback.
        exhaustFinishId = Garage.GetSelectedExhaustFinish(car).ToString();
    }

    /// <summary>
    /// Stock lamps give a blank colour, so that a colour without effect is not written into the
    /// data.
    /// </summary>
    static (string Animation, string Color) IdsOf(LightWeaveSelection lamps) => (lamps.AnimationId, lamps.IsStock ? "" : lamps.ColorId);
}
