using Vantor.Data;

namespace Vantor.Economy;

/// <summary>What the parts store asks for its goods.</summary>
public static class RetailStoreCatalog
{
    const int CheapestSticker = 500;    // Silver
    const int DearestSticker = 1000;
    const int StickerPriceSteps = 6;

    /// <summary>Stickers without a price of their own take turns along a short ladder of prices.</summary>
    public static int FallbackStickerPrice(StickerDefinition sticker)
    {
        if (sticker == null) return 0;
        int step = Math.Max(Array.IndexOf(ContentRegistry.Stickers, sticker), 0) % StickerPriceSteps;
        return CheapestSticker + step * (DearestSticker - CheapestSticker) / (StickerPriceSteps - 1);
    }
}
