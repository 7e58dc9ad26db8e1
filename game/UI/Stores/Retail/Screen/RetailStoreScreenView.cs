using Vantor.UI.Framework;

namespace Vantor.UI.Stores;

/// <summary>
/// The parts store: the goods of one department on the shelves of its hall and as cards below them, one of them close up, or the
/// day's car. A rim or a hanger can be tried on the player's car.
/// </summary>
public sealed partial class RetailStoreScreenView : ScreenController, IOpensDirectly
{
    enum StoreView { Department, DailyCar, PartPreview }

    RetailStoreArea area;
    StoreView storeView;
    RetailDepartment department;
    IReadOnlyList<RetailStoreItem> items = [];
    int itemIndex;
    bool showingDetails;

    static RetailStoreScreenView() => GameLoop.Resetting += () => (RequestedIntent, RequestedCarInstanceId) = (StoreIntent.Rims, "");

    /// <summary>What the next showing opens with, and the car that parts are tried on; without one it is the active car.</summary>
    public static StoreIntent RequestedIntent { get; set; }
    public static string RequestedCarInstanceId { get; set; } = "";

    public override bool HasInternalBack => storeView == StoreView.PartPreview || (storeView == StoreView.Department && showingDetails);

    static OwnedCarData? ContextCar => CarInventory.GetByInstanceId(RequestedCarInstanceId) ?? CarInventory.ActiveCar;

    bool IsBrowsing => !showingDetails || items.Count == 0;
    RetailStoreItem FocusedItem => items.Count == 0 ? null! : items[Math.Clamp(itemIndex, 0, items.Count - 1)];

    /// <summary>Without a hall, or models to put in it, the cards are all there is.</summary>
    bool UsesUiCatalog => area == null || area.UsesUiCatalog(department);

    IEnumerable<(Button Button, Action Action)> Bindings =>
    [
        (catalogueButton, OpenRimCatalogue), (previousButton, StepBack), (nextButton, StepOn),
        (leftActionButton, OnLeftAction), (buyButton, BuyFocusedItem), (rightActionButton, OnRightAction),
    ];

    /// <summary>"--view Hangers" opens with those.</summary>
    public void PrepareDirectOpen(Arguments arguments) => RequestedIntent = arguments.Get("view", StoreIntent.Rims);

    public override bool OnBackRequested()
    {
        if (!HasInternalBack) return false;
        if (storeView == StoreView.PartPreview)
        {
            storeView = StoreView.Department;
            area.EndPartPreview(restoreFocusedItem: true);
            area.AtCut(ShowPanel);
        }
        else
        {
            showingDetails = false;
            area?.ExitProductFocus();
            Refresh();
        }
        MenuNavigator.RefreshBackState();
        return true;
    }

    protected override void OnBind()
    {
        foreach (var (button, action) in Bindings) BindButton(button, action);
        LocalizationService.Changed += OnLocaleChanged;
    }

    protected override void OnUnbind()
    {
        foreach (var (button, action) in Bindings) UnbindButton(button, action);
        LocalizationService.Changed -= OnLocaleChanged;
    }

    protected override void OnShow()
    {
        RimInventory.Reconcile();
        SteeringWheelInventory.Reconcile();
        HangerInventory.Reconcile();
        StickerInventory.Reconcile();
        StoreWallets.Watch(OnWalletChanged);
        area = MenuAreaManager.Instance?.Get<RetailStoreArea>()!;
        area?.DepartmentChanged += OnDepartmentChanged;
        area?.ItemTapped += OnItemTapped;
        if (RequestedIntent == StoreIntent.DailyCar) ShowDailyCar(immediate: true);
        else ShowDepartment(DepartmentOf(RequestedIntent), immediate: true);
    }

    protected override void OnHide()
    {
        StoreWallets.Unwatch(OnWalletChanged);
        area.OrNull()?.DepartmentChanged -= OnDepartmentChanged;
        area.OrNull()?.ItemTapped -= OnItemTapped;
        ClearWorldCatalog();
        area.OrNull()?.AreaCamera.SeenPart = null;
        (area, showingDetails, hallEnd) = (null!, false, 0f);
    }

    static RetailDepartment DepartmentOf(StoreIntent intent) => intent switch
    {
        StoreIntent.SteeringWheels => RetailDepartment.Steering,
        StoreIntent.Hangers => RetailDepartment.Hangers,
        StoreIntent.Stickers => RetailDepartment.Stickers,
        _ => RetailDepartment.Wheels,
    };

    void OnLocaleChanged()
    {
        if (!Visible) return;
        if (storeView == StoreView.DailyCar) ShowDailyCar(immediate: true);
        else if (storeView == StoreView.Department) Refresh();
    }

    void OnWalletChanged()
    {
        if (storeView != StoreView.DailyCar && !IsBrowsing) WriteBuy(FocusedItem);
    }
}
