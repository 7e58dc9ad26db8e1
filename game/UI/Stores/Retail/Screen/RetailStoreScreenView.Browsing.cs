/*
 * Shows one department, either as a row of cards or with one item's details open. ShowDepartment
 * loads the goods into items, fills the hall's strip and the row of cards, and ends in Refresh,
 * which draws the screen from storeView, department, itemIndex and showingDetails. Later changes
 * set those fields first and then call Refresh. A choice goes through Open: with the UI catalogue
 * it changes the fields itself, otherwise the area is asked and OnItemTapped takes over its
 * answer. Tick counts down to the next rim stock and reloads the department when that stock
 * changes.
 */
using Vantor.UI.Animation;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

// A department: its name and stock above, its goods as a row of cards below.
public sealed partial class RetailStoreScreenView
{
    /// <summary>
    /// Lies outside the minutes of a running countdown, so Tick sees a difference and writes the
    /// label anew.
    /// </summary>
    const int NotShown = -1;

    [Authored] ArcadeText titleText;
    [Authored] ShownFade stockChip, restockChip, shelfTray;
    [Authored] Node emptyNotice;
    [Authored] Text stockCaptionLabel, stockCountLabel, restockLabel;
    [Authored] ScrollView shelfScroll;
    [Authored] ScrollCues shelfCues;
    [Authored] Template shelfCardTemplate;
    [Authored] Button catalogueButton;

    readonly List<RetailShelfCard> shelfCards = [];
    int restockMinuteShown = NotShown;
    /// <summary>
    /// The refresh time that belongs to the loaded items. Tick compares it with the service's to
    /// learn that the list is out of date.
    /// </summary>
    DateTime stockEnds;

    string DepartmentTitle => department switch
    {
        RetailDepartment.Steering => LocalizationService.Get(LocKey.UiStoreDepartmentSteering, "STEERING"),
        RetailDepartment.Hangers => LocalizationService.Get(LocKey.UiStoreDepartmentHangers, "HANGERS"),
        RetailDepartment.Stickers => LocalizationService.Get(LocKey.UiStoreDepartmentStickers, "STICKERS"),
        _ => LocalizationService.Get(LocKey.UiStoreTitleRims, "RIMS"),
    };

    public override void Tick()
    {
        if (!restockChip.IsRunning) return;
        // ShowDepartment stores the new time before its Refresh reaches Tick again through
        // ShowStock. Were it stored later, the two would call each other without end.
        if (RimShopService.NextRefreshLocal != stockEnds)
        {
            ShowDepartment(department, immediate: true);
            return;
        }
        int minutes = (int)RimShopService.TimeUntilRefresh.TotalMinutes;
        if (minutes == restockMinuteShown) return;
        // The text is rebuilt once a minute at most. 125 minutes, for example, give 125 / 60 = 2
        // hours and 125 % 60 = 5, written as 05.
        restockMinuteShown = minutes;
        SetText(restockLabel, LocalizationService.Format(LocKey.UiStoreLabelNewIn, "NEW IN {hours}H {minutes}M",
            new { hours = LocaleFormatting.Integer(minutes / 60), minutes = (minutes % 60).ToString("00") }));
    }

    /// <summary>A rim's name begins with its maker's, if that has a wordmark.</summary>
    static (string Brand, string Model) SplitName(RetailStoreItem item)
    {
        // A missing item or a blank name becomes a dash, so the labels always have something to
        // show.
        string name = (item?.DisplayName).OrIfBlank("-").ToUpperInvariant();
        if (item?.Department != RetailDepartment.Wheels) return ("", name);
        RimBrands.Split(name, out Sprite? logo, out string model);
        // The brand is what stands before the model. In a name of 12 characters with a model of 7,
        // the first 5 remain and lose their trailing space. Without a logo or a model the whole
        // name is the model, and the empty brand makes RetailShelfCard give it the taller,
        // wrapping label.
        return logo == null || model == "" ? ("", name) : (name[..^model.Length].TrimEnd(), model);
    }

    void ShowDepartment(RetailDepartment wanted, bool immediate)
    {
        storeView = StoreView.Department;
        department = wanted;
        itemIndex = 0;
        showingDetails = false;
        (items, stockEnds) = (ItemsOf(wanted), RimShopService.NextRefreshLocal);
        // The catalogue and the cards are filled from items, and Refresh then marks one of those
        // cards, so the list comes first and Refresh last.
        area?.ShowDepartment(wanted, 0, immediate);
        PopulateWorldCatalog();
        PopulateShelfRow();
        Refresh();
    }

    void Refresh()
    {
        SetShown(boughtStamp, false);
        focusPanel.SetShown(!IsBrowsing);
        emptyNotice.Active = items.Count == 0;
        shelfTray.SetShown(IsBrowsing && items.Count > 0);
        SetShown(catalogueButton, IsBrowsing && department == RetailDepartment.Wheels);
        // Must come before ShowDetails, which blanks the title again for a rim whose maker's logo
        // is shown.
        ShowTitle(DepartmentTitle);
        ShowStock();
        if (!IsBrowsing)
        {
            ShowDetails(FocusedItem);
            return;
        }
        brandSign.Active = false;    // the title takes its place, while the panel still fades
        ShowSelectedCard();
    }

    static IReadOnlyList<RetailStoreItem> ItemsOf(RetailDepartment department) =>
        department == RetailDepartment.Wheels ? RetailStoreCatalog.DailyWheelStock : RetailStoreCatalog.For(department);

    void ShowTitle(string title)
    {
        titleText.Text = title;
        titleText.Node.Active = title != "";
    }

    void ShowStock()
    {
        stockChip.SetShown(IsBrowsing);
        restockChip.SetShown(IsBrowsing && department == RetailDepartment.Wheels);
        // Forgetting the last minute makes the Tick below write the label at once, even if the
        // minute is the same as before.
        restockMinuteShown = NotShown;
        Tick();
        var counted = new { count = LocaleFormatting.Integer(items.Count) };
        bool rims = department == RetailDepartment.Wheels;
        SetText(stockCaptionLabel, rims
            ? LocalizationService.Get(LocKey.UiStoreHeaderTodaysStock, "TODAY'S STOCK")
            : LocalizationService.Get(LocKey.UiStoreLabelInStore, "IN STORE"));
        SetText(stockCountLabel, rims
            ? LocalizationService.Format(LocKey.UiStoreLabelSets, "{count} SETS", counted)
            : LocalizationService.Format(LocKey.UiStoreLabelItems, "{count} ITEMS", counted));
    }

    void PopulateShelfRow()
    {
        // A badge on every card would tell nothing. With 3 new items out of 4, three cards carry
        // it; with 4 out of 4, none does.
        bool allNew = items.All(item => item.IsNewStock);
        foreach (var (i, item) in items.Index())
        {
            var (brand, model) = SplitName(item);
            RetailShelfCard card = ShelfCardAt(i);
            card.Node.Active = true;
            card.Fill(i, item.Icon, department == RetailDepartment.Stickers, brand, model, PriceText(item), item.IsNewStock && !allNew);
        }
        // Cards beyond the list are switched off and kept for a longer department.
        foreach (RetailShelfCard spare in shelfCards.Skip(items.Count)) spare.Node.Active = false;
        shelfCues.Refresh();
    }

    /// <summary>
    /// Cards must be asked for in rising order, since a new one is added at the end and its place
    /// has to equal its index. The tap handler is bound once, while Fill gives the card its item
    /// each time.
    /// </summary>
    RetailShelfCard ShelfCardAt(int index)
    {
        if (index < shelfCards.Count) return shelfCards[index];
        var card = shelfCardTemplate.Instantiate<RetailShelfCard>(shelfScroll.Content.Node);
        card.Node.Name = $"ShelfCard_{index}";
        card.Bind(OnShelfCardTapped);
        shelfCards.Add(card);
        return card;
    }

    void ShowSelectedCard()
    {
        for (int i = 0; i < Math.Min(items.Count, shelfCards.Count); i++) shelfCards[i].SetSelected(i == itemIndex);
        if (shelfCards.ElementAtOrDefault(itemIndex) is not { } chosen) return;
        float view = shelfScroll.Viewport.Width, overflow = shelfScroll.Content.Width - view;
        // The row fits, so there is nothing to scroll and the division below would have no valid
        // divisor.
        if (overflow <= 0f) return;
        float middle = chosen.Rect.BoundsIn(shelfScroll.Content).Center.X - shelfScroll.Content.Local.XMin;
        // Brings the card's middle to the middle of the view. With a view of 1000, content of 3000
        // and a card at 1300, it is (1300 - 500) / 2000 = 0.4. Cards near either end are clamped
        // to 0 or 1.
        shelfScroll.NormalizedPosition = shelfScroll.NormalizedPosition.WithX(Maths.Clamp01((middle - view / 2f) / overflow));
    }

    void OnShelfCardTapped(int index)
    {
        if (storeView == StoreView.Department) Open(index);
    }

    void OpenRimCatalogue()
    {
        if (storeView == StoreView.Department && department == RetailDepartment.Wheels) MenuNavigator.Instance.OpenRimCatalog();
    }

    /// <summary>The hall answers with <see cref="OnItemTapped"/>.</summary>
    void Open(int index)
    {
        if (index < 0 || index >= items.Count) return;
        if (!UsesUiCatalog)
        {
            area.FocusItem(index);
            return;
        }
        (itemIndex, showingDetails) = (index, true);
        Refresh();
        MenuNavigator.RefreshBackState();
    }

    void OnItemTapped(int index)
    {
        if (items.Count == 0) return;
        // Read before itemIndex changes, because the key cursor is moved only if it still sits on
        // the old card.
        Node? before = shelfCards.ElementAtOrDefault(itemIndex)?.Node;
        itemIndex = Math.Clamp(index, 0, items.Count - 1);

        // Whoever leafs on with keys comes back to the card of what they saw last.
        if (shelfCards.ElementAtOrDefault(itemIndex)?.Node is { } card) KeyCursor.Follow(node => node == before ? card : node);
        // The area may report a tap that leaves no item in focus. Details then close, and the
        // strip is released by the next line.
        showingDetails = area.IsItemFocused(index);
        FreezeWorldCatalog(area.HasFocusedItem);
        Refresh();
        MenuNavigator.RefreshBackState();
    }

    void OnDepartmentChanged(RetailDepartment shown)
    {
        // Selects the first item of the page in view: page 2 with 6 to a page gives 12, or 9 if
        // there are only 10 items. The inner Max keeps the upper bound at 0 for an empty list.
        if (!showingDetails && !UsesUiCatalog) itemIndex = Math.Clamp(area.ActivePage * area.PageCapacity, 0, Math.Max(items.Count - 1, 0));
        Refresh();
    }
}
