/*
 * Finds and changes the saved look of a car, which is a list of slots held under a key. A lookup
 * goes from key to entry in GetEntry and on to the slot in GetSlotForKey; methods that take a car
 * first turn it into a key through CarLoadoutKey. With create set, a lookup adds what it misses to
 * the save's own lists; otherwise it answers null and changes nothing. Put, Revise and the
 * SetFloat methods leave the commit to their caller, while Store, CopyEntry and DeleteEntry
 * request it themselves.
 */
namespace Vantor.Data;

/// <summary>
/// Keeps every choice made in the garage in the save. Reads never fail: a missing slot or a stale id gives the car's
/// own part or the catalogue's default. Writes ignore a missing car, and ask for one commit.
/// </summary>
public static partial class GarageCustomizationStore
{
    public static string CarKeyPrefix
    {
        get => CarLoadoutKey.AuthoringPrefix;
        set => CarLoadoutKey.AuthoringPrefix = value;
    }

    public static GarageCustomizationSave Load() => SaveCoordinator.Data.garageCustomization;

    public static void Save() => SaveCoordinator.RequestCommit(SaveReason.Garage);

    public static void InvalidateCache() => CarLoadoutKey.InvalidateCache();

    /// <summary>
    /// The arguments go by position, and the paint pair and the rim pair have the same types, so
    /// swapping them would still compile.
    /// </summary>
    public static CarVisualCustomization GetVisualCustomization(CarDefinition? car) => new(
        GetPaintPreset(car), GetPaintColor(car), GetStanceSettings(car), GetRimFinish(car), GetRimColor(car), GetVehicleWear(car),
        GetUnderglow(car), GetHangerCustomization(car), GetTireSettings(car), GetPaintElements(car), GetLightWeave(car),
        GetRimLip(car), GetLicensePlate(car));

    public static CarCustomizationEntry? GetEntry(GarageCustomizationSave section, CarDefinition car, bool create) =>
        GetEntry(section, CarLoadoutKey.For(car), create);

    public static CarCustomizationEntry? GetEntry(GarageCustomizationSave section, string key, bool create)
    {
        if (string.IsNullOrEmpty(key)) return null;
        // The search steps over gaps in the list and matches case exactly; of two entries with one
        // key it finds the first.
        var entry = section.cars.Find(entry => entry?.carId == key);
        if (entry == null && create) section.cars.Add(entry = new() { carId = key });
        return entry;
    }

    public static CustomizationSlotSelection? GetSlot(CarDefinition? car, string slotType, bool create) =>
        GetSlotForKey(CarLoadoutKey.For(car), slotType, create);

    public static CustomizationSlotSelection? GetSlotForKey(string key, string slotType, bool create)
    {
        // A blank slot type is turned away before GetEntry runs, because with create set that call
        // would leave an empty entry behind.
        if (string.IsNullOrWhiteSpace(slotType) || GetEntry(Load(), key, create) is not { } entry) return null;
        var slot = entry.slots.Find(slot => slot?.slotType == slotType);
        if (slot == null && create) entry.slots.Add(slot = new() { slotType = slotType });
        return slot;
    }

    public static float GetFloatSlotValue(CarDefinition? car, string slotType) => Number(car, slotType) ?? 0;

    /// <summary>Asks for no commit.</summary>
    public static void SetFloatSlotValue(CarDefinition? car, string slotType, float value) =>
        GetSlot(car, slotType, create: true)?.floatValue = value;

    /// <summary>Tells whether the number changed, and asks for no commit.</summary>
    public static bool SetFloatSlotValueForKey(string key, string slotType, float value)
    {
        // False also covers a key or slot type that was refused, so a caller can gather the
        // answers of several writes and commit once if any is true.
        if (GetSlotForKey(key, slotType, create: true) is not { } slot || Maths.Approximately(slot.floatValue, value)) return false;
        slot.floatValue = value;
        return true;
    }

    /// <summary>Commits only a change. Empty text clears a slot, but never creates one.</summary>
    public static void SetOptionIdForKey(string key, string slotType, string? text) =>
        SaveIfChanged(GetSlotForKey(key, slotType, create: !string.IsNullOrEmpty(text)), text ?? "");

    /// <summary>Gives a key that has no look yet a copy of another's.</summary>
    public static bool CopyEntry(string sourceKey, string targetKey)
    {
        if (string.IsNullOrEmpty(targetKey) || GetEntry(Load(), targetKey, create: false) != null) return false;
        if (GetEntry(Load(), sourceKey, create: false) is not { slots.Count: > 0 } source) return false;
        // The target is created only after the source has proved to have slots. An empty entry
        // left by a failed copy would block the next try.
        GetEntry(Load(), targetKey, create: true)!.slots.AddRange(source.slots.Where(slot => slot != null).Select(Authoring.Copy));
        Save();
        return true;
    }

    public static void DeleteEntry(string key)
    {
        if (string.IsNullOrEmpty(key)) return;
        // Duplicates of the key go too; otherwise the next one would be found once the first was
        // gone.
        Load().cars.RemoveAll(entry => entry?.carId == key);
        Save();
    }

    /// <summary>A missing slot is not the same as an empty one.</summary>
    static string? Text(CarDefinition? car, string slotType) =>
        GetSlot(car, slotType, create: false) is { } slot ? slot.optionId ?? "" : null;

    static float? Number(CarDefinition? car, string slotType) => GetSlot(car, slotType, create: false)?.floatValue;

    static string TextForKey(string key, string slotType) => GetSlotForKey(key, slotType, create: false)?.optionId ?? "";

    static void Put(CarDefinition? car, string slotType, string text) => GetSlot(car, slotType, create: true)?.optionId = text;

    static void Revise(CarDefinition? car, string slotType, Func<string, string> revise)
    {
        if (GetSlot(car, slotType, create: false) is { } slot) slot.optionId = revise(slot.optionId);
    }

    static void Store(CarDefinition? car, string slotType, string text)
    {
        // Without this check a missing car would still request a commit.
        if (car == null) return;
        Put(car, slotType, text);
        Save();
    }

    /// <summary>
    /// The type of the last argument picks the overload: a float goes to floatValue and leaves the
    /// slot's optionId as it was.
    /// </summary>
    static void Store(CarDefinition? car, string slotType, float value)
    {
        if (car == null) return;
        SetFloatSlotValue(car, slotType, value);
        Save();
    }

    /// <summary>
    /// A null slot is normal here: SetOptionIdForKey gets one when it clears a slot that was never
    /// made, and then nothing is committed.
    /// </summary>
    static void SaveIfChanged(CustomizationSlotSelection? slot, string text)
    {
        if (slot == null || slot.optionId == text) return;
        slot.optionId = text;
        Save();
    }
}
