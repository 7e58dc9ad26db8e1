/*
 * Times the gaps between frames while a new playthrough is entered, and prints each gap over the
 * limit with the screen it happened on. Run subscribes Note to GameLoop.FrameStarting, drives the
 * playthrough, unsubscribes and then prints the longest gap and the sum. Note and Run share the
 * last timestamp, the allocation count and both results as captured locals.
 */
using System.Diagnostics;
using Vantor.UI.Framework;

namespace Vantor.Tools;

/// <summary>The longest frames from the title of a new game to its first scene. Option: --log shows what happens around them.</summary>
public sealed class ArrivalBench : IBench
{
    /// <summary>
    /// The label of the sum in Run spells this limit out, so the two have to change together.
    /// </summary>
    const double ShownMs = 200;

    public string Name => "arrival";

    public void Run(Arguments arguments)
    {
        Log.ConsoleLevel = arguments.Has("log") ? LogLevel.Info : LogLevel.Warning;
        Screen.Size = arguments.Get("size", new Int2(540, 1080));
        using var season = new Playthrough();
        season.Newcomer.Player.Draws = true;
        // Set before the handler is attached, so the first gap runs from here to the first frame
        // that starts. The allocation count covers all threads of the process.
        long last = Stopwatch.GetTimestamp(), allocated = GC.GetTotalAllocatedBytes();
        double longest = 0, sum = 0;
        GameLoop.FrameStarting += Note;
        season.Enter();
        season.Newcomer.Player.Wait(3f);
        GameLoop.FrameStarting -= Note;
        // Stays 0 if no gap passed the limit, since shorter ones are not recorded.
        Bench.Report("arrival: longest frame", longest, "ms");
        Bench.Report("arrival: all frames over 200 ms together", sum, "ms");

        void Note()
        {
            // A gap is known only once the next frame starts, so the screen named below is the one
            // current at that moment.
            double took = Stopwatch.GetElapsedTime(last).TotalMilliseconds;
            long now = GC.GetTotalAllocatedBytes();
            if (took > ShownMs)
            {
                (longest, sum) = (Math.Max(longest, took), sum + took);
                Bench.Report($"arrival: {MenuNavigator.Instance?.CurrentScreen?.Name ?? "the start"}", took,
                    $"ms at {Time.UnscaledNow:0.0} s, {(now - allocated) / 1e6:0.0} MB allocated");
            }
            (last, allocated) = (Stopwatch.GetTimestamp(), GC.GetTotalAllocatedBytes());
        }
    }
}
