using Vantor.Car.Preview;
using Vantor.Environment;
using Vantor.Rendering;

namespace Vantor.Tools;

/// <summary>The dearest frame of a car picture, for cut-outs and for photos in a set. --long MS tells of the
/// frames that took longer, --states what the title does not prepare.</summary>
public sealed class PhotoBench : IBench
{
    const int Count = 30, TitleFrames = 30, ListLength = 12;
    const double FrameMs = 1000 / 60.0;

    public string Name => "photos";

    public void Run(Arguments arguments)
    {
        LightingGlobals.Install();
        foreach (PipelineState state in ShaderWarmupSet.Recorded) Graphics.Warm(state, isForLater: true);
        Graphics.WarmSmoothing();
        ShowTitle();
        using var watch = arguments.Has("long") ? new LongFrames(arguments.Get("long", 25f)) : null;
        Graphics.StatesDrawn = [];
        CarPreviewRequest[] builds = [.. PhotoSubject.Builds(2 * Count)];
        ReportList("new", builds);
        Report("cut-out", builds);
        Report("showroom", [.. builds.Select(build => PhotoSubject.InSet(build, CarPreviewAngle.Default, UsedStageLook.None))]);
        Report("lot", [.. builds.Select((build, i) => PhotoSubject.InSet(build, CarPreviewAngle.Default, UsedStageLook.FromSeed(i)))]);
        string[] unprepared = [.. Graphics.StatesDrawn.Except(ShaderWarmupSet.Recorded).Select(state => state.ToString()).Order()];
        Bench.Report("car pictures, ways to draw that the title does not prepare", unprepared.Length, "");
        if (arguments.Has("states")) Array.ForEach(unprepared, Console.WriteLine);
        Bench.Report("car pictures, kept", CarPreviewSurfacePool.EstimatedAllocatedBytes / 1048576.0, "MiB");
    }

    // Nobody sees a picture of a car before they have seen a car.
    static void ShowTitle()
    {
        MenuArea title = AreaSubject.Stage("Splash");
        for (int i = 0; i < TitleFrames; i++) Pictures.DrawFrame();
        title.Deactivate();
    }

    // As a screen asks for them. A frame is as long as on a screen of 60 Hz.
    static void ReportList(string name, CarPreviewRequest[] requests)
    {
        CarPreviewHandle[] handles = [.. requests.Take(ListLength).Select(request => RuntimeCarPreviewService.Acquire(request.WithDetail(256), null))];
        int frames = 0;
        for (; RuntimeCarPreviewService.IsBusy; frames++)
        {
            double left = FrameMs - Bench.Milliseconds(static () => Pictures.DrawFrame());
            if (left > 0) Thread.Sleep(TimeSpan.FromMilliseconds(left));
        }
        Array.ForEach(handles, handle => handle.Release());
        Bench.Report($"car pictures, a list of {ListLength}, {name}", frames, "frames");
    }

    // The first half also loads the cars.
    static void Report(string name, CarPreviewRequest[] requests)
    {
        double[] all = [.. requests.Select(DearestFrame)], dearest = [.. all.Skip(Count).Order()];
        Bench.Report($"car picture, {name}, while cars are new", all[..Count].Order().ElementAt(Count / 2), $"ms; at worst {all[..Count].Max():0.0}");
        Bench.Report($"car picture, {name}", dearest[Count / 2], "ms");
        Bench.Report($"car picture, {name}, worst", dearest[^1], "ms");
    }

    static double DearestFrame(CarPreviewRequest request)
    {
        var handle = RuntimeCarPreviewService.Acquire(request, null);
        double dearest = 0;
        while (RuntimeCarPreviewService.IsBusy) dearest = Math.Max(dearest, Bench.Milliseconds(static () => Pictures.DrawFrame()));
        handle.Release();
        return dearest;
    }
}
