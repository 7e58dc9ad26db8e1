using SDL;
using static SDL.SDL3;
using static SDL.SDL_EventType;

namespace Vantor.Engine;

public static unsafe partial class Window
{
    // Some gamepads tell of sticks pushed to one end until they are touched for the first time.
    static readonly HashSet<(SDL_JoystickID Gamepad, SDL_GamepadAxis Axis)> touchedAxes = [];

    static SDL_Gamepad* gamepad;
    static int looksLetGo;

    /// <summary>A text, such as a link, was dragged onto the window.</summary>
    public static event Action<string>? TextDropped;

    /// <summary>Shakes the gamepad, if there is one that can.</summary>
    public static void Rumble(float strength, float seconds)
    {
        ushort level = (ushort)(Maths.Clamp01(strength) * ushort.MaxValue);
        if (gamepad != null) SDL_RumbleGamepad(gamepad, level, level, (uint)(seconds * 1000));
    }

    // Letters of other alphabets count as the Latin ones at their place.
    static string LabelOf(Key key) => SDL_GetKeyName(SDL_GetKeyFromScancode((SDL_Scancode)key, SDL_Keymod.SDL_KMOD_NONE, true)) ?? "";

    // Whoever plays with the arrows has the number pad's Enter at hand.
    static Key KeyOf(SDL_Scancode code) => code == SDL_Scancode.SDL_SCANCODE_KP_ENTER ? Key.Enter : (Key)code;

    // Alt with Enter asks many games for a full screen: here it must not press the framed button.
    static bool IsAltEnter(in SDL_KeyboardEvent stroke) =>
        KeyOf(stroke.scancode) == Key.Enter && (stroke.mod & SDL_Keymod.SDL_KMOD_ALT) != 0;

    static void ReadEvents()
    {
        if (Input.WantsText != SDL_TextInputActive(Display.Handle))
            _ = Input.WantsText ? SDL_StartTextInput(Display.Handle) : SDL_StopTextInput(Display.Handle);
        SDL_Event happening;
        while (SDL_PollEvent(&happening))
        {
            ReadWindow(happening.Type);
            // Some desktops never say that the window has the focus again; whoever presses something in it has come back.
            if (happening.Type is SDL_EVENT_KEY_DOWN or SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EVENT_FINGER_DOWN) Application.SetFocused(true);
            if (happening.Type == SDL_EVENT_DROP_TEXT) TextDropped.Raise(happening.drop.GetData() ?? "");
            ReadPointer(happening);
            ReadKeysAndGamepad(happening);
            if (happening.Type is SDL_EVENT_MOUSE_MOTION or SDL_EVENT_MOUSE_BUTTON_DOWN) ShowCursor(true);
            else if (happening.Type is SDL_EVENT_KEY_DOWN or SDL_EVENT_GAMEPAD_BUTTON_DOWN) ShowCursor(false);
            // Whoever writes gets one key a frame: in a slow one, Backspace would take what was typed after it, and Ctrl be up too soon.
            if (Input.WantsText && happening.Type == SDL_EVENT_KEY_DOWN && !happening.key.repeat) break;
        }
        NoteLock();
        CatchPress();
        ReadSticks();
    }

    // Who plays with keys or a gamepad has the picture to himself, until the mouse moves again.
    static void ShowCursor(bool shown)
    {
        if (shown != SDL_CursorVisible()) _ = shown ? SDL_ShowCursor() : SDL_HideCursor();
    }

    static void ReadWindow(SDL_EventType type)
    {
        switch (type)
        {
            case SDL_EVENT_QUIT or SDL_EVENT_WINDOW_CLOSE_REQUESTED: Application.Quit(); break;
            case SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED: Measure(); break;
            // Wayland only tells of the mode.
            case SDL_EVENT_DISPLAY_REMOVED or SDL_EVENT_DISPLAY_USABLE_BOUNDS_CHANGED or SDL_EVENT_DISPLAY_DESKTOP_MODE_CHANGED:
                ComeIntoReach();
                break;
            case SDL_EVENT_LOW_MEMORY: Application.ReportLowMemory(); break;
            case SDL_EVENT_WINDOW_MINIMIZED: Application.SetPaused(true); break;
            case SDL_EVENT_WINDOW_RESTORED or SDL_EVENT_WINDOW_MAXIMIZED: Application.SetPaused(false); break;
            case SDL_EVENT_WINDOW_FOCUS_GAINED: Application.SetFocused(true); break;
            case SDL_EVENT_WINDOW_FOCUS_LOST: LoseFocus(); break;
        }
    }

    static void LoseFocus()
    {
        Input.ReleaseAll();
        Application.SetFocused(false);
    }

    static void ReadPointer(in SDL_Event happening)
    {
        switch (happening.Type)
        {
            case SDL_EVENT_MOUSE_MOTION: SendMouse(PointerAction.Move, happening.motion.x, happening.motion.y); break;
            // No move tells of it, and the button at the window's edge would stay lit. A hidden pointer lights none.
            case SDL_EVENT_WINDOW_MOUSE_LEAVE when !Input.IsPointerHeld && SDL_CursorVisible():
                SendMouse(PointerAction.Move, -pixels.X, -pixels.Y);
                break;
            case SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EVENT_MOUSE_BUTTON_UP when happening.button.Button == SDLButton.SDL_BUTTON_LEFT:
                SendMouse(happening.button.down ? PointerAction.Down : PointerAction.Up, happening.button.x, happening.button.y);
                break;
            case SDL_EVENT_MOUSE_WHEEL:
                SendMouse(PointerAction.Wheel, happening.wheel.mouse_x, happening.wheel.mouse_y, new(happening.wheel.x, happening.wheel.y));
                break;
            case SDL_EVENT_FINGER_DOWN: SendFinger(PointerAction.Down, happening.tfinger); break;
            case SDL_EVENT_FINGER_MOTION: SendFinger(PointerAction.Move, happening.tfinger); break;
            case SDL_EVENT_FINGER_UP: SendFinger(PointerAction.Up, happening.tfinger); break;
            case SDL_EVENT_FINGER_CANCELED: SendFinger(PointerAction.Cancel, happening.tfinger); break;
        }
    }

    static void ReadKeysAndGamepad(in SDL_Event happening)
    {
        switch (happening.Type)
        {
            case SDL_EVENT_KEY_DOWN when IsAltEnter(happening.key): break;
            case SDL_EVENT_KEY_DOWN or SDL_EVENT_KEY_UP: Input.SendKey(KeyOf(happening.key.scancode), happening.key.down); break;
            case SDL_EVENT_TEXT_INPUT: Input.SendText(happening.text.GetText() ?? ""); break;
            case SDL_EVENT_GAMEPAD_ADDED:
                SDL_Gamepad* added = SDL_OpenGamepad(happening.gdevice.which);
                if (gamepad == null) TakeGamepad(added);
                break;
            case SDL_EVENT_GAMEPAD_REMOVED:
                SDL_Gamepad* removed = SDL_GetGamepadFromID(happening.gdevice.which);
                if (removed == gamepad) TakeGamepad(null);
                SDL_CloseGamepad(removed);
                break;
            case SDL_EVENT_GAMEPAD_BUTTON_DOWN or SDL_EVENT_GAMEPAD_BUTTON_UP:
                SDL_Gamepad* pressed = SDL_GetGamepadFromID(happening.gbutton.which);
                var button = (PadButton)happening.gbutton.button;
                // Some helper programs show the system a second gamepad that repeats the first, and one press would count twice.
                if (pressed != gamepad && happening.gbutton.down && !Input.IsDown(button)) TakeGamepad(pressed);
                if (pressed == gamepad) Input.SendButton(button, happening.gbutton.down);
                break;
            case SDL_EVENT_GAMEPAD_AXIS_MOTION:
                touchedAxes.Add((happening.gaxis.which, happening.gaxis.Axis));
                // The one that served was unplugged.
                if (gamepad == null) TakeGamepad(SDL_GetGamepadFromID(happening.gaxis.which));
                break;
        }
    }

    // As they stand: no event tells of a stick that was held all the while another gamepad served, or the window had no focus.
    static void ReadSticks()
    {
        if (gamepad == null || !Application.IsFocused) return;
        SDL_JoystickID id = SDL_GetGamepadID(gamepad);
        for (var axis = PadAxis.LeftX; axis <= PadAxis.RightTrigger; axis++)
        {
            if (!touchedAxes.Contains((id, (SDL_GamepadAxis)axis))) continue;
            float value = Math.Max(SDL_GetGamepadAxis(gamepad, (SDL_GamepadAxis)axis) / (float)short.MaxValue, -1f);
            if (axis is PadAxis.LeftY or PadAxis.RightY) value = -value;
            if (value == Input.Axis(axis)) continue;
            Input.SendAxis(axis, value);
            if (Math.Abs(value) > Input.PlainlyPushed) ShowCursor(false);
        }
    }

    static void SendMouse(PointerAction action, float x, float y, Vector2 wheel = default)
    {
        float density = SDL_GetWindowPixelDensity(Display.Handle);
        Input.SendPointer(new PointerInput(Input.MouseId, action, new Vector2(x * density, pixels.Y - y * density) - portrait.Corner, wheel));
    }

    // A button that is let go beside the window stays pressed for SDL, which then keeps the next press to itself.
    static void CatchPress()
    {
        float x, y, density = SDL_GetWindowPixelDensity(Display.Handle);
        bool pressed = IsLeftPressed(SDL_GetMouseState(&x, &y)), isBeside = !new Rect(Vector2.Zero, pixels).Contains(new Vector2(x, y) * density);
        if (!pressed || (Input.IsPointerHeld && !isBeside)) looksLetGo = 0;
        else if (!IsLeftPressed(SDL_GetGlobalMouseState(null, null)))
        {
            // After a single such look the release may still be on its way.
            if (++looksLetGo > 1 && Input.FindFinger(Input.MouseId) != null) SendMouse(PointerAction.Up, x, y);
        }
        else if (looksLetGo > 1 && !Input.IsPointerHeld && SDL_GetMouseFocus() == Display.Handle) SendMouse(PointerAction.Down, x, y);
    }

    static bool IsLeftPressed(SDL_MouseButtonFlags buttons) => (buttons & SDL_MouseButtonFlags.SDL_BUTTON_LMASK) != 0;

    static void SendFinger(PointerAction action, in SDL_TouchFingerEvent finger)
    {
        // A trackpad reports its fingers too, at places that mean nothing on the screen.
        if (SDL_GetTouchDeviceType(finger.touchID) != SDL_TouchDeviceType.SDL_TOUCH_DEVICE_DIRECT) return;
        int id = (int)((ulong)finger.fingerID & int.MaxValue);
        Input.SendPointer(new PointerInput(id, action, new Vector2(finger.x, 1 - finger.y) * pixels - portrait.Corner));
    }

    // Of several that are plugged in, the one serves whose button was pressed last: nobody knows which of them came first.
    static void TakeGamepad(SDL_Gamepad* taken)
    {
        Input.ReleaseGamepad();
        gamepad = taken;
        Input.HasGamepad = gamepad != null;
    }
}
