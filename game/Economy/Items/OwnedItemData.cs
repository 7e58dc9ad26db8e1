namespace Vantor.Economy;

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
}

/// <summary>An option that travels with an item, such as a rim set's colour.</summary>
public sealed class ItemSetting
{
    public string key;
    public string value;
}
