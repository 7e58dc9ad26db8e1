using SDL;
using static SDL.SDL3;

namespace Vantor.Engine;

/// <summary>The process's one system window with its OpenGL context. Where nobody opens a real one, a hidden one serves pictures.</summary>
internal static unsafe class Display
{
    static SDL_GLContextState* context;
    static int holds;

    public static SDL_Window* Handle { get; private set; }

    /// <summary>Keeps the context on the calling thread until it is disposed. Tests draw from one thread after another.</summary>
    public readonly struct Hold : IDisposable
    {
        public void Dispose()
        {
            if (--holds == 0) SDL_GL_MakeCurrent(Handle, null);
        }
    }

    public static Hold Take()
    {
        if (Handle == null) OpenHidden();
        if (holds++ == 0) SDL_GL_MakeCurrent(Handle, context);
        return default;
    }

    /// <exception cref="PlatformNotSupportedException">With one sentence for the player.</exception>
    public static void Open(string title, Int2 size, SDL_WindowFlags flags)
    {
        NativeHeap.KeepFreedPages();
        StartVideo();
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 4);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 1);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GLContextFlag manners = SDL_GLContextFlag.SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG;
        if (Graphics.ActsAsCard) manners |= SDL_GLContextFlag.SDL_GL_CONTEXT_DEBUG_FLAG;
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, (int)manners);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 24);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        SDL_Window* window = SDL_CreateWindow(title, size.X, size.Y, flags | SDL_WindowFlags.SDL_WINDOW_OPENGL);
        context = window == null ? null : SDL_GL_CreateContext(window);
        if (context == null)
            throw new PlatformNotSupportedException($"{title} needs OpenGL 4.1, which this computer's graphics driver does not offer.");
        Handle = window;
        Gpu.Start(name => SDL_GL_GetProcAddress(name));
    }

    /// <summary>Goes on drawing in a new window, for what can only be chosen as one is made.</summary>
    public static void MoveTo(string title, Int2 size, SDL_WindowFlags flags)
    {
        SDL_Window* window = SDL_CreateWindow(title, size.X, size.Y, flags | SDL_WindowFlags.SDL_WINDOW_OPENGL);
        if (window == null) return;
        SDL_GL_MakeCurrent(window, context);
        SDL_DestroyWindow(Handle);
        Handle = window;
    }

    /// <summary>
    /// Makes a context for another thread, which has the same shaders as the game's own, and answers how to enter it there. Null where none can
    /// be had.
    /// </summary>
    public static Func<bool>? OpenAside()
    {
        using Hold hold = Take();
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 1);
        SDL_Window* window = SDL_CreateWindow("", 16, 16, SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_OPENGL);
        SDL_GLContextState* shared = window == null ? null : SDL_GL_CreateContext(window);
        SDL_GL_MakeCurrent(Handle, context);
        return shared == null ? null : () => SDL_GL_MakeCurrent(window, shared);
    }

    /// <summary>
    /// In the midst of long work: desktops offer to close a window that answers nothing for a few seconds. What the player did waits for the
    /// next frame.
    /// </summary>
    public static void ShowLife()
    {
        if (Window.IsOpen) SDL_PumpEvents();
    }

    /// <summary>Nothing can be drawn after it. A driver may need this to finish what it writes to the disk.</summary>
    public static void Close()
    {
        SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(Handle);
        SDL_Quit();
        context = null;
        Handle = null;
    }

    public static void StartVideo()
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
            throw new PlatformNotSupportedException($"There is no display to open a window on ({SDL_GetError()}).");
    }

    static void OpenHidden()
    {
        // Only here can OpenGL be had without any display; other systems always have a desktop.
        if (OperatingSystem.IsLinux()) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8);
        // Nobody watches it.
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"u8);
        Open("Drawing", new Int2(16, 16), SDL_WindowFlags.SDL_WINDOW_HIDDEN);
    }
}
