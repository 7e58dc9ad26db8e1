using Vantor.UI.Rewards;

namespace Vantor.Tools;

/// <summary>What a frame costs in the middle of each celebration.</summary>
public sealed class RewardBench : IBench
{
    public string Name => "rewards";

    public void Run(Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        Screen.Size = arguments.Get("size", new Int2(540, 1080));
        foreach (string scene in (string[])["level 8", "prize Gold", "spin Regular", "spin TripleSuper", "missions all"])
        {
            ScriptedPlayer player = RewardScenes.Play(scene, arguments);
            player.Picture(leadInFrames: 30);
            if (player.Navigator.CurrentView is WheelSpinScreenView) player.TapNow("spinButton");

            Timings frames = Bench.Measure(90, static () => Pictures.DrawFrame(), warmUpSeconds: 0.1);
            Bench.Report($"rewards.{scene.Replace(' ', '_')}.frame_drawn", frames.Median, "ms");
            Bench.Report($"rewards.{scene.Replace(' ', '_')}.frame_allocates", frames.BytesEach, "bytes");
        }
    }
}
