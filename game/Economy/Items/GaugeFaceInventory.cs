/*
 * Treats gauge faces as items whose definitionId is the theme's enum name. Hook has to run before
 * the cluster can ask here for the active car's theme; after a move, ItemMoves notifies the
 * cluster and saves. Stock stands for having no item: it is free, is never granted, and is the
 * answer when no valid face is fitted.
 */
namespace Vantor.Economy;

/// <summary>The player's gauge faces, one to a car. They are no part of its look: the cluster asks here.</summary>
public static class GaugeFaceInventory
{
    const ItemKind Kind = ItemKind.GaugeFace;
    const int FacePrice = 1000;    // Silver

    static readonly ItemMoves Moves = new(Kind, _ => GaugeClusterSettings.NotifyChanged());

    public static void Hook() => GaugeClusterSettings.ActiveThemeResolver = static () => ThemeOf(CarInventory.ActiveCar);

    public static int Price(GaugeClusterTheme theme) => theme == GaugeClusterTheme.Stock ? 0 : FacePrice;

    public static OwnedItemData? FittedItem(OwnedCarData? car) => ItemInventory.FittedTo(car?.instanceId, Kind);

    public static GaugeClusterTheme ThemeOf(OwnedCarData? car) =>
        TryParse(FittedItem(car)?.definitionId, out var theme) ? theme : GaugeClusterTheme.Stock;

    /// <summary>
    /// Enum.TryParse also takes numbers and padded names, so the name is compared back: "2" may
    /// parse but is refused. The theme counts only when this returns true.
    /// </summary>
    public static bool TryParse(string? id, out GaugeClusterTheme theme) => Enum.TryParse(id, out theme) && Enum.GetName(theme) == id;

    public static string? DisplayName(OwnedItemData item) =>
        TryParse(item?.definitionId, out var theme) ? GaugeClusterSettings.ThemeName(theme) : item?.definitionId;

    public static int CountOf(GaugeClusterTheme theme) => ItemInventory.CountOf(Kind, Enum.GetName(theme));

    /// <summary>
    /// A null name would make FirstFree return any loose face.
    /// </summary>
    public static OwnedItemData? FirstLoose(GaugeClusterTheme theme) => ItemInventory.FirstFree(Kind, Enum.GetName(theme) ?? "");

    public static bool Fit(OwnedItemData item, OwnedCarData? car) => Moves.Fit(item, car);

    /// <summary>
    /// Moves.Remove saves even when nothing is fitted, hence the check before it.
    /// </summary>
    public static bool RemoveFrom(OwnedCarData? car) => car != null && FittedItem(car) != null && Moves.Remove(car);

    public static OwnedItemData? Grant(GaugeClusterTheme theme, ItemAcquisitionSource source, int paidPrice = 0) =>
        theme == GaugeClusterTheme.Stock ? null : ItemInventory.Grant(Kind, Enum.GetName(theme), source, paidPrice);

    public static OwnedItemData? Buy(GaugeClusterTheme theme, int coupons = 0, int approvedGold = 0)
    {
        // Custom has a level on its ladder, yet cannot be bought.
        if (theme is GaugeClusterTheme.Custom or GaugeClusterTheme.Stock || !Enum.IsDefined(theme)) return null;
        if (!ContentLocks.IsUnlocked(ContentLocks.RequiredLevelForGaugeTheme(theme))) return null;
        return new ItemSale(CouponCategory.GaugeFace, CurrencyFlow.GaugeFace, theme.ToString(), FacePrice)
            .Close(coupons, approvedGold, () => Grant(theme, ItemAcquisitionSource.Store, FacePrice));
    }
}
