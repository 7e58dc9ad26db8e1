namespace Vantor.Engine.UI;

// A finger that the right stick, or W, A, S and D, lead over what has no controls to step between, such as a car that is worked on. Where
// it is out, Enter and its like put it down for as long as they are held.
public static partial class KeyCursor
{
    const int HandId = -3;
    const float ScreensASecond = 0.45f, SoonestSeconds = 0.35f, Slowest = 0.25f;

    /// <summary>Says where such a finger begins, if there is something for it to do.</summary>
    public static Func<Vector2?>? HandBegins { get => Now.HandBegins; set => Now.HandBegins = value; }

    /// <summary>Where it is, or will be once it is led; null where there is none, and while a pointer leads.</summary>
    public static Vector2? Hand => Now.isHandOut || Now.awake ? Now.hand : null;

    public static bool IsHandOut => Now.isHandOut;
    public static bool IsHandDown => Input.FindFinger(HandId) != null;

    /// <returns>Whether it is out, so that no frame is shown.</returns>
    static bool LeadHand(bool isPointerUsed)
    {
        Vector2? begins = Input.WantsText ? null : HandBegins?.Invoke();
        Vector2 push = HandPush();
        bool isLed = IsHandDown || (HeldWay() == default && (Now.isHandOut || push != default));
        if (begins is not { } start || isPointerUsed || !isLed)
        {
            if (Now.isHandOut) MoveHand(PointerAction.Cancel);
            // What it worked on has been left, and the next page has its frame again.
            Now.awake |= Now.isHandOut && begins == null && !isPointerUsed;
            (Now.isHandOut, Now.hand) = (false, begins);
            return false;
        }

        // A touch of the stick or a key is for the last few pixels.
        Now.pushedFor = push == default ? 0f : Now.pushedFor + Time.UnscaledFrame;
        float speed = ScreensASecond * Screen.Height * Maths.Lerp(Slowest, 1f, Now.pushedFor / SoonestSeconds);
        Vector2 place = Now.hand ?? start;
        Now.isHandOut = true;
        Now.hand = Vector2.Clamp(place + push * speed * Time.UnscaledFrame, Vector2.Zero, Screen.Size);
        if (Now.hand != place) MoveHand(PointerAction.Move);
        if (Input.WasTapKeyPressed && !IsHandDown) MoveHand(PointerAction.Down);
        UseUpTap();
        if (IsHandDown && !Input.IsTapKeyDown) MoveHand(PointerAction.Up);
        return true;
    }

    static Vector2 HandPush()
    {
        var push = new Vector2(Held(Key.D) - Held(Key.A), Held(Key.W) - Held(Key.S));
        if (push == default) push = Input.RightStick;
        return push / Math.Max(1f, push.Length());

        static float Held(Key key) => Input.IsDown(key) ? 1f : 0f;
    }

    static void MoveHand(PointerAction action) => SendFinger(HandId, action, Now.hand ?? default);
}
