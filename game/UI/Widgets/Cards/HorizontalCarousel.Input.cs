using Vantor.Audio;

namespace Vantor.UI.Widgets;

// The scroll view on the same node gets the same events and does the moving.
public sealed partial class HorizontalCarousel : IDragHandler, IWheelHandler, IClickHandler, IArrowHandler
{
    [Authored] float tapMoveTolerance = 36f;    // pixels

    /// <summary>A drag that has never led far may still be a tap. One that was led back is none.</summary>
    bool dragging, trembling;

    UiRect IArrowHandler.CursorRect => cards.Count > 0 ? cards[selectedIndex].VisualRect : Node.Rect();

    Button? ButtonOnCard => cards[selectedIndex].Node.FindAllInChildren<Button>(Search.ActiveOnly)
        .FirstOrDefault(button => button != cards[selectedIndex].Button && button.IsUsable);

    bool IArrowHandler.OnArrow(Vector2 way)
    {
        if (way.X == 0f) return false;

        // At its ends it stays, and leads nowhere above or below.
        Step(Math.Sign(way.X));
        return true;
    }

    void IDragHandler.OnDragBegin(PointerEvent pointer)
    {
        if (!transitionActive) (snapRequested, dragging, trembling) = (false, true, true);
    }

    void IDragHandler.OnDrag(PointerEvent pointer) =>
        trembling &= Vector2.Distance(pointer.Position, pointer.PressPosition) <= tapMoveTolerance;

    void IDragHandler.OnDragEnd(PointerEvent pointer)
    {
        if (transitionActive) return;
        bool isTap = dragging && trembling && !pointer.IsCancelled;
        dragging = false;
        scrollRect.Stop();
        if (isTap) TapAfterAll(pointer);
        else Select(NearestIndex(), immediate: false, notify: true);
    }

    void IClickHandler.OnClick(PointerEvent pointer)
    {
        if (!pointer.IsDragging && IndexUnderPointer(pointer.Position) is >= 0 and var index) OnCardClicked(index);
    }

    void IWheelHandler.OnWheel(PointerEvent pointer)
    {
        if (transitionActive) return;
        if (pointer.WheelSteps != 0) Step(Math.Sign(pointer.WheelSteps));
        pointer.Used = true;
    }

    /// <summary>An unsteady hand means what it has pressed: a card, a button on it, or an arrow.</summary>
    static void TapAfterAll(PointerEvent pointer)
    {
        pointer.IsDragging = false;
        Pointers.Send<IClickHandler>(Pointers.FindHandler<IClickHandler>(pointer.PressHit?.Node), pointer, static (handler, e) => handler.OnClick(e));
    }

    void OnCardClicked(int index)
    {
        if (transitionActive || index > LastSelectable || !OpacityGroup.AllowsUse(Node)) return;
        if (index == selectedIndex)
        {
            // Keys press the whole card, and mean what it reads.
            if (Input.LastDevice != InputDevice.Pointer && ButtonOnCard is { } button)
            {
                button.Click();
                Pointers.EndDoubleClick();
            }
            else Confirmed.Raise(index);
            return;
        }
        Select(index, immediate: false, notify: true);
        Pointers.LetTapOn();
    }

    /// <summary>Heard as when a finger drags past the card.</summary>
    void Step(int by)
    {
        int before = selectedIndex;
        Select(selectedIndex + by, immediate: false, notify: true);
        if (selectedIndex != before) UIAudio.PlayDetail(UICue.Focus);
    }

    void SelectWhileDragging(int index)
    {
        index = Math.Clamp(index, 0, LastSelectable);
        if (index == selectedIndex) return;
        selectedIndex = index;
        cards.ShowSelection(index, immediate: false);
        UIAudio.PlayDetail(UICue.Focus);
        SelectionChanged.Raise(index);
    }

    int IndexUnderPointer(Vector2 pixel) => Enumerable.Range(0, cards.Count)
        .Where(i => cards[i].IsAlive() && cards[i].VisualRect.Contains(pixel))
        .OrderBy(i => Math.Abs(cards[i].VisualRect.ScreenRect.Center.X - pixel.X))
        .FirstOrDefault(-1);
}
