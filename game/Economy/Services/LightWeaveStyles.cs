/*
 * Prices light animations and records which ones an owned car has; an empty id counts as owned by
 * any car. Grant looks the car up in the inventory by its instance id and changes that record, not
 * the object passed in.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The light animations, which are bought for one car each.</summary>
public static class LightWeaveStyles
{
    public static int Price(string animationId) =>
        animationId switch { "chevron" => 2000, "spark" => 2500, "traveling-heart" => 3500, _ => 3000 };

    public static bool Owns(OwnedCarData car, string animationId) =>
        string.IsNullOrEmpty(animationId) || car?.lightWeaveAnimations?.Contains(animationId) == true;

    public static void Grant(OwnedCarData car, string animationId)
    {
        if (string.IsNullOrEmpty(animationId) || CarInventory.GetByInstanceId(car?.instanceId) is not { } owned) return;
        // A repeated grant adds no second entry, but it still lifts the content lock and saves.
        if (!Owns(owned, animationId)) (owned.lightWeaveAnimations ??= []).Add(animationId);
        ContentLocks.LiftInto(StorySave.Data, ContentLocks.LightWeaveKey, animationId);
        StorySave.Save();
    }
}
