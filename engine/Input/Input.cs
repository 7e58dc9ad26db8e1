using System.Runtime.InteropServices;

namespace Vantor.Engine;

public enum PointerAction { Down, Move, Up, Cancel, Wheel }

public enum InputDevice { Pointer, Keys, Gamepad }

/// <summary>One thing that a finger or the mouse did. The mouse also moves while it is not pressed.</summary>
/// <param name="Position">Pixels from the screen's lower left.</param>
/// <param name="Wheel">Notches; up and right are positive.</param>
public readonly record struct PointerInput(int Id, PointerAction Action, Vector2 Position, Vector2 Wheel = default);

/// <summary>Fingers, mouse, keys and gamepad as they stand in this frame. The window and tests send to it between frames.</summary>
public static class Input
{
    /// <summary>The mouse is a finger with this id, down while its left button is.</summary>
    public const int MouseId = -1;

    /// <summary>A stick that says which device the player has in hand.</summary>
    internal const float PlainlyPushed = 0.5f;

    /// <summary>A worn stick that nobody touches rests this far from the middle.</summary>
    const float LooseStick = 0.2f;

    static readonly List<PointerInput> pointers = [], fingers = [];
    static readonly List<Key> strokes = [];
    static readonly Switches keys = new(512), buttons = new(32);
    static readonly float[] axes = new float[6];

    /// <summary>What the pointers did since the last frame, in order.</summary>
    public static ReadOnlySpan<PointerInput> Pointers => CollectionsMarshal.AsSpan(pointers);

    /// <summary>The latest report of each pointer that is down, oldest press first.</summary>
    public static ReadOnlySpan<PointerInput> Fingers => CollectionsMarshal.AsSpan(fingers);

    public static bool IsPointerHeld => fingers.Count > 0;

    /// <summary>The finger that went down while no other was. It stays the first until all are up and another one comes.</summary>
    public static int? FirstFingerId { get; private set; }

    /// <summary>None once it is lifted, until the others are too.</summary>
    public static PointerInput? FirstFinger => fingers is [var oldest, ..] && oldest.Id == FirstFingerId ? oldest : null;

    public static PointerInput? FindFinger(int id)
    {
        foreach (PointerInput finger in Fingers)
        {
            if (finger.Id == id) return finger;
        }
        return null;
    }

    public static bool WasPointerReleased => pointers.Exists(static pointer => pointer.Action == PointerAction.Up);

    public static Vector2 MousePosition { get; private set; }

    /// <summary>This frame's key presses with the keyboard's repeats, for editing text.</summary>
    public static ReadOnlySpan<Key> Strokes => CollectionsMarshal.AsSpan(strokes);

    /// <summary>What was typed since the last frame, while <see cref="WantsText"/>.</summary>
    public static string TypedText { get; private set; } = "";

    /// <summary>Set while a text field has the focus; on a touch screen it brings up the keyboard.</summary>
    public static bool WantsText { get; set; }

    public static bool HasGamepad
    {
        get;
        set
        {
            field = value;
            if (value || LastDevice != InputDevice.Gamepad) return;
            LastDevice = default;
            WasGamepadLost = true;
        }
    }

    /// <summary>The gamepad that the player was using went away in this frame: it was unplugged, or its battery is empty.</summary>
    public static bool WasGamepadLost { get; private set; }

    /// <summary>What is printed on a key of the player's keyboard, which may be a French one. The window knows.</summary>
    public static Func<Key, string> LabelOf { get; set; } = static key => key.ToString();

    /// <summary>What was last pressed or pushed, for words that name the controls.</summary>
    public static InputDevice LastDevice { get; internal set; }

    public static bool IsDown(Key key) => keys.Down[(int)key];
    public static bool WasPressed(Key key) => keys.Pressed[(int)key];

    public static bool IsDown(PadButton button) => buttons.Down[(int)button];
    public static bool WasPressed(PadButton button) => buttons.Pressed[(int)button];

    /// <summary>Enter, Space or the pad's south button, which do what a tap does.</summary>
    public static bool WasTapKeyPressed => WasPressed(Key.Enter) || WasPressed(Key.Space) || WasPressed(PadButton.South);
    public static bool IsTapKeyDown => IsDown(Key.Enter) || IsDown(Key.Space) || IsDown(PadButton.South);

    /// <summary>For whatever waits for a tap anywhere: a press began in this frame, or one of the keys for it.</summary>
    public static bool WasTapped => WasTapKeyPressed || pointers.Exists(static pointer => pointer.Action == PointerAction.Down);

    /// <summary>Also one of the gamepad's buttons. Without the repeats of a key that is held.</summary>
    public static bool WasAnyKeyPressed => strokes.Exists(WasPressed) || buttons.Pressed.AsSpan().Contains(true);

    /// <summary>For whatever waits until the player is back: any key, button or finger.</summary>
    public static bool WasAnythingPressed => WasAnyKeyPressed || pointers.Exists(static pointer => pointer.Action == PointerAction.Down);

    /// <summary>Raw, without a dead zone.</summary>
    public static float Axis(PadAxis axis) => axes[(int)axis];

    /// <summary>Where the player pushes it; nowhere while it is loose.</summary>
    public static Vector2 LeftStick => Pushed(PadAxis.LeftX, PadAxis.LeftY);
    public static Vector2 RightStick => Pushed(PadAxis.RightX, PadAxis.RightY);

    public static void SendPointer(PointerInput input)
    {
        pointers.Add(input);
        if (input.Action == PointerAction.Down) LastDevice = InputDevice.Pointer;
        if (input.Id == MouseId) MousePosition = input.Position;
        if (input.Action == PointerAction.Down && fingers.Count == 0) FirstFingerId = input.Id;
        int finger = fingers.Count - 1;
        while (finger >= 0 && fingers[finger].Id != input.Id) finger--;
        if (finger < 0 && input.Action == PointerAction.Down) fingers.Add(input);
        else if (finger >= 0 && input.Action is PointerAction.Up or PointerAction.Cancel) fingers.RemoveAt(finger);
        else if (finger >= 0) fingers[finger] = input;
    }

    /// <summary>Sending "down" for a key that is down is a repeat.</summary>
    public static void SendKey(Key key, bool down)
    {
        keys.Set((int)key, down);
        if (!down || IsForSystem(key)) return;
        strokes.Add(key);
        LastDevice = InputDevice.Keys;
    }

    public static void SendButton(PadButton button, bool down)
    {
        if (button is PadButton.Guide or PadButton.Share) return;    // the system opens its own menu, or takes a picture
        buttons.Set((int)button, down);
        if (down) LastDevice = InputDevice.Gamepad;
    }

    public static void SendAxis(PadAxis axis, float value)
    {
        axes[(int)axis] = value;
        if (Math.Abs(value) > PlainlyPushed) LastDevice = InputDevice.Gamepad;
    }

    public static void SendText(string text) => TypedText += text;

    /// <summary>Hides a press from whoever asks for it later in the frame.</summary>
    internal static void UseUp(Key key)
    {
        keys.Pressed[(int)key] = false;
        while (strokes.Remove(key)) { }
    }

    internal static void UseUp(PadButton button) => buttons.Pressed[(int)button] = false;

    /// <summary>Lets go of everything, as when the focus is lost and the releases would go to another window.</summary>
    public static void ReleaseAll()
    {
        while (fingers is [.., var finger]) SendPointer(finger with { Action = PointerAction.Cancel });
        keys.ReleaseAll();
        ReleaseGamepad();
    }

    internal static void ReleaseGamepad()
    {
        buttons.ReleaseAll();
        Array.Clear(axes);
    }

    internal static void EndFrame()
    {
        pointers.Clear();
        strokes.Clear();
        TypedText = "";
        WasGamepadLost = false;
        keys.EndFrame();
        buttons.EndFrame();
    }

    internal static void Reset()
    {
        ReleaseAll();
        WantsText = HasGamepad = false;
        EndFrame();
        LastDevice = default;
        MousePosition = default;
        FirstFingerId = null;
    }

    // Who turns down the volume or changes to another window says nothing to the game. The last ones are those of players for music.
    static bool IsForSystem(Key key) => key is Key.PrintScreen or Key.Mute or Key.VolumeUp or Key.VolumeDown
        or Key.LeftAlt or Key.RightAlt or Key.LeftSystem or >= Key.RightSystem;

    static Vector2 Pushed(PadAxis across, PadAxis up)
    {
        var push = new Vector2(Axis(across), Axis(up));
        return push.Length() > LooseStick ? push : default;
    }

    // Presses are kept apart from the state, so that a tap shorter than a frame still counts.
    sealed class Switches(int count)
    {
        public readonly bool[] Down = new bool[count], Pressed = new bool[count];

        public void Set(int index, bool down)
        {
            if (index >= Down.Length || Down[index] == down) return;
            Down[index] = down;
            if (down) Pressed[index] = true;
        }

        public void ReleaseAll()
        {
            for (int i = 0; i < Down.Length; i++) Set(i, false);
        }

        public void EndFrame() => Array.Clear(Pressed);
    }
}
