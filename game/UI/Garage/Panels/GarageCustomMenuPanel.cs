/*
 * Wires four tiles to the garage's views and, on each entry, shows them as open or not. Stickers
 * have a condition of their own, while body work, fabrication and underglow share one.
 */
using Vantor.App;
using Vantor.UI.Framework;

namespace Vantor.UI.Garage;

/// <summary>The ways to stickers, body work, fabrication and underglow.</summary>
public sealed class GarageCustomMenuPanel : GaragePanel
{
    [Authored] GarageMenuTile stickersButton, bodyworkButton, fabricationButton, underglowButton;

    /// <summary>
    /// The pattern gives false, not an exception, while Garage is null.
    /// </summary>
    public bool StickersOpen => Garage is { CanOpenStickers: true };
    public bool AdvancedOpen => Garage is { CanOpenAdvanced: true };

    protected override void OnBind()
    {
        Wire(stickersButton.Button, Garage.OpenStickers);
        Wire(bodyworkButton.Button, Garage.OpenBody);
        Wire(fabricationButton.Button, Garage.OpenFabrication);
        Wire(underglowButton.Button, Garage.OpenUnderglow);
    }

    protected override void OnEnter()
    {
        // Read only on entry, so a change made while the menu is open shows the next time.
        stickersButton.Show(StickersOpen, FeatureId.GarageStickers, ComingSoonNotice.Stickers);
        bodyworkButton.Show(AdvancedOpen, FeatureId.GarageAdvanced, ComingSoonNotice.GarageExtras);
        fabricationButton.Show(AdvancedOpen, FeatureId.GarageAdvanced, ComingSoonNotice.GarageExtras);
        underglowButton.Show(AdvancedOpen, FeatureId.GarageAdvanced, ComingSoonNotice.Underglow);
    }
}
