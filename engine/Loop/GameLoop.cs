namespace Vantor.Engine;

/// <summary>The order of one frame. The window calls it in real time; tests and tools call it by hand.</summary>
public static class GameLoop
{
    /// <summary>After input has been read, before any hook: the canvas sends its pointer events here.</summary>
    public static event Action? FrameStarting;

    /// <summary>After all late hooks, whether or not the frame is drawn.</summary>
    public static event Action? AfterUpdates;

    /// <summary>After drawing, before what was destroyed in this frame is gone.</summary>
    public static event Action? EndOfFrame;

    /// <summary>Raised by <see cref="Reset"/> once all nodes are gone: static services forget their state here.</summary>
    public static event Action? Resetting;

    /// <summary>
    /// For measuring: given the component whose hook or routine begins, or an event's subscriber, and the same again, with true, when it ends.
    /// </summary>
    public static Action<object, bool>? Working { get; set; }

    /// <summary>Runs one frame that covers this much real time, without drawing it.</summary>
    public static void Advance(float seconds = Time.Step) => RunFrame(seconds, null);

    /// <summary>Runs frames of equal length until this much real time has passed.</summary>
    public static void AdvanceFor(float seconds, float frameLength = Time.Step)
    {
        for (int frames = (int)MathF.Round(seconds / frameLength); frames > 0; frames--) Advance(frameLength);
    }

    /// <summary>Runs one frame, with <paramref name="draw"/> at the place of drawing.</summary>
    public static void RunFrame(float seconds, Action? draw)
    {
        using var stay = new MainThread.Stay();
        Time.BeginFrame(seconds);
        MainThread.Drain();
        FrameStarting.Raise();
        while (Time.NextStep()) RunPhysicsStep();
        RunUpdates();
        AudioSystem.EndFrame(seconds);
        draw?.Invoke();
        EndOfFrame.Raise();
        Scheduler.DestroyDoomed();
        Graphics.EndFrame();
        Input.EndFrame();
        Time.EndFrame();
    }

    /// <summary>Destroys every node and sets the engine back to its start.</summary>
    public static void Reset()
    {
        Scenes.DestroyEverything();
        Scheduler.DestroyDoomed();
        Graphics.Reset();
        Resetting.Raise();
        Background.Finish();
        MainThread.Reset();
        Physics.Reset();
        AudioSystem.Reset();
        Time.Reset();
        Application.Reset();
        Input.Reset();
    }

    static void RunPhysicsStep()
    {
        Physics.BeginStep();
        Scheduler.Run(Hook.PhysicsStep);
        Physics.Integrate(Time.Step);
    }

    static void RunUpdates()
    {
        Physics.Interpolate(Time.StepShare);
        Scheduler.Run(Hook.Frame);
        Scheduler.ResumeRoutines();
        Scheduler.Run(Hook.LateFrame);
        AfterUpdates.Raise();
    }
}
