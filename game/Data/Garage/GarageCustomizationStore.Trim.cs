/*
 * Covers the underglow, the animated lights, the licence plates and the hangers on a car. Getters
 * gather several slots into one customization value, while setters mostly pass an id through its
 * catalogue before storing it. Lights use slot arrays indexed by the end of the car, and hangers
 * build their slot names from the mount. Two settings depend on another: the plate's text is
 * cleaned according to whether its kana is hidden, and a hanger's offset is reset when the hanger
 * changes.
 */
using Vantor.Car;
using Vantor.Car.Effects;
using Slots = Vantor.Data.GarageSlots;

namespace Vantor.Data;

// Lights, plates and hangers.
public static partial class GarageCustomizationStore
{
    /// <summary>
    /// The stored mark for hidden kana. Other text, or no slot, means that the kana is shown.
    /// </summary>
    const string KanaHidden = "off";

    public static UnderglowCustomization GetUnderglow(CarDefinition? car) =>
        UnderglowCustomization.FromIds(Text(car, Slots.UnderglowPreset), Text(car, Slots.UnderglowColor));

    public static void SetUnderglowPreset(CarDefinition car, string presetId) =>
        Store(car, Slots.UnderglowPreset, UnderglowPresetCatalog.GetById(presetId).Id);

    public static void SetUnderglowColor(CarDefinition car, string colorId) =>
        Store(car, Slots.UnderglowColor, UnderglowColorCatalog.GetById(colorId).Id);

    public static LightWeaveCustomization GetLightWeave(CarDefinition? car) =>
        new(GetLightWeave(car, CarLightLocation.Front), GetLightWeave(car, CarLightLocation.Rear));

    public static void SetLightWeave(CarDefinition car, CarLightLocation end, LightWeaveSelection selection)
    {
        Put(car, Slots.LightAnimations[(int)end], selection.AnimationId);
        // A stock selection stores an empty colour, so a colour id left in the selection is not
        // kept.
        Store(car, Slots.LightColors[(int)end], selection.IsStock ? "" : selection.ColorId);
    }

    public static LicensePlateCustomization GetLicensePlate(CarDefinition? car)
    {
        // Read before the text, because the cleaning needs to know whether the kana is hidden.
        // Only the front plate has a stored pose; the rear one gets the default.
        bool hideKana = Text(car, Slots.PlateKana) == KanaHidden;
        var frontPose = LicensePlatePose.Parse(Text(car, Slots.FrontPlatePose));
        return new(LicensePlateText.Clean(Text(car, Slots.PlateText), hideKana), hideKana, frontPose, default);
    }

    /// <summary>
    /// Cleans by the kana setting stored now; a later change of that setting cleans the text again
    /// in SetLicensePlateKana.
    /// </summary>
    public static void SetLicensePlateText(CarDefinition car, string text) =>
        Store(car, Slots.PlateText, LicensePlateText.Clean(text, GetLicensePlate(car).HideKana));

    public static void SetLicensePlateKana(CarDefinition car, bool hideKana)
    {
        // Cleans the stored text by the new setting, not the stored one, so that text and kana
        // agree once both are written.
        Revise(car, Slots.PlateText, text => LicensePlateText.Clean(text, hideKana));
        Store(car, Slots.PlateKana, hideKana ? KanaHidden : "");
    }

    public static void SetFrontPlatePose(CarDefinition car, LicensePlatePose pose) => Store(car, Slots.FrontPlatePose, pose.Format());

    /// <summary>
    /// These names are the keys in the save, so changing one would orphan what players have stored.
    /// A mount other than Front counts as the rear.
    /// </summary>
    public static string HangerSlotType(HangerMountPosition mount) => mount == HangerMountPosition.Front ? "front_hanger" : "rear_hanger";

    /// <summary>
    /// Adds to the mount's name: the front ring gives "front_hanger_ring_color" and the rear strap
    /// "rear_hanger_strap_color".
    /// </summary>
    public static string HangerColorSlotType(HangerMountPosition mount, HangerColorChannel channel) =>
        HangerSlotType(mount) + (channel == HangerColorChannel.Ring ? "_ring_color" : "_strap_color");

    public static string HangerOffsetSlotType(HangerMountPosition mount) => HangerSlotType(mount) + "_offset";

    public static CarHangerCustomization GetHangerCustomization(CarDefinition? car) =>
        new(GetHangerSlot(car, HangerMountPosition.Front), GetHangerSlot(car, HangerMountPosition.Rear));

    public static HangerSlotCustomization GetHangerSlot(CarDefinition? car, HangerMountPosition mount) => HangerSlotCustomization.FromIds(
        Text(car, HangerSlotType(mount)),
        Text(car, HangerColorSlotType(mount, HangerColorChannel.Ring)),
        Text(car, HangerColorSlotType(mount, HangerColorChannel.Strap)),
        GetHangerOffset(car, mount));

    /// <summary>
    /// Parse must read what HangerPlacement.Format writes in SetHangerOffset, so the two have to
    /// change together.
    /// </summary>
    public static Vector3 GetHangerOffset(CarDefinition? car, HangerMountPosition mount) =>
        HangerPlacement.Parse(Text(car, HangerOffsetSlotType(mount)));

    /// <summary>Another hanger starts from the hook again, and keeps the colours.</summary>
    public static void SetHanger(CarDefinition? car, HangerMountPosition mount, HangerDefinition? hanger)
    {
        string id = hanger?.Id ?? "";
        // Must run before the new id is stored, as afterwards the two ids would match and the old
        // offset would stay. Choosing the same hanger again keeps its offset.
        if (id != Text(car, HangerSlotType(mount))) ResetHangerOffset(car, mount);
        Store(car, HangerSlotType(mount), id);
    }

    /// <summary>
    /// The channel goes to the catalogue along with the id, since ring and strap are looked up
    /// separately.
    /// </summary>
    public static void SetHangerColor(CarDefinition? car, HangerMountPosition mount, HangerColorChannel channel, string colorId) =>
        Store(car, HangerColorSlotType(mount, channel), HangerColorCatalog.GetById(colorId, channel).Id);

    public static void SetHangerOffset(CarDefinition car, HangerMountPosition mount, Vector3 offset) =>
        Store(car, HangerOffsetSlotType(mount), HangerPlacement.Format(offset));

    /// <summary>Asks for no commit.</summary>
    public static void ResetHangerOffset(CarDefinition? car, HangerMountPosition mount) =>
        Revise(car, HangerOffsetSlotType(mount), _ => "");

    public static string GetHangerIdForKey(string key, HangerMountPosition mount) => TextForKey(key, HangerSlotType(mount));

    public static string GetHangerColorIdForKey(string key, HangerMountPosition mount, HangerColorChannel channel) =>
        TextForKey(key, HangerColorSlotType(mount, channel));

    /// <summary>
    /// Stores the three ids as given and leaves the offset slot alone, whereas SetHanger resets the
    /// offset for a different hanger.
    /// </summary>
    public static void SetHangerForKey(string key, HangerMountPosition mount, string hangerId, string ringColorId, string strapColorId)
    {
        SetOptionIdForKey(key, HangerSlotType(mount), hangerId);
        SetOptionIdForKey(key, HangerColorSlotType(mount, HangerColorChannel.Ring), ringColorId);
        SetOptionIdForKey(key, HangerColorSlotType(mount, HangerColorChannel.Strap), strapColorId);
    }

    /// <summary>
    /// One end of the car; the public overload joins front and rear. A missing slot is passed on as
    /// null, so LightWeaveSelection has to accept that.
    /// </summary>
    static LightWeaveSelection GetLightWeave(CarDefinition? car, CarLightLocation end) =>
        new(Text(car, Slots.LightAnimations[(int)end]), Text(car, Slots.LightColors[(int)end]));
}
