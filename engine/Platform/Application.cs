namespace Vantor.Engine;

/// <summary>The running program as the game sees it: pause, focus, frame rate, leaving.</summary>
public static class Application
{
    public static event Action<bool>? PauseChanged;
    public static event Action<bool>? FocusChanged;
    public static event Action? Quitting;

    /// <summary>The system is short of memory: caches should let go of what nobody uses.</summary>
    public static event Action? LowMemory;

    public static string Version { get; } = typeof(Application).Assembly.GetName().Version!.ToString(3);

    /// <summary>Turns the makers' diagnostics on.</summary>
    public static bool IsDevelopmentBuild { get; set; }

    public static int TargetFrameRate { get; set; } = 60;

    public static bool IsPaused { get; private set; }
    public static bool IsFocused { get; private set; } = true;
    public static bool IsQuitRequested { get; private set; }

    /// <summary>Leaves after this frame.</summary>
    public static void Quit() => IsQuitRequested = true;

    /// <summary>Called by the window when it is minimised or restored.</summary>
    public static void SetPaused(bool paused)
    {
        if (IsPaused == paused) return;
        IsPaused = paused;
        AudioSystem.IsAway |= paused;
        Scheduler.Broadcast(Hook.Pause);
        PauseChanged.Raise(paused);
        if (paused) Preferences.Finish();
    }

    /// <summary>Called by the window.</summary>
    public static void SetFocused(bool focused)
    {
        if (IsFocused == focused) return;
        IsFocused = focused;
        Scheduler.Broadcast(Hook.Focus);
        FocusChanged.Raise(focused);
    }

    /// <summary>Pause hooks, quit hooks, then every node is disabled and destroyed.</summary>
    public static void ShutDown()
    {
        IsQuitRequested = true;
        SetPaused(true);
        Scheduler.Broadcast(Hook.Quit);
        Quitting.Raise();
        Scenes.DestroyEverything();
        Preferences.Finish();
    }

    public static void ReportLowMemory() => LowMemory.Raise();

    internal static void Reset() => (IsPaused, IsFocused, IsQuitRequested) = (false, true, false);
}
