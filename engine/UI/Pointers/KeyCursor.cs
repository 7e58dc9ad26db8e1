namespace Vantor.Engine.UI;

/// <summary>
/// Lets keys and the gamepad do what a finger does: arrows go from control to control, and Enter, Space or the south button taps the one
/// that is framed. It comes with the first arrow, or with an Enter that nothing waits for, and goes as soon as a pointer is used. Where one
/// button leads on, or is larger than all others, that Enter taps it at once.
/// </summary>
public static partial class KeyCursor
{
    internal const int Finger = -2;

    const float CalmSeconds = 0.6f;

    static Fields Now => SinceReset<Fields>.State;

    /// <summary>Says when arrows and Enter mean something else, such as driving.</summary>
    public static Func<bool>? Resting { get => Now.Resting; set => Now.Resting = value; }

    /// <summary>Says that a page is still on its way. Until it is there, nothing is framed among what stays beside it.</summary>
    public static Func<bool>? PageComes { get => Now.PageComes; set => Now.PageComes = value; }

    /// <summary>Names the open menu that covers nothing of what lies beside it, and yet is all that keys mean.</summary>
    public static Func<Node?>? OpenMenu { get => Now.OpenMenu; set => Now.OpenMenu = value; }

    /// <summary>Hears that an arrow has led it to another control, or brought it.</summary>
    public static Action? Moved { get => Now.Moved; set => Now.Moved = value; }

    /// <summary>The control that a tap would reach; null while the cursor is not shown.</summary>
    public static Node? Target => Now.awake && Now.target.IsAlive() && Resting?.Invoke() != true ? Now.target : null;

    /// <summary>What it frames: the control, or in a row of cards the chosen one.</summary>
    public static UiRect? Framed => Target is { IsActiveInTree: true } control ? FramedOf(control) : null;

    /// <summary>Whether Enter means something else than this, so that only one thing on the screen may glow.</summary>
    public static bool StandsElsewhere(Node node) => Target is { } control && !node.IsWithin(control);

    /// <summary>Shows it without an arrow, for a player who is asked to press something and has no pointer in hand.</summary>
    /// <param name="first">Where it starts. Otherwise it chooses by itself.</param>
    public static void Wake(Node? first = null)
    {
        if (!Now.awake) Settle();    // where it was before the mouse took over may be covered by now, and is no place to come back to
        Now.awake = true;
        if (first == null) return;
        StopAt(new Stop(first, RectOf(first)));
        WaitForArrival();
        (Now.led, Now.opened) = (true, first);
    }

    /// <summary>For what the player's tap has opened beside what it stands on. When that closes, it comes back from there.</summary>
    public static void ComeBack()
    {
        if (Target is not { } opener) return;
        Now.covered.RemoveAll(static before => before.List == Now.list);
        Now.covered.Add((opener, Now.list, Now.place));
    }

    /// <summary>Leads it on to what the player's tap has opened, and which may still be on its way. When that closes, it comes back.</summary>
    public static void LeadOn(Node control)
    {
        if (Target == null) return;
        ComeBack();
        Wake(control);
    }

    /// <summary>A cover has gone, and what it laid bare is framed at once.</summary>
    /// <param name="wasPressed">Just before that. Who presses again and again means nothing of what lay below.</param>
    public static void LookBelow(bool wasPressed)
    {
        Now.checkAt = 0f;
        if (!wasPressed || !Now.isCalm || Input.WantsText || Resting?.Invoke() == true) return;
        LookAgain();
        Press();
    }

    /// <summary>A list shows the same things in another order, and it stays with its own, also where it comes back to.</summary>
    public static void Follow(Func<Node, Node> moved)
    {
        if (Now.target.IsAlive()) Now.target = moved(Now.target!);
        for (int i = 0; i < Now.covered.Count; i++) Now.covered[i] = Now.covered[i] with { Control = moved(Now.covered[i].Control) };
    }

    /// <summary>The player goes back from what it stands on, and whoever opens that again begins anew.</summary>
    public static void LeaveBehind() => Now.leaves = true;

    internal static void ReadInput()
    {
        bool rests = Resting?.Invoke() == true, isPointerUsed = IsPointerUsed(), isHandOut = LeadHand(isPointerUsed);
        if (Input.WasTapKeyPressed) (Now.isCalm, Now.pressedAt) = (Time.UnscaledNow - Now.pressedAt >= CalmSeconds, Time.UnscaledNow);
        if (Input.FindFinger(Finger) != null && !Input.IsTapKeyDown) SendFinger(Finger, PointerAction.Up, Now.place);
        Now.awake &= !isPointerUsed && !isHandOut;
        if (!Now.awake && !isHandOut) Now.mouseRest = Input.MousePosition;
        if (isPointerUsed || rests) Now.covered.Clear();
        if (isHandOut) return;
        if (rests) Rest();
        if (Input.WantsText || rests)
        {
            Now.heldWay = HeldWay();
            Now.stillSteers = Now.heldWay != default;
            if (!rests) LookAgain();
            return;
        }
        // Of an arrow and Enter in one frame the arrow was first, and Enter means what it led to.
        if (ReadArrows() is { } way) Go(way);
        else GoOnceArrived();
        if (Input.WasTapKeyPressed) Press();
        else LookAgain();
    }

    static void Press()
    {
        SkipGlides();
        if (!Now.awake) Offer();
        else if (IsReachable()) Tap();
        else Settle();
        if (Target == null && Now.isCalm) ShowPrice();
    }

    /// <summary>Where what comes next spends money, the player is shown what the next press takes. A hurried thumb is not, and buys nothing.</summary>
    static void ShowPrice()
    {
        FindStops();
        if (PageComes?.Invoke() == true || Now.stops.Count == 0) return;
        if (!ReturnsToCovered(byPlayer: true))
        {
            Stop first = First();
            if (first.Control.Get<Control>() is not { Guarded: true, LeadsOn: true }) return;
            StopAt(first);
        }
        Now.awake = true;
        Pointers.LastTap = (null, default, Time.UnscaledNow, 0);
        Moved?.Invoke();
    }

    /// <summary>Whatever covers or takes away what it stands on is noticed at once, what else has changed a moment later.</summary>
    static void LookAgain()
    {
        if (Now.awake && (Time.UnscaledNow >= Now.checkAt || (Now.target != null && !IsReachable()))) Settle();
    }

    /// <summary>A mouse that only trembles under a resting hand is not.</summary>
    static bool IsPointerUsed()
    {
        foreach (PointerInput pointer in Input.Pointers)
        {
            bool isTrembling = pointer.Action == PointerAction.Move && Vector2.Distance(pointer.Position, Now.mouseRest) <= Pointers.DragThreshold;
            if (pointer.Id != Finger && !isTrembling) return true;
        }
        return false;
    }

    static void Rest()
    {
        // A menu that comes back asks anew: each pause begins at its first answer.
        if (Now.target is not { IsActiveInTree: true }) (Now.target, Now.scrolled) = (null, null);

        // A press that ends a talk, or hurries the results on, may be a double one.
        if (Input.WasTapKeyPressed) Pointers.LastTap = (null, default, Time.UnscaledNow, 0);
    }

    /// <summary>For a player who has just put down the car's keys. Among several buttons of a size, it only shows where he stands.</summary>
    static void Offer()
    {
        if (AnythingWaitsForATap()) return;
        Settle();
        Now.awake = Now.target != null;
        if (Now.awake && !Now.led && StandsOut()) Tap();
    }

    /// <summary>Nobody else hears of the key, since here it only means the tap.</summary>
    static void Tap()
    {
        (Now.scrolled, Now.leaves) = (null, false);
        UseUpTap();
        if (Now.target?.Get<Slider>() != null) return;    // a tap on its middle would set it there
        SendFinger(Finger, PointerAction.Down, Now.place);
        if (Now.target?.Get<Control>() is not { ActsWhileHeld: true }) SendFinger(Finger, PointerAction.Up, Now.place);
    }

    static void UseUpTap()
    {
        Input.UseUp(Key.Enter);
        Input.UseUp(Key.Space);
        Input.UseUp(PadButton.South);
    }

    static void SendFinger(int id, PointerAction action, Vector2 place)
    {
        InputDevice device = Input.LastDevice;
        Input.SendPointer(new PointerInput(id, action, place));
        Input.LastDevice = device;
    }

    sealed class Fields
    {
        public readonly List<(Graphic Graphic, Rect Seen)> touchable = [];
        public readonly List<Graphic> hits = [];
        public readonly List<Stop> stops = [];

        /// <summary>Where it stood as something opened above or the list was built anew, the last of them at the end.</summary>
        public readonly List<(Node Control, Node? List, Vector2 Place)> covered = [];

        public Func<bool>? Resting, PageComes;
        public Func<Vector2?>? HandBegins;
        public Func<Node?>? OpenMenu;
        public Action? Moved;
        public Node? target, list;
        public Vector2 place, heldWay, mouseRest;
        public float repeatAt, checkAt, pressedAt = float.NegativeInfinity;
        public bool awake, isHandOut;

        /// <summary>The last press did not follow hard upon another.</summary>
        public bool isCalm;

        /// <summary>Where it was last on this page.</summary>
        public Vector2? hand;
        public float pushedFor;

        /// <summary>The player has gone back from where it stands, which is not remembered then.</summary>
        public bool leaves;

        /// <summary>What an arrow that leads no further has turned like a wheel.</summary>
        public Node? scrolled;

        /// <summary>The player has led it to where it stands.</summary>
        public bool led;

        /// <summary>Until then it stands on what slides or fades in, though nobody can press that yet.</summary>
        public float arrivesBy;

        /// <summary>What a tap has opened and led it to, and an arrow that was pressed before anybody could press that.</summary>
        public Node? opened;
        public Vector2? early;

        /// <summary>What is held has steered the car, and leads nowhere until it is let go.</summary>
        public bool stillSteers;
    }
}
