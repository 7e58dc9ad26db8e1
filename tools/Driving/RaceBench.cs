using Vantor.Race;

namespace Vantor.Tools;

/// <summary>
/// Whole frames of the running game with its HUD: alone by day, and eight cars sliding at night. --only TEXT: what is named so;
/// --frames N: fewer frames; --places: also each second of the race, by the road's metres; --passes N: drives each race so often and
/// takes the best of each frame, so that other work on the machine counts for little; --garbage: who allocates.
/// </summary>
public sealed class RaceBench : IBench
{
    const int FramesASecond = 60;
    const float FrameSeconds = 1f / FramesASecond, LeadInSeconds = 6f;

    int frameCount, passes;
    bool byPlace, namesGarbage;

    public string Name => "race";

    public void Run(Arguments arguments)
    {
        frameCount = arguments.Get("frames", 1500);
        passes = arguments.Get("passes", 1);
        byPlace = arguments.Has("places");
        namesGarbage = arguments.Has("garbage");
        string stage = arguments.Get<string>("stage", null);
        string only = arguments.Get("only", "");
        // What draws is known only from the first drawing on, and the first road would be set up as for a graphics card.
        Graphics.Upload(Texture.Black);
        if ("start".Contains(only)) MeasureStarts(DriveSetup.From(stage, arguments) with { Rivals = 7 });
        (string Name, int Rivals, string[] Options)[] races =
        [
            ("one car by day", 0, ["--time", "day"]),
            ("one car at night in rain", 0, ["--time", "night", "--weather", "rain"]),
            ("eight cars at night", 7, ["--time", "night"]),
        ];
        foreach (var (name, rivals, options) in races)
        {
            if (!name.Contains(only)) continue;
            double[] best = new double[frameCount];
            Array.Fill(best, double.MaxValue);
            for (int pass = 1; pass <= passes; pass++) Measure(name, stage, rivals, options, best, report: pass == passes);
        }
    }

    /// <summary>Until the first picture of the grid: on a road that is not loaded yet, and on the same one again.</summary>
    static void MeasureStarts(DriveSetup setup)
    {
        TestDrive drive = TestDrive.Open(setup);
        Pictures.DrawFrame();
        DriveSetup elsewhere = setup;
        while (elsewhere.Track == setup.Track) elsewhere = elsewhere.WithNextStage();
        foreach (string name in (string[])["start", "retry"])
        {
            Bench.Report($"race, {name}", Bench.Milliseconds(() =>
            {
                drive.Start(elsewhere);
                while (drive.Manager.SpawnInProgress) Pictures.DrawFrame();
            }), "ms");
        }
        drive.Manager.AbandonRun();
        drive.Manager.ReleaseWorld();
        GameLoop.AdvanceFor(0.1f);
        Bench.Report("race, the level alone", Bench.Milliseconds(() => setup.Track.Spawn()), "ms");
    }

    static int RivalsInView()
    {
        int count = 0;
        var bots = RaceSession.Instance.Bots;
        for (int i = 0; i < bots.Count; i++) count += bots[i].Node.Find("Car/Body/Shell").Get<Renderer>().IsVisible ? 1 : 0;
        return count;
    }

    /// <param name="best">The shortest time of each frame so far.</param>
    void Measure(string name, string stage, int rivals, string[] options, double[] best, bool report)
    {
        var drive = TestDrive.Open(DriveSetup.From(stage, new Arguments(options)) with { Rivals = rivals });
        // As in a window: sounds are then read by other threads.
        AudioSystem.OpenDevice();
        drive.StartAutopilot(cornerBias: 1f);
        for (float time = 0f; time < LeadInSeconds; time += FrameSeconds) Pictures.DrawFrame(FrameSeconds);
        long triangles = 0, draws = 0, inView = 0;
        DriverThreads before = DriverThreads.Now;
        using Allocations garbage = report && namesGarbage ? new() : null;
        int frame = 0;
        (DriverThreads Work, long Triangles, long Draws, double At) second = (before, 0, 0, Time.Real);
        double bytes = Bench.Measure(frameCount, () =>
        {
            if (byPlace && frame % FramesASecond == FramesASecond - 1)
            {
                DriverThreads now = DriverThreads.Now;
                Console.WriteLine($"{drive.Road.RawDistance(drive.Progress),6:0} m {(Time.Real - second.At) * 1000 / FramesASecond,6:0.0} ms a frame "
                    + $"{(now.Own - second.Work.Own) / FramesASecond,6:0.0} of drawing {(now.Shading - second.Work.Shading) / FramesASecond,6:0.0} of shading "
                    + $"{(triangles - second.Triangles) / FramesASecond,7} triangles {(draws - second.Draws) / FramesASecond,4} draws");
                second = (now, triangles, draws, Time.Real);
            }
            best[frame] = Math.Min(best[frame], Bench.Milliseconds(static () => Pictures.DrawFrame(FrameSeconds)));
            frame++;
            garbage?.EndFrame();
            (triangles, draws, inView) = (triangles + Graphics.Triangles, draws + Graphics.DrawCalls, inView + RivalsInView());
        }, warmUpSeconds: 0).BytesEach;
        DriverThreads after = DriverThreads.Now;
        if (!report) return;
        garbage?.Report($"race, {name}");
        var frames = new Timings([.. best.Order()], bytes);
        Bench.Report($"race, {name}: median", frames.Median, "ms");
        Bench.Report($"race, {name}: 95 %", frames.Percentile(95), "ms");
        Bench.Report($"race, {name}: worst", frames.Percentile(100), "ms");
        Bench.Report($"race, {name}: work of the drawing thread", (after.Own - before.Own) / frameCount, "ms a frame");
        Bench.Report($"race, {name}: work of those that shade", (after.Shading - before.Shading) / frameCount, "ms a frame");
        Bench.Report($"race, {name}: triangles", triangles / frameCount, "a frame");
        Bench.Report($"race, {name}: draws", draws / frameCount, "a frame");
        if (rivals > 0) Bench.Report($"race, {name}: other cars in view", (double)inView / frameCount, "a frame");
        Bench.Report($"race, {name}: allocated", frames.BytesEach, "bytes a frame");
        Bench.Report($"race, {name}: without drawing", Bench.Measure(200, static () => GameLoop.Advance(FrameSeconds), 0).Median, "ms");
    }
}
