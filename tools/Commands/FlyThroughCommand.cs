/*
 * Moves a camera along a level's road in even steps, captures a picture at each place and writes
 * them as numbered contact sheets. Open prepares the level once, Draw takes each picture and
 * counts its open pixels, and WriteSheet saves a sheet and names the places with holes. With
 * --holes the sky gives way to magenta, which is what the count looks for. The exit code is 1 if a
 * hole was found or an error was logged.
 */
using Vantor.App;

namespace Vantor.Tools;

/// <summary>Draws a road every few metres onto contact sheets, to find holes, folds and floating edges.</summary>
public sealed class FlyThroughCommand : ICommand
{
    /// <summary>
    /// A full sheet holds 24 pictures.
    /// </summary>
    const int Columns = 8, Rows = 3;
    const float SettleSeconds = 0.2f;

    /// <summary>The sine of the dip below which land must show; above it the sky's far ranges take over.</summary>
    const float LandBelow = -0.12f;

    readonly record struct Frame(float Metres, Texture Picture, long Triangles, int OpenPixels);

    public string Name => "flythrough";
    public string Purpose => "Draws a road every few metres onto contact sheets, to find holes and floating edges.";

    public string Usage =>
        "LEVEL FOLDER [--step 50] [--from 0] [--to METRES] [--view chase|driver|above] [--size 250x440] [--reversed] [--time ...] [--stale]"
        + "\n    --holes draws magenta in place of the sky, names the places where it shows below the horizon, and fails if there are any";

    public int Run(Arguments arguments)
    {
        float step = arguments.Get("step", 50f);
        if (arguments.Words is not [var level, var folder] || step <= 0) throw new UsageException("./tool flythrough " + Usage);
        if (!arguments.Has("stale")) ContentCommand.BuildStale();

        // Begins before the level is opened, so that errors while it loads count towards the exit
        // code too.
        using var log = new LogCapture();
        var view = Open(level, arguments);
        float from = arguments.Get("from", 0f), to = arguments.Get("to", view.Track.RaceLength);
        // The end itself is left out: 0 to 1000 in steps of 50 gives 20 places, the last at 950,
        // while 1010 gives 21. An end before the start gives none.
        var places = Enumerable.Range(0, Math.Max(Maths.CeilToInt((to - from) / step), 0)).Select(i => from + i * step);
        bool whole = true;
        Directory.CreateDirectory(folder);
        foreach (float[] sheet in places.Chunk(Columns * Rows))
        {
            var frames = Array.ConvertAll(sheet, metres => Draw(view, metres, arguments.Get("view", Viewpoint.Chase)));
            WriteSheet(Path.Combine(folder, $"{Path.GetFileName(level)}-{sheet[0]:00000}.png"), frames);
            // Later sheets are still drawn after a hole is found, so one run names them all.
            whole &= frames.All(frame => frame.OpenPixels == 0);
        }
        return whole && log.Errors.Count == 0 ? 0 : 1;
    }

    static RoadView Open(string level, Arguments arguments)
    {
        GameLoop.Reset();
        Screen.Size = arguments.Get("size", new Int2(250, 440));
        GameStartup.Stages.Run(() => { });
        var view = new RoadView(level);
        // Flips the level's own direction instead of setting it, so a level that already runs
        // reversed is driven forwards.
        view.Track.DriveReversed ^= arguments.Has("reversed");
        view.Show(RoadView.ConditionsOf(arguments));
        if (!arguments.Has("holes")) return view;

        // Without the sky, the background shows through wherever nothing is drawn.
        view.Track.Node.FindDescendant("Sky").Active = false;
        view.Camera.background = Color.Magenta;
        return view;
    }

    static Frame Draw(RoadView view, float metres, Viewpoint viewpoint)
    {
        view.MoveTo(metres, viewpoint);
        // Gives the scene a moment to catch up with the camera's jump before the capture.
        GameLoop.AdvanceFor(SettleSeconds);
        var picture = Pictures.Capture();
        return new Frame(metres, picture, Graphics.Triangles, OpenPixels(picture, view.Camera));
    }

    static int OpenPixels(Texture picture, Camera camera)
    {
        var pixels = picture.Pixels<Color32>();
        int open = 0;
        for (int i = 0; i < pixels.Length; i++)
        {
            // Near magenta is enough, so small shifts in the colour do not hide a hole.
            if (pixels[i] is not { R: > 245, G: < 10, B: > 245 }) continue;
            // The index runs row by row: at a width of 250, pixel 1003 is column 3 of row 4. Only
            // rays that dip more than about 7 degrees count, as open sky above that is no hole.
            if (camera.ScreenToRay(new(i % picture.Width, i / picture.Width)).Direction.Y < LandBelow) open++;
        }
        return open;
    }

    static void WriteSheet(string file, Frame[] frames)
    {
        // A last sheet of five pictures gets five columns, not eight with empty places.
        Png.Write(file, Pictures.Sheet([.. frames.Select(frame => frame.Picture)], Math.Min(Columns, frames.Length)));
        long triangles = frames.Max(frame => frame.Triangles);
        Console.WriteLine($"{file}: {frames[0].Metres:0} to {frames[^1].Metres:0} m, at most {triangles} triangles");
        foreach (var frame in frames.Where(frame => frame.OpenPixels > 0))
        {
            Console.WriteLine($"    hole of {frame.OpenPixels} pixels at {frame.Metres:0} m");
        }
    }
}
