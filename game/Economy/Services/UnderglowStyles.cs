/*
 * Prices underglow presets and records which ones an owned car has. Off is free, counts as owned
 * by any car and is never stored.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The underglow presets, which are bought for one car each.</summary>
public static class UnderglowStyles
{
    public const string Off = "off";

    public static int Price(string presetId) =>
        presetId switch { Off => 0, "street" => 1500, "pulse" => 2500, "breathe" => 3000, _ => 2000 };

    public static bool Owns(OwnedCarData car, string presetId) => presetId == Off || car?.underglowStyles?.Contains(presetId) == true;

    public static void Grant(OwnedCarData car, string presetId)
    {
        // The car is looked up by its instance id, so the inventory's own record is changed; an
        // unknown car or an empty id does nothing.
        if (string.IsNullOrEmpty(presetId) || presetId == Off || CarInventory.GetByInstanceId(car?.instanceId) is not { } owned) return;
        if (!Owns(owned, presetId)) (owned.underglowStyles ??= []).Add(presetId);
        ContentLocks.LiftInto(StorySave.Data, ContentLocks.UnderglowKey, presetId);
        StorySave.Save();
    }
}
