using Vantor.Race;

namespace Vantor.Tools;

/// <summary>The longest frames of a race once its cover has lifted. Name an empty MESA_SHADER_CACHE_DIR to see a first start's.</summary>
public sealed class StallBench : IBench
{
    const float FrameSeconds = 1f / 30f, StallMs = 33f;

    public string Name => "stalls";

    public void Run(Arguments arguments)
    {
        var player = ScriptedPlayer.Boot("--screen Sample --save mid");
        GameManager game = GameManager.Instance;
        bool spawned = false;
        game.ContentSpawned += () => spawned = true;
        game.SpawnAndBeginRace();
        player.WaitUntil(() => spawned, "the race");
        Bench.Report("stalls: the frame under the cover", Bench.Milliseconds(() => Pictures.DrawFrame()), "ms");

        game.PlayerCar.Node.Add(new Vehicle.SimpleDriver { cornerBias = 1f });
        var known = Graphics.CompiledVariants.Select(words => string.Join(' ', words)).ToHashSet();
        List<double> frames = [];
        while (frames.Count * FrameSeconds < arguments.Get("seconds", 40f)) frames.Add(Bench.Milliseconds(() => Pictures.DrawFrame(FrameSeconds)));
        Bench.Report("stalls: worst frame", frames.Max(), "ms");
        Bench.Report($"stalls: frames over {StallMs} ms", frames.Count(frame => frame > StallMs), $"of {frames.Count}");
        foreach (string late in Graphics.CompiledVariants.Select(words => string.Join(' ', words)).Except(known))
            Console.WriteLine("compiled late: " + late);
    }
}
