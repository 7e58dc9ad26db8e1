using Vantor.UI.Rewards;

namespace Vantor.UI.Popups;

public sealed partial class PopupService
{
    UiRect? dismissedAnchor;
    Vector2 lastPointerPosition;
    int noticedFrame = -1;

    // Clicks are sent before the frame hook, so this frame's input counts too.
    Vector2 PointerPosition => Input.Pointers is [.., var newest] ? newest.Position : lastPointerPosition;

    public static bool ContainsScreenPoint(UiRect rect, Vector2 pixel) => rect.IsAlive() && rect.Contains(pixel);

    public static bool Allows(PopupDismissal value, PopupDismissal flag) => (value & flag) != 0;

    /// <summary>Any open popup swallows the system's back, whether or not that closes it. One that nobody has seen yet stays.</summary>
    public bool TryHandleBack()
    {
        // Whoever presses twice in a hurry means the popup that still fades, and not the screen below it.
        if (FindTop() is not { } top) return IsMoving;
        bool listens = !top.Busy && top.View is { IsInSight: true, IsMoving: false };
        if (!listens || !Allows(top.Request.Dismissal, PopupDismissal.BackButton)) return true;
        if (top.Request.BackButtonIndex is { } index) top.View.Buttons[index].Button.Click();
        else Close(top.Id, PopupCloseReason.BackButton);
        return true;
    }

    public void InvokeButton(int id, int index)
    {
        if (FindUsable(id) is not { } entry || (uint)index >= entry.Request.Buttons.Count) return;
        PopupButtonDefinition button = entry.Request.Buttons[index];
        string value = entry.View.InputValue.Trim();
        try
        {
            string? error = button.ValidatesInput ? entry.Request.Input?.Validator?.Invoke(value) : null;
            if (!string.IsNullOrWhiteSpace(error))
            {
                SetError(id, error);
                return;
            }
            button.Action?.Invoke(new PopupActionContext(this, id, value));
            if (button.ClosesPopup) Close(id, PopupCloseReason.Button);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, ToString());
            SetError(id, "Something went wrong. Please try again.");
        }
    }

    public void TryDismissFromBackdrop(int id)
    {
        if (FindUsable(id) is { } entry && Allows(entry.Request.Dismissal, PopupDismissal.Backdrop)) Close(id, PopupCloseReason.Backdrop);
    }

    public void OnInputChanged(int id)
    {
        if (FindOpen(id) is { Busy: false } entry) entry.View.ClearStatus();
    }

    protected override void OnFrame()
    {
        NoticePresses();
        lastPointerPosition = PointerPosition;
        bool pressed = Input.WasPressed(Key.Enter) || Input.WasPressed(PadButton.South) || (Input.WasPressed(Key.Space) && !Input.WantsText);
        if (pressed && !RewardOverlays.AnyVisible) FindTop()?.View.Submit();
    }

    // Keys and touchpads press and release in one frame. What such a click opens must not take its press for one beside itself.
    void NoticePresses()
    {
        if (noticedFrame == Time.FrameCount) return;
        noticedFrame = Time.FrameCount;
        foreach (PointerInput pointer in Input.Pointers)
        {
            if (pointer.Action == PointerAction.Down) DismissAnchoredFrom(pointer.Position);
        }
    }

    void DismissAnchoredFrom(Vector2 press)
    {
        dismissedAnchor = null;
        if (FindTop() is not { Busy: false, Request.Anchor: { } anchor } top || top.View.ContainsScreenPoint(press)) return;
        if (ContainsScreenPoint(anchor, press))
        {
            if (top.View.IsNew) return;
            dismissedAnchor = anchor;
        }
        Close(top.Id, PopupCloseReason.Backdrop);
    }

    Entry? FindUsable(int id) => FindTop() is { Busy: false } top && top.Id == id ? top : null;
}
