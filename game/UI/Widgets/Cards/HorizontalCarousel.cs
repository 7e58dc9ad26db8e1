/*
 * Keeps a scrolling row of cards with one chosen index, and makes, collects and selects them.
 * RefreshCards creates the missing scroll parts and lists the active cards; OnEnable calls it, and
 * Select does nothing until there are cards. Select only changes the index and requests a snap,
 * and the late-frame code then moves the content. While transitionActive is set, selecting and
 * moving are refused, because the confirm animation owns the cards.
 */
namespace Vantor.UI.Widgets;

/// <summary>A row of cards of which exactly one is chosen and rests in view. A second tap on that one confirms it.</summary>
public sealed partial class HorizontalCarousel : Component
{
    const string ContentName = "Content";
    const float Deceleration = 0.12f, WheelSensitivity = 40f;

    [Authored(Optional = true)] Template cardPrefab;
    [Authored(Optional = true)] ScrollView scrollRect;
    [Authored] int selectedIndex;

    readonly CardList cards;
    Template activeSpawnPrefab;
    bool transitionActive;
    int selectableLimit = -1;

    public HorizontalCarousel() => cards = new CardList(OnCardClicked);

    public event Action<int> SelectionChanged, Confirmed;

    public IReadOnlyList<SelectionCard> Cards => cards.All;
    public int SelectedIndex => selectedIndex;
    /// <summary>
    /// With 5 cards, a limit of 2 gives 2, and a limit of 9 or -1 gives 4. An empty row gives -1.
    /// </summary>
    public int LastSelectable => selectableLimit < 0 ? cards.Count - 1 : Math.Min(selectableLimit, cards.Count - 1);
    public bool AtStart => selectedIndex < 1;
    public bool AtEnd => selectedIndex >= LastSelectable;
    public CardStyle? Style => (cards.Count > 0 ? cards[0] : cardPrefab?.Root.Get<SelectionCard>())?.Style;

    /// <summary>The highest index that can be chosen; negative for no limit.</summary>
    public int SelectableLimit
    {
        get => selectableLimit;
        set
        {
            selectableLimit = value;
            // The choice moves back without SelectionChanged, so whoever lowers the limit has to
            // read SelectedIndex.
            if (LastSelectable < selectedIndex) Select(LastSelectable, immediate: false, notify: false);
        }
    }

    UiRect Content => scrollRect?.Content!;

    public void Select(int index, bool immediate = false, bool notify = false)
    {
        // The empty check also protects the clamp below, which would throw with an upper bound of
        // -1.
        if (transitionActive || cards.Count == 0) return;
        int previous = selectedIndex;
        selectedIndex = Math.Clamp(index, 0, LastSelectable);
        // Leftover scroll speed would pull against the snap.
        scrollRect.Stop();
        snapRequested = true;
        cards.ShowSelection(selectedIndex, immediate);
        // Raised last, so that listeners find the new index in place, and not at all when clamping
        // leaves the choice as it was.
        if (notify && selectedIndex != previous) SelectionChanged.Raise(selectedIndex);
    }

    /// <summary>For a row that has lost its chosen card: the one that is chosen now comes from beside it, and grows.</summary>
    public void CloseGap(bool fromRight)
    {
        if (cards.Count == 0) return;
        // All cards shrink at once first, so that the chosen one has a small size to grow from.
        cards.ShowSelection(-1, immediate: true);
        cards.ShowSelection(selectedIndex, immediate: false);
        float step = cards[0].RectTransform.Width + Style!.cardSpacing;
        // Displaces the row by one card, 281 for a width of 300 and a spacing of -19; the
        // late-frame snap closes the distance. From the right, only the chosen card and those
        // after it are displaced.
        if (!fromRight) ContentX -= step;
        else
            for (int i = selectedIndex; i < cards.Count; i++) cards[i].SetHorizontalOffset(step, immediate: true);
    }

    /// <summary>Takes the active cards below the content as they stand now.</summary>
    public void RefreshCards()
    {
        EnsureRig();
        cards.Replace(CollectCardsUnder(Content.Node));
        // The index survives a refresh where it can, falls to the last card in a shorter row and
        // to 0 in an empty one.
        selectedIndex = Maths.Clamp(selectedIndex, 0, Math.Max(cards.Count - 1, 0));
        ApplyRowLayout();
        cards.ShowSelection(selectedIndex, immediate: true);
    }

    public void SetCardPrefab(Template template) => cardPrefab = template;

    /// <summary>Makes the row hold so many cards; those that came from another template are replaced.</summary>
    public void EnsureCardCount(int count, Template? prefabOverride = null)
    {
        var template = prefabOverride ?? cardPrefab;
        // Before the first call no template is recorded, so cards already in the row are kept
        // unless an override is given.
        bool otherKind = activeSpawnPrefab != null ? activeSpawnPrefab != template : prefabOverride != null;
        (activeSpawnPrefab, count) = (template, Math.Max(count, 0));
        if (!otherKind && Content != null && cards.Count == count && Cards.All(card => card.IsAlive())) return;

        // Counts what really stands below the content before deciding what to keep.
        RefreshCards();
        int kept = otherKind ? 0 : cards.Count;
        if (template == null && kept < count)
        {
            Log.Error($"[HorizontalCarousel] {Node.Name} needs {count} cards, but no card template is assigned.");
            return;
        }

        // Going from 5 cards to 3 discards 3 and 4 and spawns none; from 3 to 5 discards none and
        // spawns 3 and 4. Another template keeps 0, so all are replaced.
        cards.DiscardFrom(Math.Min(kept, count));
        for (int i = kept; i < count; i++)
            CardList.Spawn(template!, Content!, "RuntimeCard_" + i);
        // Drops the discarded cards from the list and wires the new ones.
        RefreshCards();
    }

    /// <summary>Plays the confirm animation, which also fades the other children of <paramref name="fadeScope"/>.</summary>
    public bool PlaySelectionTransition(Node? fadeScope, Action completed, Action? finished = null) =>
        Node.GetOrAdd<HorizontalSelectionTransition>().Play(fadeScope, completed, finished);

    public void ResetSelectionTransition() => Node.Get<HorizontalSelectionTransition>()?.ResetImmediate();

    /// <summary>While set, the cards belong to an animation: the row neither moves nor takes input.</summary>
    public void SetTransitionActive(bool active)
    {
        transitionActive = active;
        if (!active) return;
        // A drag cut off by the animation must not go on, or be taken for a tap, once the row is
        // released.
        dragging = false;
        scrollRect?.Stop();
    }

    protected override void OnEnable()
    {
        RefreshCards();
        (snapRequested, dragging) = (true, false);
    }

    /// <summary>
    /// Searches through nodes without a card, even inactive ones, but never below a card. An
    /// inactive card is left out.
    /// </summary>
    static IEnumerable<SelectionCard> CollectCardsUnder(Node node) => node.Children.ToArray().SelectMany(child =>
        child.Get<SelectionCard>() is not { } card ? CollectCardsUnder(child) : child.Active ? [card] : []);

    /// <summary>
    /// Adds only what is missing, so it can run on every refresh and leaves an authored layout in
    /// place.
    /// </summary>
    void EnsureRig()
    {
        scrollRect ??= Node.GetOrAdd<ScrollView>();
        if (Node.Get<Graphic>() == null) Node.Add<TouchArea>();
        scrollRect.Content ??= CreateContent();
        (scrollRect.Horizontal, scrollRect.Vertical, scrollRect.Movement) = (true, false, ScrollMovement.Elastic);
        (scrollRect.Inertia, scrollRect.Deceleration, scrollRect.WheelSensitivity) = (true, Deceleration, WheelSensitivity);
        if (Content.Node.Get<RowLayout>() == null)
            Content.Node.Add(new RowLayout { Alignment = new Vector2(0f, 0.5f), ControlWidth = false, ControlHeight = false });
        // Keeps the content as wide as its row, the width from which TargetX finds the row's end.
        if (Content.Node.Get<ContentFit>() == null) Content.Node.Add(new ContentFit { Width = FitMode.Preferred });
    }

    UiRect CreateContent()
    {
        var content = new Node(ContentName, Node) { Layer = Node.Layer }.Rect();
        // With pivot and anchors at the left, a content X of 0 puts the row's start at the
        // viewport's left edge, as TargetX expects.
        content.Pivot = new Vector2(0f, 0.5f);
        content.Cover(Vector2.Zero, Vector2.UnitY);
        return content;
    }
}
