/*
 * Shows the stores' teaser pages as a row of cards behind a viewport. Rebuild runs on enabling and
 * whenever the day key changes: it fetches the pages, makes a card for each, lays out the row and
 * returns to the first page. OnLateFrame then checks day and width, moves the row unless it is
 * dragged, and refreshes the signs. The lists of cards, page data and positions share one index,
 * so they are cleared together.
 */
using Vantor.Story;
using Vantor.UI.Stores;

namespace Vantor.UI.FrontEnd;

/// <summary>A window on the stores' offers. It turns its pages by itself, follows the finger, and wraps around at both ends.</summary>
public sealed partial class StoreOfferTicker : Component
{
    [Authored] UiRect viewport, content;
    [Authored] RowLayout contentLayout;
    [Authored] Template cardTemplate;
    [Authored] int maxOffers = 5;
    [Authored] float cardSpacing = 24f;

    readonly List<ClubStoreOfferPreview> cards = [];
    readonly List<StoreTeaserPage> pageData = [];

    // For each card, the row's x that puts it in the middle.
    readonly List<float> pages = [];
    float appliedViewportWidth = -1f;
    int index;
    (long, int) shownDay;

    public int Index => index;
    public int PageCount => cards.Count;
    public StoreTeaserKind? ShownKind => index < pageData.Count ? pageData[index].Kind : null;

    // Cars change at midnight, and rims in the morning.
    static (long, int) Today => (StoryClock.DayIndex, RimShopService.State.shopDay);

    float ContentX { get => content.Position.X; set => content.Position = content.Position.WithX(value); }

    public void Rebuild()
    {
        ClearCards();
        // Noted before the reference check, so that a missing reference is logged once per rebuild
        // and does not start a new one each frame.
        shownDay = Today;
        if (viewport == null || content == null || cardTemplate == null)
        {
            Log.Error("[StoreOfferTicker] Viewport, content row or offer preview prefab is not assigned.");
            return;
        }
        StoreTeasers.Build(pageData, maxOffers);
        foreach (StoreTeaserPage page in pageData)
        {
            cards.Add(cardTemplate.Instantiate<ClubStoreOfferPreview>(content.Node)!);
            cards[^1].Present(page, viewport.Width);
        }
        index = 0;
        dragging = false;
        slide = null;
        waitTimer = 0f;
        // The first page waits the normal hold; a page reached by hand waits resumeSeconds
        // instead.
        waitDuration = holdSeconds;
        LayOutRow();
        ContentX = TargetX(0);
        BuildDots();
        ShowState(dotBlend: 1f);
    }

    protected override void OnEnable() => Rebuild();

    protected override void OnDisable() => ClearCards();

    protected override void OnLateFrame()
    {
        if (Today != shownDay) Rebuild();
        if (cards.Count == 0) return;
        if (viewport.Width != appliedViewportWidth) LayOutRow();
        // Velocity fades while the finger rests, so holding still before letting go does not count
        // as a flick.
        if (dragging) dragVelocity = Smooth.Towards(dragVelocity, 0f, settleSpeed, Time.UnscaledFrame);
        else Move(Time.UnscaledFrame);
        ShowState(Smooth.Factor(dotFadeSpeed, Time.UnscaledFrame));
    }

    /// <summary>
    /// Clamps the page, so -1 gives the first position and an index past the end the last; an empty
    /// row gives 0.
    /// </summary>
    float TargetX(int page) => pages.Count == 0 ? 0f : pages[Math.Clamp(page, 0, pages.Count - 1)];

    void ClearCards()
    {
        foreach (ClubStoreOfferPreview card in cards.Where(card => card.IsAlive()))
        {
            card.Clear();
            card.Node.Active = false;
            card.Node.Destroy();
        }
        cards.Clear();
        pageData.Clear();
        pages.Clear();
        displayedPriceIndex = -1;
    }

    /// <summary>
    /// Padding of half a viewport lets the first and last card reach the middle too. With a width
    /// of 800, cards of 600 and spacing of 24, the positions are -300 and -924. They must keep
    /// falling, since the drag clamps between the last and the first.
    /// </summary>
    void LayOutRow()
    {
        appliedViewportWidth = viewport.Width;
        float left = MathF.Round(appliedViewportWidth / 2f);
        (contentLayout.Spacing, contentLayout.Padding) = (cardSpacing, new Vector4(left, 0f, left, 0f));
        Layouts.RebuildNow(content.Node);
        pages.Clear();
        foreach (ClubStoreOfferPreview card in cards)
        {
            pages.Add(appliedViewportWidth / 2f - left - card.PageWidth / 2f);
            left += card.PageWidth + cardSpacing;
        }
    }
}
