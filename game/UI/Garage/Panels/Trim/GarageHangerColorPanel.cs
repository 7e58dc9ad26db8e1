/*
 * Colours one hanger at a time, with a single row of swatches serving both ring and strap. The
 * chips choose the channel, a swatch stores its colour for the current mount and channel, and Sync
 * redraws everything from the stored selection.
 */
namespace Vantor.UI.Garage;

/// <summary>The colours of a hanger's ring and of its strap.</summary>
public sealed class GarageHangerColorPanel : GaragePanel
{
    [Authored] PaintPin ringChip, strapChip;
    [Authored] ColourChoice[] swatches = [];

    HangerMountPosition mount;
    HangerColorChannel channel;

    public void ConfigureMount(HangerMountPosition position)
    {
        mount = position;
        // While closed it only notes the mount; OnEnter draws it later.
        if (Active) Sync();
    }

    protected override void OnBind()
    {
        Wire(ringChip.Button, () => Edit(HangerColorChannel.Ring));
        Wire(strapChip.Button, () => Edit(HangerColorChannel.Strap));
        // Paired by position up to the shorter list, so a swatch beyond the catalogue's end gets
        // no action.
        foreach (var (swatch, color) in swatches.Zip(HangerColorCatalog.All)) Wire(swatch.Button, () => Pick(color));
    }

    protected override void OnEnter() => Edit(HangerColorChannel.Ring);

    void Edit(HangerColorChannel wanted)
    {
        channel = wanted;
        Sync();
    }

    void Pick(PaintColor color)
    {
        // The selection takes the colour only when the inventory reports that it did not.
        if (!HangerInventory.SetColor(Garage.InventoryOwnedCar, mount, channel, color.Id))
            SelectionState.SetSelectedHangerColor(mount, channel, color.Id);
        Garage.NotifyCustomizationChanged();
        Sync();
    }

    void Sync()
    {
        HangerSlotCustomization slot = SelectionState.GetSelectedHanger(mount);
        bool ring = channel == HangerColorChannel.Ring;
        ringChip.Show(slot.RingColor.Color, selected: ring);
        strapChip.Show(slot.StrapColor.Color, selected: !ring);
        string chosenId = (ring ? slot.RingColor : slot.StrapColor).Id;
        ColourChoice.Show(swatches, HangerColorCatalog.All, chosenId, chosenId);
    }
}
