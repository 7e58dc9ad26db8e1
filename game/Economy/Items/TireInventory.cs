/*
 * Stores tyres as settings on a rim set: a compound id plus front and rear width and aspect. What
 * is missing falls back to the compound's own values, so a set on stock tyres needs no settings.
 * Fit charges for a compound that the holding car does not own yet and records it on the car,
 * while SetFitment changes only the sizes. Both take a live set and commit through
 * RimInventory.Moves with the id of the car it is on. SettingsOn puts the pieces together, and
 * RimInventory.SyncCar writes them to the car's look.
 */
using System.Globalization;

namespace Vantor.Economy;

/// <summary>The tyres on a set of rims. A compound that a car has worn once is that car's for good.</summary>
public static class TireInventory
{
    public const string CompoundSetting = "tire_compound";
    public const string WidthSetting = "tire_width";
    public const string AspectSetting = "tire_aspect";
    public const string RearWidthSetting = "tire_width_rear";
    public const string RearAspectSetting = "tire_aspect_rear";

    /// <summary>
    /// The order is a contract: WriteFitment pairs these keys with its values by position.
    /// </summary>
    static readonly string[] FitmentSettings = [WidthSetting, AspectSetting, RearWidthSetting, RearAspectSetting];

    public static bool IsRim([NotNullWhen(true)] OwnedItemData? item) => item?.kind == ItemKind.Rim;

    public static TireCompound CompoundOn(OwnedItemData? rim) =>
        IsRim(rim) ? TireCompoundCatalog.GetById(rim.GetSetting(CompoundSetting)) : TireCompoundCatalog.Default;

    public static bool IsStock(TireCompound compound) => IsStock(compound.Id);

    public static bool HasCustomTires(OwnedItemData? rim) => !IsStock(CompoundOn(rim));

    public static int PriceOf(TireCompound compound) => IsStock(compound) ? 0 : compound.SilverPrice;

    public static bool Owns(OwnedCarData? car, TireCompound compound) => Owns(car, compound.Id);

    /// <summary>
    /// Costs 0 when the car owns the compound already. Without a car only the stock compound is
    /// free.
    /// </summary>
    public static int PriceFor(OwnedCarData? car, TireCompound compound) => Owns(car, compound) ? 0 : PriceOf(compound);

    /// <summary>Leaves the commit to the caller.</summary>
    public static void Grant(OwnedCarData? car, string compoundId)
    {
        // Owns is true for the stock compound, so that one is never added to a car's list.
        if (car != null && !string.IsNullOrEmpty(compoundId) && !Owns(car, compoundId)) (car.tireCompounds ??= []).Add(compoundId);
    }

    /// <summary>True when the set wears the compound afterwards.</summary>
    public static bool Fit(OwnedItemData rim, string compoundId, int coupons = 0, int approvedGold = 0)
    {
        if (ItemInventory.Live(rim, ItemKind.Rim) is not { } set || !TireCompoundCatalog.TryGetById(compoundId, out var compound))
            return false;
        var worn = CompoundOn(set);
        // Already worn counts as success, with no charge, and the widths and aspects stay as they
        // are.
        if (worn.Id == compound.Id) return true;

        return SaveCoordinator.Transact(SaveReason.PaidCustomization, () =>
        {
            var car = RimInventory.HolderOf(set);
            int price = PriceFor(car, compound);
            if (price > 0 && !CouponPurchase.TryPay(CouponCategory.Tire, coupons, price, CurrencyFlow.Tyres, compound.Id, approvedGold))
                return false;
            // The compound coming off is recorded too, so the car can return to it for 0. Both
            // calls do nothing when there is no car.
            Grant(car, worn.Id);
            Grant(car, compound.Id);
            WriteCompound(set, compound);
            // Sizes chosen for the old compound are dropped, so that SettingsOn starts from the
            // new one's values.
            ClearFitment(set);
            RimInventory.Moves.Commit(set.fittedCarInstanceId);
            return true;
        });
    }

    public static TireSettings SettingsOn(OwnedItemData? rim)
    {
        if (!IsRim(rim)) return TireSettings.Default;
        var tires = TireSettings.For(CompoundOn(rim));
        tires.FrontWidthScale = ReadFloat(rim, WidthSetting, tires.FrontWidthScale);
        tires.FrontAspectRatioPercent = ReadFloat(rim, AspectSetting, tires.FrontAspectRatioPercent);
        // The rear falls back to the front value just read, not to the compound's: with a stored
        // front width of 1.05 and no rear width, the rear is 1.05 too. The front must therefore be
        // read first.
        tires.RearWidthScale = ReadFloat(rim, RearWidthSetting, tires.FrontWidthScale);
        tires.RearAspectRatioPercent = ReadFloat(rim, RearAspectSetting, tires.FrontAspectRatioPercent);
        return tires.Resolved();
    }

    /// <summary>True when a width or an aspect changed.</summary>
    public static bool SetFitment(OwnedItemData? rim, TireSettings fitment)
    {
        if (ItemInventory.Live(rim, ItemKind.Rim) is not { } set || !WriteFitment(set, fitment)) return false;
        RimInventory.Moves.Commit(set.fittedCarInstanceId);
        return true;
    }

    public static bool WriteFitment(OwnedItemData rim, TireSettings fitment)
    {
        var tires = fitment.Resolved();
        float[] values = [tires.FrontWidthScale, tires.FrontAspectRatioPercent, tires.RearWidthScale, tires.RearAspectRatioPercent];
        string[] texts = Array.ConvertAll(values, Number);
        // Compares the stored texts, so differences lost in rounding are no change: 1.0501 and
        // 1.0504 both become "1.05". A set without stored sizes differs from the texts and is
        // written.
        if (FitmentSettings.Select(rim.GetSetting).SequenceEqual(texts)) return false;
        foreach (var (key, text) in FitmentSettings.Zip(texts)) rim.SetSetting(key, text);
        return true;
    }

    public static void ClearFitment(OwnedItemData rim)
    {
        // A null value makes SetSetting remove the key.
        foreach (string key in FitmentSettings) rim.SetSetting(key, null);
    }

    /// <summary>Gives a set without tyres of its own those that its car wore.</summary>
    public static void AdoptInternal(OwnedItemData rim, TireSettings? saved)
    {
        // The width is checked as well as the compound, because a set on stock tyres stores no
        // compound and may still have sizes of its own.
        if (!IsRim(rim) || saved is not { } tires || (rim.GetSetting(CompoundSetting) ?? rim.GetSetting(WidthSetting)) != null) return;
        WriteCompound(rim, tires.Resolved().Compound);
        WriteFitment(rim, tires);
    }

    static bool IsStock(string compoundId) => Ids.SameIgnoringCase(compoundId, TireCompoundCatalog.Default.Id);

    static bool Owns(OwnedCarData? car, string compoundId) =>
        IsStock(compoundId) || car?.tireCompounds?.FirstWhere(compoundId, Ids.SameIgnoringCase) != null;

    /// <summary>
    /// Stock is stored as no setting at all, in line with the check in AdoptInternal.
    /// </summary>
    static void WriteCompound(OwnedItemData rim, TireCompound compound) =>
        rim.SetSetting(CompoundSetting, IsStock(compound) ? null : compound.Id);

    /// <summary>
    /// Missing or unreadable text gives the fallback, and so does a value that parses but is not
    /// finite, such as NaN.
    /// </summary>
    static float ReadFloat(OwnedItemData rim, string key, float fallback) =>
        float.TryParse(rim.GetSetting(key), NumberStyles.Float, CultureInfo.InvariantCulture, out float value) && float.IsFinite(value)
            ? value
            : fallback;

    /// <summary>
    /// At most three decimals, with a point in every locale, which is the form that ReadFloat
    /// parses.
    /// </summary>
    static string Number(float value) => value.ToString("0.###", CultureInfo.InvariantCulture);
}
