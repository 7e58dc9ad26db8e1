using Vantor.UI.Rewards;

namespace Vantor.Tools;

/// <summary>What each celebration costs while it opens and in its middle. Options: --scene "prize Car", --long MS as for the garage.</summary>
public sealed class RewardBench : IBench
{
    const int OpeningFrames = 60;

    public string Name => "rewards";

    public void Run(Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        Screen.Size = arguments.Get("size", new Int2(540, 1080));
        using var watch = arguments.Has("long") ? new LongFrames(arguments.Get("long", 25f)) : null;
        string[] scenes = ["level 8", "prize Gold", "prize Car", "spin Regular", "spin TripleSuper", "missions all"];
        foreach (string scene in arguments.Has("scene") ? arguments.Get("scene", "").Split(',') : scenes)
        {
            ScriptedPlayer player = RewardScenes.Play(scene, arguments);
            double longest = Enumerable.Range(0, OpeningFrames).Max(_ => Bench.Milliseconds(static () => Pictures.DrawFrame()));
            Bench.Report($"rewards.{scene.Replace(' ', '_')}.longest_opening_frame", longest, "ms");
            if (player.Navigator.CurrentView is WheelSpinScreenView) player.TapNow("spinButton");

            List<long> allocated = new(1000);
            Timings frames = Bench.Measure(90, () =>
            {
                long before = GC.GetAllocatedBytesForCurrentThread();
                Pictures.DrawFrame();
                allocated.Add(GC.GetAllocatedBytesForCurrentThread() - before);
            }, warmUpSeconds: 0.1);
            allocated.Sort();
            Bench.Report($"rewards.{scene.Replace(' ', '_')}.frame_drawn", frames.Median, "ms");
            // What a celebration first shows is made in one frame; the usual frame must make nothing.
            Bench.Report($"rewards.{scene.Replace(' ', '_')}.frame_allocates", allocated[allocated.Count / 2], "bytes");
            Bench.Report($"rewards.{scene.Replace(' ', '_')}.allocates_at_most", allocated[^1] / 1000d, "kB");
        }
    }
}
