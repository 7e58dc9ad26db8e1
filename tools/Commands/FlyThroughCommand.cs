using Vantor.App;
using Vantor.Track;

namespace Vantor.Tools;

/// <summary>Draws a road every few metres onto contact sheets, to find holes, folds and floating edges.</summary>
public sealed class FlyThroughCommand : ICommand
{
    const int Columns = 8, Rows = 3;
    const float SettleSeconds = 0.2f;

    public string Name => "flythrough";

    public string Usage =>
        "LEVEL FOLDER [--step 50] [--from 0] [--to METRES] [--view chase|driver|above] [--size 250x440] [--reversed] [--time ...] [--stale]"
        + "\n    --bare leaves out the forest's edge and the culling, so that all the ground shows";

    public int Run(Arguments arguments)
    {
        float step = arguments.Get("step", 50f);
        if (arguments.Words is not [var level, var folder] || step <= 0) throw new UsageException("./tool flythrough " + Usage);
        if (!arguments.Has("stale")) ContentCommand.BuildStale();

        using var log = new LogCapture();
        GameLoop.Reset();
        Screen.Size = arguments.Get("size", new Int2(250, 440));
        GameStartup.Stages.Run(() => { });
        var view = new RoadView(level);
        view.Track.DriveReversed ^= arguments.Has("reversed");
        view.Show(RoadView.ConditionsOf(arguments));
        if (arguments.Has("bare")) LayBare(view.Track.Node.FindInChildren<LevelRenderer>());

        float from = arguments.Get("from", 0f), to = arguments.Get("to", view.Track.SplineLength);
        var places = Enumerable.Range(0, Math.Max(Maths.CeilToInt((to - from) / step), 0)).Select(i => from + i * step);
        Directory.CreateDirectory(folder);
        foreach (float[] sheet in places.Chunk(Columns * Rows))
        {
            var frames = Array.ConvertAll(sheet, metres => Draw(view, metres, arguments.Get("view", Viewpoint.Chase)));
            string file = Path.Combine(folder, $"{Path.GetFileName(level)}-{sheet[0]:00000}.png");
            Png.Write(file, Pictures.Sheet([.. frames.Select(frame => frame.picture)], Columns));
            long triangles = frames.Max(frame => frame.triangles);
            Console.WriteLine($"{file}: {sheet[0]:0} to {sheet[^1]:0} m in rows of {Columns}, at most {triangles} triangles");
        }
        return log.Errors.Count == 0 ? 0 : 1;
    }

    static void LayBare(LevelRenderer level)
    {
        level.cullingEnabled = false;
        for (int group = 0; group < level.GroupCount; group++) level.GroupRenderer(group, LevelGame.Part.Ribbons).Enabled = false;
    }

    static (Texture picture, long triangles) Draw(RoadView view, float metres, Viewpoint viewpoint)
    {
        view.MoveTo(metres, viewpoint);
        GameLoop.AdvanceFor(SettleSeconds);
        return (Pictures.Capture(), Graphics.Triangles);
    }
}
