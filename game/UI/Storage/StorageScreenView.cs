/*
 * Runs the storage screen: OnBind wires the buttons, OnShow takes over the open request and
 * subscribes to the wallets and inventories, and Tick redraws. Events and choices only set the
 * dirty flag, so many changes between two ticks cost a single Refresh. Tick also polls the
 * booster, whose remaining time runs down by itself. What OnBind and OnShow attach, OnUnbind and
 * OnHide must detach one for one.
 */
using Vantor.Places;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Rewards;
using Vantor.UI.Widgets;

namespace Vantor.UI.Storage;

/// <summary>All that the player owns besides cars: parts, coupons and boosters, each with a way to its place in the garage.</summary>
public sealed partial class StorageScreenView : ScreenController
{
    const float BoosterRefreshSeconds = 1f;

    // Tabs and filters stand in the order of their enumerations.
    [Authored] CatalogTab[] primaryTabs = [];
    [Authored] ChoiceChip[] partFilters = [];
    [Authored] Button sortButton;
    [Authored] ScrollView scroll;
    [Authored] StorageBoosterCard boosterCard;

    /// <summary>
    /// Keeps the very delegates that were bound, because a lambda written again in OnUnbind would
    /// be a different object.
    /// </summary>
    readonly List<(Button Button, Action Click)> wired = [];
    /// <summary>
    /// Taken from OpenRequest in OnShow; setting OpenRequest later does not touch a screen already
    /// showing.
    /// </summary>
    StorageOpenRequest context;
    StorageTab tab;
    StoragePartFilter filter;
    StorageSort sort;
    PopupHandle? sortMenu;
    float nextBoosterRefresh;
    bool dirty;
    /// <summary>
    /// The screen size at the last FitDock. Tick compares it to notice a resize.
    /// </summary>
    Int2 fittedSize;

    /// <summary>
    /// Static values outlive any one screen, so they go back to their starting values when the game
    /// loop resets.
    /// </summary>
    static StorageScreenView() => GameLoop.Resetting += () => (Enabled, DefaultTab, OpenRequest) = (false, StorageTab.All, default);

    /// <summary>Off for players; it opens together with the held features.</summary>
    public static new bool Enabled { get => field || !ComingSoonNotice.Held; set; }

    /// <summary>The tab that was last chosen.</summary>
    public static StorageTab DefaultTab { get; private set; }

    /// <summary>
    /// Has to be set before the screen is shown, since OnShow reads it.
    /// </summary>
    public static StorageOpenRequest OpenRequest { get; set; }

    public override void Tick()
    {
        if (Leaving) return;
        if (dirty || Screen.Size != fittedSize) Refresh();
        // A Refresh just above has already moved the time on, so the booster is not read twice in
        // one tick.
        if (Time.UnscaledNow < nextBoosterRefresh || tab is not (StorageTab.All or StorageTab.Boosters)) return;
        nextBoosterRefresh = Time.UnscaledNow + BoosterRefreshSeconds;
        StorageBoosterState booster = StorageBoosterProvider.Read();
        // Showing or hiding the card alters the layout, the empty notice and the dock, so it takes
        // a full Refresh. This happens on the All tab when the last second runs out and no booster
        // is owned. Otherwise only the card's status is updated.
        if (ShowsBooster(booster) != boosterCard.Node.Active) Refresh();
        else if (boosterCard.Node.Active) boosterCard.RefreshStatus(booster);
    }

    protected override void OnBind()
    {
        // The loop variables are new in each round, so each handler keeps its own index.
        foreach (var (index, each) in primaryTabs.Index()) wired.Add((each.Button, () => SelectTab((StorageTab)index)));
        foreach (var (index, chip) in partFilters.Index())
            wired.Add((chip.Node.Get<Button>()!, () => SelectFilter((StoragePartFilter)index)));
        wired.Add((sortButton, OpenSortMenu));
        wired.Add((boosterCard.Button, BoosterPopup.Show));
        foreach (var (button, click) in wired) BindButton(button, click);
        scroll.Scrolled += OnScrolled;
    }

    protected override void OnUnbind()
    {
        foreach (var (button, click) in wired) UnbindButton(button, click);
        wired.Clear();
        scroll.Scrolled -= OnScrolled;
    }

    protected override void OnShow()
    {
        context = OpenRequest;
        tab = OpenRequest.InitialTab;
        filter = StoragePartFilter.All;
        sort = StorageSort.Relevance;
        CouponWallet.Changed += MarkDirty;
        BoosterWallet.Changed += MarkDirty;
        BoosterService.Changed += MarkDirty;
        ItemInventory.Changed += MarkDirty;
        CarInventory.Changed += MarkDirty;
        LocalizationService.Changed += MarkDirty;
        ItemMoves.ReconcileLooks();
        StartFromTop();
        // Drawn at once rather than on the next Tick, so the screen does not appear with old
        // content.
        Refresh();
        MenuAreaManager.Instance?.Get<GarageArea>()?.StorageCamera?.SetViewAngle("Storage", immediate: true);
    }

    protected override void OnHide()
    {
        CouponWallet.Changed -= MarkDirty;
        BoosterWallet.Changed -= MarkDirty;
        BoosterService.Changed -= MarkDirty;
        ItemInventory.Changed -= MarkDirty;
        CarInventory.Changed -= MarkDirty;
        LocalizationService.Changed -= MarkDirty;
    }

    void MarkDirty() => dirty = true;

    /// <summary>
    /// For events that pass an argument; the overload above serves those without one.
    /// </summary>
    void MarkDirty<T>(T changed) => dirty = true;

    void OnScrolled(Vector2 position) => RefreshArtwork();

    void SelectTab(StorageTab wanted)
    {
        // Tapping the current tab keeps the scroll position and the order of the parts.
        if (wanted == tab) return;
        DefaultTab = tab = wanted;
        StartFromTop();
    }

    void SelectFilter(StoragePartFilter wanted)
    {
        filter = wanted;
        StartFromTop();
    }

    void SelectSort(StorageSort wanted)
    {
        sort = wanted;
        StartFromTop();
    }

    void OpenSortMenu()
    {
        // An earlier menu is closed first, so that two never stand open together.
        sortMenu?.Close();
        sortMenu = PopupService.Instance.ShowContextMenu(
            sortButton.Node.Rect(),
            [
                .. Enum.GetValues<StorageSort>().Select(each => new PopupButtonDefinition(
                    NameOf(each), _ => SelectSort(each), textColor: each == sort ? MenuStyle.Accent : null)),
            ]);
    }

    /// <summary>
    /// Used when the list itself changes. Clearing the order lets the plain sort through again,
    /// whereas MarkDirty leaves it and the scroll position alone. The redraw itself waits for a
    /// Refresh.
    /// </summary>
    void StartFromTop()
    {
        dirty = true;
        order.Clear();
        scroll.Stop();
        scroll.Content.Position = Vector2.Zero;
    }
}
