/*
 * Runs the garage screen from binding to hiding. Other screens leave their wishes in the static
 * Pending properties, and OnShow takes them up: RestoreViews first decides the page and the mode,
 * then the stage gets its camera and car, and last a requested panel opens. Tick drives the stage,
 * the panels and the pointer until the screen starts leaving. OnBeginHide detaches what OnShow
 * attached, stores held changes and clears the stage; OnHide then closes the menu panel and
 * releases the preview pictures.
 */
using Vantor.Rendering;
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>
/// The garage: the player's cars, one of them standing in the bay, and all that can be done to it. This file holds the screen's life
/// from binding to hiding; each other concern has a file of its own.
/// </summary>
public sealed partial class GarageScreenView : ScreenController, IRouteHost
{
    static readonly Type RouteScreen = typeof(GarageScreenView);

    /// <summary>
    /// Made at the first showing and kept for later ones. Tick uses it without a null check, so
    /// OnShow has to come before the first tick.
    /// </summary>
    PictureUploads pictures;

    /// <summary>
    /// The requests are static and outlive any one screen, so a game reset has to drop them, or an
    /// old one would steer the next showing.
    /// </summary>
    static GarageScreenView() => GameLoop.Resetting += () =>
    {
        PendingStarterSelection = PendingRetailReturn = PendingPerformance = PendingUnlockIsNew = false;
        PendingUnlockInstanceId = null;
        ClearStorageRequest();
    };

    // What other screens ask of the garage. Each is taken once, when it is next shown.
    public static string? PendingUnlockInstanceId { get; set; }
    /// <summary>
    /// Counts only together with an instance id that finds a car; it then starts the arrival scene.
    /// </summary>
    public static bool PendingUnlockIsNew { get; set; }
    public static bool PendingStarterSelection { get; set; }
    public static bool PendingRetailReturn { get; set; }
    public static bool PendingPerformance { get; set; }
    /// <summary>
    /// This or PendingStoragePart is what opens the storage from OnShow. A car id or copy id alone
    /// does not.
    /// </summary>
    public static CouponCategory? PendingStorageCoupon { get; set; }
    public static ItemKind? PendingStoragePart { get; set; }
    public static string? PendingStorageCarId { get; set; }
    public static string? PendingStorageCopyId { get; set; }

    public GarageStage Stage { get; private set; }

    public static string Text(string key, string english) => LocalizationService.Get(key, english);

    public override void Tick()
    {
        if (Leaving) return;
        float dt = Time.UnscaledFrame;
        pictures.Step();
        Stage.Tick(dt);
        TickArrival(dt);
        TickCarList();
        TickPendingPanel(dt);
        TickCarCareGuide(dt);
        TickPendingOrbit(dt);
        TickActivePanel(dt);
        // No orbit, sway or tap while the stage changes over. The pointer is read once, so all
        // three judge the same state.
        if (!stageTransitionActive)
        {
            var pointer = StagePointer.Read();
            UpdateFreeOrbit(pointer);
            UpdateSway(pointer);
            UpdateCarListTap(pointer);
        }
        gaugePage.TickGaugePreview();
    }

    protected override void OnBind()
    {
        LocalizationService.Changed += OnLocaleChanged;
        // Current is handed over as a delegate, so the stage asks for the page of the moment and
        // not the one at binding.
        Stage = new GarageStage(bodyPanel, () => Current);
        BindPickers();
        BindMenuPanels();
        BindButton(partCancelButton, CancelPartTryOn);
        BindButton(partCartButton, PayPartTryOn);
        BindButton(loneCardShopButton, OpenSteeringWheelStore);
        BindButton(shopButton, OpenCarShop);
        BindButton(storageButton, OpenStorage);
        BindButton(skipArrivalButton, arrivalTitle.Skip);
        gaugePage.BindGaugePreview(this);
    }

    protected override void OnUnbind()
    {
        // This subscription lasts from bind to unbind, unlike those of OnShow, which is why
        // OnLocaleChanged checks Visible itself.
        LocalizationService.Changed -= OnLocaleChanged;
        UnbindMenuPanels();
        CarPreviewCards.ReleaseAll(previewHandles);
    }

    protected override void OnShow()
    {
        ClearPendingRimSelection();
        // Done before OnInventoryChanged is attached, so a change raised here does not reach a
        // screen that is only half set up.
        CarInventory.ReconcileActiveCar();
        CarInventory.Changed += OnInventoryChanged;
        CarPerformanceStore.UpgradePurchased += OnUpgradePurchasedForGuide;
        DialoguePlayer.DialogueProgressed += OnTalkGoesOn;
        DialoguePlayer.DialogueFinished += OnTalkOver;
        backStoodDown = backCoveredByCancel = false;
        // Has to precede the rest: it sets starterSelectionMode, which the steps below read.
        RestoreViews();

        // The request is cleared below whether or not a car was found, and also in starter
        // selection, so it cannot come up at a later showing.
        if (!starterSelectionMode && CarInventory.GetByInstanceId(PendingUnlockInstanceId) is { } newCar)
        {
            Focus(newCar);
            if (PendingUnlockIsNew) BeginArrival();
        }
        (PendingUnlockInstanceId, PendingUnlockIsNew) = (null, false);
        Stage.BindGarageCamera();
        if (!starterSelectionMode) Stage.SpawnPreviewCar(0);
        // RestoreViews drops the tried part on a fresh entry but keeps it on a return from a
        // store. The car was spawned anew just above, so the part has to go on again.
        if (previewedBoltOn != null) TryOnBoltOn(previewedBoltOn);
        OpenWheelsForFitRims();
        OpenDirectView();
        RefreshView(immediateCamera: true);
        // Holds for the one refresh above; later refreshes do not go back to the remembered index.
        restoreRememberedIndexOnce = false;
        pictures ??= new PictureUploads(Node.Tree());
        _ = RimPicture;     // the menu of a car shows it
        if (starterSelectionMode) ApplyStarterSelectionVisibility();

        // A performance request goes first; with both pending, the storage is not opened here.
        if (PendingPerformance) OpenRequestedPerformance();
        else if (PendingStoragePart != null || PendingStorageCoupon != null) OpenStorageRequest();
    }

    protected override void OnBeginHide()
    {
        ClearPendingRimSelection();
        partsAtLeaving = ItemInventory.All.Count;
        EndArrival();
        gaugePage.EndGaugeTryOn();
        // Comes before SelectActiveCar and Stage.Clear, while the selection and the stage are
        // still those that the changes were made on.
        StoreHeldChanges();
        stickerPanel?.SetActive(false, immediate: false);
        // These four mirror OnShow. One left attached would run twice after the next showing.
        CarInventory.Changed -= OnInventoryChanged;
        CarPerformanceStore.UpgradePurchased -= OnUpgradePurchasedForGuide;
        DialoguePlayer.DialogueProgressed -= OnTalkGoesOn;
        DialoguePlayer.DialogueFinished -= OnTalkOver;
        EndAuthoring();
        starterSelectionMode = starterSelectionHidden = false;
        CarInventory.SelectActiveCar();
        CarLoadoutKey.ClearScope();
        Stage.Clear();
    }

    protected override void OnHide()
    {
        DismissMissionGuide();
        MapCareerEvents.StopWaitingForStageOne();
        ShowMenuPanel(null, immediate: true);
        CarPreviewCards.ReleaseAll(previewHandles);
    }

    void OnLocaleChanged()
    {
        // A change while hidden needs nothing here, since OnShow refreshes the view anyway.
        if (Visible && !Leaving) RefreshView(immediateCamera: false);
    }

    // Back from a store the player finds the page that they left; any other way in begins at the cars.
    void RestoreViews()
    {
        starterSelectionMode = PendingStarterSelection;
        // Starter selection outranks a return, and without a focused owned car there is no page to
        // go back to. Both flags are used up either way.
        bool returning = PendingRetailReturn && !starterSelectionMode && FocusedOwned != null;
        PendingStarterSelection = PendingRetailReturn = false;
        if (returning)
        {
            SyncStackFromNavigator();
            restoreRememberedIndexOnce = true;
            Focus(FocusedOwned);
            // The booth is entered from that menu, and its camera takes over how the car is seen there.
            if (IsFreeOrbitView(Current)) Stage.CaptureBoothAngles(GarageView.SideMenu);
            return;
        }
        // A fresh entry forgets unfinished work. On the returning path above it is kept, and the
        // body panel puts its unpaid shape back when its session starts on the same rig.
        previewedBoltOn = null;
        stickerPanel?.ForgetInterrupted();
        bodyPanel?.ForgetInterrupted();
        ResetViews(starterSelectionMode ? GarageView.StarterCarPick : GarageView.CarList);
        if (!starterSelectionMode) EnsureFocusedOwnedCar();
    }
}
