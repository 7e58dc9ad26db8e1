using Vantor.Data;

namespace Vantor.Tools;

/// <summary>How long each level takes to spawn, and its frames along the whole road from the chase camera's place.</summary>
public sealed class RoadBench : IBench
{
    /// <summary>Far more than a car covers in a frame, to keep the run short; every bend is still seen.</summary>
    const float MetresAFrame = 12f;

    static readonly (string Name, TrackConditions Conditions)[] Looks =
    [
        ("day", new(TrackTimeOfDay.Day, TrackWeather.Clear)),
        ("sunset", new(TrackTimeOfDay.Sunset, TrackWeather.Clear)),
        ("night", new(TrackTimeOfDay.Night, TrackWeather.Clear)),
        ("rain", new(TrackTimeOfDay.Day, TrackWeather.Rain)),
    ];

    public string Name => "drive";

    public void Run(Arguments arguments)
    {
        // The keys come from the folders' names, so that no level is loaded before its spawn is timed.
        foreach (string key in arguments.Has("level") ? [arguments.Get("level", "")] : RoadView.LevelKeys.ToArray())
        {
            RoadView view = null;
            double spawn = Bench.Milliseconds(() =>
            {
                view = new RoadView(key);
                GameLoop.Advance();
            });
            Bench.Report($"drive {key}: spawn of {view.Track.SplineLength / 1000f:0.0} km", spawn, "ms");
            foreach (var (name, conditions) in Looks.Where(look => look.Name == arguments.Get("look", look.Name)))
                MeasureFrames($"drive {key} {name}", view, conditions);
            Bench.Report($"drive {key}: memory of the process", System.Environment.WorkingSet / 1e6, "MB");

            view.Destroy();
            view = null;
            Assets.UnloadUnused();
        }
    }

    static void MeasureFrames(string name, RoadView view, TrackConditions conditions)
    {
        view.Show(conditions);
        int frames = (int)(view.Track.RaceLength / MetresAFrame), frame = 0;
        long triangles = 0;
        void DrawNext()
        {
            view.MoveTo(frame++ % frames * MetresAFrame, Viewpoint.Chase);
            Pictures.DrawFrame();
            triangles += Graphics.Triangles;
        }

        // One pass beforehand compiles the look's shaders and uploads the road's meshes.
        while (frame < frames)
        {
            DrawNext();
            frame += 3;
        }
        triangles = 0;
        var timings = Bench.Measure(frames, DrawNext, warmUpSeconds: 0);
        Bench.Report($"{name}: frame, median", timings.Median, "ms");
        Bench.Report($"{name}: frame, 95 %", timings.Percentile(95), "ms");
        Bench.Report($"{name}: triangles a frame", triangles / frames, "");
        Bench.Report($"{name}: allocated a frame", timings.BytesEach, "bytes");
    }
}
