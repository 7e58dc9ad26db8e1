using Vantor.Car.Decals;
using Vantor.Data;

namespace Vantor.UI.Garage;

// The stickers on the car in the bay, and what their panel asks of the screen.
public sealed partial class GarageScreenView
{
    CarDecalRenderer decalRenderer;

    /// <summary>Null for a car that takes no stickers. The panels also ask it where a pointer meets the car.</summary>
    public CarDecalRenderer DecalRenderer => decalRenderer.OrNull();

    /// <summary>Stores what is on the car in the bay as its stickers.</summary>
    public void PersistDecals()
    {
        if (DecalRenderer is not { } renderer) return;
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

    void ApplySavedDecalsToPreview()
    {
        (decalRenderer, fabricationRuntime) = (null, null);
        if (CarDecalRenderer.Ensure(PreviewCar?.Node) is not { } renderer) return;
        decalRenderer = renderer;
        FollowBody(PreviewBody);
        decalRenderer.SetPlacements(GarageCustomizationStore.GetDecals(SelectionState.SelectedCar));
        ExhaustExitHoles.Refresh(PreviewCar.Node);
        ApplySavedFabricationToPreview();
    }
}
