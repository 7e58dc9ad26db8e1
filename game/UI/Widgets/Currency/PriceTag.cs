/*
 * Shows one price at a time on a card, as Silver, as workshop points or as a required level. Each
 * of these goes through Present, which resets the icons and the top-up tag and turns the node on,
 * so a reused card keeps no earlier state. Extras must therefore be set after that call.
 */
namespace Vantor.UI.Widgets;

/// <summary>The price on a card: Silver, workshop points with the Silver that tops them up, or the level that unlocks it.</summary>
public sealed class PriceTag : Component
{
    [Authored] Text valueLabel;
    [Authored] Node coinIcon;
    [Authored] Image coinImage;
    [Authored] Sprite silverCoin, workshopCoin;
    [Authored(Optional = true)] Node lockIcon, topUpTag;
    [Authored(Optional = true)] Text topUpWord, topUpValue;
    [Authored] Color affordableColor = new(0.937f, 0.969f, 0.988f), unaffordableColor = new(1f, 0.42f, 0.38f);
    [Authored] Color lockedColor = new(0.62f, 0.69f, 0.78f);

    public void Show(long amount, bool affordable) => Present(LocaleFormatting.Integer(amount), InkFor(affordable), silverCoin);

    public void ShowPart(WorkshopPoints.PartQuote quote)
    {
        Present(LocaleFormatting.Integer(quote.Points), InkFor(quote.EnoughPoints), workshopCoin);
        // The top-up stays hidden when the points suffice. Otherwise the points take the
        // unaffordable colour, while the Silver is coloured by whether the whole quote can be
        // paid.
        if (quote.EnoughPoints) return;
        topUpTag?.Active = true;
        topUpWord?.Value = TopUpWord(quote);
        topUpValue?.Value = LocaleFormatting.Integer(quote.SilverTopUp);
        topUpValue?.Color = InkFor(quote.Affordable);
    }

    /// <summary>Silver is added to the points in hand, or pays for it all.</summary>
    internal static string TopUpWord(WorkshopPoints.PartQuote quote) =>
        quote.TopsUp ? LocalizationService.Get("ui.price.add", "ADD") : LocalizationService.Get("ui.price.or", "OR");

    public void ShowRequiredLevel(int level)
    {
        Present(ContentLocks.Label(level), lockedColor, silverCoin);
        // Present has just shown the coin and hidden the lock, so both are switched round here.
        coinIcon.Active = false;
        lockIcon?.Active = true;
    }

    public void Hide()
    {
        topUpTag?.Active = false;
        Node.Active = false;
    }

    Color InkFor(bool affordable) => affordable ? affordableColor : unaffordableColor;

    void Present(string text, Color ink, Sprite coin)
    {
        valueLabel.Value = text;
        valueLabel.Color = ink;
        // Without a sprite the image keeps its present one.
        if (coin != null) coinImage.Sprite = coin;
        coinIcon.Active = true;
        lockIcon?.Active = false;
        topUpTag?.Active = false;
        Node.Active = true;
    }
}
