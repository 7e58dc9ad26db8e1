/*
 * Makes the cards of a result list and rations their photos. Rebuild empties `panels` and refills
 * it through ShowItems, which copies the page's template for each item and assigns a request
 * without taking the photo. UpdatePreviewVisibility, called after a rebuild and on each Tick,
 * acquires the photos within the band and releases the rest. `panels` keeps the order of the
 * items, on which RevealTodaysFind relies.
 */
using Vantor.Car.Look;
using Vantor.Car.Preview;

namespace Vantor.UI.Stores;

// The cards of a list. Only those in or near the viewport hold a photo.
public sealed partial class CarShopScreenView
{
    const float WindowRestSeconds = 0.4f;

    [Authored] Node emptyNotice;
    [Authored] Text emptyLabel;
    [Authored] string emptyDealerText = "No cars available.", emptyMarketplaceText = "No listings today. Check back tomorrow.";
    [Authored] Color headingColor = new(0.1f, 0.37f, 0.71f), priceColor = new(0.83f, 0.19f, 0.12f);
    [Authored] Color warnColor = new(0.83f, 0.33f, 0.12f), okColor = new(0.16f, 0.55f, 0.33f);
    [Authored] float preloadMargin = 350f;    // pixels

    /// <summary>The three first cars have the page to themselves.</summary>
    [Authored] float starterCardHeight = 544f;

    readonly List<CarShopCardView> panels = [];

    Int2 lastWindow;
    float sharpenAt;

    public IReadOnlyList<CarShopCardView> Panels => panels;

    Rect PhotoBand => list.Viewport.ScreenRect.Grown(preloadMargin);

    /// <summary>On a high window more cards are in sight than there is room for at their best.</summary>
    int CardDetail
    {
        // Needs at least one card, since the first one serves as the measure for height and
        // detail.
        get
        {
            // A band of 1500 pixels and cards of 400 give 4 + 1 = 5, the extra one for cards cut
            // by the edges. If just three are listed, three is used. The floor of 1 avoids
            // dividing by a height of zero.
            int most = Maths.CeilToInt(PhotoBand.Height / Math.Max(panels[0].Rect.ScreenRect.Height, 1f)) + 1;
            return RuntimeCarPreviewService.DetailForMany(Math.Min(most, panels.Count), panels[0].Photo.Detail);
        }
    }

    static void SetCardText(Text label, string? value, Color color)
    {
        SetShown(label, !string.IsNullOrEmpty(value));
        (label.Value, label.Color) = (value ?? "", color);
    }

    void ShowItems(List<ShopItem> items)
    {
        panels.AddRange(items.Select(BuildPanel));
        // The front page and a car's page also arrive here with no items; having no results page,
        // they get no notice.
        emptyNotice.Active = items.Count == 0 && ResultsPage != null;
        SetText(emptyLabel, !emptyNotice.Active ? "" : tab == ShopTab.Marketplace ? emptyMarketplaceText : emptyDealerText);
    }

    CarShopCardView BuildPanel(ShopItem item)
    {
        // OnBind switches the template off, so the copy has to be switched on further down.
        Node root = ResultsPage.CardTemplate.Node.Clone(ResultsPage.Node);
        var card = root.Get<CarShopCardView>()!;
        if (StarterListing) card.Rect.Height = starterCardHeight;
        (root.Name, root.Active) = ("ShopPanel", true);
        SetCardText(card.NameLabel, CarSale.NameOf(item.car), headingColor);
        SetCardText(card.ConditionTitle, item.conditionTitle, item.warn ? warnColor : okColor);
        card.Remark.Value = item.remark;
        SetCardText(card.PriceValue, item.Price.Text, priceColor);
        card.SetChips(item.chips);
        card.SetBadge(item.badge);
        card.Photo.Assign(item.baseRequest);
        BindButton(card.CardButton, () => OpenDetail(item));
        return card;
    }

    // While the window's edge is dragged, each step would have them all taken again.
    void SharpenPhotosOnceWindowRests()
    {
        // Each change of size moves the deadline on: changes at 10.0 and 10.3 seconds lead to one
        // retake, at about 10.7.
        if (Screen.Size != lastWindow) (lastWindow, sharpenAt) = (Screen.Size, Time.UnscaledNow + WindowRestSeconds);
        if (Time.UnscaledNow < sharpenAt) return;
        // Keeps the work below from running again each frame until the size next changes.
        sharpenAt = float.PositiveInfinity;
        homePage.SharpenPhotos();
        detailPage.SharpenPhotos();
        foreach (CarShopCardView card in panels) card.Photo.Sharpen(CardDetail);
    }

    void UpdatePreviewVisibility()
    {
        if (panels.Count == 0) return;
        Rect band = PhotoBand;
        int detail = CardDetail;
        foreach (CarShopCardView card in panels)
        {
            if (card.Rect.ScreenRect.Overlaps(band)) card.Photo.Acquire(detail);
            else card.Photo.Release();
        }
    }

    void ClearPanels()
    {
        foreach (CarShopCardView card in panels)
        {
            // Photos are let go before the nodes are retired, while the cards can still be reached
            // through the list.
            card.Photo.Release();
            card.Node.Retire();
        }
        panels.Clear();
    }
}
