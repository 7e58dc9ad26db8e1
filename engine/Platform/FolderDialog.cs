using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Vantor.Engine;

/// <summary>The system's own dialog for picking a folder.</summary>
public static unsafe class FolderDialog
{
    static Action<string>? chosen;
    static Action? missing;

    /// <summary>Calls one of these later, or neither when the player cancels. Not every system has such a dialog.</summary>
    public static void Ask(Action<string> onChosen, Action onMissing)
    {
        (chosen, missing) = (onChosen, onMissing);
        if (Display.Handle == null || !Window.IsOpen) onMissing();
        else SDL_ShowOpenFolderDialog(&Answer, 0, Display.Handle, (byte*)null, false);
    }

    // The system may answer on any thread.
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Answer(nint owner, byte** folders, int filter)
    {
        if (folders == null) MainThread.Post(() => missing?.Invoke());
        else if (folders[0] != null && Marshal.PtrToStringUTF8((nint)folders[0]) is { } folder) MainThread.Post(() => chosen?.Invoke(folder));
    }
}
