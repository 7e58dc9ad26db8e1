/*
 * Draws the dots, the switch timer and the price line from the state that the motion code keeps:
 * index, wait timer and row position. BuildDots fits the dots to the cards after a rebuild, and
 * ShowState then refreshes everything each frame. The price has an index of its own, because it
 * trails the page index during a slide.
 */
using Vantor.UI.Stores;
using Vantor.UI.Widgets;

namespace Vantor.UI.FrontEnd;

// What stands around the pages: their dots, the timer to the next one, and the price.
public sealed partial class StoreOfferTicker
{
    [Authored] Node dots;
    [Authored] Template dotTemplate;
    [Authored] float activeDotAlpha = 1f, idleDotAlpha = 0.25f, dotFadeSpeed = 12f;
    [Authored] ArcBar switchTimerFill;
    [Authored] Node switchTimerNeedle;
    [Authored] OpacityGroup priceLine;
    [Authored] Text priceText, saleTagText, wasPriceText;
    [Authored] UiRect saleTag, wasPriceStrike;
    [Authored] float strikeOverhang = 10f;
    [Authored] Vector2 plainTagShift = new(80f, 24f);

    readonly List<Graphic> dotImages = [];
    Vector2? saleTagHome;
    int displayedPriceIndex = -1;

    /// <summary>
    /// Dots are kept and reused between rebuilds; surplus ones are hidden, and a single card shows
    /// none.
    /// </summary>
    void BuildDots()
    {
        while (dotImages.Count < cards.Count) dotImages.Add(dotTemplate.Instantiate<Graphic>(dots)!);
        for (int i = 0; i < dotImages.Count; i++) dotImages[i].Node.Active = cards.Count > 1 && i < cards.Count;
    }

    /// <summary>
    /// A blend of 1 sets the dots to their final opacity at once, as Rebuild needs; smaller values
    /// fade them.
    /// </summary>
    void ShowState(float dotBlend)
    {
        for (int i = 0; i < dotImages.Count; i++)
            dotImages[i].Alpha = Maths.Lerp(dotImages[i].Alpha, i == index ? activeDotAlpha : idleDotAlpha, dotBlend);
        switchTimerFill.Node.Active = cards.Count > 1;
        switchTimerFill.Value = waitDuration > 0f ? Maths.Clamp01(waitTimer / waitDuration) : 0f;
        // The needle follows the arc with a negative angle: a fill of 0.25 turns it by minus 90
        // degrees.
        switchTimerNeedle.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -switchTimerFill.Value * Maths.Tau);
        ShowPriceOfPage();
    }

    // The price changes half way through a slide, with the picture that it belongs to. It fades out before and in after.
    void ShowPriceOfPage()
    {
        // In a viewport 800 wide the price swaps once the row is within 400 of its new page. The
        // opacity formula gives 0 at 400 and reaches 1 at 200, so the swap happens while the line
        // is invisible.
        float half = viewport.Width / 2f;
        if (index != displayedPriceIndex && MathF.Abs(ContentX - TargetX(index)) <= half)
        {
            displayedPriceIndex = index;
            ShowPrice(pageData.ElementAtOrDefault(index));
        }
        priceLine.Alpha = 2f - 2f * MathF.Abs(ContentX - TargetX(displayedPriceIndex)) / half;
    }

    void ShowPrice(StoreTeaserPage page)
    {
        bool priced = !string.IsNullOrWhiteSpace(page.Price), noted = !string.IsNullOrWhiteSpace(page.Note);
        priceText.Node.Parent!.Active = priced || noted;
        priceText.Value =
            priced && noted ? $"<size=22><color=#FFD64D>{page.Note}</color></size>\n{page.Price}" : priced ? $"<size=38>{page.Price}</size>" : page.Note;

        bool reduced = !string.IsNullOrWhiteSpace(page.WasPrice);
        (wasPriceText.Value, wasPriceText.Node.Active) = (page.WasPrice, reduced);
        wasPriceStrike.Width = wasPriceText.PreferredWidth + strikeOverhang;
        (saleTagText.Value, saleTag.Node.Active) = (page.Badge, !string.IsNullOrWhiteSpace(page.Badge));
        // The home position is taken once, before the first shift; read again later, it would add
        // the shift up from page to page.
        saleTagHome ??= saleTag.Position;
        saleTag.Position = saleTagHome.Value + (reduced ? Vector2.Zero : plainTagShift);
    }
}
