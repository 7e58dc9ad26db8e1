using Vantor.Audio;
using Vantor.Data;
using Vantor.Economy;
using Vantor.Engine.UI;
using Vantor.Localization;
using Vantor.Save;
using Vantor.UI.Popups;

namespace Vantor.UI.Garage;

public sealed partial class GarageScreenView
{
    enum GaugeCheckout { None, BackToStock, FitFromCrate, Buy, SkipLevel }

    static GarageBill GaugeBill(GaugeCheckout kind, GaugeClusterTheme theme) => kind switch
    {
        GaugeCheckout.SkipLevel => GarageBill.Skip(GaugeFaceInventory.Price(theme)),
        GaugeCheckout.FitFromCrate => GarageBill.Word(Text(LocKey.UiGarageGaugeFit, "FIT")),
        GaugeCheckout.BackToStock => GarageBill.Word(Text(LocKey.UiGarageGaugeFree, "FREE")),
        _ => GarageBill.Silver(GaugeFaceInventory.Price(theme), CurrencyFlow.GaugeFace, CouponCategory.GaugeFace),
    };

    GaugeCheckout GaugeCheckoutFor(GaugeClusterTheme theme)
    {
        if (InventoryOwnedCar == null || browsedGaugeTheme == null) return GaugeCheckout.None;
        if (theme == GaugeClusterTheme.Stock) return GaugeCheckout.BackToStock;
        if (GaugeFaceInventory.FirstLoose(theme) != null) return GaugeCheckout.FitFromCrate;
        return ContentLocks.IsUnlocked(ContentLocks.RequiredLevelForGaugeTheme(theme)) ? GaugeCheckout.Buy : GaugeCheckout.SkipLevel;
    }

    void PayGaugeFace()
    {
        var (car, theme) = (InventoryOwnedCar, ShownGaugeTheme);
        if (GaugeCheckoutFor(theme) != GaugeCheckout.Buy)
        {
            CompleteGaugeFace(0, 0);
            return;
        }
        PurchasePopup.Show(new PurchaseOffer(
            "Gauge Face", GaugeClusterSettings.ThemeName(theme), GaugeFaceInventory.Price(theme), () => CompleteGaugeFace(0, 0),
            PurchaseCurrency.Silver, icon: gaugeCardArt, couponEligibility: CouponEligibility.For(CouponCategory.GaugeFace),
            currentPrice: () => GaugeFaceInventory.Price(theme),
            revalidate: () => IsEditing(car) && ShownGaugeTheme == theme && GaugeCheckoutFor(theme) == GaugeCheckout.Buy,
            coverFlow: CurrencyFlow.GaugeFace, confirmedWithCover: CompleteGaugeFace)
        {
            IconTint = GaugeClusterSettings.ThemeColor(theme),
        });
    }

    void CompleteGaugeFace(int coupons, int approvedGold)
    {
        var (car, theme) = (InventoryOwnedCar, ShownGaugeTheme);
        GaugeCheckout checkout = GaugeCheckoutFor(theme);
        if (checkout == GaugeCheckout.None) return;
        bool done = SaveCoordinator.Transact(SaveReason.PartPurchase, () => checkout == GaugeCheckout.BackToStock
            ? GaugeFaceInventory.RemoveFrom(car)
            : ObtainFace() is { } face && GaugeFaceInventory.Fit(face, car));
        if (done) EndGaugeTryOn();
        UIAudio.Play(!done ? UICue.Denied : checkout is GaugeCheckout.Buy or GaugeCheckout.SkipLevel ? UICue.Purchase : UICue.Equip);
        RefreshGaugePanel();

        OwnedItemData ObtainFace() => checkout switch
        {
            GaugeCheckout.FitFromCrate => GaugeFaceInventory.FirstLoose(theme),
            GaugeCheckout.Buy => GaugeFaceInventory.Buy(theme, coupons, approvedGold),
            _ => ClubEconomy.TrySpendGold(ContentLocks.SkipGold(GaugeFaceInventory.Price(theme)), CurrencyFlow.LevelSkip, "gauge " + theme)
                ? GaugeFaceInventory.Grant(theme, ItemAcquisitionSource.Store)
                : null,
        };
    }
}
