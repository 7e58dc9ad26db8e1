using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>The cockpit as a race shows it, and the ways to its steering wheel and its gauges.</summary>
public sealed class GarageCabinMenuPanel : GaragePanel
{
    [Authored] GarageMenuTile steeringWheelButton, gaugeClusterButton;
    [Authored] CabinOverlay cabinOverlay;

    public override void Tick(float deltaTime) => cabinOverlay.TickShowroom(deltaTime, Stage.PreviewIdleRpm, Stage.PreviewRedlineRpm);

    protected override void OnBind()
    {
        Wire(steeringWheelButton.Button, Garage.OpenSteeringWheel);
        Wire(gaugeClusterButton.Button, Garage.OpenGaugeCluster);
    }

    // By themselves the gauges wear the face of the car that races.
    protected override void OnEnter()
    {
        cabinOverlay.EnterShowroom();
        cabinOverlay.Gauges?.Current?.ApplyStyle(GaugeFaceInventory.ThemeOf(Garage.InventoryOwnedCar), GaugeClusterSettings.Brightness);
    }
}
