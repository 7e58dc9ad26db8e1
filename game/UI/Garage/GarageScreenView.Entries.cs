/*
 * Gives the panels' tiles a named method for each garage view and for leaving to other screens.
 * Most of them just push a view on the stack, either directly or through PushUnlessHeld. A few
 * settle something first: stance closes the rim detail, exhaust options fit the opened exhaust,
 * and extras may show a notice instead. Closing goes through Leave, while shops and storage are
 * handed to the Navigator.
 */
using Vantor.UI.Framework;
using Vantor.UI.Stores;

namespace Vantor.UI.Garage;

// The named ways into the views, for the panels' tiles.
public sealed partial class GarageScreenView
{
    public void OpenFrontMenu() => Push(GarageView.FrontMenu);
    public void OpenRearMenu() => Push(GarageView.RearMenu);
    public void OpenWheelsMenu() => Push(GarageView.WheelsMenu);
    public void OpenExhaustMenu() => Push(GarageView.ExhaustMenu);
    public void OpenPaintMenu() => Push(GarageView.PaintMenu);
    public void OpenCustomMenu() => Push(GarageView.CustomMenu);
    public void OpenPerformance() => Push(GarageView.Performance);
    public void OpenPaint() => Push(GarageView.Paint);
    public void OpenExhaust() => Push(GarageView.Exhaust);
    public void OpenSpoiler() => Push(GarageView.Spoiler);
    public void OpenRimFinish() => Push(GarageView.RimFinish);
    public void OpenTires() => Push(GarageView.Tires);
    public void OpenMuffler() => OpenExhaustOption(GarageView.Muffler);
    public void OpenExhaustFinish() => OpenExhaustOption(GarageView.ExhaustFinish);

    public void OpenCabinMenu() => PushUnlessHeld(GarageView.CabinMenu);
    public void OpenPlateEditor() => PushUnlessHeld(GarageView.Plate);
    public void OpenStickers() => PushUnlessHeld(GarageView.Stickers);
    public void OpenUnderglow() => PushUnlessHeld(GarageView.Underglow);
    public void OpenFrontLights() => PushUnlessHeld(GarageView.FrontLights);
    public void OpenRearLights() => PushUnlessHeld(GarageView.RearLights);
    public void OpenSteeringWheel() => PushUnlessHeld(GarageView.SteeringWheel);
    public void OpenGaugeCluster() => PushUnlessHeld(GarageView.GaugeCategories);
    public void OpenGaugeLayouts() => PushUnlessHeld(GarageView.GaugeLayouts);
    public void OpenGaugeThemes() => PushUnlessHeld(GarageView.GaugeThemes);
    public void OpenFrontHangers() => OpenHangers(HangerMountPosition.Front);
    public void OpenRearHangers() => OpenHangers(HangerMountPosition.Rear);
    public void OpenBody() => OpenExtra(GarageView.Body);
    public void OpenFabrication() => OpenExtra(GarageView.Fabrication);

    /// <summary>
    /// Any mount other than Rear opens the front hangers.
    /// </summary>
    public void OpenHangers(HangerMountPosition mount) =>
        PushUnlessHeld(mount == HangerMountPosition.Rear ? GarageView.RearHangers : GarageView.FrontHangers);

    public void OpenStance()
    {
        // A rim detail still open is closed and reverted before the suspension view covers it.
        CloseRimDetail(revert: true);
        Push(GarageView.Suspension);
    }

    /// <summary>
    /// Does nothing if another view has come to lie on top, so a late call cannot close the wrong
    /// one.
    /// </summary>
    public void ClosePlateEditor() => Leave(GarageView.Plate);

    public void OpenHangerColors()
    {
        // The colours apply to a hanger being placed, so a call from any other view is ignored.
        if (Current == GarageView.HangerPlacement) PushUnlessHeld(GarageView.HangerColors);
    }

    public void CloseHangerPlacement() => Leave(GarageView.HangerPlacement);

    public void UnmountHanger()
    {
        if (Current != GarageView.HangerPlacement) return;
        // An owned car gives its hanger back through the inventory. While a look is authored there
        // is no such car, and only the selection at that mount is cleared.
        if (InventoryOwnedCar is { } car) HangerInventory.RemoveFrom(car, hangerColorMount);
        else SelectionState.SetSelectedHanger(hangerColorMount, null);
        NotifyCustomizationChanged();
        // Replaces the placement view instead of pushing on it, so that going back does not lead
        // to the placement of a hanger that is gone.
        ReplaceCurrentView(hangerColorMount == HangerMountPosition.Rear ? GarageView.RearHangers : GarageView.FrontHangers);
    }

    public void OpenCarShop() => Navigator?.OpenCarShop();
    /// <summary>
    /// Passes the focused owned car even while a look is authored. OpenStorage passes
    /// InventoryOwnedCar's id instead, which is null then.
    /// </summary>
    public void OpenStore(StoreIntent intent) => Navigator?.OpenRetailStore(intent, FocusedOwned);
    public void OpenStickerStore() => OpenStore(StoreIntent.Stickers);
    public void OpenStorage() => Navigator?.OpenStorage(InventoryOwnedCar?.instanceId, fromGarage: true);

    // Sound and finish belong to the exhaust on the car, so one that is only tried on is fitted first if the player has it.
    void OpenExhaustOption(GarageView view)
    {
        // Fitting comes before the push, so the sound or finish view opens with that exhaust
        // already on the car.
        if (IsOpenedExhaustReady) FitOpenedExhaust();
        Push(view);
    }

    // Only if that view is still the one on top.
    void Leave(GarageView view)
    {
        // The last view on the stack is never left this way, so the garage keeps at least one.
        if (Current == view && stack.Count > 1) GoBack();
    }

    void OpenExtra(GarageView view)
    {
        // One switch covers both body and fabrication: while it is on, the notice appears and the
        // stack stays unchanged.
        if (ComingSoonNotice.GarageExtras) ComingSoonNotice.Show();
        else Push(view);
    }
}
