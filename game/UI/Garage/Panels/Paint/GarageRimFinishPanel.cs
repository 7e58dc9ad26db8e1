/*
 * Repaints the face of the rims and, on two-tone wheels, the lip, with one picker that serves the
 * zone named by editingLip. The look being tried is held in picked, while Current is read afresh
 * from the fitted set or the car's selection, and the difference between them decides whether
 * there is something to pay or store. TakePickerSelection turns a pick into a preview or stores
 * it, Cancel returns to Current, and Sync brings pins, frame and checkout in line. Tick keeps both
 * pins over the wheel.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>Refinishes the rims on the car: their face and, where the wheel has two tones, their lip.</summary>
public sealed partial class GarageRimFinishPanel : TryOnPanel
{
    [Authored] ColorPicker colorPicker;
    [Authored] Graphic frame;
    [Authored] GraphicSkin faceFrame, lipFrame;
    [Authored] Node pinLayer;
    [Authored] PaintPin facePin, lipPin;
    [Authored] float lipRadius = 0.68f;    // of the wheel's

    Look picked;
    WheelPinAnchor wheel;
    bool editingLip;

    readonly record struct Look(PaintPreset Finish, PaintColor Color, RimLip Lip)
    {
        /// <summary>A lip without paint of its own counts as the face.</summary>
        public (PaintPreset Finish, PaintColor Color) LipPaint => Lip.Mode == RimLipMode.Custom ? (Lip.Finish, Lip.Color) : (Finish, Color);

        /// <summary>
        /// Compares ids only, so separately built presets of the same paint count as equal.
        /// </summary>
        public bool HasFace(PaintPreset finish, PaintColor color) => Finish.Id == finish.Id && Color.Id == color.Id;

        public bool SameAs(Look other) => HasFace(other.Finish, other.Color) && Lip.SameAs(other.Lip);
    }

    OwnedItemData? BilledSet => RimInventory.CustomizableSet(Garage.InventoryOwnedCar);
    /// <summary>
    /// Not the opposite of Authoring: an owned car without a customizable set is neither, so its
    /// picks are previewed without a bill and Pay does nothing.
    /// </summary>
    bool Billed => BilledSet != null;
    bool Authoring => Garage.InventoryOwnedCar == null;
    bool IsDirty => !picked.SameAs(Current);
    bool TwoTone => (Authoring ? SelectionState.SelectedWheelForCurrentCar : RimInventory.DefinitionOf(BilledSet))?.twoTonePaint == true;

    /// <summary>
    /// The fitted set comes first, then the car's selection. An owned car with no fitted set gets
    /// the factory lip, since the stored lip is read only when authoring.
    /// </summary>
    Look Current => RimInventory.FittedItem(Garage.InventoryOwnedCar) is { } set
        ? new(RimInventory.FinishOf(set), RimInventory.ColorOf(set), RimInventory.LipOf(set))
        : new(SelectionState.SelectedRimFinishForCurrentCar, SelectionState.SelectedRimColorForCurrentCar,
            Authoring ? GarageCustomizationStore.GetRimLip(SelectionState.SelectedCar) : RimLip.Factory);

    public override void Tick(float deltaTime)
    {
        if (!pinLayer.Active || !wheel.Valid || Stage.AreaCamera is not { } boothView) return;
        facePin.Follow(boothView, wheel.Centre);
        lipPin.Follow(boothView, wheel.Lip(lipRadius));
    }

    public override bool OnBackRequested()
    {
        if (base.OnBackRequested()) return true;
        // Back leaves the lip for the face before it is allowed to leave the panel.
        if (!editingLip) return false;
        SetZone(lip: false);
        return true;
    }

    protected override void OnBind()
    {
        base.OnBind();
        Wire(facePin.Button, () => SetZone(lip: false));
        // A second tap on the lip pin returns to the face, whereas the face pin only ever selects
        // the face.
        Wire(lipPin.Button, () => SetZone(!editingLip));
        WhenUnbound(colorPicker.Listen("RIM FINISH", TakePickerSelection));
    }

    protected override void OnEnter()
    {
        editingLip = false;
        wheel = WheelPinAnchor.Measure(Stage.PreviewCar, Stage.PreviewCar?.FrontRightWheel);
        colorPicker.OfferPaints(RimColorCatalog.PaletteFor, Current.Finish.Id);
        Cancel();
        // Places the pins at once. It must follow Cancel, whose Sync switches on the pin layer,
        // because Tick does nothing while that is inactive.
        Tick(0f);
    }

    protected override void Cancel()
    {
        EndPreview();
        // Only the paint goes back; SetZone then shows it in the zone that was being edited.
        picked = Current;
        SetZone(editingLip);
    }

    static string PriceLine(string finishId) => CurrencyIcons.Silver(RimRefinishCost.Price(finishId));

    (PaintPreset Finish, PaintColor Color) EditedPaintOf(Look look) => editingLip ? look.LipPaint : (look.Finish, look.Color);

    void SetZone(bool lip)
    {
        // Set before EditedPaintOf, which reads it to choose between face and lip.
        editingLip = lip;
        var (finish, color) = EditedPaintOf(picked);
        colorPicker.ShowOnPicker(finish.Id, color);
        Sync();
    }

    void TakePickerSelection()
    {
        PaintPreset finish = RimFinishCatalog.GetById(colorPicker.SelectedFinishId);
        PaintColor color = RimColorCatalog.Resolve(finish.Id, colorPicker.SelectedColorId);
        // A lip given the face's own paint is kept as MatchFace and not as a custom copy, so it
        // follows when the face is repainted later. A face pick leaves the lip setting alone.
        picked = editingLip
            ? picked with { Lip = picked.HasFace(finish, color) ? RimLip.MatchFace : RimLip.Custom(finish, colorPicker.SelectedColorId) }
            : picked with { Finish = finish, Color = color };

        // Back at the current look, the preview ends. An authored look is stored at once unless it
        // is locked; everything else is only previewed.
        if (!IsDirty) EndPreview();
        else if (Authoring && !Locked) Store();
        else
        {
            previewing = true;
            Stage.PreviewRim(picked.Finish, picked.Color, picked.Lip);
        }
        Sync();
    }

    void Sync()
    {
        frame.Wear(editingLip ? lipFrame : faceFrame);
        pinLayer.Active = TwoTone;
        facePin.Show(picked.Color.Color, selected: !editingLip);
        lipPin.Show(picked.LipPaint.Color.Color, selected: editingLip);
        // Taken from Current, so the picker's details refer to the paint on the rim and not to the
        // one being tried.
        var (finish, color) = EditedPaintOf(Current);
        colorPicker.SetDetails(Billed ? PriceLine : null, finish.Id, color.Id);
        ShowCheckout(IsDirty, IsDirty && Billed ? Bill : null);
    }
}
