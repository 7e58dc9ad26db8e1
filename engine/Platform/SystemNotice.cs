using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Vantor.Engine;

/// <summary>Tells the player what the game's own window cannot.</summary>
public static unsafe class SystemNotice
{
    const string Title = "Vantor";

    // A packaged game is its own program, and after a double click nobody reads its console.
    static bool IsOutOfSight => Console.IsErrorRedirected && Path.GetFileNameWithoutExtension(Environment.ProcessPath) != "dotnet";

    /// <summary>On the console, or in a box of the system's that waits until it has been read.</summary>
    public static void Show(string sentence)
    {
        Log.Print(sentence);
        if (!IsOutOfSight) return;
        // Started right out of an archive, the program is there alone, without SDL.
        if (OperatingSystem.IsWindows()) ShowBox(0, sentence, Title, 0);
        else SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, Title, sentence, null);
    }

    [DllImport("user32", EntryPoint = "MessageBoxW", CharSet = CharSet.Unicode)]
    static extern int ShowBox(nint owner, string text, string title, uint kind);
}
