/*
 * Keeps the browser frame in step with the page shown, and handles the advertisement that deals
 * new used cars. Rebuild calls UpdateChrome with the number of listed items, which sets address,
 * links, back button and count, and ends in ShowRefreshOffer. RefreshMarketWithAd raises
 * `marketAdInProgress`, and both of its callbacks lower it again; the successful one also rebuilds
 * the list once the save is committed.
 */
using System.Text.RegularExpressions;
using Vantor.Story;
using Vantor.UI.Rewards;

namespace Vantor.UI.Stores;

// What surrounds the pages: the address, the site's links, the balance and the offer of new listings.
public sealed partial class CarShopScreenView
{
    [Authored] Text urlPath, balanceLabel, navHomeLabel, navDealerLabel, navMarketLabel, marketRefreshLabel;
    [Authored] Button navHomeButton, navDealerButton, navMarketButton, navBackButton, marketRefreshButton;
    [Authored] Node siteNav, starterBanner, browserFoot;
    [Authored] UiRect browserProgress;
    [Authored] OpacityGroup listGroup;
    [Authored] string urlFormat = "https://<color=#000000>vuvilot.vuv</color>{0}", balanceFormat = "BALANCE  {0}";
    [Authored] string dealerCountFormat = "{0} MODELS", marketCountFormat = "{0} FOR SALE";
    [Authored] Color navActiveColor = new(0.84f, 0.15f, 0.12f), navIdleColor = new(0.23f, 0.27f, 0.32f);

    bool marketAdInProgress;
    /// <summary>
    /// The list's lower edge as laid out, noted in OnBind before UpdateChrome begins to move it.
    /// </summary>
    float listFloor;

    /// <summary>A car's name as a part of an address.</summary>
    public static string Slug(string name) => Regex.Replace((name ?? "").ToLowerInvariant(), @"[^\p{L}\p{Nd}]+", "-").Trim('-').OrIfEmpty("car");

    static void ReportMarketViewed()
    {
        var listings = StoryMarket.UsedListings;
        EconomyTelemetry.MarketViewed(listings.Count, StorySave.Data.marketWishlist.Count,
            listings.Count(listing => StoryMarket.IsWishlisted(listing.carId)), listings.Any(StoryMarket.IsDailyDeal));
    }

    void RefreshBalance() => SetText(balanceLabel,
        string.Format(balanceFormat, $"{CurrencyIcons.Silver(StoryEconomy.Cash)}   {CurrencyIcons.Gold(ClubEconomy.Gold)}"));

    void UpdateChrome(int count)
    {
        // A car's page counts as part of the list it came from, so that list's link stays lit and
        // its path leads the address.
        ShopTab side = tab == ShopTab.Detail ? detailPage.SourceTab : tab;
        string path = side switch { ShopTab.Home => "/", ShopTab.Marketplace => "/marketplace", _ => "/dealer" };
        // A dealer car called "Alpha GT 2" gives "/dealer/alpha-gt-2": lower case, with each run
        // of other signs turned into one hyphen.
        if (tab == ShopTab.Detail) path += "/" + Slug(detailPage.Car.DisplayName);
        SetText(urlPath, string.Format(urlFormat, path));

        siteNav.Active = !StarterListing;
        starterBanner.Active = StarterListing;
        bool hasWayBack = !StarterListing || tab == ShopTab.Detail;
        SetShown(navBackButton, hasWayBack);

        // Without a button the browser's foot would be an empty band.
        browserFoot.Active = hasWayBack;
        UiRect page = list.Node.Rect();
        // With the foot hidden the list reaches down to 0 and fills its space; otherwise it ends
        // at the floor noted at binding.
        page.OffsetMin = page.OffsetMin.WithY(hasWayBack ? listFloor : 0f);
        SetNavColor(navHomeLabel, side == ShopTab.Home);
        SetNavColor(navDealerLabel, side == ShopTab.Dealer);
        SetNavColor(navMarketLabel, side == ShopTab.Marketplace);
        SetText(ResultsPage?.CountLabel, string.Format(tab == ShopTab.Dealer ? dealerCountFormat : marketCountFormat, count));
        ShowRefreshOffer();
    }

    void SetNavColor(Text label, bool active) => label.Color = active ? navActiveColor : navIdleColor;

    void ShowRefreshOffer()
    {
        bool offered = tab == ShopTab.Marketplace && !StarterListing && StoryMarket.CanRefreshUsed;
        SetShown(marketRefreshButton, offered);
        if (!offered) return;
        // Reported each time this runs with the offer open, so an extra call of UpdateChrome also
        // adds to the telemetry.
        EconomyTelemetry.AdOffered(AdPlacement.MarketRefresh);
        SetText(marketRefreshLabel, AdRewards.ButtonLabel("NEW CARS"));
        SetInteractable(marketRefreshButton, !marketAdInProgress);
    }

    void RefreshMarketWithAd()
    {
        if (tab != ShopTab.Marketplace || marketAdInProgress || !StoryMarket.CanRefreshUsed) return;
        marketAdInProgress = true;
        SetInteractable(marketRefreshButton, false);
        AdRewards.Watch(AdPlacement.MarketRefresh, DealNewListings, _ =>
        {
            marketAdInProgress = false;
            AdNotice.ShowUnavailable();
            // The list itself has not changed, so the count is taken from the cards that stand.
            // The call also makes the button usable again, now that the flag is down.
            if (Visible) UpdateChrome(panels.Count);
        });
    }

    bool DealNewListings()
    {
        marketAdInProgress = false;
        StoryMarket.RefreshUsed();

        // Only then is the claim counted, so that the day's last one takes the button away.
        SaveCoordinator.AfterCommit(() =>
        {
            // The player may have gone elsewhere before the commit. Nothing is lost then, as
            // opening the market builds its list afresh.
            if (Visible && tab == ShopTab.Marketplace) Rebuild();
        });
        return true;
    }
}
