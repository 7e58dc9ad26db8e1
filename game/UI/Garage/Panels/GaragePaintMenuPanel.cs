/*
 * Sets up the three tiles of the paint booth's menu on entry and passes their taps to the garage
 * screen. OnEnter gives each tile its open, locked or held look through Show, then
 * RefreshDetailing narrows when the detailing tile can be tapped and writes its price.
 * RefreshDetailing is public, so it can also be run alone while the menu stays open.
 */
using Vantor.App;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>The booth's menu: paint, custom work and detailing.</summary>
public sealed class GaragePaintMenuPanel : GaragePanel
{
    [Authored] GarageMenuTile paintButton, customButton, detailingButton;
    [Authored(Optional = true)] PaintSampleGraphic paintSample;
    [Authored(Optional = true)] Image detailingIcon;
    [Authored(Optional = true)] Text detailingState;
    [Authored] Color cleanInk = new(0.35f, 1f, 0.75f);

    public UiRect PaintTile => paintButton.Node.Rect();
    public UiRect DetailingTile => detailingButton.Node.Rect();
    public Sprite? DetailingIcon => detailingIcon?.Sprite;

    /// <summary>Its tile tells beforehand what the work would cost, or that there is none.</summary>
    public void RefreshDetailing()
    {
        CarDefinition car = SelectionState.SelectedCar;
        // Replaces what Show set from CanDetail alone, which is why OnEnter calls this method
        // after Show. A car must be selected and authoring must be off.
        detailingButton.Button.Interactable = car != null && Garage is { CanDetail: true, InAuthoring: false };
        SetShown(detailingState, car != null && Garage.CanDetail);
        if (car == null) return;
        int price = CarCare.Price(car);
        // A price of 0 means there is no work to do, so the tile reads CLEAN in cleanInk instead
        // of showing a sum.
        SetText(detailingState, price > 0 ? CurrencyIcons.Silver(price) : GarageScreenView.Text("ui.garage.detailing.clean", "CLEAN"));
        detailingState?.Color = price > 0 ? Color.White : cleanInk;
    }

    protected override void OnBind()
    {
        Wire(paintButton.Button, Garage.OpenPaint);
        Wire(customButton.Button, () => Garage.PushUnlessHeld(GarageView.CustomMenu));
        Wire(detailingButton.Button, Garage.RunDetailing);
    }

    protected override void OnEnter()
    {
        paintButton.Show(Garage.CanOpenPaint, FeatureId.GaragePaintBasic);
        // Either right opens the tile, but while it is locked the gate text is that of
        // GarageAdvanced.
        customButton.Show(Garage.CanOpenAdvanced || Garage.CanOpenStickers, FeatureId.GarageAdvanced, ComingSoonNotice.CustomMenu);
        detailingButton.Show(Garage.CanDetail, FeatureId.Storage);
        RefreshDetailing();
        if (SelectionState.SelectedCar is { } car)
            paintSample?.SetSample(GarageCustomizationStore.GetPaintColor(car).Color, GarageCustomizationStore.GetPaintPreset(car));
    }
}
