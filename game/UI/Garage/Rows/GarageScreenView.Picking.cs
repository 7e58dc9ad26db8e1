/*
 * Answers the two gestures on a garage row or grid. BindPickers routes both events here:
 * OnRowSelected records the centred item and applies it through ApplyCentered, while
 * OnRowConfirmed opens a page, buys or fits. Both look the item up by card index in items and do
 * nothing while Leaving is set. Without an owned car, parts are worn straight from the catalogue
 * by WearFromCatalogue. LockOf supplies the level that TryRefuseLocked checks before a centred
 * item takes effect.
 */
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// Centring a card shows its item at once; a tap on the card that is centred already acts on it.
public sealed partial class GarageScreenView
{
    IEnumerable<VerticalCardGrid> Grids => new[] { garageGrid, rimGrid, partGrid }.Where(grid => grid != null);

    /// <summary>
    /// Call this once per set of pickers, since a second call would subscribe the handlers again
    /// and run them twice.
    /// </summary>
    void BindPickers()
    {
        garageRow?.SelectionChanged += OnRowSelected;
        garageRow?.Confirmed += OnRowConfirmed;
        foreach (VerticalCardGrid grid in Grids)
        {
            grid.SelectionChanged += OnRowSelected;
            grid.Confirmed += OnRowConfirmed;
        }
    }

    void OnRowSelected(int index)
    {
        if (items.ElementAtOrDefault(index) is not { } item || Leaving) return;
        // Compares with the last index: from 2, index 1 gives -1 and index 3 gives 1. The same
        // index also gives 1, and with no earlier index the result is 0.
        int slideDirection = lastRowIndex < 0 ? 0 : index < lastRowIndex ? -1 : 1;
        (centeredItem, lastRowIndex, rememberedRowIndex[Current]) = (item, index, index);
        ApplyCentered(item, slideDirection);
        UpdatePerformanceUpgradePreview(item);
        RefreshCarSelection(garageRow?.Cards);
        RefreshPerformanceTile();
    }

    void ApplyCentered(object item, int slideDirection)
    {
        // True ends the handling here, so a locked item only brings up its notice.
        if (TryRefuseLocked(item) || TryOpenOwnedRim(item)) return;
        switch (item)
        {
            case OwnedCarData owned: FocusCar(owned, slideDirection); break;
            case BotDriverEntry entry: FocusBotDriver(entry.Driver, slideDirection); break;
            case BotCarEntry entry: FocusBotCar(entry.Car, slideDirection); break;
            case StarterOfferEntry entry: FocusStarterOffer(entry.Offer, slideDirection); break;
            case SplashCarEntry entry: FocusSplashCar(entry.Car, slideDirection); break;
            case StoreLinkEntry link: OpenStore(link.Intent); break;
            // In a row, passing over a part is not a deliberate choice; in a grid, selecting it
            // is.
            case PartEntry part: FitPart(part, deliberate: UsesGridPicker(Current)); break;
            case StickerDefinition sticker: stickerPanel?.ConfirmBrush(sticker); break;
            case GaugeThemeEntry entry: gaugePage.BrowseGaugeTheme(entry.Theme); break;
            case GaugeLayoutEntry entry:
                GaugeClusterSettings.Layout = entry.Layout;
                RefreshPartCards();
                break;
            // Catches whatever is left when there is no owned car, so the cases below may count on
            // one. The item kinds that work either way must stay above it.
            case not null when InventoryOwnedCar == null: WearFromCatalogue(item); break;
            case StockRimEntry or NoSteeringWheelEntry: RemoveFittedPart(); break;
            case StockSpoilerEntry: RemoveSpoiler(); break;
            // With its panel present, the exhaust menu tries the part on and opens its detail
            // page; otherwise an exhaust goes on to SelectBoltOn.
            case ExhaustDefinition exhaust when Current == GarageView.ExhaustMenu && exhaustMenuPanel != null:
                TryOnBoltOn(BoltOn.Of(exhaust));
                OpenExhaustDetail(exhaust);
                break;
            case ExhaustDefinition or SpoilerDefinition: SelectBoltOn(BoltOn.Of(item)!); break;
        }
    }

    // An authored look owns nothing and pays nothing.
    void WearFromCatalogue(object item)
    {
        switch (item)
        {
            case WheelDefinition wheel: SelectionState.SelectedWheelForCurrentCar = wheel; break;
            case ExhaustDefinition exhaust: SelectionState.SelectedExhaustForCurrentCar = exhaust; break;
            // The as cast turns the stock entry into null, which IsSelected reads as the stock
            // spoiler.
            case SpoilerDefinition or StockSpoilerEntry: SelectionState.SelectedSpoilerForCurrentCar = item as SpoilerDefinition; break;
            case HangerDefinition hanger: SelectionState.SetSelectedHanger(HangerMountFor(Current), hanger); break;
            // Returns at once, so steering wheels skip the change notice and the detail pages
            // below.
            case SteeringWheelDefinition or NoSteeringWheelEntry:
                SelectionState.SelectedSteeringWheelForCurrentCar = item as SteeringWheelDefinition;
                return;
            default: return;
        }
        NotifyCustomizationChanged();
        if (item is WheelDefinition) OpenRimDetail(item);
        else if (item is ExhaustDefinition opened) OpenExhaustDetail(opened);
        else if (item is HangerDefinition) ShowHangerPlacement(HangerMountFor(Current));
    }

    void OnRowConfirmed(int index)
    {
        if (items.ElementAtOrDefault(index) is not { } item || Leaving || TryOpenOwnedRim(item)) return;
        switch (item)
        {
            case OwnedCarData owned:
                FocusCar(owned, 0);
                Push(GarageView.SideMenu);
                break;
            case StarterOfferEntry entry when starterSelectionMode:
                ConfirmWithCardTransition(garageRow, () => ConfirmStarterSelection(entry.Offer));
                break;
            case BotCarEntry or SplashCarEntry or StarterOfferEntry: Push(GarageView.SideMenu); break;
            case BotDriverEntry: Push(GarageView.BotCarPick); break;
            case StoreLinkEntry link: OpenStore(link.Intent); break;
            case CategoryEntry entry: Push(entry.Target); break;
            // Must stand before the purchase case, which would otherwise take a path-choosing slot
            // as an upgrade to buy.
            case PerfConvertEntry or PerfSlotEntry { ChoosesPath: true }: Push(GarageView.InductionPaths); break;
            case PerfUpgradeEntry or PerfSlotEntry: PurchaseUpgrade(PartOf(item)); break;
            case PartEntry part: FitPart(part, deliberate: true); break;
            case StickerDefinition sticker: stickerPanel?.ConfirmBrush(sticker); break;
            case ExhaustDefinition or SpoilerDefinition when InventoryOwnedCar != null: ConfirmBoltOn(item); break;
            case SoldCarEntry entry: OfferBuyback(entry.Sold); break;
        }
    }

    // The card stays chosen after its try-on was cancelled, so a tap on it must then show the part again.
    void ConfirmBoltOn(object definition)
    {
        // A part still being previewed is offered. One whose preview has ended is applied again,
        // except outside the exhaust menu when it is already selected.
        if (previewedBoltOn?.Definition == definition) OfferBoltOn(previewedBoltOn);
        else if (Current == GarageView.ExhaustMenu || !IsSelected(definition)) ApplyCentered(definition, 0);
    }

    /// <summary>
    /// Kinds not listed count as unlocked and have no subject; Describe and the bolt-on ranking
    /// read the level from here too.
    /// </summary>
    static (int Level, string? Subject) LockOf(object item) => item switch
    {
        StickerDefinition sticker => (ContentLocks.RequiredLevel(sticker), $"The {sticker.DisplayName} sticker"),
        ExhaustDefinition exhaust => (ContentLocks.RequiredLevel(exhaust), $"The {exhaust.DisplayName} exhaust"),
        HangerDefinition hanger => (ContentLocks.RequiredLevel(hanger), $"The {hanger.DisplayName} hanger"),
        SpoilerDefinition spoiler => (ContentLocks.RequiredLevel(spoiler), $"The {spoiler.DisplayName} spoiler"),
        SteeringWheelDefinition wheel => (ContentLocks.RequiredLevel(wheel), $"The {wheel.DisplayName} steering wheel"),
        _ => (ContentLocks.Unlocked, null),
    };

    // A locked exhaust or spoiler may be tried on: paying for it offers to skip the lock.
    bool TryRefuseLocked(object item)
    {
        var (level, subject) = LockOf(item);
        // With an owned car a locked spoiler passes here, while a locked hanger brings up the
        // notice; without one, both are refused.
        if (ContentLocks.IsUnlocked(level) || (InventoryOwnedCar != null && BoltOnId(item) != null)) return false;
        LockedContentNotice.Show(level, subject);
        return true;
    }
}
