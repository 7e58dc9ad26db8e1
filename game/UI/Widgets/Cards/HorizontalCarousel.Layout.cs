/*
 * Moves the row on each late frame and spreads the cards around the chosen one. A drag picks the
 * card nearest the middle as it goes; otherwise a requested snap, or a row that has nearly
 * stopped, eases the content towards the chosen card's target. Gap offsets come last, on top of
 * the places that the row layout gives.
 */
namespace Vantor.UI.Widgets;

public sealed partial class HorizontalCarousel
{
    const float RestDistance = 0.25f, GlideSpeed = 5f;

    [Authored] float snapSpeed = 14f;

    bool snapRequested = true;
    (int StyleVersion, float ViewportWidth) applied;

    public float ViewportWidth => (scrollRect?.Viewport ?? Node.Rect()).Width;

    /// <summary>How far right of the viewport's middle the chosen card stands.</summary>
    public float SelectedCenterOffset => cards.Count == 0 ? 0f : ContentX - WantedX(selectedIndex);

    float ContentX { get => Content.Position.X; set => Content.Position = Content.Position.WithX(value); }
    (int, float) LayoutKey => (cards.Count > 0 ? cards[0].StyleVersion : 0, ViewportWidth);

    protected override void OnLateFrame()
    {
        if (transitionActive || Content == null || cards.Count == 0) return;
        // Spacing is applied again when the first card's style version or the viewport's width
        // changes.
        if (applied != LayoutKey) ApplyRowLayout();
        if (dragging) FollowDrag();
        else if (snapRequested || scrollRect.Velocity.Length() <= GlideSpeed) Snap();
        ApplyGapOffsets();
    }

    void FollowDrag()
    {
        // Only a selectable limit short of the last card stops the drag here; a smaller X means
        // further left.
        if (LastSelectable < cards.Count - 1 && ContentX < TargetX(LastSelectable))
        {
            ContentX = TargetX(LastSelectable);
            scrollRect.Stop();
        }

        SelectWhileDragging(NearestIndex());
    }

    void Snap()
    {
        float target = TargetX(selectedIndex), x = Smooth.Towards(ContentX, target, snapSpeed, Time.UnscaledFrame);
        // Easing alone only comes nearer, so the last quarter unit is jumped and the request ends.
        if (Math.Abs(x - target) < RestDistance) (x, snapRequested) = (target, false);
        ContentX = x;
    }

    /// <summary>
    /// The content X that centres a card: in a viewport 1000 wide, a card centred at 700 in the
    /// content needs 500 - 700 = -200.
    /// </summary>
    float WantedX(int index)
    {
        var card = cards[index].RectTransform;
        return ViewportWidth / 2f - card.LocalPosition.X - card.Local.Center.X;
    }

    // The first and last card rest with the row's end at the viewport's; the others in the middle as far as the row allows.
    float TargetX(int index)
    {
        // Negative when the row is wider than the viewport, positive when it is narrower, so the
        // clamp below has to sort its bounds.
        float last = ViewportWidth - Content.Width;
        return index < 1 ? 0f : index >= cards.Count - 1 ? last : Math.Clamp(WantedX(index), Math.Min(last, 0f), Math.Max(last, 0f));
    }

    int NearestIndex()
    {
        int nearest = 0;
        for (int i = 1; i < cards.Count; i++)
        {
            if (Math.Abs(ContentX - WantedX(i)) < Math.Abs(ContentX - WantedX(nearest))) nearest = i;
        }

        return nearest;
    }

    void ApplyRowLayout()
    {
        if (Style is not { } style || Content.Node.Get<RowLayout>() is not { } row) return;
        // Set only once a style and a RowLayout exist, so that until then each frame tries again.
        applied = LayoutKey;
        float inset = MathF.Round(style.edgeInset);
        (row.Spacing, row.Padding) = (style.cardSpacing, new Vector4(inset, 0f, inset, 0f));
        Layouts.RebuildNow(Content.Node);
    }

    // The chosen card stays in its place, and the others make way for it.
    void ApplyGapOffsets()
    {
        // Starting at minus the gaps on the left brings the sum to 0 at the chosen card. With card
        // 2 chosen, gaps of 10 beside it and -4 elsewhere, cards 0 to 4 get -6, -10, 0, 10 and 6.
        float offset = 0f;
        for (int i = 0; i < selectedIndex; i++)
            offset -= GapOffset(i);
        for (int i = 0; i < cards.Count; i++)
        {
            cards[i].SetHorizontalOffset(offset);
            if (i + 1 < cards.Count) offset += GapOffset(i);
        }
    }

    float GapOffset(int left)
    {
        var style = Style!;
        if (left == selectedIndex || left + 1 == selectedIndex) return style.selectedGapBoost;
        float halves = (cards[left].RectTransform.Width + cards[left + 1].RectTransform.Width) / 2f;
        // Shrinking opens space between cards, which this takes into account. With the default
        // style and cards 300 wide it is 0 - 15 + 19 = 4, which turns a visible overlap of 4 into
        // a gap of 0.
        return Math.Max(style.minimumVisualGap + (style.unselectedWidthScale - 1f) * halves - style.cardSpacing,
            -style.unselectedGapShrink);
    }
}
