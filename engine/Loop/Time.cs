using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>The clocks, in seconds. Game time follows <see cref="Scale"/>; unscaled time is for menus and the HUD.</summary>
public static class Time
{
    /// <summary>The length of a physics step. The handling is tuned for it.</summary>
    public const float Step = 0.02f;

    const double ExactStep = 0.02;
    const float LongestFrame = 1f / 3f;
    // Frame times come as floats; without the slack a frame of exactly one step would now and then run none.
    const double StepSlack = 1e-4;

    const int ThisThreadClock = 3;

    static readonly long started = Stopwatch.GetTimestamp();
    static double frameNow, unstepped;
    static float frame;

    /// <summary>0 pauses the game, 0.3 is slow motion. The physics step keeps its length.</summary>
    public static float Scale { get; set => field = Math.Max(0f, value); } = 1f;

    /// <summary>Stops game time without touching the scale, which a slow motion may be using.</summary>
    public static bool Held { get; set; }

    /// <summary>Game time that this frame covers; inside a physics step, the step.</summary>
    public static float Frame => InPhysicsStep ? Step : frame;

    /// <summary>Real time that this frame covers; not capped.</summary>
    public static float UnscaledFrame { get; private set; }

    /// <summary>Game time so far; inside a physics step, the time of that step.</summary>
    public static float Now => (float)NowExact;
    public static double NowExact => InPhysicsStep ? StepCount * ExactStep : frameNow;

    public static float UnscaledNow => (float)UnscaledNowExact;
    public static double UnscaledNowExact { get; private set; }

    /// <summary>The sum of all physics steps.</summary>
    public static float StepNow => (float)(StepCount * ExactStep);

    /// <summary>The wall clock since the start; it also runs within a frame.</summary>
    public static double Real => Stopwatch.GetElapsedTime(started).TotalSeconds;

    /// <summary>How long the calling thread has worked. Unlike <see cref="Real"/> it stands while others have the processor.</summary>
    public static unsafe double Worked
    {
        get
        {
            long* time = stackalloc long[2];    // seconds and nanoseconds
            return OperatingSystem.IsLinux() && ReadClock(ThisThreadClock, time) == 0 ? time[0] + time[1] / 1e9 : Real;
        }
    }

    public static int FrameCount { get; private set; }
    public static int StepCount { get; private set; }
    public static bool InPhysicsStep { get; private set; }

    /// <summary>How far the frame stands between the last physics step and the next, 0 to 1.</summary>
    public static float StepShare => Math.Clamp((float)(unstepped / ExactStep), 0f, 1f);

    /// <summary>When the present frame began and the last one ended, in real time.</summary>
    public static double FrameBegan { get; private set; }
    public static double FrameEnded { get; private set; }

    internal static void BeginFrame(float realSeconds)
    {
        FrameCount++;
        FrameBegan = Real;
        UnscaledFrame = realSeconds;
        UnscaledNowExact += realSeconds;
        frame = Held ? 0f : Math.Min(realSeconds * Scale, LongestFrame);
        frameNow += frame;
        unstepped += frame;
    }

    internal static void EndFrame() => FrameEnded = Real;

    /// <summary>Enters the next physics step if one is due, and leaves the last if not.</summary>
    internal static bool NextStep()
    {
        InPhysicsStep = unstepped >= ExactStep - StepSlack;
        if (!InPhysicsStep) return false;
        unstepped -= ExactStep;    // what the slack lent stays owed, or the steps would run ahead of the frames
        StepCount++;
        return true;
    }

    // The frame number runs on, so that nothing cached for "this frame" can be taken for fresh.
    internal static void Reset()
    {
        frameNow = unstepped = UnscaledNowExact = 0;
        frame = UnscaledFrame = 0;
        StepCount = 0;
        FrameCount++;
        InPhysicsStep = false;
        (Scale, Held) = (1f, false);
    }

    [DllImport("libc", EntryPoint = "clock_gettime")]
    static extern unsafe int ReadClock(int clock, long* time);
}
