/*
 * Fills and shows the card of an opened rim, and sends taps on it and on the stance button to the
 * garage screen. ShowDetail copies a RimDetail into the controls and HideDetail puts the card
 * away. The panel does not remember which rim is shown, so after a change of rim, finish or tyre
 * the caller has to pass a new RimDetail.
 */
using Vantor.UI.Animation;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>
/// Everything the card needs, worked out by the caller; ShowDetail looks up nothing about the car
/// itself.
/// </summary>
public readonly record struct RimDetail(
    Sprite? Art, Sprite? Logo, string? Name, string Status, bool Fitted, bool ShowRows, Color FinishColor, string FinishName, Sprite? Tyre,
    string TyreName);

/// <summary>What stands beside the grid of rims: the way to the stance, and the card of the rim that is opened.</summary>
public sealed class GarageWheelsMenuPanel : GaragePanel
{
    [Authored] Button stanceButton, fitButton, finishRow, tiresRow;
    [Authored] ShownFade detailRoot;
    [Authored] Node fitCheck;
    [Authored] PartDetailDock detailDock;
    [Authored] Image detailArt, detailBrandLogo, finishSwatch, tyreArt;
    [Authored] Text detailName, detailStatus, fitLabel, finishValue, tyreValue;

    public UiRect FitTile => fitButton.Node.Rect();
    public bool DetailShown => detailRoot is { IsShown: true };

    public void ShowDetail(in RimDetail detail)
    {
        detailArt.ShowSprite(detail.Art);
        RimBrands.Apply(detailBrandLogo, detail.Logo);
        (detailName.Value, detailStatus.Value) = (detail.Name, detail.Status);
        // Fitted drives the label, the check mark and the button together, so a rim already on the
        // car cannot be fitted again.
        fitLabel.Value = detail.Fitted
            ? GarageScreenView.Text(LocKey.UiGarageTireOnCar, "ON CAR")
            : GarageScreenView.Text(LocKey.UiGarageRimFit, "FIT");
        (fitCheck.Active, fitButton.Interactable) = (detail.Fitted, !detail.Fitted);
        detailDock.ShowRows(detail.ShowRows);
        (finishSwatch.Color, finishValue.Value, tyreValue.Value) = (detail.FinishColor, detail.FinishName, detail.TyreName);
        tyreArt.ShowSprite(detail.Tyre);
        // Comes last, so the card is complete before it is shown.
        SetShown(detailRoot, true);
    }

    public void HideDetail() => SetShown(detailRoot, false);

    protected override void OnBind()
    {
        Wire(stanceButton, Garage.OpenStance);
        Wire(fitButton, Garage.FitOpenedRim);
        Wire(finishRow, Garage.OpenRimFinish);
        Wire(tiresRow, Garage.OpenTires);
    }

    // The story's gift of rims opens this menu before its neighbours.
    protected override void OnEnter() => SetUsable(stanceButton, Garage.CanOpenAdvanced);
}
