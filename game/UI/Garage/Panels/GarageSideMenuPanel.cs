/*
 * Sets up the tiles under a car on each entry: first which are open, locked or held, then the
 * pictures of its paint, rims, plate and steering wheel, then its sale value. The order matters,
 * because Show resets a tile's ink and held state, which the sale text and the low row build on.
 * RefreshPerformanceGate is public, so the performance tile can be redone without entering again.
 */
using Vantor.App;
using Vantor.Car.Look;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>The menu under a car. Its tiles show what the car wears now, and what it would sell for.</summary>
public sealed class GarageSideMenuPanel : GaragePanel
{
    [Authored] GarageTileRow lowestRow;
    [Authored] GarageMenuTile frontButton, rearButton, performanceButton, wheelsButton, paintButton, cabinButton, sellButton, plateButton;
    [Authored(Optional = true)] PaintSampleGraphic paintSample;
    [Authored(Optional = true)] Image wheelImage, cabinWheelImage, sellArt;
    [Authored(Optional = true)] Sprite stockSteeringWheel;
    [Authored(Optional = true)] LicensePlatePicture platePicture;
    [Authored(Optional = true)] Text sellLabel;
    [Authored] Color sellArtUnavailable = new(0.45f, 0.48f, 0.52f, 0.7f);

    public UiRect PerformanceTile => performanceButton.Node.Rect();
    public UiRect PaintTile => paintButton.Node.Rect();
    public UiRect WheelsTile => wheelsButton.Node.Rect();

    public void RefreshPerformanceGate()
    {
        performanceButton.Show(Garage.CanOpenPerformance, FeatureId.GaragePerformanceParts);
        // Show only decides between open and locked, so hiding the tile during authoring is a
        // separate step.
        SetShown(performanceButton, !Garage.InAuthoring);
    }

    protected override void OnBind()
    {
        Wire(frontButton.Button, () => Garage.PushUnlessHeld(GarageView.FrontMenu));
        Wire(rearButton.Button, Garage.OpenRearMenu);
        Wire(performanceButton.Button, Garage.OpenPerformance);
        Wire(wheelsButton.Button, Garage.OpenWheelsMenu);
        Wire(paintButton.Button, Garage.OpenPaintMenu);
        Wire(cabinButton.Button, Garage.OpenCabinMenu);
        Wire(sellButton.Button, Garage.OfferSale);
        Wire(plateButton.Button, Garage.OpenPlateEditor);
    }

    protected override void OnEnter()
    {
        bool advanced = Garage.CanOpenAdvanced;
        frontButton.Show(advanced, FeatureId.GarageAdvanced, ComingSoonNotice.FrontMenu);
        rearButton.Show(advanced, FeatureId.GarageAdvanced);
        RefreshPerformanceGate();
        wheelsButton.Show(Garage.CanOpenWheels, FeatureId.GarageWheels);
        // The paint menu also holds detailing, so the right to either opens this tile, while its
        // gate text follows the basic paint feature alone.
        paintButton.Show(Garage.CanOpenPaint || Garage.CanDetail, FeatureId.GaragePaintBasic);
        cabinButton.Show(advanced, FeatureId.GarageAdvanced, ComingSoonNotice.Cabin);
        sellButton.Show(Garage.CanUseOptionalServices, FeatureId.Storage);
        SetShown(sellButton, !Garage.InAuthoring);
        plateButton.Show(advanced, FeatureId.GarageAdvanced, ComingSoonNotice.Plates);
        if (SelectionState.SelectedCar is { } car) ShowLooks(car);
        // Must follow sellButton.Show, which would otherwise paint over the ink chosen for a car
        // that cannot be sold.
        ShowSaleValue();
        // One feature that is not held keeps the whole row at full height. The tiles' held state
        // has to be set by now, since SetLow reads it.
        lowestRow.SetLow(ComingSoonNotice.FrontMenu && ComingSoonNotice.Cabin && ComingSoonNotice.Plates);
        // SetLow hides the picture of a held tile only, and the sell tile is not shown as held, so
        // its art is switched here.
        sellArt?.Enabled = !lowestRow.IsLow;
    }

    void ShowLooks(CarDefinition car)
    {
        paintSample?.SetSample(GarageCustomizationStore.GetPaintColor(car).Color, GarageCustomizationStore.GetPaintPreset(car));
        wheelImage.ShowSprite(Garage.RimPicture);
        platePicture?.Show(CarVisualCustomizationApplicator.AnyPlate(Stage.PreviewCar), GarageCustomizationStore.GetLicensePlate(car));
        // Falls back to the stock wheel both when none is selected and when the selected one has
        // no image.
        cabinWheelImage.ShowSprite(GarageCustomizationStore.GetSelectedSteeringWheel(car)?.Image ?? stockSteeringWheel);
    }

    void ShowSaleValue()
    {
        // The null test comes first, so the sale rules and the quote below are only asked about a
        // real car.
        bool sells = Garage.FocusedCar != null && CarSale.CanSell(Garage.FocusedCar, out _);
        SetText(sellLabel, sells
            ? CurrencyIcons.Silver(CarSale.QuoteFor(Garage.FocusedCar)!.Whole)
            : GarageScreenView.Text(LocKey.UiGarageCantSell, "CAN'T SELL"));
        SetShown(sellLabel, Garage.CanUseOptionalServices);
        // Only ever darkens the ink. A sellable car keeps what Show chose, so a locked tile stays
        // in its closed ink.
        if (!sells) sellButton.Ink = GarageMenuTile.ClosedInk;
        sellLabel?.Color = sells ? Color.White : GarageMenuTile.ClosedInk;
        sellLabel?.Italic = !sells;
        sellArt?.Tint = sells ? Color.White : sellArtUnavailable;
    }
}
