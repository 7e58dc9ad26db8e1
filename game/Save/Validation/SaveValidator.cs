/*
 * Checks a player's save tree in two passes and gathers the complaints in one
 * SaveValidationResult. Validate first has CheckStructure look for missing branches and stops
 * there if it finds one, because the value checks that follow read those branches without null
 * tests of their own. These look for negative amounts, non-finite floats, missing keys and
 * duplicate cars, and pass row lists to AddForEach with the IsBroken overload for the row type. A
 * collection newly read by a value check needs its null test in CheckStructure first.
 */
namespace Vantor.Save;

/// <summary>Decides whether a save tree may be written or believed.</summary>
public static partial class SaveValidator
{
    public static SaveValidationResult Validate(PlayerSaveData data)
    {
        var result = new SaveValidationResult();
        if (data == null) result.Add("root is null");
        else CheckStructure(data, result);
        // The checks below go straight into the branches, so carrying on with a missing one would
        // throw instead of returning a complaint.
        if (data == null || !result.IsValid) return result;

        result.AddForEach(data.onboarding.eventAttempts, IsBroken, "invalid event attempt record");
        if (data.onboarding.earlyCareerDesignVersion < 0) result.Add("negative early career design version");
        CheckStory(data.story, result);
        CheckGarage(data.garageCustomization, result);
        CheckPerformance(data.performance, result);
        if (data.club.gold < 0) result.Add($"negative Gold {data.club.gold}");
        if (data.profile.totalPlaySeconds < 0) result.Add("negative play time");
        CheckRecords(data.records, result);
        CheckStats(data.stats, result);
        return result;
    }

    public static bool IsFinite(float value) => float.IsFinite(value);

    /// <summary>
    /// The finite test matters for positive infinity, which would pass the comparison; NaN fails
    /// both. Zero is a valid amount.
    /// </summary>
    static bool IsAmount(float value) => IsFinite(value) && value >= 0;

    static bool AnyNull(params ReadOnlySpan<object?> members)
    {
        foreach (object? member in members)
        {
            if (member == null) return true;
        }
        return false;
    }

    /// <summary>
    /// Both ends of the range are included, so -1 is caught and 0 passes.
    /// </summary>
    static bool AnyNegative(params ReadOnlySpan<long> counts) => counts.ContainsAnyInRange(long.MinValue, -1);

    static void CheckStructure(PlayerSaveData data, SaveValidationResult result)
    {
        if (data.profile == null) result.Add("profile is null");
        if (data.story == null) result.Add("story is null");
        if (data.garageCustomization?.cars == null) result.Add("garageCustomization.cars is null");
        if (data.performance?.cars == null) result.Add("performance.cars is null");
        // The ?. turns a missing club into null lists, so one call covers the parent and its
        // collections. The grouped calls below rely on the same effect.
        if (AnyNull(data.club?.permanentEntitlementIds, data.club?.appliedVerifiedGrantIds)) result.Add("club collections are null");

        var (shop, records, onboarding) = (data.rimShop, data.records, data.onboarding);
        if (AnyNull(shop?.currentStock, shop?.history, shop?.favoriteRimIds)) result.Add("rimShop collections are null");
        if (AnyNull(records?.timed, records?.finishTimes, records?.drift, records?.chase)) result.Add("records collections are null");
        if (AnyNull(data.stats?.modes, data.stats?.tracks)) result.Add("stats collections are null");
        if (onboarding == null) result.Add("onboarding is null");
        else if (AnyNull(onboarding.earlyCareerReceiptIds, onboarding.earlyCareerGrantIds, onboarding.eventAttempts))
            result.Add("early career onboarding collections are null");
    }

    static void CheckGarage(GarageCustomizationSave garage, SaveValidationResult result)
    {
        // The default comparer is case-sensitive, so ids that differ only in case count as two
        // cars.
        var keys = new HashSet<string>();
        foreach (var entry in garage.cars)
        {
            // The skip keeps the lines below from using a missing id or list. A duplicate is not
            // skipped: its slots are still checked.
            if (entry?.slots == null || string.IsNullOrEmpty(entry.carId))
            {
                result.Add("customization entry without key");
                continue;
            }
            if (!keys.Add(entry.carId)) result.Add("duplicate customization entry " + entry.carId);
            result.AddForEach(entry.slots, IsBroken, "non-finite customization value on " + entry.carId);
        }
    }

    static void CheckPerformance(CarPerformanceSave performance, SaveValidationResult result)
    {
        var keys = new HashSet<string>();
        foreach (var entry in performance.cars)
        {
            // An entry refused here never enters the set, so it cannot turn a later entry into a
            // duplicate.
            if (entry?.purchasedIds == null || string.IsNullOrEmpty(entry.carId)) result.Add("performance entry without key");
            else if (!keys.Add(entry.carId)) result.Add("duplicate performance entry " + entry.carId);
        }
    }

    static void CheckRecords(LocalRecordSaveData records, SaveValidationResult result)
    {
        result.AddForEach(records.timed, IsBroken, "non-finite timed record");
        result.AddForEach(records.finishTimes, IsBroken, "non-finite finish record");
        result.AddForEach(records.drift, IsBroken, "invalid drift record");
        result.AddForEach(records.chase, IsBroken, "invalid chase record");
    }

    static void CheckStats(PlayerStatsSaveData stats, SaveValidationResult result)
    {
        bool negative = AnyNegative(
            stats.distanceMeters, stats.driveSeconds, stats.nitroSeconds, stats.wallHits, stats.driftMeters,
            stats.driftSeconds, stats.drifts, stats.cleanFinishes, stats.carsEverOwned);
        // These two totals are floats and cannot join the span of longs; they must also be finite.
        // However many totals are bad, one complaint is added.
        if (negative || !IsAmount(stats.topSpeedKmh) || !IsAmount(stats.longestDriftMeters)) result.Add("invalid stats total");
        result.AddForEach(stats.modes, IsBroken, "invalid mode stat row");
        result.AddForEach(stats.tracks, IsBroken, "invalid track stat row");
    }

    /// <summary>
    /// A null row yields a null id, so the first test settles it before the counts are read. The
    /// mode and track overloads depend on the same order.
    /// </summary>
    static bool IsBroken(EventAttemptRecord row) =>
        string.IsNullOrEmpty(row?.eventId) || AnyNegative(row.attempts, row.wins, row.losses, row.aborts, row.consecutiveLosses);

    static bool IsBroken(CustomizationSlotSelection slot) => slot == null || !IsFinite(slot.floatValue);

    static bool IsBroken(TimedRecord row) => row == null || !IsFinite(row.seconds);

    static bool IsBroken(DriftRecord row) => row == null || row.score < 0;

    static bool IsBroken(ChaseRecord row) => row == null || AnyNegative(row.score, row.caught);

    static bool IsBroken(ModeStatRow row) =>
        string.IsNullOrEmpty(row?.modeId) || AnyNegative(row.started, row.finished, row.wins, row.podiums);

    static bool IsBroken(TrackStatRow row) => string.IsNullOrEmpty(row?.trackId) || AnyNegative(row.runs, row.distanceMeters);
}
