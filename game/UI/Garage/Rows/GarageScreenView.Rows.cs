/*
 * Builds the list behind a garage view and decides which entry is the current one. BuildRowItems
 * clears items and fills it for the view; FillCards and the picking handlers then address it by
 * index, so it must be rebuilt before the cards are filled. IsSelected tells whether an item is
 * fitted or chosen, and both the order of exhausts and spoilers and the starting position rest on
 * it. DefaultIndexFor picks the card to start from, out of a remembered index or the selected
 * item.
 */
using Vantor.Story;

namespace Vantor.UI.Garage;

// Every view that offers a choice lists it here, afresh at each refresh; card i shows item i.
public sealed partial class GarageScreenView
{
    /// <summary>
    /// Array order is card order, and a tap on the centred card pushes the entry's target view.
    /// </summary>
    static readonly CategoryEntry[] UpgradeEntries =
    [
        new(LocKey.UiGarageCategoryPerformance, "PERFORMANCE", GarageView.Performance),
        new(LocKey.UiGarageCategorySuspension, "SUSPENSION", GarageView.Suspension),
        new(LocKey.UiGarageCategoryWheels, "WHEELS", GarageView.Wheels),
        new(LocKey.UiGarageCategoryExhaust, "EXHAUST", GarageView.Exhaust),
        new(LocKey.UiGarageCategorySpoiler, "SPOILER", GarageView.Spoiler),
        new(LocKey.UiGarageCategoryMuffler, "MUFFLER", GarageView.Muffler),
    ];

    static readonly CategoryEntry[] CosmeticEntries =
    [
        new(LocKey.UiGarageCategoryPaint, "PAINT", GarageView.Paint),
        new(LocKey.UiGarageCategoryRimFinish, "RIM FINISH", GarageView.RimFinish),
        new(LocKey.UiGarageCategoryTires, "TIRES", GarageView.Tires),
        new(LocKey.UiGarageCategoryUnderglow, "UNDERGLOW", GarageView.Underglow),
        new(LocKey.UiGarageCategoryStickers, "STICKERS", GarageView.Stickers),
        new(LocKey.UiGarageCategorySteeringWheel, "STEERING WHEEL", GarageView.SteeringWheel),
        new(LocKey.UiGarageCategoryGaugeCluster, "GAUGE CLUSTER", GarageView.GaugeCategories),
    ];

    readonly List<object> items = [];
    /// <summary>
    /// Written as cards are centred but read back only for Upgrades and Cosmetics, whose category
    /// entries IsSelected never reports as selected.
    /// </summary>
    readonly Dictionary<GarageView, int> rememberedRowIndex = [];
    object? centeredItem;
    int lastRowIndex = -1, partsAtLeaving;
    bool restoreRememberedIndexOnce;

    public IReadOnlyList<object> Items => items;

    static CarDefinition SelectedCar => SelectionState.SelectedCar;

    void BuildRowItems(GarageView view)
    {
        items.Clear();
        // Several builders return lazy queries. AddRange runs them here, so the list is a
        // snapshot, and later inventory changes show only after the next build.
        items.AddRange(view switch
        {
            GarageView.CarList => BuildCarItems(),
            GarageView.WheelsMenu or GarageView.Wheels => BuildWheelItems(),
            GarageView.ExhaustMenu when exhaustMenuPanel != null =>
                OrderBoltOnItems(ItemKind.Exhaust, ContentRegistry.Exhausts.Where(exhaustMenuPanel.Shows)),
            GarageView.ExhaustMenu or GarageView.Exhaust => OrderBoltOnItems(ItemKind.Exhaust, ContentRegistry.Exhausts),
            GarageView.Spoiler =>
                OrderBoltOnItems(ItemKind.Spoiler, [StockSpoilerEntry.Instance, .. ContentRegistry.SpoilersFor(SelectedCar)]),
            GarageView.Upgrades => UpgradeEntries,
            GarageView.Cosmetics => CosmeticEntries,
            GarageView.Performance when SelectedCar is { } car => BuildPerformanceItems(car),
            GarageView.FrontHangers or GarageView.RearHangers => BuildHangerItems(HangerMountFor(view)),
            GarageView.Stickers => BuildStickerItems(),
            GarageView.SteeringWheel => BuildSteeringWheelItems(),
            GarageView.GaugeLayouts => Enum.GetValues<GaugeClusterLayout>().Select(layout => new GaugeLayoutEntry(layout)),
            GarageView.GaugeThemes => GaugeClusterSettings.CycleOrder.Select(theme => new GaugeThemeEntry(theme)),
            GarageView.BotDriverPick => ContentRegistry.BotDrivers.Select(driver => new BotDriverEntry(driver)),
            GarageView.BotCarPick => ContentRegistry.Cars.Select(car => new BotCarEntry(car)),
            GarageView.StarterCarPick => StoryStarterCars.GetStarterOffers().Select(offer => new StarterOfferEntry(offer)),
            GarageView.SplashCarPick => ContentRegistry.Cars.Select(car => new SplashCarEntry(car)),
            _ => Enumerable.Empty<object>(),
        });
    }

    IEnumerable<object> BuildCarItems()
    {
        ownedSignature = OwnedSignature;
        string? activeId = CarInventory.ActiveCar?.instanceId;
        // True sorts above false, so the active car comes first; the sort is stable and the others
        // keep their inventory order.
        IEnumerable<object> owned = CarInventory.OwnedCars.OrderByDescending(car => IsActive(car, activeId));
        // Sold cars follow the owned ones, but are left out while a starter is being chosen.
        return starterSelectionMode ? owned : owned.Concat(CarSale.SoldCars.Select(sold => new SoldCarEntry(sold)));
    }

    static IEnumerable<object> BuildPerformanceItems(CarDefinition car)
    {
        CarUpgradePlan plan = CarUpgradePlan.For(car);
        // Due maintenance replaces the whole list, so no upgrade is offered until it is done.
        if (TuneUpOffer.NeedsMaintenance(car, plan)) return [new PerfUpgradeEntry(plan.Maintenance!)];
        // Slots with nothing left to install or still locked are dropped; Describe relies on Next
        // being set.
        IEnumerable<object> slots = Enum.GetValues<UpgradeSlot>().Select(slot => new PerfSlotEntry(car, slot))
            .Where(entry => entry.Next != null && !entry.Locked);
        // The conversion card comes last and goes away once the car's path is open.
        return CarPerformanceStore.IsPathOpen(car) ? slots : slots.Append(new PerfConvertEntry(car));
    }

    /// <summary>What is on the car, then what is at hand, what can be bought, and what is still locked.</summary>
    IEnumerable<object> OrderBoltOnItems(ItemKind kind, IEnumerable<object> parts)
    {
        // OrderBy is stable, so parts of equal rank keep the order they came in; without an owned
        // car there is no ranking at all.
        return InventoryOwnedCar == null ? parts : parts.OrderBy(Rank);

        int Rank(object part)
        {
            if (IsSelected(part)) return 0;
            // An item without a bolt-on id also counts as at hand.
            if (BoltOnId(part) is not { } id || BoltOnInventory.IsStock(SelectedCar, kind, id) || BoltOnInventory.CountOf(kind, id) > 0)
                return 1;
            // An unowned spoiler with its level reached ranks 2 and a locked one 3; a locked one
            // that is owned has already ranked 1 above.
            return ContentLocks.IsUnlocked(LockOf(part).Level) ? 2 : 3;
        }
    }

    IEnumerable<object> BuildStickerItems()
    {
        // With an owned car, the stickers with the most available copies come first, and equal
        // counts go by name regardless of case. The catalogue list keeps its own order and ends
        // with the crew stickers.
        IEnumerable<StickerDefinition> stickers = InventoryOwnedCar == null
            ? ContentRegistry.Stickers.Concat(ContentRegistry.CrewStickers)
            : StickerInventory.KnownDefinitions.OrderByDescending(sticker => StickerInventory.AvailableCount(sticker.Id))
                .ThenBy(sticker => sticker.DisplayName, StringComparer.OrdinalIgnoreCase);
        return stickerPanel?.VisibleStickers(stickers) ?? stickers;
    }

    /// <summary>
    /// Tries the return from a store, then the remembered index, then the selected item; noMatch is
    /// the caller's answer when none applies.
    /// </summary>
    int DefaultIndexFor(GarageView view, int noMatch)
    {
        // Back from a store, the part that it was about is in the middle again.
        if (view == GarageView.Performance && restoreRememberedIndexOnce) return lastRowIndex;
        bool remembers = view is GarageView.Upgrades or GarageView.Cosmetics;
        if (remembers && rememberedRowIndex.TryGetValue(view, out int remembered)) return remembered;
        return items.FindIndex(IsSelected) is >= 0 and var index ? index : noMatch;
    }

    /// <summary>Whether an item is the one of its kind that is on the car, or chosen.</summary>
    bool IsSelected(object item) => item switch
    {
        OwnedCarData owned => owned.instanceId == focusedInstanceId,
        BotDriverEntry entry => entry.Driver == selectedBotDriver,
        BotCarEntry entry => entry.Car.Id == BotLoadoutDebug.GetCarId(selectedBotDriver),
        SplashCarEntry entry => entry.Car.Id == SplashDisplayCar.AuthoredCarId,
        StarterOfferEntry entry => IsSelectedStarter(entry.Offer),
        WheelDefinition wheel => wheel == SelectionState.SelectedWheelForCurrentCar,
        PartEntry part => part.Placement == PartPlacement.Fitted,
        StockRimEntry => InventoryOwnedCar is { } car && RimInventory.IsOnStock(car),
        StickerDefinition sticker => sticker.Id == stickerPanel?.BrushStickerId,
        NoSteeringWheelEntry =>
            InventoryOwnedCar is { } car ? SteeringWheelInventory.IsBare(car) : SelectionState.SelectedSteeringWheelForCurrentCar == null,
        SteeringWheelDefinition wheel => wheel == SelectionState.SelectedSteeringWheelForCurrentCar,
        ExhaustDefinition exhaust => exhaust == SelectionState.SelectedExhaustForCurrentCar,
        StockSpoilerEntry => SelectionState.SelectedSpoilerForCurrentCar == null,
        SpoilerDefinition spoiler => spoiler == SelectionState.SelectedSpoilerForCurrentCar,
        HangerDefinition hanger => hanger == SelectionState.GetSelectedHanger(HangerMountFor(Current)).Definition,
        GaugeLayoutEntry entry => entry.Layout == GaugeClusterSettings.Layout,
        GaugeThemeEntry entry => entry.Theme == gaugePage.ShownGaugeTheme,
        _ => false,
    };

    /// <summary>
    /// Two offers match when their car ids do. The leading check returns false for an offer without
    /// a car, whose id could not be read.
    /// </summary>
    bool IsSelectedStarter(StarterCarOffer offer) => offer?.Car != null && offer.Car.Id == selectedStarterOffer?.Car?.Id;
}
