using Vantor.Car.Decals;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>
/// The stickers on the car's paint: a list of those that are there, the library, and the tools for the one in hand. The car shows
/// every change at once, but only <see cref="Commit"/> and a removal are stored.
/// </summary>
public sealed partial class GarageStickerPanel : GaragePanel
{
    const float MinSizeFraction = 0.03f, MaxSizeFraction = 1.2f;

    [Authored] Node homeGroup, libraryGroup, editGroup, tintPanel, previewTag;
    [Authored] Button[] viewButtons = [], finishButtons = [];
    [Authored] Button colourButton, bothSidesButton, layerButton, swapButton, favoriteButton, deleteButton, cancelButton, payButton;
    [Authored] GraphicSkin chipOn, chipOff;

    View view;

    /// <summary>Null while the player looks through the others.</summary>
    StickerInHand hand;

    /// <summary>What was in hand as the player left for a store, and how it lay.</summary>
    (StickerInHand Hand, DecalPlacement Placement)? interrupted;

    enum View { Home, Library, Edit }

    const int None = -1;

    /// <summary>Only on a car of the player's own do stickers come out of the drawer and cost anything.</summary>
    bool OwnedCar => Garage?.InventoryOwnedCar != null;

    CarDecalRenderer Renderer => Stage?.DecalRenderer!;
    Camera Camera => Stage?.AreaCamera!;
    DecalPlacement? Edited => hand?.Placement;
    bool TintOpen => hand is { TintBeforePicker: not null };
    StickerDefinition? EditedSticker => ContentRegistry.GetStickerById(Edited?.StickerId);

    /// <summary>Not while the player chooses a sticker or a colour.</summary>
    public bool TakesHand => view != View.Library && !TintOpen;

    public override UiRect Grip => moveKnob;

    public override bool OnBackRequested()
    {
        if (hand != null) OnCancel();
        else if (view == View.Library) Show(View.Home);
        else return false;
        return true;
    }

    public override void Tick(float deltaTime)
    {
        if (hand != null && Edited == null) EndEdit(View.Home);
        UpdatePointer();
        UpdateFrame(deltaTime);
        UpdatePins();
        if (view == View.Home) ReadyLibrary();
    }

    public void OpenLibrary()
    {
        DropVainSearch();
        Show(View.Library);
    }

    /// <summary>For a player who comes another way than back from a store.</summary>
    public void ForgetInterrupted() => interrupted = null;

    protected override void OnBind()
    {
        Wire(sizeSlider, MinSizeFraction, MaxSizeFraction, SetSize);
        Wire(colourButton, OpenTint);
        Wire(bothSidesButton, ToggleBothSides);
        Wire(layerButton, ToggleLayer);
        Wire(swapButton, BeginSwap);
        Wire(favoriteButton, ToggleFavorite);
        Wire(deleteButton, DeleteSelected);
        Wire(cancelButton, OnCancel);
        Wire(payButton, OnPay);
        foreach (var (index, button) in viewButtons.Index()) Wire(button, () => ShowView(index));
        foreach (var (index, button) in finishButtons.Index()) Wire(button, () => PickFinish(index));
        searchField.Changed += OnSearch;
        (textField.CharacterLimit, textField.KeepsCapitals) = (TextStickerArtwork.CharacterLimit, true);
        textField.Validate = (_, _, typed) => TextStickerArtwork.Supports(EditedSticker!, typed) ? typed : '\0';
        textField.Changed += OnTextChanged;
        libraryGrid.SelectionChanged += OnLibraryPicked;
        libraryGrid.Confirmed += OnLibraryPicked;
        layerGrid.SelectionChanged += OnLayerPicked;
        layerGrid.Confirmed += OnLayerPicked;
        BindTintPicker();
    }

    protected override void OnEnter()
    {
        hand = null!;
        gesture = Gesture.None;
        ClearSearch();
        Show(View.Home);
        if (CarFrame is { } car) Stage.BoothCamera?.AimFrom(car.DirectionToWorld(DoorView.Direction), DoorView.Pitch);
        ResumeEdit();
    }

    protected override void OnExit()
    {
        interrupted = Edited is { } placement ? (hand, placement.Copy()) : null;
        CancelEdit();
        DestroyPins();
        HideFrame();
        ShowGroup(null);
        ShowDock(shown: false, preview: false);
        Garage.SetStickerChromeHidden(false);
        Stage.BoothCamera?.MakeRoomForList(false);
        Stage.OrbitCamera?.ReleaseFocus();
    }

    void Show(View next)
    {
        view = next;
        Sync();
    }

    /// <summary>Every change ends here.</summary>
    void Sync()
    {
        if (Edited != null) view = View.Edit;
        else
        {
            hand = null!;
            if (view == View.Edit) view = View.Home;
        }

        ShowGroup(view switch { View.Home => homeGroup, View.Library => libraryGroup, _ => TintOpen ? tintPanel : editGroup });
        Garage.SetStickerChrome(showBack: view != View.Edit, showRailing: true);
        Stage.BoothCamera?.MakeRoomForList(view == View.Library);
        switch (view)
        {
            case View.Home: RefreshLayers(); break;
            case View.Library: RefreshLibrary(); break;
            case View.Edit: SyncEdit(); break;
        }
        SyncDock();
    }

    void ShowGroup(Node? shown)
    {
        foreach (Node group in (ReadOnlySpan<Node>)[homeGroup, libraryGroup, editGroup, tintPanel]) SetShown(group.Rect(), group == shown);
    }
}
