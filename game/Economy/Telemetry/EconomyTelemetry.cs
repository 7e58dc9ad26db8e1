/*
 * Turns economic events into a name with a list of fields and hands them to whoever listens to
 * Emitted. The typed methods fix the names and fields of each report, F and Text build the fields,
 * and all of them end in Emit. Emit puts delivery off until the running save mutation commits. The
 * other parts of the class add reports by the same path.
 */
namespace Vantor.Economy;

/// <summary>Tells analytics what happens in the economy, but never a change that was rolled back. It sends nothing itself.</summary>
public static partial class EconomyTelemetry
{
    const string Unknown = "unknown";

    /// <summary>One named value of a report.</summary>
    public readonly record struct Field(string Name, object? Value);

    public static event Action<string, Field[]>? Emitted;

    /// <summary>
    /// An enum is turned into its name here, so listeners receive text and renaming a member
    /// changes what is reported.
    /// </summary>
    public static Field F(string name, object value) => new(name, value is Enum ? value.ToString() : value);

    public static void Emit(string name, params Field[] fields)
    {
        // The fields were filled in when the caller made the report, so they show the state at
        // that moment, even though listeners hear of it only after the commit. Without a listener
        // nothing is queued.
        if (Emitted != null) SaveCoordinator.AfterCommit(() => Emitted.Raise(name, fields));
    }

    public static void CouponCheckoutOpened(CouponCategory category, int owned, int price) =>
        Emit("coupon_checkout_opened", F("category", category), F("owned", owned), F("base_price", price));

    public static void CouponGranted(CouponCategory category, int quantity, string source) =>
        Emit("coupon_granted", F("category", category), F("quantity", quantity), Text("source", source, Unknown));

    public static void CouponRedeemed(CouponCategory category, int quantity, int basePrice, int finalPrice, string? item)
    {
        // A base price of 1000 and a final price of 750 report 250 as silver_saved.
        Emit("coupon_redeemed", F("category", category), F("quantity", quantity), F("base_price", basePrice),
            F("final_price", finalPrice), F("silver_saved", basePrice - finalPrice), Text("item_kind", item, Unknown));
        // Redeeming exactly MaxCoupons sends this second report after the first; the quantity
        // decides, not the final price.
        if (quantity == EconomyFormulas.MaxCoupons)
            Emit("coupon_free_purchase", F("category", category), F("base_price", basePrice), Text("item_kind", item, Unknown));
    }

    public static void BoosterGranted(int amount, string source) =>
        Emit("booster_granted", F("type", BoosterType.Silver), F("quantity", amount), Text("source", source, Unknown));

    /// <summary>
    /// One call makes one of two reports: time added to a running booster, or a fresh start. Both
    /// give the duration in seconds.
    /// </summary>
    public static void BoosterActivated(bool extended, int seconds, int owned) =>
        Emit(extended ? "booster_duration_added" : "booster_activated",
            F("type", BoosterType.Silver), F("duration_added", seconds), F("owned_after", owned));

    public static void BoosterBonus(int baseSilver, int bonusSilver, int remaining) =>
        Emit("booster_bonus_awarded", F("base_race_silver", baseSilver), F("bonus_silver", bonusSilver), F("remaining_seconds", remaining));

    public static void BoosterExpired() => Emit("booster_expired", F("type", BoosterType.Silver));

    public static void PostRaceAdBonus(int baseSilver, int boosterSilver, int adSilver) =>
        Emit("postrace_ad_bonus", F("base_silver", baseSilver), F("booster_silver", boosterSilver), F("ad_silver", adSilver));

    public static void MarketViewed(int listings, int wishlisted, int wishlistedListed, bool todaysFind) =>
        Emit("market_viewed", F("listings", listings), F("wishlist_size", wishlisted), F("wishlist_listed", wishlistedListed),
            F("todays_find", todaysFind));

    public static void MissionCompleted(string missionId, string tier, int spins, int weekDone) =>
        Emit("mission_completed", Text("mission_id", missionId, "none"), F("tier", tier), F("spins", spins),
            F("week_missions_done", weekDone));

    /// <summary>
    /// Null and empty text both become the fallback, so the field always holds some text.
    /// </summary>
    static Field Text(string name, string? value, string fallback) => new(name, string.IsNullOrEmpty(value) ? fallback : value);
}
