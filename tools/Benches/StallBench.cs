using Vantor.Race;
using Vantor.Rendering;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// The longest frames of a race, from the moment its cover lifts. Name an empty MESA_SHADER_CACHE_DIR to see a first start's.
/// Options: --titled to pass the title's warm-up first, --stage, --seconds, and those of a drive.
/// </summary>
public sealed class StallBench : IBench
{
    const float FrameSeconds = 1f / 30f, StallMs = 33f;

    public string Name => "stalls";

    public void Run(Arguments arguments)
    {
        Screen.Size = arguments.Get("size", new Int2(540, 1080));
        var player = ScriptedPlayer.Boot("--save late --screen MainMenu");
        (player.Draws, player.FrameSeconds) = (true, FrameSeconds);
        player.Wait(0.5f);
        if (arguments.Has("titled")) Bench.Report("stalls: the title's warm-up", Bench.Milliseconds(WarmUp), "ms");
        DriveSetup setup = DriveSetup.From(arguments.Get("stage", "vuzezad-s1"), arguments);
        Bench.Report("stalls: until the cover lifts", Bench.Milliseconds(() => player.StartRace(setup)), "ms");

        GameManager.Instance.PlayerCar.Node.Add(new SimpleDriver { cornerBias = 1f });
        using var watch = new LongFrames(arguments.Get("long", StallMs));
        List<double> frames = [];
        while (frames.Count * FrameSeconds < arguments.Get("seconds", 40f)) frames.Add(Bench.Milliseconds(() => player.Frame()));
        Bench.Report("stalls: median frame", frames.Order().ElementAt(frames.Count / 2), "ms");
        Bench.Report("stalls: worst frame", frames.Max(), "ms");
        Bench.Report($"stalls: frames over {StallMs} ms", frames.Count(frame => frame > StallMs), $"of {frames.Count}");
    }

    static void WarmUp()
    {
        foreach (PipelineState state in ShaderWarmupSet.Recorded) Graphics.Warm(state, isForLater: true);
    }
}
