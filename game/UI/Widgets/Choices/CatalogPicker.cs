/*
 * SetCategories lays out the tabs, a tapped tab or SelectCategory changes the category, and the
 * events of the grid and the store button are passed on to the picker's own listeners. The picker
 * does not filter the cards; it only reports the category through CategoryChanged. Wire runs once,
 * from OnEnable or from a call that needs it earlier, and measures the grid's authored edges, from
 * which ApplyGridEdges works out the room once the bar or the button is shown or hidden.
 */
using Vantor.Audio;

namespace Vantor.UI.Widgets;

/// <summary>Category tabs over a grid of cards, with a way to the store below. The grid takes the room of what is hidden.</summary>
public sealed class CatalogPicker : Component
{
    [Authored] UiRect categoryBar, categoryContent;
    [Authored] Template tabTemplate;
    [Authored] VerticalCardGrid grid;
    [Authored] Button storeButton;
    [Authored] Text storeLabel;
    [Authored] float tabHeight = 82f, tabSpacing = 10f, tabTextPadding = 56f, tabMinimumWidth = 150f;
    [Authored] string storePrompt = "BROWSE MORE AT ZAREV AZIVURIV";

    readonly List<CatalogTab> tabs = [];
    List<string> categories = [];
    bool wired;
    float gridTopEdge, gridBottomEdge;

    public event Action<int> SelectionChanged, Confirmed;
    public event Action<string> CategoryChanged;
    public event Action StoreRequested;

    public string? SelectedCategory { get; private set; }
    public VerticalCardGrid Grid => grid;
    public IReadOnlyList<SelectionCard> Cards => grid.Cards;
    public int SelectedIndex => grid.SelectedIndex;

    /// <summary>Builds the tabs anew, without an event. A selection that is not among the names means the first.</summary>
    public void SetCategories(IEnumerable<string> names, string selected)
    {
        foreach (var tab in tabs)
        {
            tab.Node.Active = false;
            tab.Node.Destroy();
        }

        tabs.Clear();
        categories = [.. (names ?? []).Where(name => !string.IsNullOrEmpty(name))];
        SelectedCategory = categories.Contains(selected) ? selected : categories.FirstOrDefault();
        bool hasBar = categories.Count > 0 && tabTemplate != null;
        categoryBar.Node.Active = hasBar;
        ApplyGridEdges();
        if (!hasBar) return;

        float x = 0f;
        foreach (string category in categories)
            x += AddTab(category, x) + tabSpacing;
        // x ends one spacing too far: widths 150 and 200 with spacing 10 give 370, so the content
        // is 360 wide.
        categoryContent.Size = new Vector2(Math.Max(x - tabSpacing, 0f), tabHeight);
    }

    public void SelectCategory(string category)
    {
        if (category == SelectedCategory || !categories.Contains(category)) return;
        SelectedCategory = category;
        for (int i = 0; i < tabs.Count; i++)
            tabs[i].SetSelected(categories[i] == category);
        CategoryChanged.Raise(category);
    }

    public void EnsureCardCount(int count, Template? leadTemplate = null) => grid.EnsureCardCount(count, leadTemplate);

    public void Select(int index, bool immediate = false, bool notify = false)
    {
        // Wired before the grid is told, so that a notify before the first enable still reaches
        // SelectionChanged.
        Wire();
        grid.Select(index, immediate, notify);
    }

    public void ScrollTo(int index) => grid.ScrollTo(index);

    public void SetStorePrompt(string prompt)
    {
        // Kept as well as shown, since Wire writes storePrompt to the label and would otherwise
        // bring back the authored text.
        storePrompt = prompt ?? "";
        storeLabel.Value = storePrompt;
    }

    public void SetStoreShown(bool shown)
    {
        storeButton.Node.Active = shown;
        ApplyGridEdges();
    }

    protected override void OnEnable() => Wire();

    void Wire()
    {
        // Once only: a second run would pass each grid event on twice, and would measure edges
        // that ApplyGridEdges has already moved.
        if (wired) return;
        wired = true;
        storeButton.BindWithSound(() => StoreRequested.Raise());
        SetStorePrompt(storePrompt);
        (gridTopEdge, gridBottomEdge) = (-grid.Node.Rect().OffsetMax.Y, grid.Node.Rect().OffsetMin.Y);
        grid.SelectionChanged += index => SelectionChanged.Raise(index);
        grid.Confirmed += index => Confirmed.Raise(index);
    }

    /// <summary>Answers the tab's width.</summary>
    float AddTab(string category, float x)
    {
        var tab = tabTemplate.Instantiate<CatalogTab>(categoryContent.Node);
        tab.Node.Name = "Tab_" + category;
        tab.SetLabel(category.ToUpperInvariant());
        tab.SetSelected(category == SelectedCategory);
        tab.Button.BindWithSound(() => OnTabTapped(category));
        tabs.Add(tab);

        float width = tab.PreferredWidth(tabTextPadding, tabMinimumWidth);
        // The same point serves as pivot and as both anchors, so x is the tab's left edge.
        var leftMiddle = tab.RectTransform.Pivot = new Vector2(0f, 0.5f);
        tab.RectTransform.Set(leftMiddle, leftMiddle, new Vector2(x, 0f), new Vector2(width, tabHeight));
        return width;
    }

    void OnTabTapped(string category)
    {
        // Taken before SelectCategory moves the selection. A tap on the selected tab gives 0: no
        // cue is played here, and SelectCategory returns without an event.
        int step = categories.IndexOf(category) - categories.IndexOf(SelectedCategory!);
        if (step != 0) UIAudio.Play(step > 0 ? UICue.TabRight : UICue.TabLeft);
        SelectCategory(category);
    }

    void ApplyGridEdges()
    {
        Wire();
        UiRect rect = grid.Node.Rect();
        // Worked from the measured edges, not the present ones, so repeated calls do not add up.
        // With a top edge of 200 and a hidden bar 90 high the top becomes 110; a result below 0 is
        // held at 0.
        float top = gridTopEdge - HeightIfHidden(categoryBar.Node), bottom = gridBottomEdge - HeightIfHidden(storeButton.Node);
        rect.SetOffsets(rect.OffsetMin.WithY(Math.Max(bottom, 0f)), rect.OffsetMax.WithY(-Math.Max(top, 0f)));
    }

    static float HeightIfHidden(Node? node) => node is { Active: false } ? node.Rect().Height : 0f;
}
