using Vantor.Car;
using Vantor.Car.Decals;
using Vantor.Data;

namespace Vantor.UI.Garage;

// The stickers on the car in the bay.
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

    void ApplySavedDecalsToPreview()
    {
        decalRenderer = null;
        if (CarDecalRenderer.Ensure(PreviewCar?.Node) is not { } renderer) return;
        decalRenderer = renderer;
        decalRenderer.AttachBody(BodySculptApplicator.Find(PreviewCar.Node));
        decalRenderer.SetPlacements(GarageCustomizationStore.GetDecals(SelectionState.SelectedCar));
        ExhaustExitHoles.Refresh(PreviewCar.Node);
    }
}
