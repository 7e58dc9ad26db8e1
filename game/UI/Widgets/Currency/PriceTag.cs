using Vantor.Economy;
using Vantor.Engine.UI;
using Vantor.Localization;

namespace Vantor.UI.Widgets;

/// <summary>The price on a card: Silver, workshop points with the Silver that tops them up, or the level that unlocks it.</summary>
public sealed class PriceTag : Component
{
    [Authored] Text valueLabel;
    [Authored] Node coinIcon;
    [Authored] Image coinImage;
    [Authored] Sprite silverCoin, workshopCoin;
    [Authored(Optional = true)] Node lockIcon, topUpTag, topUpPlus;
    [Authored(Optional = true)] Text topUpValue;
    [Authored] Color affordableColor = new(0.937f, 0.969f, 0.988f), unaffordableColor = new(1f, 0.42f, 0.38f);
    [Authored] Color lockedColor = new(0.62f, 0.69f, 0.78f);

    public void Show(long amount, bool affordable) => Present(LocaleFormatting.Integer(amount), InkFor(affordable), silverCoin);

    public void ShowPart(WorkshopPoints.PartQuote quote)
    {
        Present(LocaleFormatting.Integer(quote.Points), InkFor(quote.EnoughPoints), workshopCoin);
        if (quote.EnoughPoints) return;
        topUpTag?.Active = true;
        topUpPlus?.Active = quote.TopsUp;
        topUpValue?.Value = LocaleFormatting.Integer(quote.SilverTopUp);
        topUpValue?.Color = InkFor(quote.Affordable);
    }

    public void ShowRequiredLevel(int level)
    {
        Present(ContentLocks.Label(level), lockedColor, silverCoin);
        coinIcon?.Active = false;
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
        valueLabel?.Value = text;
        valueLabel?.Color = ink;
        if (coin != null) coinImage?.Sprite = coin;
        coinIcon?.Active = true;
        lockIcon?.Active = false;
        topUpTag?.Active = false;
        Node.Active = true;
    }
}
