using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.Popups;

namespace Vantor.UI.Garage;

// A rim that the player picks is only pending: it shows on the car, and the save changes when it is fitted.
public sealed partial class GarageScreenView
{
    object? pendingRimSelection;
    string? pendingRimCarInstanceId, openedRimKey;

    /// <summary>A used car may have come on the steelies. Once they are off, its factory wheels take their place.</summary>
    WheelDefinition? StockWheelOfSelectedCar => RimInventory.IsOnStock(InventoryOwnedCar)
        ? SelectionState.SelectedWheelForCurrentCar
        : SelectedCar?.StockWheel ?? ContentRegistry.DefaultWheel;

    public void FitOpenedRim()
    {
        if (openedRimKey != null && !CommitPendingRimSelection(AfterRimFit)) AfterRimFit();
    }

    /// <summary>Says why the wheels that the car came on take no other finish or tyres.</summary>
    public void ShowStockRimNotice()
    {
        bool steelies = StockWheelOfSelectedCar is not { } wheel || ContentRegistry.IsDefaultWheel(wheel);
        PopupService.Instance.ShowMessage(
            steelies ? Text(LocKey.UiGaragePopupSteelieTitle, "RUSTY STEELIE") : Text(LocKey.UiGarageRimFactory, "FACTORY WHEELS"),
            steelies
                ? Text(LocKey.UiGaragePopupSteelieBody,
                    "The stock steelies can't be customised. Fit a set of rims to change the finish or tyres.")
                : Text("ui.garage.popup.factory_body",
                    "The factory wheels can't be customised. Fit a set of rims to change the finish or tyres."));
    }

    static string? RimKey(object item) => item switch
    {
        PartEntry part => part.Item.instanceId,
        StockRimEntry => "stock",
        WheelDefinition wheel => wheel.Name,
        _ => null,
    };

    bool IsOwnedRimPicker() => IsRimGridView(Current) && InventoryOwnedCar != null;

    IEnumerable<object> BuildWheelItems()
    {
        if (InventoryOwnedCar is not { } car) return WithStoreLink(StoreLinkEntry.Rims, ContentRegistry.Wheels);
        var parts = OwnedPartsOf(ItemKind.Rim);
        List<object> rows = [.. parts[PartPlacement.Fitted], .. parts[PartPlacement.Free]];
        rows.Insert(RimInventory.IsOnStock(car) ? 0 : rows.Count, StockRimEntry.Instance);
        return WithStoreLink(StoreLinkEntry.Rims, rows.Concat(parts[PartPlacement.OtherCar]));
    }

    bool TryOpenOwnedRim(object item)
    {
        if (!IsOwnedRimPicker() || item is not (PartEntry or StockRimEntry)) return false;
        PreviewPendingRim(item);
        OpenRimDetail(item);
        return true;
    }

    void PreviewPendingRim(object selection)
    {
        OwnedItemData? copy = (selection as PartEntry)?.Item;
        WheelDefinition? wheel = copy != null ? RimInventory.DefinitionOf(copy) : StockWheelOfSelectedCar;
        if (InventoryOwnedCar is not { } owned || wheel == null) return;
        (pendingRimSelection, pendingRimCarInstanceId) = (selection, owned.instanceId);
        CarVisualCustomization look = GarageStage.SavedLook;
        Stage.PreviewWheels(wheel, copy == null
            ? look.WithRim(wheel.DefaultRimFinish, wheel.DefaultRimColor, RimLip.Factory) with { Tires = TireSettings.Default }
            : look.WithRim(RimInventory.FinishOf(copy), RimInventory.ColorOf(copy), RimInventory.LipOf(copy)) with { Tires = TireInventory.SettingsOn(copy) });
    }

    void ClearPendingRimSelection() => (pendingRimSelection, pendingRimCarInstanceId) = (null, null);

    /// <returns>True when a question is open: the caller stops, and <paramref name="proceed"/> goes on after a yes.</returns>
    bool CommitPendingRimSelection(Action proceed)
    {
        if (pendingRimSelection == null || !IsOwnedRimPicker()) return false;
        OwnedCarData car = InventoryOwnedCar!;
        switch (car.instanceId == pendingRimCarInstanceId ? pendingRimSelection : null)
        {
            case PartEntry { Placement: PartPlacement.OtherCar } part:
                if (ShowSwapQuestion(part, car, Swapped, _ => LetGo())) return true;
                Stage.ApplySelectedCustomizationToPreview();
                break;
            case PartEntry { Placement: PartPlacement.Free } part: FitOwnedPart(part.Item, car); break;
            case StockRimEntry: RimInventory.RemoveFrom(car); break;
        }
        ClearPendingRimSelection();
        return false;

        void Swapped()
        {
            ClearPendingRimSelection();
            Stage.ApplySelectedCustomizationToPreview();
            proceed();
        }

        // An open detail goes on offering the rim. Elsewhere the question would come back with every way out.
        void LetGo()
        {
            if (pendingRimSelection == null || Current == GarageView.WheelsMenu) return;
            CloseRimDetail(revert: true);
            RefreshView(immediateCamera: false);
        }
    }

    void AfterRimFit()
    {
        UIAudio.Play(UICue.Equip);
        ApplyFittedPart(rebuild: true);
        ShowWorkDone();
    }

    void OpenRimDetail(object item)
    {
        if (Current != GarageView.WheelsMenu || wheelsMenuPanel == null || RimKey(item) is not { } key) return;
        openedRimKey = key;
        SetShown(rimGrid, false);
        wheelsMenuPanel.ShowDetail(DescribeRim(item));
        RefreshFitRimsGuideInPlace();
    }

    void CloseRimDetail(bool revert)
    {
        openedRimKey = null;
        wheelsMenuPanel?.HideDetail();
        if (revert && pendingRimSelection != null)
        {
            ClearPendingRimSelection();
            Stage.ApplySelectedCustomizationToPreview();
        }
        if (Current != GarageView.WheelsMenu) return;
        SetShown(rimGrid, true);
        rimGrid?.Select(items.FindIndex(IsSelected), immediate: true, scrolls: false);
        RefreshFitRimsGuideInPlace();
    }

    void SyncRimDetail()
    {
        if (openedRimKey == null || Current != GarageView.WheelsMenu) wheelsMenuPanel?.HideDetail();
        else if (items.Find(item => RimKey(item) == openedRimKey) is not { } opened) CloseRimDetail(revert: false);
        else
        {
            if (opened is StockRimEntry or PartEntry { Placement: not PartPlacement.Fitted }) PreviewPendingRim(opened);
            OpenRimDetail(opened);
        }
    }

    void OpenWheelsForFitRims()
    {
        if (!StoryMissionFlow.IsAwaiting(MissionStageType.FitRims) || starterSelectionMode || Current == GarageView.WheelsMenu) return;
        if (CarInventory.ActiveCar is not { } active) return;
        if (!IsActive(active, focusedInstanceId))
        {
            EnsureFocusedOwnedCar();
            Stage.SpawnPreviewCar(0);
        }
        ResetToSideMenu();
        PushViewQuiet(GarageView.WheelsMenu);
    }
}
