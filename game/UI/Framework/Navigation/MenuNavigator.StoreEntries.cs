using Vantor.UI.Stores;

namespace Vantor.UI.Framework;

/// <summary>The named ways to the shops.</summary>
public sealed partial class MenuNavigator
{
    public void OpenRimCatalog() => Open(RimCatalog);

    public void OpenCarShop(ShopTab startTab = ShopTab.Home) => OpenCarShop(startTab, NavSource.User);

    public void OpenStarterMarketplace() => OpenCarShop(ShopTab.Marketplace, NavSource.System);

    public void OpenCarVisit(CarVisitContext context)
    {
        if (context == null) return;
        if (IsBusy) Queue(PendingKind.CarVisit, CarVisit, () => OpenCarVisit(context));
        else Open(CarVisit, () => CarVisitScreenView.Pending = context);
    }

    /// <param name="afterShown">Runs in the store, before a wipe shows it.</param>
    /// <returns>False when the player may not go there now.</returns>
    public bool OpenClubStore(StoreSection section = StoreSection.Top, Action? afterShown = null)
    {
        if (CurrentView is not ClubStoreScreenView store)
            return Request(
                ClubStore, SlideDirection.Right, NavHistory.Push, NavSource.User, () => ClubStoreScreenView.RequestedSection = section,
                afterShown: afterShown);
        store.ScrollTo(section);
        afterShown?.Invoke();
        return true;
    }

    public void OpenRetailStore(StoreIntent intent = StoreIntent.Rims, OwnedCarData? car = null)
    {
        if (ComingSoonNotice.HoldsStore(intent)) ComingSoonNotice.Show();
        else if (IsBusy) Queue(PendingKind.RetailStore, RetailStore, () => OpenRetailStore(intent, car));
        else Open(RetailStore, () =>
            (RetailStoreScreenView.RequestedIntent, RetailStoreScreenView.RequestedCarInstanceId) = (intent, car?.instanceId ?? ""));
    }

    void OpenCarShop(ShopTab tab, NavSource source) =>
        Request(CarShop, SlideDirection.Right, NavHistory.Push, source, () => CarShopScreenView.BeginAt(tab));
}
