/*
 * Controls which page of the shop is shown and how the player moves between them. Clicks, back and
 * OnShow go through SetTab, which settles the page and calls Rebuild; that clears the old cards,
 * lists the cars afresh, switches the pages and fills the one chosen. Tick rebuilds a list when
 * the story's day changes, and otherwise drives the loading bar, the rotators and the photos.
 * RequestedTab and Places are static, so they outlast a showing and let the player return to where
 * he was.
 */
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.UI.Stores;

/// <summary>Where cars are bought: a web site with a front page, the dealer's list, the used market and a page for each car.</summary>
public sealed partial class CarShopScreenView : ScreenController, IOpensDirectly
{
    [Authored] ScrollView list;
    [Authored] CarShopHomePageView homePage;
    [Authored] CarShopResultsPageView dealershipPage, marketplacePage;
    [Authored] CarShopDetailPageView detailPage;
    [Authored] CarPurchaseConfirm confirmOverlay;

    /// <summary>How far down each list the player was when he opened a car of it or left the shop.</summary>
    static readonly Dictionary<ShopTab, Vector2> Places = [];

    BrowserLoadingBar loadingBar;
    long shownDay;
    ShopTab tab, detailReturnTab = ShopTab.Dealer;

    /// <summary>
    /// The static state would otherwise carry one game's page and scroll positions into the next.
    /// </summary>
    static CarShopScreenView() => GameLoop.Resetting += () => BeginAt(ShopTab.Home);

    /// <summary>The page that the next showing opens on.</summary>
    public static ShopTab RequestedTab { get; set; }

    /// <summary>True while the story waits for the player to choose a first car.</summary>
    public static bool StarterListing => StoryStates.AwaitsStarterCar;

    public ShopTab Tab => tab;

    /// <summary>For a player who comes anew, and not back.</summary>
    public static void BeginAt(ShopTab tab)
    {
        RequestedTab = tab;
        Places.Clear();
    }

    /// <summary>
    /// Null on the front page and on a car's page, which have no cards; callers have to allow for
    /// that.
    /// </summary>
    CarShopResultsPageView ResultsPage => tab switch { ShopTab.Dealer => dealershipPage, ShopTab.Marketplace => marketplacePage, _ => null! };

    /// <summary>
    /// Made anew on each read. Unbinding still finds its match, since delegates to the same method
    /// of the same object are equal.
    /// </summary>
    IEnumerable<(Button Button, Action Action)> Bindings =>
    [
        (navBackButton, OnBackPressed), (navHomeButton, SelectHome), (navDealerButton, SelectDealer), (navMarketButton, SelectMarketplace),
        (homePage.DealershipButton, SelectDealer), (homePage.MarketplaceButton, SelectMarketplace),
        (homePage.FeatureButton, OpenTodaysFind), (marketRefreshButton, RefreshMarketWithAd),
    ];

    public void SelectHome() => SetTab(ShopTab.Home);

    public void SelectDealer() => SetTab(ShopTab.Dealer);

    public void SelectMarketplace() => SetTab(ShopTab.Marketplace);

    public void PrepareDirectOpen(Arguments arguments) => RequestedTab = arguments.Get("tab", ShopTab.Home);

    public override void Tick()
    {
        // Midnight deals other cars. A car's own page stays, and says when it is bought that the car has gone.
        if (tab != ShopTab.Detail && StoryClock.DayIndex != shownDay) Rebuild();
        loadingBar.Tick(Time.UnscaledFrame);
        if (tab == ShopTab.Home) homePage.Tick(Time.UnscaledFrame);
        UpdatePreviewVisibility();
        SharpenPhotosOnceWindowRests();
    }

    public override bool OnBackRequested()
    {
        // Back closes an open confirmation first, and moves between pages only when none is shown.
        if (!confirmOverlay.IsShown) return StepBack();
        HideConfirm();
        return true;
    }

    protected override void OnBind()
    {
        foreach (var (button, action) in Bindings) BindButton(button, action);
        detailPage.BuyRequested += ShowConfirm;
        detailPage.VisitRequested += OpenVisit;
        dealershipPage.CardTemplate.Node.Active = marketplacePage.CardTemplate.Node.Active = false;
        listFloor = list.Node.Rect().OffsetMin.Y;
        loadingBar = new BrowserLoadingBar(browserProgress, listGroup);
    }

    protected override void OnUnbind()
    {
        foreach (var (button, action) in Bindings) UnbindButton(button, action);
        detailPage.BuyRequested -= ShowConfirm;
        detailPage.VisitRequested -= OpenVisit;
    }

    protected override void OnShow()
    {
        StoryMarket.EnsureUsedRotation();
        HideConfirm();
        // While a first car is being chosen, a request for any page but a car's own leads to the
        // market. Passing `returning` keeps the emptied list's position from being stored over the
        // one that OnHide saved.
        SetTab(StarterListing && RequestedTab != ShopTab.Detail ? ShopTab.Marketplace : RequestedTab, returning: true);
        // A stored place means that the player has been down this list before, and he is put back
        // there instead.
        if (tab == ShopTab.Marketplace && !StarterListing && !Places.ContainsKey(tab)) RevealTodaysFind();
        StoreWallets.Watch(RefreshBalance);
        RefreshBalance();
    }

    protected override void OnHide()
    {
        StoreWallets.Unwatch(RefreshBalance);
        HideConfirm();
        // Has to come before ClearPanels, while the list still has its cards and the position
        // still means something.
        Places[tab] = list.NormalizedPosition;
        detailPage.SetActive(false, immediate: true);
        homePage.ReleaseOffers();
        ClearPanels();
    }

    void OnBackPressed()
    {
        KeyCursor.LeaveBehind();
        HideConfirm();
        if (!StepBack()) MenuNavigator.Instance.Back();
    }

    /// <returns>False on the front page, from where back leaves the shop.</returns>
    bool StepBack()
    {
        // While a first car is being chosen, true is returned here and from the list without a
        // move, so back does not leave the shop.
        if (tab == ShopTab.Home) return StarterListing;
        if (tab == ShopTab.Detail) SetTab(detailReturnTab, returning: true);
        else if (!StarterListing) SelectHome();
        return true;
    }

    void SetTab(ShopTab next, bool returning = false)
    {
        // Going forward stores the place on the page being left; going back restores one. A market
        // list left at 0.4 for a car's page is at 0.4 again on return, and a page with no stored
        // place opens at the top.
        if (!returning) Places[tab] = list.NormalizedPosition;
        // A car's page can be requested when no listing is set; the list it would return to is
        // shown instead.
        if (next == ShopTab.Detail && detailPage.Car == null) next = detailReturnTab;
        // Coming back from a car's page is not reported as a new look at the market.
        if (next == ShopTab.Marketplace && tab != ShopTab.Detail) ReportMarketViewed();
        if (next != ShopTab.Detail) RequestedTab = next;
        tab = next;
        Rebuild();
        // Must follow Rebuild, which scrolls each page to its top.
        if (returning) list.NormalizedPosition = Places.GetValueOrDefault(tab, Vector2.UnitY);
    }

    void Rebuild()
    {
        ClearPanels();
        // Tick compares this with the clock, so it is set on each rebuild; otherwise the list
        // would be rebuilt every frame after midnight.
        shownDay = StoryClock.DayIndex;
        loadingBar.Play();
        List<ShopItem> items = tab switch
        {
            ShopTab.Dealer => BuildDealerModelItems(),
            ShopTab.Marketplace => StarterListing ? BuildStarterItems() : BuildMarketplaceItems(),
            _ => [],
        };
        // The page is switched on before it is filled, because ShowItems puts its cards under it
        // and the list scrolls its content. Photos come last, as they depend on where the cards
        // stand.
        SelectAuthoredPage();
        if (tab == ShopTab.Home) PopulateHomeOffers();
        else homePage.ReleaseOffers();
        UpdateChrome(items.Count);
        ShowItems(items);
        list.NormalizedPosition = Vector2.UnitY;
        UpdatePreviewVisibility();
    }

    void SelectAuthoredPage()
    {
        homePage.Node.Active = tab == ShopTab.Home;
        dealershipPage.Node.Active = tab == ShopTab.Dealer;
        marketplacePage.Node.Active = tab == ShopTab.Marketplace;
        detailPage.SetActive(tab == ShopTab.Detail, immediate: true);
        list.Content = ResultsPage?.Content ?? (tab == ShopTab.Home ? homePage.Content : detailPage.Content);
        Layouts.RebuildNow(list.Content.Node);
    }
}
