/*
 * Drives a view along each level's road and prints what groups of renderers cost. MeasureShare
 * draws the same place with and without a group, MeasurePopping compares pictures with and without
 * the culling, and MeasureStreaming times the refreshing of the level without drawing. They share
 * one RoadView per level, so each has to leave the renderers as it found them for the next, and
 * the view is destroyed before the following level is built.
 */
using Vantor.Track;

namespace Vantor.Tools;

/// <summary>What the forest and the sky add to a frame, by drawing places all along each road with and without them.</summary>
public sealed class ForestBench : IBench
{
    const float MetresAPlace = 150f, MetresAFrame = 0.8f;

    /// <summary>The fastest of so many frames counts, which leaves out what else the machine is doing.</summary>
    const int Tries = 7;

    /// <summary>Each share of the frame, and how the names of its renderers' nodes begin or end.</summary>
    static readonly (string Name, string[] Nodes)[] Shares =
    [
        ("forest", ["Tree Cards", "Cover", "Ribbons", "Groves", "Slope", "Hamlets"]),
        ("sky", Enum.GetNames<SkyLayer>()),
    ];

    public string Name => "forest";

    /// <summary>With --parts every kind of renderer is also measured alone.</summary>
    public void Run(Arguments arguments)
    {
        // Without the option the filter lets nothing through, so no parts are added. With it each
        // name becomes a group of one.
        var parts = Shares.SelectMany(share => share.Nodes).Where(_ => arguments.Has("parts")).Select(node => (node, new[] { node }));
        foreach (string key in arguments.Has("level") ? [arguments.Get("level", "")] : RoadView.LevelKeys.ToArray())
        {
            var view = new RoadView(key);
            view.Show(RoadView.ConditionsOf(arguments));
            foreach (var (name, nodes) in Shares.Concat(parts)) MeasureShare($"forest {key}: {name}", view, nodes);
            MeasurePopping($"forest {key}: pixels that culling takes, worst place", view);
            MeasureStreaming($"forest {key}: streaming", view);
            // Otherwise this road would still be in the frames of the next level.
            view.Track.Node.DestroyNow();
            view.Camera.Node.DestroyNow();
        }
    }

    static void MeasureShare(string name, RoadView view, string[] nodes)
    {
        // Gathered once for the whole road, from the names at either end, and switched as a group.
        var members = view.Track.Node.FindAllInChildren<MeshRenderer>().Select(renderer => renderer.Node)
            .Where(node => nodes.Any(kind => node.Name.StartsWith(kind) || node.Name.EndsWith(kind))).ToList();
        (double Time, int Triangles) Frame(bool shown)
        {
            // Switching happens before the clock starts. The triangles are read after the drawing,
            // as the values of a tuple are worked out from left to right.
            members.ForEach(node => node.Active = shown);
            return (Bench.Milliseconds(() => Pictures.DrawFrame()), Graphics.Triangles);
        }

        List<double> costs = [], triangles = [];
        for (float metres = 0f; metres < view.Track.RaceLength; metres += MetresAPlace)
        {
            view.MoveTo(metres, Viewpoint.Chase);
            // The frame with the group comes last in each pair, so the group is left switched on.
            var frames = Enumerable.Range(0, Tries).Select(_ => (Without: Frame(shown: false), With: Frame(shown: true))).ToList();
            // The fastest of each kind is taken by itself, so the two may come from different
            // pairs.
            costs.Add(frames.Min(pair => pair.With.Time) - frames.Min(pair => pair.Without.Time));
            triangles.Add(frames[^1].With.Triangles - frames[^1].Without.Triangles);
        }
        // Percentile picks by index and expects the times in rising order. Nothing was measured
        // for allocation, hence the 0.
        var timings = new Timings([.. costs.Order()], 0);
        Bench.Report($"{name}, median", timings.Median, "ms");
        Bench.Report($"{name}, 95 %", timings.Percentile(95), "ms");
        Bench.Report($"{name}, mean triangles", triangles.Average(), "");
    }

    /// <summary>Whatever the sight table hides although it shows would pop into the picture a moment later.</summary>
    static void MeasurePopping(string name, RoadView view)
    {
        const int FramesForMistToSettle = 4;
        var renderers = view.Track.Node.FindInChildren<LevelRenderer>().Forest.Root.FindAllInChildren<MeshRenderer>().ToList();
        int worst = 0;
        for (float metres = 0f; metres < view.Track.RaceLength; metres += MetresAPlace / 3f)
        {
            // Places lie 50 metres apart here, three times as close as for the costs.
            view.MoveTo(metres, Viewpoint.Chase);
            for (int frame = 0; frame < FramesForMistToSettle; frame++) Pictures.DrawFrame();
            Color32[] culled = [.. Pictures.Capture().Pixels<Color32>()];
            // The list is complete before any flag changes, so exactly the renderers that were off
            // are switched on for the second picture and off again after it.
            var hidden = renderers.FindAll(renderer => renderer.ForcedOff);
            hidden.ForEach(renderer => renderer.ForcedOff = false);
            // Asked for with no time to pass, so that the two pictures differ by the hidden
            // renderers and not by movement.
            Color32[] whole = [.. Pictures.Capture(seconds: 0f).Pixels<Color32>()];
            hidden.ForEach(renderer => renderer.ForcedOff = true);
            // Counts the pixels that are not exactly equal and keeps the highest count along the
            // road.
            worst = Math.Max(worst, culled.Zip(whole).Count(pixel => pixel.First != pixel.Second));
        }
        Bench.Report(name, worst, "");
    }

    static void MeasureStreaming(string name, RoadView view)
    {
        var level = view.Track.Node.FindInChildren<LevelRenderer>();
        int frame = 0;
        // As many ticks as it takes to cover the length once. The warm-up moves the counter on, so
        // the timed lap starts somewhere along the road and wraps round at its end.
        var timings = Bench.Measure((int)(view.Track.RaceLength / MetresAFrame), () =>
        {
            view.MoveTo(frame++ * MetresAFrame % view.Track.RaceLength, Viewpoint.Chase);
            level.Refresh();
        });
        var foliage = level.Forest.Foliage;
        // Leaves out one tick in a thousand: of 5000 it takes the sixth slowest. Below 1000 ticks
        // it is the slowest itself.
        Bench.Report($"{name}, slowest tick in 1000", timings.Sorted[^(timings.Sorted.Length / 1000 + 1)], "ms");
        Bench.Report($"{name}, allocated a tick", timings.BytesEach, "bytes");
        // No reading is taken before the run, so whatever the counters held by then is included.
        Bench.Report($"{name}, buffers grown", foliage.Window.Regrows + foliage.CoverNear.Regrows + foliage.CoverFar.Regrows, "");
        Bench.Report($"{name}, buffers repacked", foliage.Window.Repacks + foliage.CoverNear.Repacks + foliage.CoverFar.Repacks, "");
    }
}
