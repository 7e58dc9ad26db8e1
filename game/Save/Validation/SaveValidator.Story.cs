/*
 * Checks the story part of the save and adds each broken rule to a shared result, changing nothing
 * in the tree. CheckStory first makes sure that the collections exist, since the later checks walk
 * them without null tests of their own. CheckCars then yields the known car ids, against which
 * CheckItems tests where items are fitted.
 */
using Vantor.Story;

namespace Vantor.Save;

public static partial class SaveValidator
{
    static void CheckStory(StorySaveData story, SaveValidationResult result)
    {
        if (LacksCollections(story))
        {
            result.Add("story collections are null");
            return;
        }
        if (!IsAmount(story.firstRunBestSeconds)) result.Add("invalid First Run personal best");
        // Null missions are passed over here, whereas a null market listing below counts as
        // broken.
        if (story.dailyMissions.missions.Exists(mission => mission != null && !IsAmount(mission.progress)))
            result.Add("invalid daily mission progress");
        CheckBoosters(story.boosters, result);
        CheckWallet(story, result);
        // CheckCars runs first, as an argument, so car errors are listed before item errors.
        CheckItems(story, CheckCars(story, result), result);
        result.AddForEach(story.usedMarket, listing => listing == null || !IsFinite(listing.wearSeed), "invalid used-market listing");
    }

    /// <summary>
    /// A missing dailyMissions counts as a missing list. Boosters and coupons are left out because
    /// their own checks report them when null.
    /// </summary>
    static bool LacksCollections(StorySaveData story) => AnyNull(
        story.ownedCars, story.ownedItems, story.soldCars, story.usedMarket, story.dailyMissions?.missions, story.mapStarSourceIds,
        story.completedMissionIds, story.grantedCashTransactionIds, story.grantedWheelSpinTransactionIds, story.grantedMissionCashKeys,
        story.liftedLockIds, story.unlockedTrackIds, story.careerWinsByMode, story.discoveredStickerIds, story.favoriteStickerIds,
        story.marketWishlist, story.marketLastListed, story.adViews);

    static void CheckBoosters(BoosterSaveData boosters, SaveValidationResult result)
    {
        if (boosters == null)
        {
            result.Add("boosters are null");
            return;
        }
        if (boosters.silverOwned < 0) result.Add("negative Silver boosters");
        if (AnyNegative(boosters.silverExpiresAtUnixSeconds, boosters.lastObservedUtcUnixSeconds))
            result.Add("invalid Silver booster timestamps");
    }

    static void CheckWallet(StorySaveData story, SaveValidationResult result)
    {
        if (story.cash < 0) result.Add($"negative Silver {story.cash}");
        if (story.xp < 0) result.Add($"negative XP {story.xp}");
        if (story.coupons == null) result.Add("coupons are null");
        foreach (var category in CouponWallet.Categories)
        {
            // With null coupons the comparison is null < 0, which is false, so only the error
            // above is added.
            if (story.coupons?.Get(category) < 0) result.Add($"negative coupon count: {category}");
        }
        if (AnyNegative(story.wheelSpins, story.tripleWheelSpins, story.superWheelSpins, story.tripleSuperWheelSpins))
            result.Add("negative wheel-spin tickets");
    }

    /// <summary>Returns the instance ids of all cars, owned or sold.</summary>
    static HashSet<string> CheckCars(StorySaveData story, SaveValidationResult result)
    {
        var cars = new HashSet<string>();
        foreach (var car in story.ownedCars)
        {
            if (string.IsNullOrEmpty(car?.instanceId) || string.IsNullOrEmpty(car.carId))
            {
                result.Add("owned car without instance or model id");
                // The id of a car skipped here never enters the set, so items fitted to a car that
                // lacks only its model id are reported as fitted to a missing car too.
                continue;
            }
            if (!cars.Add(car.instanceId)) result.Add("duplicate car instance id " + car.instanceId);
            if (car.odometerMeters < 0) result.Add("negative odometer on " + car.instanceId);
        }
        foreach (var sold in story.soldCars)
        {
            // Sold cars share the set with owned ones, so a car that is in both lists is a
            // duplicate.
            if (string.IsNullOrEmpty(sold?.car?.instanceId) || sold.items == null) result.Add("sold car record is incomplete");
            else if (!cars.Add(sold.car.instanceId)) result.Add($"duplicate car instance id {sold.car.instanceId} (sold)");
        }
        return cars;
    }

    static void CheckItems(StorySaveData story, HashSet<string> cars, SaveValidationResult result)
    {
        var items = new HashSet<string>();
        // Kind is part of the key: two items of different kinds may both use slot 0 of a car, but
        // two of the same kind may not.
        var occupied = new HashSet<(string Car, ItemKind Kind, int Slot)>();
        foreach (var item in story.ownedItems)
        {
            // A broken or duplicate item stops here, so it cannot also claim a slot; an unfitted
            // one has nothing more to check.
            if (!CheckItem(item, items, result) || item.fittedCarInstanceId is not { Length: > 0 } car) continue;
            if (!cars.Contains(car)) result.Add($"item {item.instanceId} is fitted to missing car {car}");
            if (!occupied.Add((car, item.kind, item.fittedSlot)))
                result.Add($"slot {item.kind}/{item.fittedSlot} on car {car} is occupied twice");
        }
        // Items sold with a car share the id set with owned ones, but their fitting is not
        // checked. Null records were already reported by CheckCars.
        foreach (var item in story.soldCars.SelectMany(sold => sold?.items ?? [])) CheckItem(item, items, result);
    }

    /// <summary>
    /// True only for an item that has an id and settings and whose id was not seen before; the id
    /// is recorded in the set on the way.
    /// </summary>
    static bool CheckItem(OwnedItemData item, HashSet<string> items, SaveValidationResult result)
    {
        if (string.IsNullOrEmpty(item?.instanceId) || item.settings == null)
        {
            result.Add("item without instance id");
            return false;
        }
        if (items.Add(item.instanceId)) return true;
        result.Add("duplicate item instance id " + item.instanceId);
        return false;
    }
}
