using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Vantor.Engine;

/// <summary>The game's window: it runs frames in real time and passes on what the player does.</summary>
public static unsafe partial class Window
{
    const string WidthKey = "window_width_v1", HeightKey = "window_height_v1", MaximizedKey = "window_maximized_v1";
    const string ScreenXKey = "window_screen_x_v1", ScreenYKey = "window_screen_y_v1";
    const float ShareOfDesktop = 0.9f;
    const SDL_WindowFlags Filling = SDL_WindowFlags.SDL_WINDOW_MAXIMIZED | SDL_WindowFlags.SDL_WINDOW_FULLSCREEN;

    const int StandingRate = 10;

    // Software rendering pays for every pixel.
    const int TallestInSoftware = 1080;

    // Nobody saw the rest pass: the desktop was moving the window, or had much else to do.
    const double LongestFrame = 0.5;

    static readonly TimeSpan longestStandstill = TimeSpan.FromSeconds(5);

    /// <summary>As a size to open at: as the player left it, or at first as tall as suits the desktop.</summary>
    public static readonly Int2 FitTheDesktop = default;

    static readonly Action draw = Draw;
    static Int2 pixels, openedAt;
    static (Int2 From, Int2 To) reduced;
    static SDL_DisplayID openedOn;
    static Portrait portrait;
    static RenderTexture? framed;

    // While a race stands still because the player is in another window, that one has the processors.
    static int FrameRate => Time.Held && !Application.IsFocused ? StandingRate : Math.Max(Application.TargetFrameRate, 1);

    /// <summary>Raised after each frame has been shown.</summary>
    public static event Action? Presented;

    /// <summary>False in tools and tests, which draw out of sight if at all.</summary>
    public static bool IsOpen => pixels != default;

    /// <summary>The region that the player's settings name, such as "GB"; null when they name none.</summary>
    public static string? PreferredRegion
    {
        get
        {
            // There the language says little: many play in English everywhere.
            if (OperatingSystem.IsWindows()) return WindowsRegion();
            SDL_Locale** locales = SDL_GetPreferredLocales(null);
            string? region = locales == null || locales[0] == null ? null : PtrToStringUTF8(locales[0]->country);
            SDL_free(locales);
            return region;
        }
    }

    /// <summary>By which the system shows it, such as "x11".</summary>
    public static string? Driver => SDL_GetCurrentVideoDriver();

    /// <summary>Opens at this size, or in the same shape as large as the desktop allows.</summary>
    /// <exception cref="PlatformNotSupportedException">No display or no OpenGL 4.1; its message is for the player.</exception>
    public static void Open(string title, Int2 size)
    {
        // By this name task bars and sound mixers know the game; else they would show that of the program that runs it.
        SDL_SetAppMetadata(title, null, title);
        // Otherwise a finger or a pen presses twice, once as itself and once as the other kind of pointer.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0"u8);
        // Otherwise some desktops take shadows and see-through panels away from all windows for as long as this one is open.
        SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0"u8);
        Display.StartVideo();
        if (SDL_GetCurrentVideoDriver() is "offscreen" or "dummy" && Environment.GetEnvironmentVariable("SDL_VIDEODRIVER") == null)
            throw new PlatformNotSupportedException("There is no display to open a window on.");
        (Int2 first, SDL_WindowFlags manners) = (new(540, 1080), SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIDDEN);
        Display.Open(title, first, manners | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);
        // On a scaled desktop software would pay for four times the pixels. There the desktop enlarges the picture instead.
        if (Gpu.IsSoftware && Driver == "wayland") Display.MoveTo(title, first, manners);
        bool isAsLeft = size == FitTheDesktop;
        SDL_DisplayID screen = ScreenLeftOn();
        ShowAt(screen, OpeningSize(screen, isAsLeft ? new Int2(Preferences.GetInt(WidthKey), Preferences.GetInt(HeightKey)) : size));
        if (isAsLeft && Preferences.GetInt(MaximizedKey) != 0) SDL_MaximizeWindow(Display.Handle);
        SDL_SyncWindow(Display.Handle);
        if (isAsLeft) openedAt = CurrentSize();
        openedOn = SDL_GetDisplayForWindow(Display.Handle);
        SDL_SetWindowMinimumSize(Display.Handle, 180, 320);
        SDL_GL_SetSwapInterval(0);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_GAMEPAD)) Log.Warning($"[Window] Gamepads are not available: {SDL_GetError()}");
        SynchronizationContext.SetSynchronizationContext(MainThread.Context);
        Input.LabelOf = LabelOf;
        WatchLock();
        Measure();
    }

    /// <summary>Runs until the window is closed or the game quits, then shuts the game down.</summary>
    public static void Run()
    {
        using Display.Hold hold = Display.Take();
        AudioSystem.OpenDevice();
        Application.FocusChanged += KeepScreenOn;
        Application.FocusChanged += HoldStickyKeys;
        HoldStickyKeys(Application.IsFocused);
        double last = Time.Real - Time.Step, due = Time.Real;
        DateTimeOffset seen = TimeProvider.System.GetUtcNow();
        while (!Application.IsQuitRequested)
        {
            ReadEvents();
            // Some systems stop the other clocks while the computer sleeps, and on none does that time pass in the game.
            TimeSpan unseen = TimeProvider.System.GetUtcNow() - seen;
            seen += unseen;
            if (Application.IsPaused)
            {
                SDL_WaitEventTimeout(null, 250);
                last = due = Time.Real;
                continue;
            }
            double now = Time.Real;
            if (unseen > longestStandstill) last = now - Time.Step;
            // Whoever wakes the computer comes back to the game as from another window, though this one may have kept the focus.
            bool wakes = unseen > longestStandstill && Application.IsFocused;
            if (wakes) LoseFocus();
            GameLoop.RunFrame((float)Math.Min(now - last, LongestFrame), draw);
            if (wakes) Application.SetFocused(true);
            last = now;
            due = Math.Max(due + 1.0 / FrameRate, Time.Real);
            SDL_DelayPrecise((ulong)(Math.Max(due - Time.Real, 0) * 1e9));
        }
        HoldStickyKeys(false);
        RememberScreen();
        RememberSize();
        Application.ShutDown();
        AudioSystem.CloseDevice();
        LinkThreads.Stop();
    }

    /// <summary>Ends drawing for good, seen or unseen.</summary>
    public static void Close() => Display.Close();

    /// <summary>The system's clipboard; empty without a window.</summary>
    public static string Clipboard
    {
        get => Display.Handle == null ? "" : SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    /// <summary>What the system shows for the window in its bars and lists.</summary>
    public static void SetIcon(Texture picture)
    {
        byte[] rows = new byte[picture.Pixels<byte>().Length];
        Png.CopyUpsideDown(picture.Pixels<byte>(), rows, picture.Height);
        fixed (byte* first = rows)
        {
            SDL_Surface* surface =
                SDL_CreateSurfaceFrom(picture.Width, picture.Height, SDL_PIXELFORMAT_RGBA32, (nint)first, picture.Width * picture.BytesPerPixel);
            // Some systems take none from a running program.
            SDL_SetWindowIcon(Display.Handle, surface);
            SDL_DestroySurface(surface);
        }
    }

    static string WindowsRegion()
    {
        const int Nation = 16, TwoLetters = 4;
        char* code = stackalloc char[3];
        _ = GetGeoInfo(GetUserGeoID(Nation), TwoLetters, code, 3, 0);
        return new string(code);
    }

    [DllImport("kernel32")]
    static extern int GetUserGeoID(int kind);

    [DllImport("kernel32", EntryPoint = "GetGeoInfoW")]
    static extern int GetGeoInfo(int place, int kind, char* text, int size, ushort language);

    // Films and gamepads touch neither mouse nor keys. Minimised or behind another window, the game keeps no computer awake.
    static void KeepScreenOn(bool isPlayed) => _ = isPlayed ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();

    // Of several screens, the one on which the player left the window, or what is nearest to its place.
    static SDL_DisplayID ScreenLeftOn()
    {
        var middle = new SDL_Point { x = Preferences.GetInt(ScreenXKey), y = Preferences.GetInt(ScreenYKey) };
        return Preferences.Has(ScreenXKey) ? SDL_GetDisplayForPoint(&middle) : SDL_GetPrimaryDisplay();
    }

    static Int2 OpeningSize(SDL_DisplayID screen, Int2 wanted)
    {
        SDL_Rect desktop;
        int usable = SDL_GetDisplayUsableBounds(screen, &desktop) ? Math.Min(desktop.h, 2 * desktop.w) : TallestInSoftware;
        float height = usable * ShareOfDesktop;
        if (wanted != FitTheDesktop) return wanted.Y <= usable ? wanted : Int2.Round((Vector2)wanted * (height / wanted.Y));
        if (Gpu.IsSoftware) height = Math.Min(height, TallestInSoftware);
        int width = (int)(height / 2);
        return new Int2(width, 2 * width);
    }

    static void ShowAt(SDL_DisplayID screen, Int2 size)
    {
        int centred = (int)SDL_WINDOWPOS_CENTERED_DISPLAY(screen);
        SDL_SetWindowSize(Display.Handle, size.X, size.Y);
        SDL_SetWindowPosition(Display.Handle, centred, centred);
        SDL_ShowWindow(Display.Handle);
        // Some desktops show it on the first screen before it moves, and cut it to the height there.
        SDL_SetWindowSize(Display.Handle, size.X, size.Y);
    }

    // Its screen was unplugged, or is smaller now: the buttons at the bottom would be out of reach. Many screens are only gone while they
    // sleep, so a size that the player has not changed since comes back with the room for it.
    static void ComeIntoReach()
    {
        SDL_DisplayID screen = SDL_GetDisplayForWindow(Display.Handle);
        SDL_Rect desktop;
        bool fills = (SDL_GetWindowFlags(Display.Handle) & Filling) != 0;
        if (fills || !SDL_GetDisplayUsableBounds(screen, &desktop)) return;
        Int2 size = CurrentSize(), wanted = size == reduced.To ? reduced.From : size;
        Int2 fitting = wanted.Y <= desktop.h ? wanted : OpeningSize(screen, wanted);
        if (fitting == size) return;
        RememberSize();
        ShowAt(screen, fitting);
        SDL_SyncWindow(Display.Handle);
        openedAt = CurrentSize();
        reduced = (wanted, openedAt);
    }

    static void RememberScreen()
    {
        SDL_DisplayID screen = SDL_GetDisplayForWindow(Display.Handle);
        SDL_Rect bounds;
        // One that was missing this time is the window's place again when it is back.
        if (screen == openedOn || !SDL_GetDisplayBounds(screen, &bounds)) return;
        Preferences.SetInt(ScreenXKey, bounds.x + bounds.w / 2);
        Preferences.SetInt(ScreenYKey, bounds.y + bounds.h / 2);
    }

    static void RememberSize()
    {
        SDL_WindowFlags state = SDL_GetWindowFlags(Display.Handle);
        if ((state & (SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_FULLSCREEN)) != 0) return;
        bool isMaximized = (state & SDL_WindowFlags.SDL_WINDOW_MAXIMIZED) != 0;
        Preferences.SetInt(MaximizedKey, isMaximized ? 1 : 0);
        // The size that it would go back to stays, and so does one for which this desktop was too small.
        Int2 size = CurrentSize();
        if (isMaximized || size == openedAt) return;
        Preferences.SetInt(WidthKey, size.X);
        Preferences.SetInt(HeightKey, size.Y);
    }

    static Int2 CurrentSize()
    {
        int width, height;
        SDL_GetWindowSize(Display.Handle, &width, &height);
        return new Int2(width, height);
    }

    static void Draw()
    {
        if (portrait.Size == pixels) Graphics.DrawFrame(null);
        else
        {
            Graphics.DrawFrame(Graphics.Fit(ref framed, portrait.Size));
            GpuTexture.ShowInWindow(framed!, portrait.Corner, pixels, Portrait.Ground);
        }
        SDL_GL_SwapWindow(Display.Handle);
        Presented.Raise();
    }

    static void Measure()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(Display.Handle, &width, &height);
        pixels = new Int2(width, height);
        portrait = Portrait.In(pixels);
        Screen.Size = portrait.Size;
    }
}
