/*
 * Moves the row of cards by finger, wheel and timer. GoTo is the one way to a new page outside a
 * drag: it sets the index, restarts the wait and starts a slide from the present position. Move
 * then advances that slide frame by frame and counts the wait once it is over. While a drag lasts
 * Move is not called, and OnDrag writes the position itself.
 */
namespace Vantor.UI.FrontEnd;

// A drag that begins here never becomes a tap on the button around the ticker: the pointer system sees to that.
public sealed partial class StoreOfferTicker : IDragHandler, IWheelHandler
{
    const float RestDistance = 0.25f, LongerForEachPage = 0.35f, LongestSlide = 2.2f, VelocityBlend = 0.55f, ShortestFrame = 0.0001f;

    [Authored] float holdSeconds = 4.5f, slideSeconds = 0.6f, resumeSeconds = 7f, snapSeconds = 0.32f;
    [Authored] float settleSpeed = 14f, flickVelocity = 220f, overscrollResistance = 0.4f;

    (float From, float Elapsed, float Duration)? slide;
    float waitTimer, waitDuration;
    bool dragging;
    int dragStartIndex;
    float dragAnchor, dragWantedX, dragVelocity;

    void IDragHandler.OnDragBegin(PointerEvent pointer)
    {
        if (cards.Count == 0) return;
        dragging = true;
        slide = null;
        dragVelocity = 0f;
        waitTimer = 0f;
        dragStartIndex = index;
        dragWantedX = ContentX;
        // Keeps the distance between finger and row, so the row does not jump when it is grabbed.
        dragAnchor = viewport.ScreenToLocal(pointer.Position).X - ContentX;
    }

    void IDragHandler.OnDrag(PointerEvent pointer)
    {
        if (!dragging) return;
        dragWantedX = viewport.ScreenToLocal(pointer.Position).X - dragAnchor;
        // Page positions fall from first to last, so the last is the lower bound. Pulled 100
        // beyond an end, the row follows by 40 at a resistance of 0.4.
        float resisted = Maths.Lerp(Math.Clamp(dragWantedX, pages[^1], pages[0]), dragWantedX, overscrollResistance);
        dragVelocity = Maths.Lerp(dragVelocity, (resisted - ContentX) / Math.Max(Time.UnscaledFrame, ShortestFrame), VelocityBlend);
        ContentX = resisted;
        index = pages.IndexOf(pages.MinBy(x => Math.Abs(x - ContentX)));
    }

    void IDragHandler.OnDragEnd(PointerEvent pointer)
    {
        if (!dragging || cards.Count == 0) return;
        dragging = false;
        // Uses the unresisted position, so a pull beyond an end counts in full and can wrap. A
        // single card has no pitch and counts as not travelled.
        float pitch = TargetX(0) - TargetX(1), travelled = pitch > 0f ? (TargetX(dragStartIndex) - dragWantedX) / pitch : 0f;
        // A fast flick decides by its direction alone. Otherwise the drag must pass half a page,
        // and it turns one page at most: 0.6 gives 1, 0.4 gives 0.
        int step = Math.Abs(dragVelocity) > flickVelocity ? -Math.Sign(dragVelocity) : Math.Sign(MathF.Round(travelled));
        GoTo((dragStartIndex + step + cards.Count) % cards.Count, resumeSeconds, snapSeconds);
    }

    void IWheelHandler.OnWheel(PointerEvent pointer)
    {
        if (dragging || cards.Count == 0) return;
        if (pointer.WheelSteps != 0) GoTo((index + Math.Sign(pointer.WheelSteps) + cards.Count) % cards.Count, resumeSeconds, snapSeconds);
        pointer.Used = true;
    }

    void GoTo(int page, float nextHold, float baseDuration)
    {
        // Wrapping from page 4 to 0 passes three pages, so a 0.6 second slide takes 2.05 times as
        // long, 1.23 seconds.
        int passed = Math.Max(Math.Abs(page - index) - 1, 0);
        (index, waitTimer, waitDuration) = (page, 0f, nextHold);
        slide = (ContentX, 0f, Math.Min(1f + LongerForEachPage * passed, LongestSlide) * baseDuration);
    }

    void Move(float seconds)
    {
        float target = TargetX(index);
        if (slide is var (from, elapsed, duration))
        {
            float share = Maths.Clamp01((elapsed + seconds) / duration);
            ContentX = Maths.Lerp(from, target, Maths.SmoothStep(share));
            slide = share < 1f ? (from, elapsed + seconds, duration) : null;
            return;
        }

        // Without a slide the row eases to its page, for instance after a new layout, and snaps
        // when close enough.
        ContentX = Math.Abs(target - ContentX) <= RestDistance ? target : Smooth.Towards(ContentX, target, settleSpeed, seconds);
        if (cards.Count < 2) return;
        waitTimer += seconds;
        if (waitTimer >= waitDuration) GoTo((index + 1) % cards.Count, holdSeconds, slideSeconds);
    }
}
