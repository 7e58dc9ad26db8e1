namespace Vantor.UI.Garage;

/// <summary>The ways to the gauge cluster's layout and its lighting.</summary>
public sealed class GarageGaugeMenuPanel : GaragePanel
{
    [Authored] GarageMenuTile layoutButton, lightingButton;

    protected override void OnBind()
    {
        Wire(layoutButton.Button, Garage.OpenGaugeLayouts);
        Wire(lightingButton.Button, Garage.OpenGaugeThemes);
    }
}
