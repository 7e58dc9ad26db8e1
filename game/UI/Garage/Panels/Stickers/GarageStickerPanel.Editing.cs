using Vantor.Audio;
using Vantor.Car.Decals;
using Vantor.Data;
using Vantor.Economy;
using Vantor.Engine.UI;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// What can be done to the sticker in hand.
public sealed partial class GarageStickerPanel
{
    [Authored] Slider sizeSlider;
    [Authored] TextField textField;

    /// <summary>The sticker was placed in this edit, so that its finish is still open and cancelling removes it.</summary>
    bool editingNew;

    /// <summary>An older sticker as it was before this edit, and its place among the others.</summary>
    DecalPlacement snapshot;
    int snapshotIndex;

    string brushStickerId, brushFinishId = StickerFinishCatalog.Default.Id;
    float sizeFraction = DefaultSize, rotationDegrees;

    /// <summary>The sticker in hand, or the last that was.</summary>
    public string BrushStickerId => brushStickerId;

    bool CanChangeFinish => editingNew || !OwnedCar;

    void SelectDecal(int index, bool isNew)
    {
        if (selected >= 0 || Renderer?.PlacementAt(index) is not { } placement) return;
        ForgetEdit();
        selected = index;
        editingNew = isNew;
        snapshot = isNew ? null : placement.Copy();
        snapshotIndex = index;
        framePositioned = false;
        float surface = Math.Max(Renderer.SurfaceSize(placement.SurfaceIndex), 1e-4f);
        sizeFraction = Maths.Clamp(Math.Max(placement.Width, placement.Height) / surface, MinSizeFraction, MaxSizeFraction);
        rotationDegrees = Maths.Repeat(placement.RotationDegrees, 360);
        (brushStickerId, brushFinishId) = (placement.StickerId, StickerFinishCatalog.GetById(placement.Finish).Id);
        textField.SetWithoutNotice(placement.Text);
        if (Renderer.TryGetPlacementWorldAnchor(index, out Vector3 anchor))
        {
            if (!FacesCamera(anchor)) AimAt(anchor);
            Stage.OrbitCamera?.FocusOn(anchor);
        }
        Show(View.Edit);
    }

    /// <summary>Brings the car in line with the placement in hand.</summary>
    void Rebuild()
    {
        Renderer.Rebuild(selected);
        UpdateTwin();
    }

    void SetSize(float value)
    {
        sizeFraction = Maths.Clamp(value, MinSizeFraction, MaxSizeFraction);
        ShowSize();
        if (Edited is not { } placement) return;
        placement.SizeFraction = sizeFraction;
        SetDimensions(placement, Renderer.SurfaceSize(placement.SurfaceIndex));
        Rebuild();
    }

    void SetRotation(float value)
    {
        rotationDegrees = Maths.Repeat(value, 360);
        if (Edited is not { } placement) return;
        placement.RotationDegrees = rotationDegrees;
        Rebuild();
    }

    void ToggleFlip()
    {
        if (Edited is not { } placement) return;
        placement.FlipHorizontal = !placement.FlipHorizontal;
        Rebuild();
        Sync();
    }

    void PickFinish(int index)
    {
        if (Edited is not { } placement || !CanChangeFinish || StickerFinishCatalog.All.ElementAtOrDefault(index) is not { Id: { } id }) return;
        (brushFinishId, placement.Finish) = (id, StickerFinishCatalog.StoredId(id));
        Rebuild();
        UIAudio.Play(UICue.Press);
        Sync();
    }

    /// <summary>A text of nothing but blanks and unknown signs leaves the sticker as it was.</summary>
    void OnTextChanged(string value)
    {
        if (EditedSticker is not { IsText: true } sticker || TextStickerArtwork.Sanitize(sticker, value).Trim() is not { Length: > 0 } text) return;
        Edited.Text = text;
        SetSize(sizeFraction);
    }

    void ToggleFavorite()
    {
        if (selected < 0 || string.IsNullOrEmpty(brushStickerId)) return;
        StickerInventory.ToggleFavorite(brushStickerId);
        UIAudio.Play(UICue.Press);
        Sync();
    }

    void BeginSwap()
    {
        if (selected < 0) return;
        (swapping, view) = (true, View.Library);
        (editGroup.Active, homeGroup.Active, libraryGroup.Active) = (false, false, true);
        Garage.SetStickerChrome(showBack: true, showRailing: true);
        ShowDock(shown: false, preview: false);
        RefreshLibrary();
    }

    void SwapTo(StickerDefinition sticker)
    {
        swapping = false;
        if (Edited is not { } placement) view = View.Home;
        else if (!editingNew)
        {
            CancelEdit();
            PlaceNew(sticker);
        }
        else
        {
            (brushStickerId, brushFinishId) = (sticker.Id, StartingFinish(sticker));
            (placement.StickerId, placement.Text, placement.Tint) = (sticker.Id, sticker.IsText ? DefaultText : null, TintFor(sticker));
            placement.Finish = StickerFinishCatalog.StoredId(brushFinishId);
            textField.SetWithoutNotice(placement.Text);
            SetSize(sizeFraction);
            view = View.Edit;
        }
        Sync();
    }

    void OnCancel()
    {
        if (tintOpen) CloseTint(revert: true);
        else CancelEdit();
    }

    void CancelEdit()
    {
        if (Edited is not { } placement) return;
        bool wasNew = editingNew;
        RemoveTwin();
        if (wasNew) Renderer.RemoveAt(selected);
        else
        {
            snapshot.CopyTo(placement);
            if (selected == snapshotIndex) Renderer.Rebuild(selected);
            else MoveTo(snapshotIndex);
        }
        EndEdit(wasNew ? View.Library : View.Home);
    }

    void EndEdit(View next)
    {
        ForgetEdit();
        HideFrame();
        Stage.OrbitCamera?.ReleaseFocus();
        Show(next);
    }

    void ForgetEdit()
    {
        bothSides = false;
        tintOpen = false;
        swapping = false;
        editingNew = false;
        selected = None;
        twin = None;
        snapshot = null;
        gesture = Gesture.None;
    }

    void DeleteSelected()
    {
        if (Edited is not { } placement) return;
        if (editingNew || !OwnedCar || EditedSticker is not { IsFree: false } sticker || PopupService.Instance is not { } popups)
        {
            RemoveSelected(null);
            return;
        }
        int index = selected;
        bool peels = StickerInventory.ReturnsWhenRemoved(sticker.Id);
        string name = TitleOf(sticker);
        PopupButtonDefinition[] buttons =
        [
            new(peels ? "PEEL OFF" : "SCRAPE OFF", _ => RemoveIfStillThere(), style: PopupButtonStyle.Act),
            new("CANCEL", style: PopupButtonStyle.Cancel),
        ];
        popups.Show(new PopupRequest(
            peels ? "Peel Off Sticker" : "Scrape Off Sticker",
            peels ? $"Peeling {name} off puts it back in your drawer." : $"Scraping {name} off destroys it for good.", buttons));

        void RemoveIfStillThere()
        {
            if (selected == index) RemoveSelected(placement);
        }
    }

    /// <param name="toDrawer">A limited sticker that goes back there.</param>
    void RemoveSelected(DecalPlacement toDrawer)
    {
        if (Edited == null) return;
        RemoveTwin();
        if (toDrawer != null) StickerInventory.ReturnFromCar(toDrawer.StickerId, toDrawer.Finish);
        Renderer.RemoveAt(selected);
        Garage.PersistDecals();
        EndEdit(View.Home);
    }
}
