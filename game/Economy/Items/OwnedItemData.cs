/*
 * Holds one owned part as plain data: its kind and catalogue id, the car and slot it is fitted to,
 * how it was acquired, and a small key and value list for options. The inventories keep paint,
 * finish and tyre choices in that list through SetSetting and read them back with GetSetting,
 * where null means that nothing is stored. Whether the item is fitted rests on fittedCarInstanceId
 * alone, so the slot means something only while that id is filled.
 */
namespace Vantor.Economy;

/// <summary>
/// Number 6 is skipped: Sticker is 5, CamberKit 7, SuspensionKit 8 and GaugeFace 9.
/// </summary>
public enum ItemKind { Rim, SteeringWheel, Hanger, Spoiler, Exhaust, Sticker, CamberKit = 7, SuspensionKit, GaugeFace }

public enum ItemAcquisitionSource { WithCar, Store, Reward, Debug }

/// <summary>One part that the player owns, on a car or in storage.</summary>
public sealed class OwnedItemData
{
    public string instanceId;
    public ItemKind kind;
    public string definitionId;
    public string fittedCarInstanceId;    // empty while in storage
    public int fittedSlot;
    public ItemAcquisitionSource source;
    public long acquiredUtcTicks;
    public bool storageSeen;
    public int paidPrice;
    public List<ItemSetting> settings = [];

    public bool IsFitted => !string.IsNullOrEmpty(fittedCarInstanceId);

    public string? GetSetting(string key) => SettingFor(key)?.value;

    /// <summary>An empty value removes the setting.</summary>
    public void SetSetting(string? key, string? value)
    {
        if (string.IsNullOrEmpty(key)) return;
        if (string.IsNullOrEmpty(value)) settings.RemoveAll(setting => setting?.key == key);
        else if (SettingFor(key) is { } setting) setting.value = value;
        else settings.Add(new() { key = key, value = value });
    }

    internal bool Is(ItemKind wantedKind, string? wantedId) => kind == wantedKind && definitionId == wantedId;

    internal bool SitsOn(string? carInstanceId, int slot) => IsFitted && fittedCarInstanceId == carInstanceId && fittedSlot == slot;

    /// <summary>
    /// Clears the car id and the slot together, so that no old slot number stays behind on a part
    /// in storage.
    /// </summary>
    internal void Loosen() => (fittedCarInstanceId, fittedSlot) = ("", 0);

    ItemSetting? SettingFor(string key)
    {
        if (string.IsNullOrEmpty(key)) return null;
        foreach (var setting in settings)
        {
            if (setting?.key == key) return setting;
        }
        return null;
    }
}

/// <summary>An option that travels with an item, such as a rim set's colour.</summary>
public sealed class ItemSetting
{
    public string key;
    public string value;
}
