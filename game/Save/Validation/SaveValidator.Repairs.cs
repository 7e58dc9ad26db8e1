/*
 * Repairs a save tree in place around validation. Dangling fitments are released first, because
 * validation would report them as errors; broken values are touched only if the tree still fails,
 * and it is then validated again. The repair counts and the first failure go back to the caller
 * beside the final result.
 */
namespace Vantor.Save;

public static partial class SaveValidator
{
    /// <summary>Mends what can be mended without guessing at the player's progress, then validates.</summary>
    public static SaveValidationResult ValidateWithRepairs(
        PlayerSaveData data, out int danglingFitments, out int fixedValues, out string? brokenRules)
    {
        danglingFitments = RepairDanglingFitments(data);
        fixedValues = 0;
        brokenRules = null;
        var result = Validate(data);
        if (result.IsValid) return result;

        // Taken before the values are repaired, so it still tells what was wrong when the returned
        // result is valid.
        brokenRules = result.Summary;
        fixedValues = RepairInvalidValues(data);
        // With nothing repaired the tree is unchanged, and the first result still holds.
        return fixedValues > 0 ? Validate(data) : result;
    }

    /// <summary>Returns to storage every item that is fitted to a car that no longer exists.</summary>
    public static int RepairDanglingFitments(PlayerSaveData data)
    {
        if (data?.story is not { ownedItems: not null, ownedCars: not null } story) return 0;

        // Sold cars count as existing, as they do in CheckCars. Null rows are tolerated because
        // this runs before validation.
        var cars = story.ownedCars.Concat(story.soldCars?.Select(sold => sold?.car) ?? []).Select(car => car?.instanceId).ToHashSet();
        var dangling = story.ownedItems.FindAll(item => item?.fittedCarInstanceId is { Length: > 0 } car && !cars.Contains(car));
        foreach (var item in dangling)
        {
            // An empty id is what CheckItems takes as not fitted.
            item.fittedCarInstanceId = "";
            item.fittedSlot = 0;
        }
        return dangling.Count;
    }

    /// <summary>Only statistics and records are repaired: a fault in money, cars or progress keeps the tree invalid.</summary>
    public static int RepairInvalidValues(PlayerSaveData data)
    {
        int repairs = 0;
        if (data?.profile is { } profile) repairs += Zero(ref profile.totalPlaySeconds);
        if (data?.stats is { } stats)
        {
            repairs += Zero(ref stats.distanceMeters) + Zero(ref stats.driveSeconds) + Zero(ref stats.nitroSeconds);
            repairs += Zero(ref stats.wallHits) + Zero(ref stats.driftMeters) + Zero(ref stats.driftSeconds);
            repairs += Zero(ref stats.drifts) + Zero(ref stats.cleanFinishes) + Zero(ref stats.carsEverOwned);
            repairs += Zero(ref stats.topSpeedKmh) + Zero(ref stats.longestDriftMeters);
            repairs += Remove(stats.modes, IsBroken) + Remove(stats.tracks, IsBroken);
        }
        if (data?.records is { } records)
        {
            repairs += Remove(records.timed, IsBroken) + Remove(records.finishTimes, IsBroken);
            repairs += Remove(records.drift, IsBroken) + Remove(records.chase, IsBroken);
        }
        return repairs;
    }

    static int Zero<T>(ref T total) where T : INumber<T>
    {
        // NaN, infinities and negatives become zero and count as one repair: -5 gives 0 and
        // returns 1, while 12 stays and returns 0.
        if (T.IsFinite(total) && total >= T.Zero) return 0;
        total = T.Zero;
        return 1;
    }

    /// <summary>
    /// A null list counts as no repairs.
    /// </summary>
    static int Remove<T>(List<T> rows, Predicate<T> isBroken) => rows?.RemoveAll(isBroken) ?? 0;
}
