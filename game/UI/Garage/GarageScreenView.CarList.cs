/*
 * Keeps track of which owned car the garage works on and shows the car list with its shop and
 * storage buttons. Focus is the central step: it stores the instance id, sets the loadout scope
 * and selects the car's definition together. The card in the middle can be made the active car,
 * after which the marks on the cards are refreshed. Inventory changes either rebuild the list or
 * just refresh those marks, and TickCarList updates times and counts once a minute.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.Storage;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// The focused car stands in the bay and is the one worked on; the active car is the one that races.
public sealed partial class GarageScreenView
{
    [Authored(Optional = true)] Button shopButton, storageButton;
    [Authored] float shopWidth = 740f, shopWidthBesideStorage = 454f;
    [Authored(Optional = true)] Text shopCountLabel, shopGateLabel, storageNewLabel;
    [Authored(Optional = true)] Node shopLock, storageNewBadge;

    string? focusedInstanceId, ownedSignature = "";
    int shownShopCount = -1;
    long shownMinute;

    /// <summary>
    /// Looked up by id at each read, so it becomes null once the car has left the inventory.
    /// </summary>
    public OwnedCarData? FocusedOwned => CarInventory.GetByInstanceId(focusedInstanceId);
    public OwnedCarData? FocusedCar => FocusedOwned;

    /// <summary>The owned car that is worked on; none while a look is authored.</summary>
    public OwnedCarData? InventoryOwnedCar => AuthoringLook ? null : FocusedOwned;

    /// <summary>
    /// Changes when a car is added, removed or moved: ids a and b give "a|b|". OnInventoryChanged
    /// uses it to choose between a rebuild and a refresh.
    /// </summary>
    static string OwnedSignature => string.Concat(CarInventory.OwnedCars.Select(car => car.instanceId + "|"));

    static bool IsActive(OwnedCarData? owned, string? activeInstanceId) =>
        owned != null && !string.IsNullOrEmpty(activeInstanceId) && owned.instanceId == activeInstanceId;

    /// <summary>
    /// While a look is authored the id compared with is null, so no car counts as being edited.
    /// </summary>
    public bool IsEditing(OwnedCarData? car) => IsActive(car, InventoryOwnedCar?.instanceId);

    /// <summary>
    /// Null keeps the earlier focus, which ReturnToCarList relies on. A car without a known
    /// definition still gets the scope, but SelectedCar stays as it was.
    /// </summary>
    void Focus(OwnedCarData? owned)
    {
        if (owned == null) return;
        focusedInstanceId = owned.instanceId;
        CarLoadoutKey.SetScope(owned);
        if (CarInventory.DefinitionOf(owned) is { } definition) SelectionState.SelectedCar = definition;
    }

    void EnsureFocusedOwnedCar()
    {
        // Cleared by hand, because Focus ignores null and would leave the old id and scope in
        // place when no car is owned.
        focusedInstanceId = null;
        CarLoadoutKey.ClearScope();
        Focus(CarInventory.ActiveCar ?? CarInventory.OwnedCars.FirstOrDefault());
    }

    void FocusCar(OwnedCarData owned, int slideDirection)
    {
        CarDefinition? definition = CarInventory.DefinitionOf(owned);
        // Must be worked out before Focus, which overwrites both values it compares. It spares a
        // respawn when the same car is focused again.
        bool changes = definition != null && (owned.instanceId != focusedInstanceId || definition != SelectionState.SelectedCar);
        Focus(owned);
        if (changes) Stage.SpawnPreviewCar(slideDirection);
    }

    void SelectCenteredCar()
    {
        // If the inventory refuses the change, there is no sound, no effect and no refresh.
        if (centeredItem is not OwnedCarData owned || !CarInventory.SetActive(owned.instanceId)) return;
        UIAudio.Play(UICue.Equip);
        ShowWorkDone(onEngine: true);
        CarLoadoutKey.SetScope(owned);
        RefreshCarSelection(garageRow?.Cards);
    }

    void RefreshCarSelection(IReadOnlyList<SelectionCard>? cards)
    {
        string? activeId = CarInventory.ActiveCar?.instanceId;
        // Items and cards are paired by position, and the pairing stops at the shorter list, so
        // missing cards are harmless.
        foreach (var (item, card) in items.Zip(cards ?? []))
            (card as GarageCarSelectionCard)?.SetActiveCar(IsActive(item as OwnedCarData, activeId));
        // Only an owned car in the middle that is not yet active gets the select button, and only
        // in the list outside starter selection.
        bool offers = !starterSelectionMode && Current == GarageView.CarList
            && centeredItem is OwnedCarData centred && !IsActive(centred, activeId);
        OfferSelect(cards, offers ? centeredItem : null);
    }

    void OfferSelect(IReadOnlyList<SelectionCard>? cards, object? offered)
    {
        foreach (var (item, card) in items.Zip(cards ?? []))
        {
            if (card is not GarageCarSelectionCard carCard) continue;
            carCard.SelectRequested = SelectCenteredCar;
            carCard.SetSelectOffered(item == offered);
        }
    }

    void OnInventoryChanged()
    {
        if (Current != GarageView.CarList) return;
        // The same cars in the same order, as after a change of the active car, need new marks but
        // no new cards.
        if (OwnedSignature != ownedSignature) RefreshView(immediateCamera: false);
        else RefreshCarSelection(garageRow?.Cards);
    }

    void ReturnToCarList(OwnedCarData? focus = null)
    {
        ShowMenuPanel(null, immediate: true);
        ResetViews(GarageView.CarList);
        EnsureFocusedOwnedCar();
        // First the active car is focused, then the requested one if it is still owned; an unknown
        // id gives null and keeps the active car.
        Focus(CarInventory.GetByInstanceId(focus?.instanceId));
        if (FocusedOwned == null) Stage.DestroyPreviewCar();
        else Stage.SpawnPreviewCar(0);
        RefreshView(immediateCamera: true);
    }

    void ShowCarListChrome(bool carList)
    {
        bool shown = carList && CarInventory.Count > 0, shopOpen = FeatureAccess.Resolve(FeatureId.CarShop).CanOpen;
        bool storageShown = shown && StorageScreenView.Enabled;
        SetShown(shopButton, shown);
        SetShown(storageButton, storageShown);
        // The shop button takes the full width only when storage is disabled as a feature; whether
        // the storage button is visible just now does not matter.
        if (shopButton?.Node.Rect() is { } shop) shop.Size = shop.Size.WithX(StorageScreenView.Enabled ? shopWidthBesideStorage : shopWidth);
        DockBack(shown);
        if (shown) RefreshShopCount();
        if (storageShown) RefreshStorageBadge();
        SetInteractable(shopButton, shopOpen);
        shopLock?.Active = !shopOpen;
        SetShown(shopCountLabel, shopOpen);
        SetShown(shopGateLabel, !shopOpen);
        SetText(shopGateLabel, GateText(FeatureId.CarShop));
    }

    /// <summary>While the list stays open the hours to buy a car back run on, and at midnight the shop has others.</summary>
    void TickCarList()
    {
        // Whole minutes: 119 seconds give 1 and 120 give 2, so frequent calls do the work below
        // once per minute.
        long minute = StoryClock.NowUnixSeconds / 60;
        if (Current != GarageView.CarList || minute == shownMinute) return;
        shownMinute = minute;
        // An expired buy-back changes which entries belong in the list, so new texts on the cards
        // would not do.
        if (items.OfType<SoldCarEntry>().Any(entry => CarSale.TimeLeft(entry.Sold) == TimeSpan.Zero)) RefreshView(immediateCamera: false);
        RefreshShopCount();
        foreach (var (item, card) in items.Zip(garageRow?.Cards ?? []))
        {
            if (item is SoldCarEntry sold) card.SetDetails(DescribeSold(sold).Header, DescribeSold(sold).Title);
        }
    }

    void RefreshShopCount()
    {
        int count = StoryMarket.UsedListings.Count + StoryMarket.DealerCars.Count;
        // The stored count starts at -1, so the label is written the first time even for 0 cars.
        if (count == shownShopCount) return;
        shownShopCount = count;
        SetText(shopCountLabel, LocalizationService.Format(
            LocKey.UiGarageShopCount, "NEW & USED · {count} FOR SALE", new { count = LocaleFormatting.Integer(count) }));
    }

    void RefreshStorageBadge()
    {
        int count = ItemInventory.All.Count(item => !item.storageSeen);
        storageNewBadge?.Active = count > 0;
        SetText(storageNewLabel,
            LocalizationService.Format(LocKey.UiGarageStorageNew, "{count} NEW", new { count = LocaleFormatting.Integer(count) }));
    }
}
