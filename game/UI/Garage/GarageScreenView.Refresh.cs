/*
 * Redraws the whole garage screen for the view that Current names. RefreshView goes through stage,
 * try-ons, heading, cameras, panels and pickers in turn, and for row views RefreshRows rebuilds
 * the items, fills the cards and restores the selection. Its cards then go to the mission guide.
 * The quiet moves of the stack don't call it, so whoever uses them has to.
 */
using Vantor.Car.Look;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

public sealed partial class GarageScreenView
{
    [Authored(Optional = true)] Node garageVignette;
    [Authored(Optional = true)] Text headingLabel, headingPath;

    /// <summary>Brings stage, camera, panels and pickers in line with the current view.</summary>
    public void RefreshView(bool immediateCamera)
    {
        // Comes first because the vignette on the next line, and other steps after it, read the
        // state of the stage.
        Stage.SyncStage(Current);
        garageVignette?.Active = !Stage.InBooth;
        Stage.RestoreConsistentPreviewPose();
        SyncAuthoringSection();

        GarageView view = Current;
        // What is tried on ends with the pages that offer it; otherwise it would stay on the car
        // in views that can't cancel it.
        if (!IsBoltOnView(view)) DropBoltOnPreview();
        if (view != GarageView.GaugeThemes) gaugePage.EndGaugeTryOn();
        // Back at the cars no rim or exhaust stays opened, so their menus start with the grid next
        // time.
        if (view == GarageView.CarList) (openedRimKey, openedExhaust) = (null, null);
        SyncPartDock();
        Manager?.SetCurrentScreenCurrencyBarVisible(this, view != GarageView.CarList && !starterSelectionMode);
        ShowHeading(view);
        AimCameras(view, immediateCamera);
        ShowCarListChrome(view == GarageView.CarList && !starterSelectionMode);
        OfferSelect(garageRow?.Cards, null);
        ShowPerformanceTile(!AuthoringLook && ShowsPerformanceTile(view));

        stickerPanel?.SetActive(view == GarageView.Stickers, immediate: false);
        // Prepared before ShowMenuPanel can open the body panel.
        if (view == GarageView.Body) Stage.PrepareBodySculptPreview();
        // Follows AimCameras, since the panel's wait is read from the garage camera's transition.
        ShowMenuPanel(PanelFor(view), immediateCamera);
        ShowPickers(view);
        gaugePage.ShowGaugePreview(view);
        // Views without rows pass null, as there are no cards for the guide to point at.
        RefreshMissionGuide(IsRowView(view) ? RefreshRows(view) : null);
        ShowLoneCardNote(view);
    }

    /// <summary>
    /// Paint reads PAINT with GARAGE as its path. Upgrades has the home title itself, so it gets
    /// the fixed word in place of a path that would repeat it.
    /// </summary>
    void ShowHeading(GarageView view)
    {
        string home = TitleOf(GarageView.CarList), title = TitleOf(view);
        SetText(headingLabel, title);
        SetText(headingPath, title == home ? "ZARUZA" : home);
    }

    void AimCameras(GarageView view, bool immediate)
    {
        Stage.BoothCamera?.SetPickerLift(view == GarageView.Paint);
        Stage.SyncBoothCameraAngle(view);
        Stage.GarageCamera?.SetViewAngle(CameraKeyFor(view), immediate);
        SyncOrbitHandover(view, PanelOwnsPointer(view), immediate);
    }

    /// <summary>
    /// Views without a camera angle of their own borrow one, as Tires does from Wheels. The last
    /// arm uses the enum member's name as the key, so renaming a member also changes the key that
    /// the camera is asked for.
    /// </summary>
    string CameraKeyFor(GarageView view) => view switch
    {
        GarageView.Suspension => stancePanel is { Active: true } ? stancePanel.CameraViewKey : "SuspensionAll",
        GarageView.ExhaustMenu or GarageView.ExhaustFinish => nameof(GarageView.Exhaust),
        GarageView.Tires => nameof(GarageView.Wheels),
        GarageView.Plate => CarVisualCustomizationApplicator.HasOnlyRearPlate(Stage.PreviewCar) ? nameof(GarageView.RearHangers) : nameof(GarageView.FrontHangers),
        GarageView.HangerColors or GarageView.HangerPlacement =>
            hangerColorMount == HangerMountPosition.Rear ? nameof(GarageView.RearHangers) : nameof(GarageView.FrontHangers),
        _ => view.ToString(),
    };

    void ShowPerformanceTile(bool shown)
    {
        SetShown(performanceTile, shown);
        // No longer the part that was centred on the page before.
        if (!shown || Current == GarageView.SideMenu) performanceTile?.SetUpgradePreview(null, completesStage: false);
        if (!shown) return;
        performanceTile?.Refresh();
        sideMenuPanel?.RefreshPerformanceGate();
    }

    /// <summary>
    /// Each list is told whether to show, so the one from the view before goes too. The rim and
    /// exhaust grids also give way on their menu pages once one entry is opened, because its detail
    /// takes their place.
    /// </summary>
    void ShowPickers(GarageView view)
    {
        SetShown(garageRow, IsRowView(view) && !UsesGridPicker(view) && !starterSelectionHidden);
        SetShown(rimGrid, IsRimGridView(view) && (view != GarageView.WheelsMenu || openedRimKey == null));
        SetShown(partGrid, IsPartGridView(view) && (view != GarageView.ExhaustMenu || openedExhaust == null));
        // One that is on its way out keeps its size.
        if (IsPartGridView(view)) partGrid?.SetHeaderBand(view == GarageView.ExhaustMenu ? exhaustMenuPanel?.TabBand ?? 0f : 0f);
        // The general grid stands in where ActiveGrid picks it for a grid view.
        SetShown(garageGrid, IsRowView(view) && UsesGridPicker(view) && ActiveGrid == garageGrid);
    }

    IReadOnlyList<SelectionCard> RefreshRows(GarageView view)
    {
        bool isGrid = UsesGridPicker(view);
        // Taken before BuildRowItems changes the items, so that Rearrange can match the old order
        // with the new one.
        List<object> before = items.ConvertAll(IdentityOf);
        BuildRowItems(view);
        var cards = FillCards(isGrid);
        if (isGrid) ActiveGrid?.Rearrange(before, items.ConvertAll(IdentityOf));
        // A grid may have nothing selected, while a row falls back to its first card.
        int noMatch = isGrid ? VerticalCardGrid.NoSelection : 0;
        // The empty case is split off because Clamp throws when its upper bound, here -1, lies
        // below the lower one, 0 for a row. With five items a default index of 7 becomes 4.
        lastRowIndex = items.Count == 0 ? noMatch : Math.Clamp(DefaultIndexFor(view, noMatch), noMatch, items.Count - 1);
        centeredItem = items.ElementAtOrDefault(lastRowIndex);
        if (isGrid) ActiveGrid?.Select(lastRowIndex, immediate: true);
        else if (items.Count > 0) garageRow?.Select(lastRowIndex, immediate: true);
        // Parts counted in partsAtLeaving are skipped, so this relies on new ones standing at the
        // end of the inventory. With 12 before and 13 now, just the last can count as bought.
        if (isGrid && restoreRememberedIndexOnce)
        {
            // Whoever comes back from a store with a new part finds that one.
            int bought = items.FindIndex(item => item is PartEntry part && ItemInventory.All.Skip(partsAtLeaving).Contains(part.Item));
            // FindIndex gives -1 when nothing new is listed here, and the remembered place of this
            // view is used instead.
            ActiveGrid?.ScrollTo(bought >= 0 ? bought : rememberedRowIndex.GetValueOrDefault(view, noMatch));
        }

        UpdatePerformanceUpgradePreview(centeredItem);
        RefreshCarSelection(cards);
        if (IsRimGridView(view)) SyncRimDetail();
        else if (view == GarageView.ExhaustMenu) SyncExhaustDetail();
        else if (view == GarageView.GaugeThemes) gaugePage.RefreshGaugePanel();
        return cards;
    }

    // What a part is fitted to changes its entry, and its place in the list.
    static object IdentityOf(object item) => item is PartEntry part ? part.Item : item;
}
