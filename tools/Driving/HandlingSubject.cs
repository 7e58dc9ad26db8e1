/*
 * Compares several cars in one exercise on a single sheet: a map from above on the left and a
 * column of charts on the right. Draw makes one HandlingRun per car, and the drawing after that
 * only reads the samples of those runs. A run's index ties its label, its ink and its curves
 * together, so the array must keep its order. An exercise without a script is plotted over
 * distance, one with a script over time.
 */
using Vantor.Track;

namespace Vantor.Tools;

/// <summary>How cars go through an exercise: their lines from above, and speed, slip, thumb and braking along the way.</summary>
public sealed class HandlingSubject : IPictureSubject
{
    static readonly Color[] Inks = [.. new[] { "#59D9FF", "#FFA02E", "#73FF99", "#FF7DC8" }.Select(Color.Parse)];

    static readonly (string Title, Func<HandlingRun.Sample, float> Value)[] Charts =
    [
        ("speed, km/h", sample => sample.Kmh),
        ("slip of the body, degrees", sample => sample.BodySlip),
        ("thumb", sample => sample.Thumb),
        ("cornering, m/s2", sample => sample.Cornering),
        ("line, m right of the centre", sample => sample.Lateral),
        ("braking, m/s2", sample => sample.Braking),
    ];

    public string Name => "handling";
    public string Example => "hairpin|s|fast|thumb|vuzezad-s1[+metres] [--car Citizen,TR86,GT4R] [--tuned] [--wet] [--bias -1..1] "
        + "[--lift] [--late MS [--device keys|gamepad|pointer]]";
    public Int2 Size => new(1800, 1200);

    public Texture Draw(string what, Arguments arguments)
    {
        var exercise = HandlingExercise.Named(what);
        // One car per comma. The pieces are not trimmed, so a space after a comma becomes part of
        // the id that is looked up.
        HandlingRun[] runs =
            [.. arguments.Get("car", "Citizen,TR86,GT4R").Split(',').Select(id => new HandlingRun(exercise, CarNamed(id), arguments))];

        var canvas = Canvas.Create("Handling");
        canvas.ReferenceSize = new(Size.X, Size.Y);
        new Node("Ground", canvas.Node).Add(new Image { Color = Color.Parse("#050C1C") }).Rect.Fill();
        string setting = $"{(arguments.Has("tuned") ? "tuned" : "stock")}, {(arguments.Has("wet") ? "wet" : "dry")}";
        string axis = exercise.Script == null ? "metres" : "seconds";
        Plot.Write(canvas.Node, new(20f, 1150f, 700f, 36f), $"{what}: {setting}, over {axis}", Color.White, 28f);
        // Labels go down by 28 from 1115, and the map ends at 995. Five fit above it; a sixth, at
        // 975, would run into the map.
        for (int i = 0; i < runs.Length; i++) Plot.Write(canvas.Node, new(20f, 1115f - 28f * i, 700f, 28f), runs[i].Label, Ink(i), 20f);
        DrawMap(canvas.Node, new(20f, 25f, 680f, 970f), exercise, runs);
        // Each chart is 172 high in a step of 197, which leaves a gap of 25. The sixth lands at
        // 1010 - 985 = 25, level with the map's edge. A seventh would fall outside the canvas, so
        // a new chart needs a smaller step.
        for (int i = 0; i < Charts.Length; i++) DrawChart(canvas.Node, new(780f, 1010f - 197f * i, 1000f, 172f), Charts[i], exercise, runs);
        return Pictures.Capture();
    }

    /// <summary>
    /// Wraps round, so a fifth car gets the first car's ink again.
    /// </summary>
    static Color Ink(int run) => Inks[run % Inks.Length];

    internal static CarDefinition CarNamed(string id) => ContentRegistry.GetCarById(id) ?? throw new UsageException($"There is no car \"{id}\".");

    static void DrawChart(
        Node canvas, Rect place, (string Title, Func<HandlingRun.Sample, float> Value) chart, HandlingExercise exercise, HandlingRun[] runs)
    {
        // Must choose by the same condition as the axis caption in Draw, or the caption names the
        // wrong unit.
        Vector2 Point(HandlingRun.Sample sample) => new(exercise.Script == null ? sample.Distance : sample.Time, chart.Value(sample));
        Vector2[][] curves = [.. runs.Select(run => run.Samples.Select(Point).ToArray())];
        Plot.Chart(canvas, place, chart.Title, curves, Inks);
    }

    static void DrawMap(Node canvas, Rect place, HandlingExercise exercise, HandlingRun[] runs)
    {
        const int StepsBetweenCars = 15;
        // Sample distances count from the exercise's start. The car that came furthest decides how
        // much road is drawn, and a run without samples would throw here.
        float end = exercise.Start + runs.Max(run => run.Samples[^1].Distance);
        Vector2[][] walls = [.. new[] { -1f, 1f }.Select(side => Wall(exercise.Road, exercise.Start, end, side).ToArray())];
        var extent = Plot.Around(walls.SelectMany(wall => wall)).Grown(6f);
        // The larger ratio wins, so the whole extent fits and both axes share one scale. An extent
        // of 340 by 97 m in 680 by 970 units gives 0.5 and 0.1, hence 0.5 m per unit.
        float metresPerUnit = MathF.Max(extent.Width / place.Width, extent.Height / place.Height);
        var plot = Plot.Create(canvas, place, Rect.FromCenter(extent.Center, place.Size * metresPerUnit));
        foreach (var wall in walls) plot.Add(wall, Color.Parse("#7F91A8"), 1.5f);
        for (int i = 0; i < runs.Length; i++) plot.Add(runs[i].Samples.Select(sample => sample.Place), Ink(i), 1.2f);
        // Only the first car is drawn as a body, at every 15th sample, to show its heading along
        // the line.
        foreach (var sample in runs[0].Samples.Where((_, step) => step % StepsBetweenCars == 0))
        {
            Vector2 half = Turn.AboutUp(sample.Heading).Forward.XZ * 2.1f;
            Color ink = sample.AtWall ? Color.Parse("#FF5252") : Ink(0).WithAlpha(0.7f);
            // Dividing by the scale keeps the stroke 1.7 m wide on the map: at 0.5 m per unit it
            // is 3.4 units.
            plot.Add([sample.Place - half, sample.Place + half], ink, 1.7f / metresPerUnit);
        }
    }

    static IEnumerable<Vector2> Wall(RaceTrack road, float from, float to, float side)
    {
        for (float distance = from; distance <= to; distance += 2f)
        {
            road.GetPointAtDistance(distance, out var point, out _, out var right);
            // The half width is asked for per side, since the road need not be equally wide to the
            // left and right of its centre.
            yield return (point + right * side * (road.GetHalfWidthAtDistance(distance, side) + road.BoundaryWallOffset)).XZ;
        }
    }
}
