namespace Vantor.Engine.UI;

/// <summary>Turns what fingers and mouse do into events for the nodes under them, and keeps the one selected node.</summary>
public static class Pointers
{
    /// <summary>The second press of a double click comes sooner than this.</summary>
    public const float DoubleClickSeconds = 0.4f;

    const float ThresholdPixels = 14f, ThresholdScreenHeight = 1920f, TapOnSeconds = 0.25f, LookSeconds = 0.1f;

    static readonly Dictionary<int, PointerTrack> tracks = [];
    static Node? selected;
    static float nextLookAt;

    static Pointers() => GameLoop.Resetting += () =>
    {
        tracks.Clear();
        (selected, LastTap, TapsNothing, nextLookAt) = (null, default, false, 0f);
    };

    /// <summary>The pixels that a pressed pointer must travel before it drags.</summary>
    public static float DragThreshold => ThresholdPixels * Math.Max(1f, Screen.Height / ThresholdScreenHeight);

    /// <summary>The control that was pressed last, or none after a press elsewhere. A selected text field has the keyboard.</summary>
    public static Node? Selected
    {
        get => selected.OrNull();
        set
        {
            if (selected == value) return;
            (var before, selected) = (selected, value);
            Send<ISelectionHandler, int>(before, 0, static (handler, _) => handler.OnDeselected());
            Send<ISelectionHandler, int>(value, 0, static (handler, _) => handler.OnSelected());
        }
    }

    /// <summary>What was tapped last, where, when, and how often in a row. A finger that comes back is a new pointer.</summary>
    internal static (Node? Control, Vector2 Place, float PressTime, int Count) LastTap { get; set; }

    /// <summary>The last press was the second of a double click on what has gone from there. For whoever reads the pointer by hand.</summary>
    public static bool TapsNothing { get; internal set; }

    /// <summary>For a button that now stands for something else: the second press of a double click on it would mean what it was.</summary>
    public static void EndDoubleClick() => LastTap = LastTap with { Count = 0 };

    /// <summary>For a row that moves on: whoever taps on means what comes to the finger next, and only a quicker pair is a double click.</summary>
    public static void LetTapOn() => LastTap = LastTap with { PressTime = LastTap.PressTime + TapOnSeconds - DoubleClickSeconds, Count = 0 };

    /// <summary>For what a cover caught just before it went. If the finger is up again, it was a tap.</summary>
    public static void PressAgain(int finger, Vector2 place)
    {
        bool isHeld = Input.FindFinger(finger) != null;
        Input.SendPointer(new PointerInput(finger, PointerAction.Down, place));
        if (!isHeld) Input.SendPointer(new PointerInput(finger, PointerAction.Up, place));
    }

    /// <summary>The nearest node, from this one upwards, on which a handler of that kind is running.</summary>
    public static Node? FindHandler<T>(Node? node) where T : class
    {
        for (; node != null; node = node.Parent)
        {
            foreach (var component in node.Components)
            {
                if (component is T && component.IsRunning) return node;
            }
        }
        return null;
    }

    /// <summary>Gives an event to every running handler of a kind on a node; a handler may pass one on to another node this way.</summary>
    public static void Send<T>(Node? node, PointerEvent pointer, Action<T, PointerEvent> call) where T : class
    {
        pointer.Used = false;
        Send<T, PointerEvent>(node, pointer, call);
    }

    internal static bool IsDragged(Node node) => tracks.Values.Any(track => track.Dragged == node);

    internal static void Forget(Node node)
    {
        foreach (PointerTrack track in tracks.Values) track.Forget(node);
    }

    internal static void ReadInput()
    {
        // By index, since a handler may send input of its own.
        for (int i = 0; i < Input.Pointers.Length; i++)
        {
            var input = Input.Pointers[i];
            if (!tracks.TryGetValue(input.Id, out var track)) tracks[input.Id] = track = new PointerTrack(input.Id);
            switch (input.Action)
            {
                case PointerAction.Down:
                    track.Press(input.Position);
                    break;
                case PointerAction.Move when !IsOvertaken(i):
                    track.Move(input.Position);
                    break;
                case PointerAction.Up:
                    track.Release(input.Position);
                    break;
                case PointerAction.Cancel:
                    track.Cancel();
                    break;
                case PointerAction.Wheel:
                    track.TurnWheel(input.Position, input.Wheel);
                    break;
            }
            if (input.Id != Input.MouseId && input.Action is PointerAction.Up or PointerAction.Cancel) tracks.Remove(input.Id);
        }

        // The mouse of somebody who drives with keys lies anywhere, and means nothing.
        if (Time.UnscaledNow < nextLookAt || (Input.LastDevice != InputDevice.Pointer && KeyCursor.Target == null)) return;
        nextLookAt = Time.UnscaledNow + LookSeconds;
        if (tracks.TryGetValue(Input.MouseId, out PointerTrack? mouse)) mouse.LookAgain();
    }

    // A mouse reports many moves a frame, and only the last of a run matters.
    static bool IsOvertaken(int move) =>
        Input.Pointers[(move + 1)..] is [{ Action: PointerAction.Move } next, ..] && next.Id == Input.Pointers[move].Id;

    static void Send<T, TValue>(Node? node, TValue value, Action<T, TValue> call) where T : class
    {
        for (int i = 0; node != null && i < node.Components.Length; i++)
        {
            if (node.Components[i] is not ({ IsRunning: true } and T handler)) continue;
            try
            {
                call(handler, value);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"{handler}, as {typeof(T).Name}");
            }
        }
    }
}
