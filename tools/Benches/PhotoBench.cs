using Vantor.Car.Preview;
using Vantor.Rendering;

namespace Vantor.Tools;

/// <summary>The dearest frame of a car picture, for cut-outs and for photos in a set. --long MS tells of the frames that took longer.</summary>
public sealed class PhotoBench : IBench
{
    const int Count = 30;

    public string Name => "photos";

    public void Run(Arguments arguments)
    {
        LightingGlobals.Install();
        using var watch = arguments.Has("long") ? new LongFrames(arguments.Get("long", 25f)) : null;
        CarPreviewRequest[] builds = [.. PhotoSubject.Builds(2 * Count)];
        Report("cut-out", builds);
        Report("showroom", [.. builds.Select(build => PhotoSubject.InSet(build, CarPreviewAngle.Default, UsedStageLook.None))]);
        Report("lot", [.. builds.Select((build, i) => PhotoSubject.InSet(build, CarPreviewAngle.Default, UsedStageLook.FromSeed(i)))]);
        Bench.Report("car pictures, kept", CarPreviewSurfacePool.EstimatedAllocatedBytes / 1048576.0, "MiB");
    }

    // The first half only loads the cars and compiles their shaders.
    static void Report(string name, CarPreviewRequest[] requests)
    {
        double[] dearest = [.. requests.Select(DearestFrame).ToList().Skip(Count).Order()];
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
