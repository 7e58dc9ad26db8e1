/*
 * Leads from the tail menu to its four views and, on each entry, marks the held tiles and points
 * the exhaust marker at the previewed car.
 */
using Vantor.Car.Look;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>What can be changed at the car's tail.</summary>
public sealed class GarageRearMenuPanel : GaragePanel
{
    [Authored] GarageMenuTile exhaustButton, spoilerButton, hangerButton, lightsButton;
    [Authored] GarageTileRow lowestRow;
    [Authored] WorldAnchoredPoint exhaustPipe;

    protected override void OnBind()
    {
        Wire(exhaustButton.Button, Garage.OpenExhaustMenu);
        Wire(spoilerButton.Button, Garage.OpenSpoiler);
        Wire(hangerButton.Button, Garage.OpenRearHangers);
        Wire(lightsButton.Button, Garage.OpenRearLights);
    }

    protected override void OnEnter()
    {
        hangerButton.ShowHeld(ComingSoonNotice.Hangers);
        lightsButton.ShowHeld(ComingSoonNotice.LightWeave);
        // The row goes low only if both features are held. SetLow reads each tile's IsHeld, so the
        // ShowHeld calls must come first.
        lowestRow.SetLow(ComingSoonNotice.Hangers && ComingSoonNotice.LightWeave);
        // Becomes null if there is no preview car, tip set or anchor.
        exhaustPipe.Target = Stage.PreviewCar?.Node.FindInChildren<ExhaustTipSet>()?.TipAnchors.FirstOrDefault();
    }
}
