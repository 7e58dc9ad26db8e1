using Vantor.BodySculpt;
using Vantor.Car;
using Vantor.Car.Decals;
using Vantor.Car.Look;

namespace Vantor.UI.Garage;

// The shape of the car, and the stickers and parts that lie on it. What panels change lives on this car until they store it.
public sealed partial class GarageStage
{
    CarDecalRenderer? decalRenderer;
    CarFabricationRuntime? fabricationRuntime;
    bool bodyStateLoaded, bodyDragging;

    /// <summary>The panels also ask it where a pointer meets the car.</summary>
    public CarDecalRenderer? DecalRenderer => decalRenderer.OrNull();

    public CarFabricationRuntime? FabricationRuntime => fabricationRuntime.OrNull();

    Resident? PreviewBody => BodySculptApplicator.Find(PreviewCar?.Node);

    /// <summary>Gives the car its stored shape back.</summary>
    public void DiscardBodyEdits()
    {
        if (PreviewBody is not { IsWarm: true } body) return;
        BodySculptApplicator.LoadOrStock(body, GarageCustomizationStore.GetBodyState(SelectionState.SelectedCar));
        ReshapeBodyDependents(body);
    }

    /// <summary>
    /// Makes the car in the bay wear its stored shape, once: later calls keep a shape that is being worked on. A factory body is only
    /// made ready to bend when the player comes to bend it.
    /// </summary>
    public void PrepareBodySculptPreview()
    {
        bool editing = currentView() == GarageView.Body;
        string stored = GarageCustomizationStore.GetBodyState(SelectionState.SelectedCar);
        if (PreviewBody is not { } body || (!editing && !body.IsWarm && stored.Length == 0)) return;
        if (!BodySculptApplicator.Warm(body))
        {
            bodyPanel?.Detach();
            BodySculptEditingLibrary.Release();
            return;
        }
        if (!bodyStateLoaded)
        {
            BodySculptApplicator.LoadOrStock(body, stored);
            bodyStateLoaded = true;
        }
        FollowBody(body);
        if (!editing || bodyPanel == null) return;
        bodyPanel.AttachVisuals(Booth?.Node.FindInChildren<BoothVisuals>());
        if (BodySculptEditingLibrary.Load(body.Rig) is { } asset) bodyPanel.Prepare(body, asset);
        else bodyPanel.Detach();
    }

    /// <summary>Ties stickers and parts to the body, and lets rays meet it in the shape that it has.</summary>
    void FollowBody(Resident? body)
    {
        DecalRenderer?.AttachBody(body);
        DecalRenderer?.SetPlacementSurface(body is { IsWarm: true } ? BodySculptEditingLibrary.Load(body.Rig) : null);
        DecalRenderer?.FlushBody();
        FabricationRuntime?.AttachBody(body);
    }

    void ApplySavedDecalsToPreview()
    {
        (decalRenderer, fabricationRuntime) = (null, null);
        if (CarDecalRenderer.Ensure(PreviewCar?.Node) is not { } renderer) return;
        decalRenderer = renderer;
        FollowBody(PreviewBody);
        decalRenderer.SetPlacements(GarageCustomizationStore.GetDecals(SelectionState.SelectedCar));
        ExhaustExitHoles.Refresh(PreviewCar!.Node);
        ApplySavedFabricationToPreview();
    }

    void ApplySavedFabricationToPreview()
    {
        fabricationRuntime = CarFabricationRuntime.Ensure(PreviewCar?.Node);
        fabricationRuntime?.Apply(GarageCustomizationStore.GetFabricationState(SelectionState.SelectedCar), PreviewBody);
    }

    void ReshapeBodyDependents(Resident body)
    {
        DecalRenderer?.Reshape();
        ExhaustExitHoles.Refresh(PreviewCar?.Node);
        FabricationRuntime?.Rebuild();
    }

    // Parts do not go back to the factory shape, so they would stand in the air.
    void OnBodyPreviewRendered(Resident body, bool stockPreview)
    {
        DecalRenderer?.SetBodyStockPreview(stockPreview);
        if (!bodyDragging) FabricationRuntime?.SetHidden(stockPreview);
    }

    /// <summary>What lies on the body is laid out anew after a pull, and is not seen while it runs.</summary>
    void OnBodyDraggingChanged(bool dragging)
    {
        bodyDragging = dragging;
        DecalRenderer?.SetPatchesHidden(dragging);
        FabricationRuntime?.SetHidden(dragging);
        PreviewCar?.Node.FindInChildren<CarHangerController>()?.SetReshaping(dragging);
    }
}
