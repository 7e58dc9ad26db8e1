/*
 * Fills the panel about a single thing and moves between the items of a department. Refresh calls
 * ShowDetails for an item, while ShowDailyCar and the part preview first clear the department's
 * widgets with ShowOnlyFocusPanel and then write their own facts. All of them write their text
 * through ShowFacts and ShowStatus. The arrows go through StepItem to Open, so a step follows the
 * same path as a tap on a card.
 */
using Vantor.UI.Animation;
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

// The panel about one thing: an item of the department, or the day's car.
public sealed partial class RetailStoreScreenView
{
    const float DotSize = 16f, DotOnWidth = 44f;

    static readonly Color Cyan = Color.FromRgb(0x59D9FF), DotIdle = new(0.93f, 0.96f, 0.98f, 0.5f);

    [Authored] ShownFade focusPanel;
    [Authored] Node brandSign, metaRow, newChip;
    [Authored] UiRect focusDock;
    [Authored] Image brandLogo;
    [Authored] RowLayout pageDots;
    [Authored] Template pageDotTemplate;
    [Authored] Button previousButton, nextButton;
    [Authored] ArcadeText modelTitle;
    [Authored] Text styleChipLabel, statusLabel;

    readonly List<Graphic> dots = [];

    void ShowDetails(RetailStoreItem item)
    {
        Sprite? logo = item.Department == RetailDepartment.Wheels ? RimBrands.LogoOf(item.DisplayName) : null;
        RimBrands.Apply(brandLogo, logo);
        brandSign.Active = logo != null;
        // The logo stands in for the title that Refresh has just written. An empty title also
        // switches its node off.
        if (logo != null) ShowTitle("");
        // With a single item there is nowhere to step to, so arrows and dots are hidden.
        ShowSteps(items.Count > 1);
        ShowFacts(SplitName(item).Model, item.Subtitle, FocusStatus(item));
        newChip.Active = item.IsNewStock;
        RefreshActions(item);
    }

    void ShowFacts(string title, string style, string status)
    {
        modelTitle.Text = title.ToUpperInvariant();
        SetText(styleChipLabel, style.ToUpperInvariant());
        metaRow.Active = true;
        ShowStatus(status);
    }

    void ShowStatus(string status)
    {
        SetText(statusLabel, status);
        // Without text the label's node is switched off, not just left blank.
        statusLabel.Node.Active = !string.IsNullOrEmpty(status);
    }

    void ShowSteps(bool shown)
    {
        SetShown(previousButton, shown);
        SetShown(nextButton, shown);
        SetShown(pageDots, shown);
        if (shown) RefreshDots();
    }

    // A long row of dots shrinks until it fits.
    void RefreshDots()
    {
        while (dots.Count < items.Count) dots.Add(pageDotTemplate.Instantiate<Graphic>(pageDots.Node));
        foreach (var (i, dot) in dots.Index())
        {
            // Dots are made as needed and kept; those beyond the present list are only switched
            // off.
            dot.Node.Active = i < items.Count;
            dot.Color = i == itemIndex ? Cyan : DotIdle;
            dot.Rect.Size = new Vector2(i == itemIndex ? DotOnWidth : DotSize, DotSize);
        }
        // Each item takes a dot and a gap, and the selected one is wider by 44 - 16 = 28. Ten
        // items with a spacing of 8 need 10 * 24 + 28 = 268, so a row 201 wide is scaled to 0.75.
        // A wider row stays at 1.
        float needed = items.Count * (DotSize + pageDots.Spacing) + DotOnWidth - DotSize;
        pageDots.Node.LocalScale = new Vector3(MathF.Min(1f, pageDots.Node.Rect().Width / needed));
    }

    void StepBack() => StepItem(-1);

    void StepOn() => StepItem(1);

    void StepItem(int delta)
    {
        // Steps wrap round: from item 4 of 0 to 4, one forward gives 0, and from 0 one back gives
        // 4. A part preview or the daily car ignores them.
        if (storeView == StoreView.Department && showingDetails && items.Count > 1) Open(Maths.Wrap(itemIndex + delta, items.Count));
    }

    void ShowDailyCar(bool immediate)
    {
        (storeView, showingDetails) = (StoreView.DailyCar, true);
        ClearWorldCatalog();
        area?.ShowDailyCar(immediate);
        worldCatalogScroll.Node.Active = false;
        ShowOnlyFocusPanel(LocalizationService.Get(LocKey.UiStoreHeaderDailyCar, "DAILY CAR"));
        // The daily car is not sold here, so the row with its buttons goes. RefreshActions
        // switches it on again for the next item.
        actionRow.Active = false;
        SetShown(buyButton, false);
        string status = LocalizationService.Get(LocKey.UiStoreStatusDailyCar, "TODAY'S USED-MARKET FEATURE · OPEN THE CAR MARKET TO BUY");
        // The price gets a line of its own above the notice. Without an area or a price above 0,
        // the notice stands alone.
        if (area?.DailyCarPrice > 0) status = $"{CurrencyIcons.Silver(area.DailyCarPrice)}\n{status}";
        ShowFacts(area?.DailyCarName ?? LocalizationService.Get(LocKey.UiStoreHeaderTodaysFeature, "TODAY'S FEATURE"),
            area?.DailyCarCondition ?? LocalizationService.Get(LocKey.UiStoreHeaderUsedMarketPreview, "USED MARKET PREVIEW"), status);
    }

    /// <summary>
    /// Hides what Refresh and ShowDetails may have left on, because neither of them runs for the
    /// daily car or at the start of a preview. Callers write their facts and buttons afterwards.
    /// </summary>
    void ShowOnlyFocusPanel(string title)
    {
        ShowTitle(title);
        foreach (ShownFade part in (ReadOnlySpan<ShownFade>)[stockChip, restockChip, shelfTray]) part.SetShown(false);
        emptyNotice.Active = brandSign.Active = newChip.Active = false;
        SetShown(catalogueButton, false);
        ShowSteps(false);
        focusPanel.SetShown(true);
    }
}
