using Vantor.App;
using Vantor.Data;
using Vantor.Engine.UI;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>The booth's menu: paint, custom work and detailing.</summary>
public sealed class GaragePaintMenuPanel : GaragePanel
{
    [Authored] GarageMenuTile paintButton, customButton, detailingButton;
    [Authored(Optional = true)] PaintSampleGraphic paintSample;
    [Authored(Optional = true)] Image detailingIcon;

    public UiRect PaintTile => paintButton.Node.Rect();
    public UiRect DetailingTile => detailingButton.Node.Rect();
    public Sprite DetailingIcon => detailingIcon?.Sprite;

    public void RefreshDetailing() =>
        detailingButton.Button.Interactable = SelectionState.SelectedCar != null && Garage is { CanDetail: true, InAuthoring: false };

    protected override void OnBind()
    {
        Wire(paintButton.Button, Garage.OpenPaint);
        Wire(customButton.Button, () => Garage.PushUnlessHeld(GarageView.CustomMenu));
        Wire(detailingButton.Button, Garage.RunDetailing);
    }

    protected override void OnEnter()
    {
        paintButton.Show(Garage.CanOpenPaint, FeatureId.GaragePaintBasic);
        customButton.Show(Garage.CanOpenAdvanced || Garage.CanOpenStickers, FeatureId.GarageAdvanced, ComingSoonNotice.CustomMenu);
        detailingButton.Show(Garage.CanDetail, FeatureId.Storage);
        RefreshDetailing();
        if (SelectionState.SelectedCar is { } car)
            paintSample?.SetSample(GarageCustomizationStore.GetPaintColor(car).Color, GarageCustomizationStore.GetPaintPreset(car));
    }
}
