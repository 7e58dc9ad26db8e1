/*
 * Fills and runs the page of one listing. Entering it shows the foot, watches the wallets and
 * calls Populate, which writes the texts first and takes the photos last. Clicks on buy and visit
 * are checked here and raised as events; the shop's screen answers them and calls Purchase, which
 * runs the listing's own delegate. Leaving the page ends the watch and releases the thumbnails.
 */
using Vantor.Audio;
using Vantor.UI.Framework;

namespace Vantor.UI.Stores;

/// <summary>The page of one car for sale. Buying and visiting it are requests, which the shop answers.</summary>
public sealed partial class CarShopDetailPageView : ScreenSection
{
    [Authored] Text carName, priceValue, buyLabel, wishlistLabel;
    [Authored] Button buyButton, visitButton, wishlistButton;
    [Authored] Graphic wishlistMark;
    [Authored] Color wishedColor = new(0.84f, 0.15f, 0.12f), unwishedColor = new(0.6f, 0.65f, 0.7f);

    /// <summary>Price and buttons, which lie outside the page so that they stay put.</summary>
    [Authored] Node foot;

    Listing listing;

    public event Action BuyRequested, VisitRequested;

    public UiRect Content => Node.Rect();
    public Listing CurrentListing => listing;
    public CarDefinition Car => listing?.car!;
    public ShopTab SourceTab => listing?.sourceTab ?? ShopTab.Dealer;
    public CarPrice Price => listing?.Price ?? default;

    /// <summary>Takes effect when the page is next entered.</summary>
    public void SetListing(Listing shown) => listing = shown;

    /// <summary>
    /// True only if the listing's delegate returns true; a missing listing or delegate counts as a
    /// refusal. After a refusal the watch is put back and the button refreshed by hand, because
    /// wallet changes in between were not heard.
    /// </summary>
    public bool Purchase(int approvedGold)
    {
        // A car that has just been bought must not read as one that costs too much.
        StoreWallets.Unwatch(RefreshBuyState);
        if (listing?.purchase?.Invoke(approvedGold) == true) return true;
        StoreWallets.Watch(RefreshBuyState);
        RefreshBuyState();
        return false;
    }

    protected override void OnBind()
    {
        foot.Active = false;
        for (int i = 0; i < shots.Length; i++) BuildShot(i);
        BindButton(buyButton, OnBuy);
        UIAudio.AddRefusalSound(buyButton);
        BindButton(visitButton, OnVisit);
        BindButton(wishlistButton, ToggleWishlist);
    }

    protected override void OnUnbind()
    {
        UnbindButton(buyButton, OnBuy);
        UnbindButton(visitButton, OnVisit);
        UnbindButton(wishlistButton, ToggleWishlist);
        ReleasePreviews();
    }

    protected override void OnEnter()
    {
        foot.Active = true;
        StoreWallets.Watch(RefreshBuyState);
        Populate();
    }

    protected override void OnExit()
    {
        foot.Active = false;
        StoreWallets.Unwatch(RefreshBuyState);
        ReleasePreviews();
    }

    void Populate()
    {
        // Stands before the null check, so that a page entered without a car does not hold on to
        // the thumbnails of the last one.
        ReleasePreviews();
        if (Car == null) return;
        SetText(carName, CarSale.NameOf(Car));
        FillSpecs(Car);
        FillCondition();
        SetShown(visitButton, listing.canVisit);
        RefreshWishlist();
        BuildDealerOptions();
        ApplyListing();
    }

    void ApplyListing()
    {
        FillWheel(listing.baseRequest.Wheel, listing.baseRequest.Customization);
        SetText(priceValue, Price.Text);
        RefreshBuyState();
        // Comes last because it rebuilds the layout, which then already contains the texts, specs
        // and wheel filled in above.
        AcquireShots();
    }

    void RefreshBuyState()
    {
        bool affordable = Price.CanAfford;
        // The second test is reached only when the price is out of reach: a gold price reads NOT
        // ENOUGH GOLD, a cash price NO FUNDS.
        SetText(buyLabel, affordable ? "BUY NOW" : Price.Gold ? "NOT ENOUGH GOLD" : "NO FUNDS");
        SetInteractable(buyButton, affordable);
    }

    void RefreshWishlist()
    {
        bool wished = StoryMarket.IsWishlisted(Car?.Id);
        SetText(wishlistLabel, wished ? "ON WISHLIST" : "ADD TO WISHLIST");
        wishlistMark.Color = wished ? wishedColor : unwishedColor;
    }

    void ToggleWishlist()
    {
        StoryMarket.ToggleWishlist(Car?.Id);
        RefreshWishlist();
    }

    void OnBuy()
    {
        // RefreshBuyState looks at the price alone, so a listing with no purchase delegate is
        // stopped here, before a confirmation is asked for.
        if (listing?.purchase != null && Price.CanAfford) BuyRequested.Raise();
    }

    void OnVisit()
    {
        if (listing is { car: not null, canVisit: true }) VisitRequested.Raise();
    }
}
