/*
 * Changes the sticker in hand: its size, turn, flip, finish, text and layer, and its swap or
 * removal. SelectDecal takes a placement in hand and derives from it the size share and the turn
 * that the controls work with. The edit methods then write to the placement itself and rebuild
 * through hand, so that the car shows the change. Cancelling and removing both finish in EndEdit,
 * which lets go of the hand and opens the next view. Between edits hand is null, so a method that
 * starts from a control checks hand or Edited before it touches anything.
 */
using Vantor.Audio;
using Vantor.Car.Decals;
using Vantor.UI.Popups;

namespace Vantor.UI.Garage;

// What can be done to the sticker in hand.
public sealed partial class GarageStickerPanel
{
    [Authored] Slider sizeSlider;
    [Authored] TextField textField;

    string brushStickerId, brushFinishId = StickerFinishCatalog.Default.Id;
    /// <summary>
    /// The longer side of the sticker as a share of its surface's size, held between
    /// MinSizeFraction and MaxSizeFraction.
    /// </summary>
    float sizeFraction = DefaultSize;

    /// <summary>How far the player has turned it from upright.</summary>
    float rotationDegrees;

    /// <summary>The sticker in hand, or the last that was.</summary>
    public string BrushStickerId => brushStickerId;

    /// <summary>
    /// Copies are used up by finish when a new sticker is stored, so one that already lies on the
    /// player's own car keeps the finish it was paid with.
    /// </summary>
    bool CanChangeFinish => hand is { EditingNew: true } || !OwnedCar;

    /// <param name="changed">How it lies in an edit that goes on.</param>
    void SelectDecal(int index, bool isNew, DecalPlacement? changed = null)
    {
        if (hand != null || Renderer?.PlacementAt(index) is not { } placement) return;
        hand = new StickerInHand(Stage, index, isNew);
        if (changed != null)
        {
            // The state of an interrupted edit has to be written first, because the size, finish,
            // text and turn below are all read from the placement.
            changed.CopyTo(placement);
            hand.Rebuild();
        }
        gesture = Gesture.None;
        framePositioned = false;
        // The floor keeps the division below from meeting a surface of size zero. A sticker 0.5
        // wide and 0.2 high on a surface of size 2 gives a share of 0.25, before clamping.
        float surface = Math.Max(Renderer.SurfaceSize(placement.SurfaceIndex), 1e-4f);
        sizeFraction = Maths.Clamp(Math.Max(placement.Width, placement.Height) / surface, MinSizeFraction, MaxSizeFraction);
        (brushStickerId, brushFinishId) = (placement.StickerId, StickerFinishCatalog.GetById(placement.Finish).Id);
        textField.SetWithoutNotice(placement.Text);
        if (Renderer.TryGetPlacementWorldAnchor(index, out Vector3 anchor))
        {
            Vector3 right = Camera.Node.Right;
            // For a sticker out of sight the camera's present right says nothing about how it will
            // be seen, so right is taken square to the line from the car to the anchor and to up.
            if (!FacesCamera(anchor))
            {
                AimAt(anchor);
                right = Vector3.Cross(anchor - CarFrame.Position, Vector3.Up);
            }
            // The stored rotation is the upright turn plus the player's own. Stored 30 with an
            // upright turn of 350 gives -320, which Repeat brings to 40.
            rotationDegrees = Maths.Repeat(placement.RotationDegrees - Renderer.UprightTurn(placement, right), 360);
            Stage.OrbitCamera?.FocusOn(anchor);
        }
        Show(View.Edit);
    }

    void SetSize(float value)
    {
        // The share is kept and shown even with nothing in hand; only the steps after the check
        // need a placement.
        sizeFraction = Maths.Clamp(value, MinSizeFraction, MaxSizeFraction);
        ShowSize();
        if (Edited is not { } placement) return;
        placement.SizeFraction = sizeFraction;
        SetDimensions(placement, Renderer.SurfaceSize(placement.SurfaceIndex));
        hand.Rebuild();
    }

    void SetRotation(float value)
    {
        // The upright part is won back from the old turn, so this must come before rotationDegrees
        // is overwritten. Stored 100 with a turn of 30 leaves 70 upright, and a new value of 45
        // then stores 115.
        float upright = Edited?.RotationDegrees - rotationDegrees ?? 0;
        rotationDegrees = Maths.Repeat(value, 360);
        if (Edited is not { } placement) return;
        placement.RotationDegrees = Maths.Repeat(value + upright, 360);
        hand.Rebuild();
    }

    void ToggleFlip()
    {
        if (Edited is not { } placement) return;
        placement.FlipHorizontal = !placement.FlipHorizontal;
        hand.Rebuild();
        Sync();
    }

    void PickFinish(int index)
    {
        if (Edited is not { } placement || !CanChangeFinish || StickerFinishCatalog.All.ElementAtOrDefault(index) is not { Id: { } id }) return;
        (brushFinishId, placement.Finish) = (id, StickerFinishCatalog.StoredId(id));
        hand.Rebuild();
        UIAudio.Play(UICue.Press);
        Sync();
    }

    /// <summary>A text of nothing but blanks and unknown signs leaves the sticker as it was.</summary>
    void OnTextChanged(string value)
    {
        if (EditedSticker is not { IsText: true } sticker || TextStickerArtwork.Sanitize(sticker, value).Trim() is not { Length: > 0 } text) return;
        Edited!.Text = text;
        // The share stays the same, but SetSize sets the dimensions again for the new text and
        // rebuilds the sticker.
        SetSize(sizeFraction);
    }

    void ToggleBothSides()
    {
        // RefusesMore only stands in the way of adding the twin; taking it off is possible at any
        // time while the sticker is new.
        if (hand is not { EditingNew: true } || (!hand.BothSides && RefusesMore())) return;
        hand.ToggleBothSides();
        Sync();
    }

    void ToggleLayer()
    {
        if (Edited == null || Renderer.Count < 2) return;
        hand.ToggleLayer();
        UIAudio.Play(UICue.Press);
        Sync();
    }

    void ToggleFavorite()
    {
        if (hand == null || string.IsNullOrEmpty(brushStickerId)) return;
        StickerInventory.ToggleFavorite(brushStickerId);
        UIAudio.Play(UICue.Press);
        Sync();
    }

    void BeginSwap()
    {
        if (hand == null) return;
        // The hand is kept while the library is open, and this flag makes OnLibraryPicked call
        // SwapTo instead of placing another sticker.
        hand.Swapping = true;
        view = View.Library;
        DropVainSearch();
        ShowGroup(libraryGroup);
        Garage.SetStickerChrome(showBack: true, showRailing: true);
        ShowDock(shown: false, preview: false);
        Stage.BoothCamera?.MakeRoomForList(true);
        RefreshLibrary();
    }

    void SwapTo(StickerDefinition sticker)
    {
        hand.Swapping = false;
        // With no placement left the panel goes home. A sticker that was already on the car has
        // its edit cancelled and a new one placed, while a new one is changed where it lies and
        // keeps its turn and size share.
        if (Edited is not { } placement) view = View.Home;
        else if (!hand.EditingNew)
        {
            // CancelEdit empties the hand, and SelectDecal takes nothing while a sticker is still
            // held.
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
        if (TintOpen) CloseTint(revert: true);
        else CancelEdit();
    }

    void CancelEdit()
    {
        if (Edited == null) return;
        // The next view depends on the hand, so it is read before EndEdit sets the hand to null.
        View next = hand.EditingNew ? View.Library : View.Home;
        hand.Cancel();
        EndEdit(next);
    }

    void ResumeEdit()
    {
        if (interrupted is not var (before, placement)) return;
        interrupted = null;
        // A new sticker is added again from a copy and selected at the index Add returns; one that
        // was already on the car is found at its old index.
        SelectDecal(before.EditingNew ? Renderer.Add(placement.Copy()) : before.Selected, before.EditingNew, placement);
        if (before.BothSides) ToggleBothSides();
    }

    void EndEdit(View next)
    {
        hand = null!;
        gesture = Gesture.None;
        HideFrame();
        Stage.OrbitCamera?.ReleaseFocus();
        Show(next);
    }

    void DeleteSelected()
    {
        if (Edited is not { } placement) return;
        // No question is asked where no paid copy is at stake: a new sticker, a free one or a car
        // that is not the player's. The same path is taken when there is no popup service.
        if (hand.EditingNew || !OwnedCar || EditedSticker is not { IsFree: false } sticker || PopupService.Instance is not { } popups)
        {
            RemoveSelected(null);
            return;
        }
        // The answer comes later, when another sticker may be in hand; the comparison with held
        // then leaves that one alone.
        StickerInHand held = hand;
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
            if (hand == held) RemoveSelected(placement);
        }
    }

    /// <param name="toDrawer">A limited sticker that goes back there.</param>
    void RemoveSelected(DecalPlacement? toDrawer)
    {
        if (Edited == null) return;
        if (toDrawer != null) StickerInventory.ReturnFromCar(toDrawer.StickerId, toDrawer.Finish);
        hand.Remove();
        Garage.PersistDecals();
        EndEdit(View.Home);
    }
}
