/*
 * Builds the goods of the parts store from the content registry and the rim shop. For picks and
 * filters the content of a department, and a small method for each kind of goods passes its price,
 * picture and model to Item, which fills in what they share. Lists and items are made anew on each
 * request, so a change to one item does not reach the next list. Reading rims also asks
 * RimShopService about today's stock, which can restock its shelves.
 */
namespace Vantor.Economy;

/// <summary>What the parts store sells and asks for it. Shelves and screens address the goods by their place in these lists.</summary>
public static class RetailStoreCatalog
{
    public const string StickerBagDisplayResource = "Retail/StickerBagProduct";

    public static Template? StickerBagDisplayTemplate => Assets.Load<Template>(StickerBagDisplayResource);

    public static IReadOnlyList<RetailStoreItem> DailyWheelStock =>
        [.. RimShopService.CurrentStockDefinitions.Where(wheel => !ClubContentAccess.IsClubItem(wheel.Id)).Select(WheelItem)];

    /// <summary>
    /// The filters run before Select, so the position handed to SteeringItem and HangerItem counts
    /// listed goods only. Their prices follow from that position: hiding or adding one item moves
    /// the prices of those after it.
    /// </summary>
    public static IReadOnlyList<RetailStoreItem> For(RetailDepartment department) => department switch
    {
        RetailDepartment.Wheels => [.. RimShopService.Catalog.Where(IsListed).Select(WheelItem)],
        RetailDepartment.Steering => [.. ContentRegistry.SteeringWheels.Where(IsListed).Select(SteeringItem)],
        RetailDepartment.Hangers => [.. ContentRegistry.Hangers.Where(hanger => !hanger.Exclusive && IsListed(hanger)).Select(HangerItem)],
        RetailDepartment.Stickers => [.. ContentRegistry.Stickers.Where(IsOnSale).Select(StickerItem)],
        _ => [],
    };

    /// <summary>-1 for something that the department does not sell.</summary>
    public static int CurrentSilverPrice(RetailDepartment department, string? id) =>
        For(department).FirstOrDefault(item => item.Id == id)?.Price ?? -1;

    /// <summary>
    /// No model is passed on, which leaves DisplayTemplate to load the rim when it is first read.
    /// </summary>
    public static RetailStoreItem WheelItem(WheelDefinition wheel)
    {
        string category = RimCategoryNames.DisplayName(wheel.Category);
        var item = Item(wheel.Id, wheel.DisplayName, category, RimPricing.Silver(wheel), RetailDepartment.Wheels, wheel.PreviewImage);
        item.RimCategory = wheel.Category;
        item.Description = wheel.Description.OrIfBlank($"A {category.ToLowerInvariant()} rim from the Vantor catalog.");
        item.InDailyStock = RimShopService.IsInStock(wheel.Id);
        item.IsNewStock = RimShopService.IsNewStock(wheel.Id);
        return item;
    }

    /// <summary>
    /// GoldPrice is looked up by id for all goods, whatever Silver price the caller gives. A blank
    /// label falls back to the id, so an item still has a name to show.
    /// </summary>
    public static RetailStoreItem Item(
        string id, string label, string subtitle, int price, RetailDepartment department, Sprite? icon,
        Template? model = null, int requiredLevel = 0) => new()
        {
            Id = id,
            DisplayName = label.OrIfBlank(id),
            Subtitle = subtitle,
            Price = price,
            GoldPrice = ClubContentAccess.GoldPrice(id),
            Department = department,
            Icon = icon,
            DisplayTemplate = model,
            RequiredLevel = requiredLevel,
        };

    /// <summary>Stickers without a price of their own take turns along a short ladder of prices.</summary>
    public static int FallbackStickerPrice(StickerDefinition sticker)
    {
        if (sticker == null) return 0;
        var range = EconomyFormulas.Spec.cosmetics.StickerVinylSilver;
        // At least two steps, because the price formula divides by steps - 1.
        int steps = Math.Max(EconomyFormulas.Spec.cosmetics.StickerPriceSteps, 2);
        // A sticker that is not in the registry has index -1 and is treated as the first one.
        int step = Math.Max(Array.IndexOf(ContentRegistry.Stickers, sticker), 0) % steps;
        // With a range of 200 to 500 and 4 steps the ladder is 200, 300, 400, 500. The sticker at
        // index 5 lands on step 1 and costs 300.
        return range.Min + step * (range.Max - range.Min) / (steps - 1);
    }

    /// <summary>Tells a shelf whether it shows this page already.</summary>
    public static string PageSignature(IReadOnlyList<RetailStoreItem> items, int startIndex, int slotCount)
    {
        // Places past the end of the list, or a null list, give an empty id. For the ids a, b, c,
        // a start of 2 and 2 slots the result is "2/2|c|", so a page that loses its last item gets
        // another signature.
        var slots = Enumerable.Range(startIndex, Math.Max(slotCount, 0)).Select(index => "|" + items?.ElementAtOrDefault(index)?.Id);
        return $"{startIndex}/{slotCount}{string.Concat(slots)}";
    }

    static bool IsListed(IIdentified content) => ClubContentAccess.Listed(content.Id);

    /// <summary>
    /// A club sticker is on sale only while it has a Gold price; its own IsPurchasable is not
    /// asked.
    /// </summary>
    static bool IsOnSale(StickerDefinition sticker) =>
        ClubContentAccess.IsClubItem(sticker.Id) ? ClubContentAccess.GoldPrice(sticker.Id) > 0 : sticker.IsPurchasable;

    /// <summary>
    /// Prices repeat after seven wheels: 3000, 3500 and so on up to 6000, then 3000 again.
    /// </summary>
    static RetailStoreItem SteeringItem(SteeringWheelDefinition wheel, int position) => Item(
        wheel.Id, wheel.DisplayName, "STEERING STYLE", price: 3000 + position % 7 * 500,
        RetailDepartment.Steering, wheel.Image, wheel.Model, ContentLocks.RequiredLevel(wheel));

    /// <summary>
    /// Prices repeat after five hangers, from 1000 to 2000; position 7 costs 1500.
    /// </summary>
    static RetailStoreItem HangerItem(HangerDefinition hanger, int position) => Item(
        hanger.Id, hanger.DisplayName, "HANGER / STRAP", price: 1000 + position % 5 * 250,
        RetailDepartment.Hangers, hanger.PreviewImage, hanger.Template, ContentLocks.RequiredLevel(hanger));

    static RetailStoreItem StickerItem(StickerDefinition sticker) => Item(
        sticker.Id, sticker.DisplayName, sticker.Category.OrIfBlank("DECAL").ToUpperInvariant(), sticker.Price,
        RetailDepartment.Stickers, sticker.Sprite, StickerBagDisplayTemplate, ContentLocks.RequiredLevel(sticker));
}
