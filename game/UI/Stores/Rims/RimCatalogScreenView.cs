/*
 * Runs the rim catalogue: OnShow collects the categories on sale, builds a tab for each and opens
 * the one last viewed. ShowCategory picks a category, BuildPage sorts its rims into the page list,
 * and FillPage draws them. Tick keeps the result current, rebuilding on a new shop day, refreshing
 * the opener each minute and laying out again when the size changes. OnHide empties the lists and
 * removes the tabs.
 */
using Vantor.Audio;
using Vantor.Car.Look;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>Every rim for sale as a magazine, a page to a category. What is not on today's shelf can be ordered for Gold.</summary>
public sealed partial class RimCatalogScreenView : ScreenController
{
    const float NoticeableChange = 0.5f;

    /// <summary>
    /// Static, so the catalogue reopens at the same category even in a new instance. It goes back
    /// to Classic when the game loop resets.
    /// </summary>
    static RimCategory lastCategory;

    [Authored] ScrollView scroll;
    [Authored] UiRect content, tabContent;
    [Authored] Template tabTemplate;
    [Authored] int tabColumns = 5;
    [Authored] float tabHeight = 74f, tabSpacing = 8f, indexGap = 14f, pageMargin = 40f;

    readonly List<RimCategory> categories = [];
    readonly List<CatalogTab> tabs = [];
    readonly List<WheelDefinition> page = [];
    int categoryIndex, shownDay, shownMinutes;
    /// <summary>
    /// The size FillPage last laid out for. A width of -1 differs from any real one and so forces a
    /// new layout.
    /// </summary>
    float laidOutWidth = -1f, laidOutHeight;

    static RimCatalogScreenView() => GameLoop.Resetting += () => lastCategory = RimCategory.Classic;

    public IReadOnlyList<WheelDefinition> Page => page;

    // A rim that is only ever given is not for sale.
    static IEnumerable<WheelDefinition> ListedRims => RimShopService.Catalog.Where(rim =>
        rim.Category != RimCategory.TrashRim && ClubContentAccess.Listed(rim.Id) && (!rim.Exclusive || ClubContentAccess.IsClubItem(rim.Id)));

    /// <summary>
    /// Falls back to the enum's default value when there are no categories.
    /// </summary>
    RimCategory Category => categories.ElementAtOrDefault(categoryIndex);

    float ViewHeight => scroll.Node.Rect().Height;

    public override void Tick()
    {
        if (RimShopService.State.shopDay != shownDay) BuildPage();
        else if (MinutesLeft != shownMinutes) FillOpener();
        float change = MathF.Max(MathF.Abs(content.Width - laidOutWidth), MathF.Abs(ViewHeight - laidOutHeight));
        // A width of 1 or less means the content has no usable size yet. Changes under half a unit
        // are ignored, so rounding does not cause a new layout every frame.
        if (content.Width <= 1f || change < NoticeableChange) return;
        // The tabs go first because their rows decide where the scroll view begins, and FillPage
        // needs the resulting ViewHeight.
        LayoutTabs();
        FillPage();
    }

    protected override void OnBind() => feature.Bind(() => OnTileTapped(0));

    protected override void OnShow()
    {
        RimInventory.Reconcile();
        categories.Clear();
        categories.AddRange(ListedRims.Select(rim => rim.Category).Distinct().Order());
        BuildTabs();
        LayoutTabs();
        // A remembered category that is no longer on sale gives -1, and the first one opens
        // instead.
        ShowCategory(Math.Max(categories.IndexOf(lastCategory), 0));
    }

    protected override void OnHide()
    {
        categories.Clear();
        page.Clear();
        // With the categories already cleared, this just retires the old tabs.
        BuildTabs();
        laidOutWidth = -1f;
    }

    /// <summary>
    /// A blank display name falls back to the id, and a null rim to "-".
    /// </summary>
    static string NameOf(WheelDefinition rim) => rim?.DisplayName.OrIfBlank(rim.Id) ?? "-";

    static string TitleOf(RimCategory category) => RimCategoryNames.DisplayName(category).ToUpperInvariant();

    static int GroupRank(WheelDefinition rim) => RimShopService.IsInStock(rim.Id) ? 0 : 1;

    /// <summary>Measured from the parent's top left corner, downwards.</summary>
    static void Place(UiRect rect, float x, float y, float width, float height)
    {
        // Pivot and both anchors sit at (0, 1), the top left corner. Y grows upwards there, hence
        // the minus sign on the way down.
        var corner = rect.Pivot = Vector2.UnitY;
        rect.Set(corner, corner, new Vector2(x, -y), new Vector2(width, height));
    }

    void BuildTabs()
    {
        foreach (CatalogTab old in tabs) old.Node.Retire();
        tabs.Clear();
        foreach (var (index, category) in categories.Index())
        {
            var tab = tabTemplate.Instantiate<CatalogTab>(tabContent.Node);
            tab.Node.Name = $"Tab_{category}";
            tab.SetLabel(TitleOf(category).Replace("RUGGED / ", ""));
            BindButton(tab.Button, () => OnTabPressed(index));
            tabs.Add(tab);
        }
    }

    void LayoutTabs()
    {
        if (tabs.Count == 0) return;
        // Rounds the rows up: 7 tabs in 5 columns give (7 + 4) / 5 = 2.
        int columns = Math.Min(tabColumns, tabs.Count), rows = (tabs.Count + columns - 1) / columns;
        float width = (tabContent.Width - 2f * pageMargin - tabSpacing * (columns - 1)) / columns;
        if (width <= 1f) return;
        for (int i = 0; i < tabs.Count; i++)
        {
            var (row, column) = Math.DivRem(i, columns);
            int inRow = Math.Min(columns, tabs.Count - columns * row);
            // Centres each row on its own tabs. At a width of 1080 a full row of five starts at
            // 40, the page margin, and a last row of two at 342.4.
            float left = (tabContent.Width - width * inRow - tabSpacing * (inRow - 1)) / 2f;
            Place(tabs[i].RectTransform, left + (width + tabSpacing) * column, (tabHeight + tabSpacing) * row, width, tabHeight);
        }
        tabContent.Height = tabHeight * rows + tabSpacing * (rows - 1);
        UiRect view = scroll.Node.Rect();
        // Moves the top of the scroll view to just below the last row of tabs.
        view.OffsetMax = view.OffsetMax.WithY(tabContent.OffsetMin.Y - indexGap);
    }

    void OnTabPressed(int index)
    {
        if (index == categoryIndex) return;
        UIAudio.Play(index > categoryIndex ? UICue.TabRight : UICue.TabLeft);
        ShowCategory(index);
    }

    void ShowCategory(int index)
    {
        categoryIndex = index;
        // An empty catalogue leaves the remembered category as it was.
        if (categories.Count > 0) lastCategory = Category;
        for (int i = 0; i < tabs.Count; i++) tabs[i].SetSelected(i == index);
        BuildPage();
        // Set last, once FillPage has given the content its new height.
        scroll.NormalizedPosition = Vector2.UnitY;
    }

    void BuildPage()
    {
        SetShown(boughtStamp, false);
        shownDay = RimShopService.State.shopDay;
        page.Clear();
        // Stocked rims come first, then names regardless of case. The first one becomes the
        // feature, so that is a rim in stock whenever the category has one.
        page.AddRange(ListedRims.Where(rim => rim.Category == Category).OrderBy(GroupRank).ThenBy(NameOf, StringComparer.OrdinalIgnoreCase));
        FillPage();
    }
}
