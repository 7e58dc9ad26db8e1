using Vantor.Car.Preview;

namespace Vantor.UI.Stores;

/// <summary>One car for sale, new or used: what its card and its page say, and how it is bought.</summary>
public record ShopItem
{
    public CarDefinition car;
    public string[] chips;
    public string? badge, conditionTitle, conditionDetail, remark;
    public bool warn;
    public int price;
    public bool gold;
    public CarPreviewRequest baseRequest;
    public IReadOnlyList<CarPreviewAngle> angles;

    /// <summary>Takes the Gold that the player has approved, and answers whether the car was bought.</summary>
    public Func<int, bool> purchase;
    public CurrencyFlow flow;
    public IReadOnlyList<DealerTrim> dealerOptions;
    public bool canVisit = true;
    public UsedStageLook stage;
    public string visitStateLine, visitConsequence;

    /// <summary>Null is always.</summary>
    public Func<bool> stillForSale;
    public UsedCarListing listing;

    public CarPrice Price => new(price, gold, flow);
}

/// <summary>The detail page's own copy of an item, which a dealer's option may change.</summary>
public sealed record Listing : ShopItem
{
    public ShopTab sourceTab;
    public string ownedTag;

    public Listing(ShopItem item, ShopTab source) : base(item) => sourceTab = source;
}
