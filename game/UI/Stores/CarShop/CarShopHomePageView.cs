/*
 * Shows the front page from ready-made data. The shop's screen passes in the offers, the counts
 * and today's find whenever it rebuilds the page, and calls Tick to turn both rotators at one
 * shared pace. ReleaseOffers lets go of the boxes and the large photo together, and is called when
 * another page is shown or the shop is hidden.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>The shop's front page: today's find, and a box each for the dealer and the marketplace.</summary>
public sealed class CarShopHomePageView : Component
{
    [Authored] Button dealershipButton, marketplaceButton, featureButton;
    [Authored] OfferRotator dealershipOffer, marketplaceOffer;
    [Authored] float rotationSeconds = 5f;
    [Authored] Text dealershipCount, marketplaceCount;
    [Authored] ShopPhoto featurePhoto;
    [Authored] Text featureName, featureLine, featurePrice;

    /// <summary>Takes the place of today's find once that is sold.</summary>
    [Authored] Node soldNotice;

    [Authored] RawImage soldPicture;
    [Authored] string soldArt;

    public UiRect Content => Node.Rect();
    public Button DealershipButton => dealershipButton;
    public Button MarketplaceButton => marketplaceButton;
    public Button FeatureButton => featureButton;

    public void SetOffers(IReadOnlyList<Offer> dealer, IReadOnlyList<Offer> marketplace)
    {
        dealershipOffer.ResetRotator(dealer);
        marketplaceOffer.ResetRotator(marketplace);
    }

    public void SetCounts(string dealer, string marketplace) => (dealershipCount.Value, marketplaceCount.Value) = (dealer, marketplace);

    /// <summary>
    /// Button and notice exclude each other: a null offer hides the button, shows the notice and
    /// leaves name and line unused.
    /// </summary>
    public void SetFeature(Offer? offer, string name, string line)
    {
        // Done before the branch, so that a find which has been sold does not keep its photo held
        // behind the notice.
        ReleaseFeature();
        featureButton.Node.Active = offer != null;
        soldNotice.Active = offer == null;
        if (offer is not { } find)
        {
            // Loaded only when there is no find. The picture is put up by the callback, so nothing
            // after this call may count on its being there.
            Assets.LoadAside<Sprite>(soldArt, art => soldPicture.ShowSprite(art));
            return;
        }
        (featureName.Value, featureLine.Value, featurePrice.Value) = (name, line, find.PriceText);
        featurePhoto.Show(find.Preview);
    }

    public void Tick(float deltaTime)
    {
        dealershipOffer.Tick(deltaTime, rotationSeconds);
        marketplaceOffer.Tick(deltaTime, rotationSeconds);
    }

    /// <summary>The boxes show other cars soon.</summary>
    public void SharpenPhotos() => featurePhoto.Sharpen();

    public void ReleaseFeature() => featurePhoto.Release();

    public void ReleaseOffers()
    {
        dealershipOffer.Release();
        marketplaceOffer.Release();
        ReleaseFeature();
    }
}
