/*
 * Wires two tiles to the front hangers and lights, and on each entry shows both as held, each with
 * its own notice, without testing any condition.
 */
using Vantor.UI.Framework;

namespace Vantor.UI.Garage;

/// <summary>What can be changed at the car's nose.</summary>
public sealed class GarageFrontMenuPanel : GaragePanel
{
    [Authored] GarageMenuTile hangerButton, lightsButton;

    protected override void OnBind()
    {
        Wire(hangerButton.Button, Garage.OpenFrontHangers);
        Wire(lightsButton.Button, Garage.OpenFrontLights);
    }

    protected override void OnEnter()
    {
        hangerButton.ShowHeld(ComingSoonNotice.Hangers);
        lightsButton.ShowHeld(ComingSoonNotice.LightWeave);
    }
}
