using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Vantor.Engine;

// On X11 a locked screen takes the keyboard, and leaves the window the focus. A media key takes it too, for as long as it is pressed.
public static unsafe partial class Window
{
    const double LongestMediaKey = 2;

    static double? keyboardTakenAt;
    static bool isLocked;

    /// <summary>What an X server says of the focus, as its own library lays it out.</summary>
    [StructLayout(LayoutKind.Sequential)]
    readonly struct FocusChange
    {
        public const int In = 9, Out = 10, IsGrab = 1;

        public readonly int Type;
        readonly CULong serial;
        readonly int isSent;
        readonly nint display;
        readonly CULong window;
        public readonly int Mode;
    }

    static void WatchLock()
    {
        if (Driver == "x11") SDL_SetX11EventHook(&NoteKeyboard, 0);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool NoteKeyboard(nint context, nint happening)
    {
        ref readonly FocusChange change = ref *(FocusChange*)happening;
        if (change.Type == FocusChange.In) keyboardTakenAt = null;
        else if (change is { Type: FocusChange.Out, Mode: FocusChange.IsGrab }) keyboardTakenAt = Time.Real;
        return true;
    }

    static void NoteLock()
    {
        bool wasLocked = isLocked;
        isLocked = Time.Real - keyboardTakenAt > LongestMediaKey;
        if (isLocked && !wasLocked) LoseFocus();
        else if (wasLocked && !isLocked) Application.SetFocused(true);
    }
}
