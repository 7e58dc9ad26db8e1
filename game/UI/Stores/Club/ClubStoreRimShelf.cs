/*
 * Fills a row of icons and prices from the rim shop's current stock when its owner calls Present,
 * and again from the per-frame check once the shop's day is no longer the one shown.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>A few of the rims that the rim shop has today, with their prices.</summary>
public sealed class ClubStoreRimShelf : Component
{
    [Authored] Image[] rimIcons = [];
    [Authored] Text[] priceLabels = [];
    [Authored] Text stockLabel;

    int shownDay;

    public void Present()
    {
        shownDay = RimShopService.State.shopDay;
        List<WheelDefinition> stock = RimShopService.CurrentStockDefinitions;
        stockLabel.Value = $"{stock.Count} IN STOCK TODAY";
        for (int i = 0; i < rimIcons.Length; i++)
        {
            // A slot past the end of the stock gets a null picture and so an empty price, which
            // keeps stock[i] from being read out of range.
            Sprite? picture = stock.ElementAtOrDefault(i)?.PreviewImage;
            rimIcons[i].ShowSprite(picture);
            priceLabels.ElementAtOrDefault(i)?.Value = picture == null ? "" : CurrencyIcons.Silver(RimPricing.Silver(stock[i]));
        }
    }

    protected override void OnFrame()
    {
        if (RimShopService.State.shopDay != shownDay) Present();
    }
}
