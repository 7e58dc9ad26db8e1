using Vantor.Race;
using Vantor.UI.Framework;

namespace Vantor.Tools;

/// <summary>How long each level takes to spawn, and its frames round the whole lap with the car and its chase camera.</summary>
public sealed class RoadBench : IBench
{
    const float FrameSeconds = 1f / 60f;

    /// <summary>Driven without drawing between two timed frames; at some ten metres apart they still show every bend.</summary>
    const float SkippedSeconds = 0.3f;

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
            MeasureSpawn(key);
            TrackDefinition track = Array.Find(ContentRegistry.Tracks, track => track.LevelKey == key);
            var drive = TestDrive.Open(DriveSetup.From(track.DefaultStage.Id, arguments) with { Laps = Looks.Length + 1 });
            Scenes.Find<MenuUIManager>().Node.Active = false;
            drive.StartAutopilot(cornerBias: 0f);
            foreach (var (name, conditions) in Looks.Where(look => look.Name == arguments.Get("look", look.Name)))
            {
                drive.ChangeConditions(conditions);
                MeasureLap($"drive {key} {name}", drive);
            }
            foreach (Node node in (Node[])[drive.Car.Node, drive.Road.Node, drive.Node.Root]) node.DestroyNow();
        }
    }

    static void MeasureSpawn(string key)
    {
        Assets.UnloadUnused();
        RoadView view = null;
        double spawn = Bench.Milliseconds(() =>
        {
            view = new RoadView(key);
            GameLoop.Advance();
        });
        Bench.Report($"drive {key}: spawn of {view.Track.SplineLength / 1000f:0.0} km", spawn, "ms");
        view.Destroy();
    }

    static void MeasureLap(string name, TestDrive drive)
    {
        float lapEnd = drive.Progress + drive.Road.RaceLength;
        List<Timings> frames = [];
        // The look's shaders are compiled by its first frame.
        Pictures.DrawFrame();
        while (drive.IsUnderWay && drive.Progress < lapEnd)
        {
            GameLoop.AdvanceFor(SkippedSeconds);
            frames.Add(Bench.Measure(1, static () => Pictures.DrawFrame(FrameSeconds), warmUpSeconds: 0));
        }
        var lap = new Timings([.. frames.Select(frame => frame.Median).Order()], frames.Average(frame => frame.BytesEach));
        Bench.Report($"{name}: frame, median", lap.Median, "ms");
        Bench.Report($"{name}: frame, 95 %", lap.Percentile(95), "ms");
        Bench.Report($"{name}: allocated a frame, mean", lap.BytesEach, "bytes");
        Bench.Report($"{name}: memory of the process", System.Environment.WorkingSet / 1e6, "MB");
    }
}
