namespace Vantor.UI.Widgets;

/// <summary>Cards in a grid that scrolls, at most one of them chosen. A second tap on that one confirms it.</summary>
public sealed partial class VerticalCardGrid : Component
{
    public const int NoSelection = -1;

    [Authored(Optional = true)] ScrollView? scrollRect;
    [Authored] UiRect content;
    [Authored(Optional = true)] Template cardPrefab;
    [Authored] bool replaceAuthoredCardsOnFirstFill;
    [Authored] int selectedIndex;

    readonly CardList cards;
    Node? leadCard;
    Template? leadCardPrefab;
    bool firstRuntimeFill = true;

    public VerticalCardGrid() => cards = new CardList(OnCardClicked);

    public event Action<int> SelectionChanged, Confirmed;

    public IReadOnlyList<SelectionCard> Cards => cards.All;
    public int SelectedIndex => selectedIndex;

    /// <summary>Makes the grid hold so many cards, the first of them from <paramref name="leadPrefab"/> if that is given.</summary>
    public void EnsureCardCount(int count, Template? leadPrefab = null)
    {
        if (content == null) return;
        count = Math.Max(count, 0);
        if (count == 0) leadPrefab = null;
        if (!firstRuntimeFill && count == cards.Count && leadPrefab == leadCardPrefab && Cards.All(card => card.IsAlive())) return;

        CollectCards();
        if (firstRuntimeFill && replaceAuthoredCardsOnFirstFill) cards.DiscardFrom(0);
        firstRuntimeFill = false;
        if (leadPrefab != leadCardPrefab) ReplaceLeadCard(leadPrefab);
        CollectCards();
        Resize(count);

        selectedIndex = Math.Clamp(selectedIndex, NoSelection, cards.Count - 1);
        Reflow();
        cards.ShowSelection(selectedIndex, immediate: true);
    }

    /// <summary>A negative index chooses none.</summary>
    /// <param name="scrolls">Brings the card into sight; otherwise the player stays where they were in the list.</param>
    public void Select(int index, bool immediate = false, bool notify = false, bool scrolls = true)
    {
        int previous = selectedIndex;
        selectedIndex = Math.Clamp(index, NoSelection, cards.Count - 1);
        cards.ShowSelection(selectedIndex, immediate);
        if (scrolls) ScrollTo(selectedIndex, glides: !immediate);
        if (notify && selectedIndex != previous) SelectionChanged.Raise(selectedIndex);
    }

    /// <summary>The cards show the same things in another order. Keys stay with what they stood on.</summary>
    public void Rearrange(List<object> before, List<object> after)
    {
        List<Node> nodes = [.. Cards.Select(card => card.Node)];
        KeyCursor.Follow(node => before.ElementAtOrDefault(nodes.IndexOf(node)) is { } item && nodes.ElementAtOrDefault(after.IndexOf(item)) is { } now
            ? now
            : node);
    }

    public void ScrollTo(int index, bool glides = false)
    {
        // With its tag, which stands on its upper edge.
        if (Cards.ElementAtOrDefault(index).OrNull() is { } card) scrollRect?.Reveal(card.RectTransform, Vector2.UnitY * padding.W, glides);
    }

    protected override void OnEnable()
    {
        if (content == null) return;
        CollectCards();
        Reflow();
        cards.ShowSelection(selectedIndex, immediate: true);
    }

    void CollectCards()
    {
        scrollRect ??= Node.Get<ScrollView>();
        if (scrollRect != null) (scrollRect.Content, scrollRect.Viewport, scrollRect.Horizontal) = (content, Area, false);
        cards.Replace(content.Node.Children.ToArray().Select(child => child.Get<SelectionCard>()).OfType<SelectionCard>());
    }

    void ReplaceLeadCard(Template? template)
    {
        CardList.Discard(leadCard.OrNull()?.Get<SelectionCard>());
        (leadCard, leadCardPrefab) = (template?.Instantiate(content.Node), template);
        if (leadCard != null) (leadCard.Name, leadCard.SiblingIndex) = ("LeadCard", 0);
    }

    void Resize(int count)
    {
        if (cardPrefab == null && cards.Count < count)
        {
            Log.Error($"[VerticalCardGrid] {Node.Name} needs {count} garage cards, but no garage card template is assigned.");
            return;
        }

        cards.DiscardFrom(count);
        for (int i = cards.Count; i < count; i++)
            CardList.Spawn(cardPrefab!, content, "RuntimeCard_" + i);
        CollectCards();
    }

    void OnCardClicked(int index)
    {
        if (index == selectedIndex) Confirmed.Raise(index);
        else Select(index, immediate: false, notify: true);
    }
}
