using Vantor.BodySculpt;
using Vantor.Car;

namespace Vantor.UI.Garage;

// What panels have changed on the car is stored here, since an authored look has a store of its own; and they may hide the way back.
public sealed partial class GarageScreenView
{
    /// <summary>For a panel that has stored a change.</summary>
    public void NotifyCustomizationChanged()
    {
        SaveAuthoringIfActive();
        Stage.ApplySelectedCustomizationToPreview();
    }

    public void NotifyStanceChanged() => NotifyCustomizationChanged();
    public void NotifyTiresChanged() => NotifyCustomizationChanged();

    public void PersistFabrication(string encoded)
    {
        GarageCustomizationStore.SetFabricationState(SelectionState.SelectedCar, encoded);
        SaveAuthoringIfActive();
    }

    /// <summary>Stores what is on the car in the bay as its stickers.</summary>
    public void PersistDecals()
    {
        if (Stage.DecalRenderer is not { } renderer) return;
        GarageCustomizationStore.SetDecals(SelectionState.SelectedCar, [.. renderer.Placements]);
        SaveAuthoringIfActive();
    }

    /// <summary>In the stickers' view the panel has the car to itself. Anywhere else this only gives the back plaque back.</summary>
    public void SetStickerChrome(bool showBack, bool showRailing)
    {
        if (Current != GarageView.Stickers)
        {
            if (showBack) SetBackStoodDown(false);
            return;
        }
        Manager?.SetCurrentScreenRailingVisible(this, showRailing);
        SetBackStoodDown(!showBack);
        SetShown(garageRow, false);
        SetShown(garageGrid, false);
        SetShown(rimGrid, false);
        SetShown(partGrid, false);
    }

    public void SetStickerChromeHidden(bool hidden) => SetStickerChrome(showBack: !hidden, showRailing: !hidden);

    public void RefreshStickerPicker()
    {
        if (Current == GarageView.Stickers) stickerPanel?.RefreshLibrary();
    }

    public void CloseStickerEditor() => Leave(GarageView.Stickers);
    public void CloseBodyEditor() => Leave(GarageView.Body);

    public void SetBodyBackVisible(bool visible)
    {
        if (visible || Current == GarageView.Body) SetBackStoodDown(!visible);
    }

    /// <param name="front">Which axle the camera goes to; none for both.</param>
    public void FocusStanceAxle(bool? front)
    {
        if (Current != GarageView.Suspension) return;
        string shot = front switch { true => "SuspensionFront", false => "SuspensionRear", null => "SuspensionAll" };
        Stage.GarageCamera?.SetViewAngle(shot, immediate: false);
    }

    void PersistBodyState(Resident body)
    {
        if (!BodySculptApplicator.TryEncode(body, out string state)) return;
        GarageCustomizationStore.SetBodyState(SelectionState.SelectedCar, body.State.IsStock ? "" : state);
        SaveAuthoringIfActive();
    }
}
