/*
 * Draws the storage screen from the current tab, filter and sort. Refresh is the one full pass:
 * tabs, parts, booster, coupons and the empty notice, then layout, dock height and artwork. The
 * later steps measure what the earlier ones showed or hid, so their order matters. ShowParts also
 * keeps the order of the parts between passes, until StartFromTop clears it.
 */
namespace Vantor.UI.Storage;

public sealed partial class StorageScreenView
{
    [Authored] StoragePartGrid partsGrid, looseGrid, fittedGrid;
    [Authored] StorageCouponGrid couponGrid;
    [Authored] Node filterRow, looseTitle, fittedTitle, emptyNotice;
    [Authored] Text sortLabel, emptyLabel;
    [Authored] UiRect dock;
    [Authored] float filterBand = 108f, noticeHeight = 620f;

    /// <summary>Parts stay where they are while the player reads about them and comes back, though they are no longer new.</summary>
    List<string> order = [];

    /// <summary>
    /// The dock's lower offset as first found, before FitDock moves it; null until then.
    /// </summary>
    float? dockFoot;

    static string Word(string id, string english) => LocalizationService.Get("ui.storage." + id, english);

    static string Phrase(string id, string english, object values) => LocalizationService.Format("ui.storage." + id, english, values);

    /// <summary>
    /// Key and English text both come from the member's name: StorageTab.Parts with "tab_" gives
    /// "tab_parts" and "PARTS". Renaming a member therefore changes its localization key.
    /// </summary>
    static string NameOf(string prefix, Enum value) =>
        Word(prefix + value.ToString().ToLowerInvariant(), value.ToString().ToUpperInvariant());

    /// <summary>
    /// The member's name alone would read "LOOSEFIRST", without a space.
    /// </summary>
    static string NameOf(StorageSort sort) =>
        sort == StorageSort.LooseFirst ? Word("sort_loosefirst", "LOOSE FIRST") : NameOf("sort_", sort);

    static string LooseText(StoragePartGroup group) => Phrase("loose_count", "{count} LOOSE", new { count = group.Loose });

    static string FittedText(StoragePartGroup group) => Phrase("fitted_count", "{count} FITTED", new { count = group.Fitted });

    /// <summary>
    /// The arms are tried in order. Three copies with one fitted give "2 LOOSE · 1 FITTED", a
    /// single fitted copy names its car, and two fitted copies with none loose give "2 FITTED".
    /// </summary>
    static string StateText(StoragePartGroup group) => group switch
    {
        { Fitted: 0 } => LooseText(group),
        { Loose: > 0 } => Phrase("mixed_count", "{loose} LOOSE · {fitted} FITTED", new { loose = group.Loose, fitted = group.Fitted }),
        { Copies: [var only] } => Phrase("on_car", "FITTED · {car}", new { car = StoragePartProvider.CarName(only.CarInstanceId) }),
        _ => FittedText(group),
    };

    bool ShowsBooster(StorageBoosterState booster) => tab == StorageTab.Boosters || (tab == StorageTab.All && booster.Actionable);

    /// <summary>
    /// The dirty flag is cleared first, so a change reported during the pass leads to another one
    /// on the next Tick.
    /// </summary>
    void Refresh()
    {
        (dirty, nextBoosterRefresh) = (false, Time.UnscaledNow + BoosterRefreshSeconds);
        ShowTabs();
        ShowParts();

        StorageBoosterState booster = StorageBoosterProvider.Read();
        SetShown(boosterCard, ShowsBooster(booster));
        boosterCard.Bind(booster);

        List<StorageCouponGroup> coupons = tab is StorageTab.All or StorageTab.Coupons ? StorageCouponProvider.Read() : [];
        SetShown(couponGrid, coupons.Count > 0);
        couponGrid.Show(coupons, OpenCouponSheet);

        // Has to follow the sections above, as it looks at which of them are active.
        emptyNotice.Active = !scroll.Content.Node.Children.ToArray().Any(child => child.Active);
        emptyLabel.Value = tab switch
        {
            StorageTab.Parts => Word("no_parts", "NO PARTS IN THIS CATEGORY"),
            StorageTab.Coupons => Word("no_coupons", "NO COUPONS YET"),
            _ => Word("no_property", "NOTHING IN STORAGE YET"),
        };
        // FitDock reads the height of the content, which is right only after the layout is
        // rebuilt.
        Layouts.RebuildNow(scroll.Content.Node);
        FitDock();
        RefreshArtwork();
    }

    // A few things need no panel as high as the room, whose shelves then show below.
    void FitDock()
    {
        fittedSize = Screen.Size;
        dockFoot ??= dock.OffsetMin.Y;
        // Back to full height before measuring, or the viewport would still be cut short by the
        // last fit. With a viewport of 900 and 620 wanted the foot rises by 280; with 1200 wanted
        // it stays down.
        dock.OffsetMin = dock.OffsetMin.WithY(dockFoot.Value);
        float wanted = emptyNotice.Active ? noticeHeight : scroll.Content.Height;
        dock.OffsetMin = dock.OffsetMin.WithY(dockFoot.Value + MathF.Max(0f, scroll.Viewport.Height - wanted));
    }

    void ShowTabs()
    {
        foreach (var (index, each) in primaryTabs.Index())
        {
            each.SetLabel(NameOf("tab_", (StorageTab)index));
            each.SetSelected(index == (int)tab);
        }
        foreach (var (index, chip) in partFilters.Index())
        {
            chip.SetLabel(NameOf("filter_", (StoragePartFilter)index));
            chip.SetOn(index == (int)filter);
        }
        sortLabel.Value = Phrase("sort_caption", "SORT: {sort}", new { sort = NameOf(sort) });
        filterRow.Active = sortButton.Node.Active = tab == StorageTab.Parts;
        // Lowers the top of the list to make room for the filter row. FitDock later measures the
        // viewport that this leaves.
        scroll.Node.Rect().OffsetMax = new Vector2(0f, filterRow.Active ? -filterBand : 0f);
    }

    void ShowParts()
    {
        List<StoragePartGroup> groups = StoragePartProvider.Read();
        StoragePartProvider.Sort(groups, sort);
        // Known parts keep their places and new ones follow. With order B, A and a fresh sort of
        // A, C, B the result is B, A, C: C gets order.Count, and OrderBy is stable, so several
        // newcomers stay in sorted order.
        if (order.Count > 0) groups = [.. groups.OrderBy(group => order.IndexOf(group.DisplayKey) is >= 0 and var place ? place : order.Count)];
        order = groups.ConvertAll(group => group.DisplayKey);
        Show(partsGrid, group => tab == StorageTab.Parts && StoragePartProvider.Matches(group, filter), StateText);
        // A group with both loose and fitted copies appears in this grid and in the next.
        looseTitle.Active = Show(looseGrid, group => tab == StorageTab.All && group.Loose > 0, LooseText);
        fittedTitle.Active = Show(fittedGrid, group => tab == StorageTab.All && group.Fitted > 0, FittedText);

        bool Show(StoragePartGrid grid, Func<StoragePartGroup, bool> include, Func<StoragePartGroup, string> state)
        {
            grid.Show(groups, include, state, OpenItemSheet);
            // The result also switches the title above the grid, so no heading stands over an
            // empty section.
            return grid.Node.Active = groups.Any(include);
        }
    }

    void RefreshArtwork()
    {
        partsGrid.RefreshArtwork(scroll.Viewport);
        looseGrid.RefreshArtwork(scroll.Viewport);
        fittedGrid.RefreshArtwork(scroll.Viewport);
    }
}
