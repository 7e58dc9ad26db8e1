/*
 * Turns market data into the ShopItems that cards and car pages are made from. There is one
 * builder for each kind of seller: dealer models, used listings and starter offers. Each item
 * carries its own purchase delegate, so the buying code need not know where a car comes from. Used
 * and starter cars also pass through Snapped, which sets the first photo's angle.
 * PopulateHomeOffers reduces the same items and the dealer's trims to the offers of the front
 * page.
 */
using Vantor.Car.Preview;
using Vantor.Story;

namespace Vantor.UI.Stores;

// What each page lists, made afresh from the market whenever it is opened.
public sealed partial class CarShopScreenView
{
    [Authored] string readyToDriveText = "READY TO DRIVE", usedDetailFormat = "{0:N0} KM  ·  {1}", mileageChipFormat = "{0:N0} KM";
    [Authored] string todaysFindFormat = "TODAY'S FIND -{0}%", featureLineFormat = "{0}% BELOW MARKET  ·  {1}";
    [Authored] string starterConditionTitle = "NEEDS WORK";
    [Authored] string starterConditionDetail = "Runs and drives. Dirty, scratched and overdue for maintenance.";
    [Authored] string visitDealerState = "PRISTINE  ·  FACTORY", visitUsedStateFormat = "{0}  ·  {1:N0} KM";
    [Authored] string visitReadyText = "READY IMMEDIATELY";

    static readonly CarPreviewAngle SellersAngle = ShopPhotoAngles.Snapshot("mkt_front", 0f, 0f, 0.9f);

    /// <summary>
    /// A query and not a stored list: each use reads the market again. Models without trims are
    /// dropped here, which lets DealerItem take the first trim unchecked.
    /// </summary>
    static IEnumerable<List<DealerTrim>> DealerModels => StoryMarket.DealerCars.Select(StoryMarket.DealerTrims).Where(trims => trims.Count > 0);

    public static int CountDealerModels() => DealerModels.Count();

    /// <summary>
    /// Drivetrain, power and the optional third chip, in that order, with missing or empty ones
    /// left out. A car with no power figure gets two chips at most; 149.6 reads "150 HP".
    /// </summary>
    public static string[] SpecChips(CarDefinition car, string? third = null)
    {
        string?[] chips = [car.Drivetrain.ToString(), car.EnginePowerHp > 0f ? $"{car.EnginePowerHp:0} HP" : null, third];
        return [.. chips.OfType<string>().Where(chip => chip.Length > 0)];
    }

    public List<ShopItem> BuildDealerModelItems() => [.. DealerModels.Select(DealerItem)];

    /// <summary>
    /// Listings whose car is unknown come back as null and are dropped, so an index into this list
    /// need not fit UsedListings.
    /// </summary>
    public List<ShopItem> BuildMarketplaceItems() => [.. StoryMarket.UsedListings.Select(UsedItem).OfType<ShopItem>()];

    public List<ShopItem> BuildStarterItems()
    {
        var items = new List<ShopItem>();
        foreach (StarterCarOffer offer in StoryStarterCars.GetStarterOffers())
        {
            // Counts from 1, so of three offers the second alone is mirrored by Snapped.
            int seed = items.Count + 1;
            items.Add(StarterItem(offer, seed, PlaceOfItsOwn(UsedStageLook.FromSeed(seed), items)));
        }
        return items;
    }

    /// <summary>A seller steps up to his car from one side or the other, whatever else is listed that day.</summary>
    static ShopItem Snapped(ShopItem item, int seed)
    {
        // The seed decides the side, so a listing keeps it however the list around it changes:
        // even seeds are mirrored, odd ones are not.
        item.baseRequest = item.baseRequest.WithAngle(SellersAngle.WithMirrored(seed % 2 == 0));
        // Puts the card's own angle first, so that the car's page opens on the picture the player
        // clicked. The remaining angles keep their order.
        item.angles = [item.baseRequest.Angle, .. item.angles.Skip(1)];
        return item;
    }

    /// <summary>Moves a car on to the next lot that none of the others stands in.</summary>
    static UsedStageLook PlaceOfItsOwn(UsedStageLook look, List<ShopItem> others)
    {
        // With lots 0 and 1 taken, a car meant for 0 moves twice and gets 2, if there is such a
        // lot. The limit ends the search when each lot is occupied, and the car then shares one.
        for (int move = 0; move < UsedStageLook.BackgroundCount && others.Exists(other => other.stage.Background == look.Background); move++)
            look = new UsedStageLook(look.Ground, look.Background + 1, look.YawDegrees);
        return look;
    }

    static Offer OfferOf(ShopItem item) => new(item.baseRequest, item.price, item.gold);

    /// <summary>
    /// One card stands for the whole model: name, price and photo are those of the first trim, and
    /// the others travel along in dealerOptions. The list must not be empty. The delegate ignores
    /// the approved gold and buys that first trim.
    /// </summary>
    ShopItem DealerItem(List<DealerTrim> trims) => new()
    {
        car = trims[0].car,
        chips = SpecChips(trims[0].car),
        conditionTitle = readyToDriveText,
        price = trims[0].price,
        gold = true,
        baseRequest = StoryMarket.DealerPhotoRequest(trims[0]),
        angles = ShopPhotoAngles.Dealer,
        purchase = _ => StoryMarket.TryBuyDealer(trims[0]),
        dealerOptions = trims,
        visitStateLine = visitDealerState,
        visitConsequence = visitReadyText,
    };

    /// <summary>
    /// Null if the listing's car is not in the registry. The delegates keep hold of the listing
    /// itself, so both the purchase and the check whether it is still for sale ask the market at
    /// the moment of the call.
    /// </summary>
    ShopItem? UsedItem(UsedCarListing listing)
    {
        if (ContentRegistry.GetCarById(listing.carId) is not { } car) return null;
        string condition = StoryMarket.ConditionName(listing.condition);
        return Snapped(new ShopItem
        {
            car = car,
            chips = SpecChips(car, string.Format(mileageChipFormat, listing.mileageKm)),
            badge = listing.dailyDeal ? string.Format(todaysFindFormat, StoryMarket.TodaysFindPercent) : null,
            conditionTitle = condition,
            conditionDetail = string.Format(usedDetailFormat, listing.mileageKm, readyToDriveText),
            warn = listing.condition == UsedCondition.Rough,
            price = StoryMarket.UsedPrice(listing),
            baseRequest = StoryMarket.UsedPhotoRequest(listing),
            angles = StoryMarket.UsedPhotoAngles(listing),
            purchase = approvedGold => StoryMarket.TryBuyUsed(listing, approvedGold) != null,
            flow = CurrencyFlow.UsedCar,
            stage = StoryMarket.UsedStage(listing),
            visitStateLine = string.Format(visitUsedStateFormat, condition, listing.mileageKm),
            visitConsequence = visitReadyText,
            stillForSale = () => StoryMarket.IsForSale(listing),
            listing = listing,
        }, listing.presentationSeed);
    }

    ShopItem StarterItem(StarterCarOffer offer, int seed, UsedStageLook stage)
    {
        CarVisualCustomization look = offer.ResolveVisualCustomization();
        // This one flag sets title, detail and warning colour together, so a clean starter car
        // reads as ready to drive and has no detail line.
        bool worn = look.Wear.HasAnyWear;
        string condition = worn ? starterConditionTitle : readyToDriveText;
        return Snapped(new ShopItem
        {
            car = offer.Car,
            chips = SpecChips(offer.Car, look.PaintColor.DisplayName?.ToUpperInvariant()),
            conditionTitle = condition,
            conditionDetail = worn ? starterConditionDetail : null,
            remark = offer.Remark,
            warn = worn,
            price = offer.MarketPrice,
            baseRequest = CarPreviewRequest.ForStarterOffer(offer, stage),
            angles = ShopPhotoAngles.ForListing(seed),
            purchase = _ => StoryStarterCars.BuyFromMarketplace(offer),
            flow = CurrencyFlow.StarterCar,
            stage = stage,
            visitStateLine = condition,
        }, seed);
    }

    void PopulateHomeOffers()
    {
        List<ShopItem> used = BuildMarketplaceItems();
        // Null when no listing is today's deal; SetFeature then puts up the sold notice.
        ShopItem? find = used.Find(item => item.listing.dailyDeal);

        // The large photo is asked for first, and so is drawn first.
        homePage.SetFeature(find == null ? null : OfferOf(find), CarSale.NameOf(find?.car),
            string.Format(featureLineFormat, StoryMarket.TodaysFindPercent, find?.conditionTitle));
        // The box turns through each trim, while the count beside it is of models: two models with
        // three trims each give six offers and a count of 2.
        var dealer = DealerModels.SelectMany(trims => trims).Select(trim => new Offer(StoryMarket.DealerPhotoRequest(trim), trim.price, true));
        homePage.SetOffers([.. dealer], used.ConvertAll(OfferOf));
        homePage.SetCounts(string.Format(dealerCountFormat, CountDealerModels()), string.Format(marketCountFormat, used.Count));
    }

    /// <summary>Who was sent to the market by the find's offer must not look for it.</summary>
    void RevealTodaysFind()
    {
        // The index is used on `panels`, so this may run only while the cards of the normal market
        // list stand, as they do in OnShow straight after SetTab.
        int find = BuildMarketplaceItems().FindIndex(item => item.listing.dailyDeal);
        if (find >= 0) list.Reveal(panels[find].Rect, panels[find].Rect.Size / 4f);
    }

    /// <summary>
    /// Opened from the front page, yet given the market as its source, so that address and links
    /// show where the car is listed. Without a find OpenDetail gets null and does nothing.
    /// </summary>
    void OpenTodaysFind() => OpenDetail(BuildMarketplaceItems().Find(item => item.listing.dailyDeal), ShopTab.Marketplace);
}
