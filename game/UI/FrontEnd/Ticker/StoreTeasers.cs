/*
 * Fills the caller's list with teaser pages in a fixed order: daily car, rims, free silver, then
 * deals. Each of the first three steps adds one page or none, depending on what the shops hold at
 * that moment. StoreOfferTicker calls Build at each rebuild and shows the pages in this order.
 */
using Vantor.UI.Stores;

namespace Vantor.UI.FrontEnd;

/// <summary>What the stores have to tell today, as pages for the main menu's ticker.</summary>
public static class StoreTeasers
{
    const int RimsShown = 5;

    /// <summary>
    /// Compared with text already in capitals, so a new word must be in capitals as well.
    /// </summary>
    static readonly string[] DiscountWords = ["%", "OFF", "SAVE"];

    /// <summary>
    /// The list is cleared first, so it can be reused. The limit goes to the deals alone; the daily
    /// pages come on top of it.
    /// </summary>
    public static void Build(List<StoreTeaserPage> pages, int maxDeals)
    {
        pages.Clear();
        AddDailyCar(pages);
        AddRims(pages);
        AddFreeSilver(pages);
        pages.AddRange(ClubStoreHighlights.MostInteresting(maxDeals).Select(DealPage));
    }

    /// <summary>A marketing label in capitals if it speaks of a discount, and otherwise nothing.</summary>
    public static string DiscountLabel(string label)
    {
        // "Save 20%" comes back as "SAVE 20%", while "New" or null gives an empty string.
        string words = (label ?? "").Trim().ToUpperInvariant();
        return DiscountWords.Any(words.Contains) ? words : "";
    }

    /// <summary>
    /// The id stands in for a blank name, so one of the two must be present; with both null the
    /// call throws.
    /// </summary>
    static string TitleOf(string name, string? id) => ((string.IsNullOrWhiteSpace(name) ? id : name)!).ToUpperInvariant();

    static void AddDailyCar(List<StoreTeaserPage> pages)
    {
        UsedCarListing? listing = StoryMarket.DailyDealListing;
        // Without a listing the id is null too. The code below counts on a found car meaning that
        // there is a listing.
        if (ContentRegistry.GetCarById(listing?.carId) is not { } car) return;
        pages.Add(new StoreTeaserPage(
            StoreTeaserKind.DailyCar, TitleOf(car.DisplayName, car.Id), CurrencyIcons.Silver(StoryMarket.UsedPrice(listing!)), "",
            car: StoryMarket.UsedCutoutRequest(listing!), wasPrice: LocaleFormatting.Integer(StoryMarket.RegularUsedPrice(listing!)),
            badge: $"-{StoryMarket.TodaysFindPercent}%"));
    }

    static void AddRims(List<StoreTeaserPage> pages)
    {
        List<WheelDefinition> stock = RimShopService.CurrentStockDefinitions;
        // The dearest rims that have a picture come first. If none has one, the page is left out
        // even when there is stock.
        ClubRewardVisual[] visuals =
        [
            .. stock.OrderByDescending(RimPricing.Silver).Where(wheel => wheel.PreviewImage != null).Take(RimsShown)
                .Select(wheel => ClubRewardVisual.ForItem(wheel.PreviewImage, wheel.DisplayName, WheelSpinPrizeKind.Rim)),
        ];
        if (visuals.Length == 0) return;

        int fresh = stock.Count(wheel => RimShopService.IsNewStock(wheel.Id));
        // Prices of zero or less are ignored. If none remains, DefaultIfEmpty supplies 0, which
        // keeps Min from throwing and leaves the price line empty.
        int lowest = stock.Select(RimPricing.Silver).Where(price => price > 0).DefaultIfEmpty().Min();
        // Counts cover the whole stock and not just the pictured rims: with 3 new of 8 it reads "3
        // NEW TODAY", with none new "8 ON THE SHELF".
        string note = fresh > 0
            ? LocalizationService.Get("ui.store.teaser.rims_new", "{0} NEW TODAY").Replace("{0}", $"{fresh}")
            : LocalizationService.Get("ui.store.teaser.rims_count", "{0} ON THE SHELF").Replace("{0}", $"{stock.Count}");
        string from = lowest > 0 ? $"{LocalizationService.Get("ui.store.teaser.from", "FROM")} {CurrencyIcons.Silver(lowest)}" : "";
        pages.Add(new StoreTeaserPage(
            StoreTeaserKind.Rims, LocalizationService.Get("ui.store.teaser.todays_rims", "TODAY'S RIMS"), from, note,
            visuals: visuals, badge: fresh > 0 ? LocalizationService.Get("ui.store.teaser.new", "NEW") : ""));
    }

    static void AddFreeSilver(List<StoreTeaserPage> pages)
    {
        int silver = AdRewards.Rules.DailyBonusSilver;
        // Needs both a bonus of at least 1 and an advert placement that is on offer.
        if (silver < 1 || !AdRewards.Offered(AdPlacement.DailyBonus)) return;
        pages.Add(new StoreTeaserPage(
            StoreTeaserKind.FreeSilver, LocalizationService.Get("ui.store.teaser.free_silver", "FREE SILVER"),
            "+" + CurrencyIcons.Silver(silver), LocalizationService.Get("ui.store.teaser.once_a_day", "ONCE A DAY"),
            visuals: [ClubRewardVisual.ForCurrency(WheelSpinPrizeKind.Silver, silver)]));
    }

    static StoreTeaserPage DealPage(ClubStoreHighlight deal) => new(
        StoreTeaserKind.Deal, TitleOf(deal.Offer.DisplayName, deal.Id), CurrencyIcons.Gold(deal.Offer.GoldPrice),
        DiscountLabel(deal.Offer.MarketingLabel), deal: deal);
}
