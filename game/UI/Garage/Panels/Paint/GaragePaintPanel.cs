/*
 * Lets the player repaint the body or a single panel, with one picker that serves both the base
 * and the shift colour. A pick arrives in ApplyPick, which updates the working state and then
 * drops the preview, tries the paint on or stores it at once. The picker holds the finish and the
 * colour of the zone being edited, while pickedBase and pickedShift keep what it cannot show at
 * the same time. Cancel returns everything to the saved paint, and Sync redraws the pins, tabs and
 * checkout from the current state.
 */
using Vantor.App;
using Vantor.Story;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>Repaints the whole body or one of its panels. An owned car tries the paint on; an authored look keeps it at once.</summary>
public sealed partial class GaragePaintPanel : TryOnPanel
{
    const string PanelOpenedSignal = "opening.paint_panel_opened";

    [Authored] ColorPicker colorPicker;
    [Authored] Graphic frame;
    [Authored] GraphicSkin wholeCarFrame, panelFrame;
    [Authored] Node shiftSwitch;
    [Authored] PaintPin baseTab, shiftTab;

    PaintElement? selected;    // none: the whole body
    /// <summary>
    /// Working copy of the saved panels with the edits that are being tried on; for a selected
    /// panel, its difference from SavedPanels is what makes the panel dirty.
    /// </summary>
    PaintElementSet shown;
    /// <summary>
    /// pickedBase counts only while editingShift is true, and TapShift fills it. pickedShift counts
    /// whenever the finish shows a shift.
    /// </summary>
    PaintColor pickedBase, pickedShift;
    bool editingShift;

    public static IReadOnlyList<ColorPicker.FinishOption> PaintFinishOptions =>
        field ??= [.. PaintPresetCatalog.All.Select(ColorPicker.FinishOptionFor)];

    static PaintPreset SavedPreset => SelectionState.SelectedPaintPresetForCurrentCar;
    static PaintColor SavedColor => SelectionState.SelectedPaintColorForCurrentCar;
    static PaintColor SavedShift => PaintColorCatalog.ResolveShift(SavedPreset.ShiftColorId);
    static PaintElementSet SavedPanels => GarageCustomizationStore.GetPaintElements(SelectionState.SelectedCar);

    bool CanPaint => Garage is { CanOpenPaint: true };
    bool Billed => Garage?.InventoryOwnedCar != null && SelectionState.SelectedCar != null;
    bool ShiftOpen => selected == null && PickedPreset.ShowsShift;
    /// <summary>
    /// The catalog's preset with the picked shift put in, so that price, preview and storage all
    /// see the same shift.
    /// </summary>
    PaintPreset PickedPreset => PaintPresetCatalog.GetById(colorPicker.SelectedFinishId).WithShiftColor(pickedShift);

    /// <summary>
    /// While the shift is edited the picker's colour is the shift colour, so the base has to come
    /// from pickedBase.
    /// </summary>
    PaintColor PickedColor =>
        editingShift ? pickedBase : PaintColorCatalog.Resolve(colorPicker.SelectedFinishId, colorPicker.SelectedColorId);

    /// <summary>
    /// With a panel selected only the panels are compared, otherwise only the body's ids.
    /// </summary>
    bool IsDirty => selected != null ? !shown.SameAs(SavedPanels) : IdsOf(PickedPreset, PickedColor) != IdsOf(SavedPreset, SavedColor);

    /// <summary>
    /// Goes back one step at a time: first whatever the base class handles, then the selected
    /// panel. False means that nothing here was left to undo.
    /// </summary>
    public override bool OnBackRequested()
    {
        if (base.OnBackRequested()) return true;
        if (selected == null) return false;
        Deselect();
        return true;
    }

    protected override void OnBind()
    {
        base.OnBind();
        BindPins();
        Wire(baseTab.Button, TapBase);
        Wire(shiftTab.Button, TapShift);
        WhenUnbound(colorPicker.Listen("PAINT FINISH", ApplyPick));
    }

    protected override void OnEnter()
    {
        (selected, seenFromBefore) = (null, null);
        CacheAnchors();
        Stage.BoothCamera?.ReleaseFocus();
        // The finishes must be offered before Cancel, which selects the saved finish and colour
        // among them.
        colorPicker.OfferPaints(PaintColorCatalog.PaletteFor, SavedPreset.Id);
        Cancel();
        CompletePaintTour();
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Releases the focus but, unlike Deselect, does not restore the earlier camera view.
        if (selected != null) Stage.BoothCamera?.ReleaseFocus();
        (selected, editingShift) = (null, false);
        Garage.DockBack(carList: false);
    }

    protected override void Cancel()
    {
        // Must come first: it sets shown back to the saved panels, from which the picker's paint
        // is chosen below. The selected panel stays selected.
        DropTryOn();
        editingShift = false;
        if (selected is { } element && shown.Has(element))
            colorPicker.ShowOnPicker(shown.GetFinish(element, SavedPreset).Id, shown.Get(element));
        else colorPicker.ShowOnPicker(SavedPreset.Id, SavedColor);
        Sync();
    }

    /// <summary>
    /// The shift id is left blank for a finish that does not show one, so two looks that differ
    /// only in a hidden shift count as equal and cost no repaint.
    /// </summary>
    static (string Finish, string Color, string Shift) IdsOf(PaintPreset finish, PaintColor color) =>
        (finish.Id, color.Id, finish.ShowsShift ? finish.ShiftColorId ?? "" : "");

    /// <summary>Two nulls for a panel without paint of its own.</summary>
    static (string Finish, string Color) PaintOf(PaintElementSet panels, PaintElement element) =>
        panels.Has(element) ? (panels.GetFinish(element, SavedPreset).Id, panels.Get(element).Id) : default;

    void CompletePaintTour()
    {
        const string Receipt = EarlyCareerReceipts.PaintTourCompleted;
        bool due = Billed && PrologueProgress.Complete && !EarlyCareerReceipts.HasReceipt(Receipt);
        // Read before the receipt is recorded, so that the difference afterwards is the gift. Cash
        // going from 500 to 700 gives 200.
        int before = StoryEconomy.Cash;
        // The signal and the gift's display depend on the receipt being recorded now, so a later
        // visit does not repeat them.
        if (!due || !EarlyCareerReceipts.RecordReceipt(Receipt)) return;
        int gift = StoryEconomy.Cash - before;
        CurrencyWallet.HoldSilver(gift);
        CurrencyWallet.ReleaseSilver(gift);    // it is counted up, and does not leap
        TutorialEventBus.Publish(PanelOpenedSignal);
        Garage.OnPaintTourCompleted();
    }

    void ApplyPick()
    {
        if (!CanPaint) return;
        // A pick in the shift zone changes the shift as long as the finish still shows one. If the
        // new finish does not, editing falls back to the base zone and its remembered colour.
        if (editingShift && ShiftOpen)
            pickedShift = PaintColorCatalog.Resolve(PaintColorCatalog.ShiftPaletteFinishId, colorPicker.SelectedColorId);
        else if (editingShift) ReturnToBaseZone();
        if (selected is { } element) PickForPanel(element);

        // A pick equal to the saved paint ends the preview. A billed or locked one is only tried
        // on, and what remains, an unlocked pick on an authored look, is stored without payment.
        if (!IsDirty) DropTryOn();
        else if (Billed || PickLocked) TryOn();
        else Store();
        Sync();
    }

    // The body's own paint makes a panel follow the body. That is free, but takes away the paint or the factory's tone that the panel has.
    void PickForPanel(PaintElement element)
    {
        // Suppose the saved body is red. Picking blue gives the panel its own paint. Picking red
        // marks it as body-coloured if it has saved paint or a factory tone to lose; otherwise the
        // saved set returns and nothing is dirty.
        if (PickedPreset.Id != SavedPreset.Id || PickedColor.Id != SavedColor.Id) shown = shown.With(element, PickedPreset, PickedColor);
        else if (SavedPanels.Has(element) || Stage.HasFactoryTone(element)) shown = shown.WithBodyColour(element);
        else shown = SavedPanels;
    }

    void TryOn()
    {
        previewing = true;
        if (selected != null) Stage.PreviewPaintElements(shown);
        else Stage.PreviewPaint(PickedPreset, PickedColor);
    }

    void DropTryOn()
    {
        // The shift is reset along with the panels because the picker does not hold it while the
        // base is edited.
        EndPreview();
        (shown, pickedShift) = (SavedPanels, SavedShift);
    }

    void TapBase()
    {
        if (!editingShift) return;
        ReturnToBaseZone();
        Sync();
    }

    void TapShift()
    {
        // The tuple below reads PickedColor before it sets editingShift, so pickedBase receives
        // the picker's base colour. Setting the flag first would make PickedColor return the old
        // pickedBase.
        if (editingShift || !ShiftOpen) return;
        (pickedBase, editingShift) = (PickedColor, true);
        // Looks for the shift by id and, if the palette lacks it, goes by the colour itself.
        if (!colorPicker.SetSelectedId(pickedShift.Id)) colorPicker.SetSelectedColor(PickedPreset.ColorShiftColor);
        Sync();
    }

    void ReturnToBaseZone()
    {
        editingShift = false;
        // Keeps the finish now selected, which may have changed during shift editing. ShowOnPicker
        // does not call ApplyPick, so the callers must refresh the panel themselves.
        colorPicker.ShowOnPicker(colorPicker.SelectedFinishId, pickedBase);
    }

    void Sync()
    {
        frame.Wear(selected != null ? panelFrame : wholeCarFrame);
        SyncPins();
        SyncDetails();
        shiftSwitch.Active = ShiftOpen;
        baseTab.Show(PickedColor.Color, selected: !editingShift);
        shiftTab.Show(PickedPreset.ColorShiftColor, selected: editingShift);
        // An unbilled car gets no bill even when the pick is dirty.
        ShowCheckout(IsDirty, IsDirty && Billed ? Bill : null);
    }

    void SyncDetails()
    {
        // The details describe the saved paint, not the picked one. A panel without saved paint
        // uses the body's, and the shift zone compares with the saved shift colour.
        var (finishId, colorId) = selected is { } element && SavedPanels.Has(element)
            ? PaintOf(SavedPanels, element)
            : (SavedPreset.Id, editingShift ? SavedPreset.ShiftColorId : SavedColor.Id);
        colorPicker.SetDetails(Billed ? PriceLine : null, finishId, colorId);
    }

    /// <summary>
    /// A single panel and the whole body have separate prices for the same finish.
    /// </summary>
    string PriceLine(string finishId) =>
        CurrencyIcons.Silver(selected != null ? PaintJobCost.ElementPrice(finishId) : PaintJobCost.Price(finishId));
}
