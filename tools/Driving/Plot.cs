/*
 * Draws polylines over a grid as one mesh. Create fixes the place and the range of values; Add and
 * Annotate collect lines in those values, and BuildMesh turns them into canvas units through
 * Place. Figures and titles are child Text nodes instead. Lines are painted in the order they were
 * added, so rules have to go in before the curves, as Chart does it.
 */
using Vantor.UI.Widgets;

namespace Vantor.Tools;

/// <summary>Lines over a range of values, drawn into a rectangle of a canvas.</summary>
public sealed class Plot : Graphic
{
    static readonly Color Paper = Color.Parse("#0A1A30"), Rule = Color.Parse("#24405C"), Caption = Color.Parse("#B8CCDB");

    readonly List<(Vector2[] Points, Color Color, float Width)> lines = [];
    Rect range;

    public static Plot Create(Node canvas, Rect place, Rect range)
    {
        var plot = new Node("Plot", canvas).Add(new Plot { range = range });
        Pin(plot.Rect, place);
        return plot;
    }

    /// <summary>Curves in a range that fits them all, with rules and a title.</summary>
    public static void Chart(Node canvas, Rect place, string title, Vector2[][] curves, Color[] inks)
    {
        Rect range = Around(curves.SelectMany(curve => curve));
        // One margin goes below the curves and two above, where the title stands: values from 0 to
        // 10 give a range from -1 to 12. The least margin of 0.1 gives a flat curve some height
        // too, since Place divides by it.
        float margin = MathF.Max(range.Height * 0.1f, 0.1f);
        Plot plot = Create(canvas, place, new(range.X, range.Y - margin, range.Width, range.Height + 3f * margin));
        plot.Annotate(title);
        for (int i = 0; i < curves.Length; i++) plot.Add(curves[i], inks[i % inks.Length]);
    }

    /// <summary>
    /// Needs at least one point, as Aggregate without a seed throws on an empty sequence, and goes
    /// through the points twice.
    /// </summary>
    public static Rect Around(IEnumerable<Vector2> points) =>
        Engine.Rect.FromMinMax(points.Aggregate(Vector2.Min), points.Aggregate(Vector2.Max));

    public static void Write(Node parent, Rect place, string words, Color color, float size, TextAlign align = TextAlign.Left)
    {
        var text = new Node("Text", parent).Add(new Text { Value = words, Color = color, FontSize = size, Align = align, Wrap = false });
        text.VerticalAlign = TextVerticalAlign.Middle;
        Pin(text.Rect, place);
    }

    public void Add(IEnumerable<Vector2> points, Color color, float width = 2.5f) => lines.Add(([.. points], color, width));

    /// <summary>Rules and figures at round values, and a title in the corner.</summary>
    public void Annotate(string title)
    {
        foreach (float y in RoundValues(range.YMin, range.YMax, 4))
        {
            Add([new(range.XMin, y), new(range.XMax, y)], Rule, y == 0f ? 2.5f : 1f);
            // Figures stand outside the plot, up to 68 units to its left and 20 below, so its
            // place on the canvas needs that much room.
            Write(Node, new(-68f, Place(new(0f, y)).Y - 12f, 60f, 24f), $"{y:0.##}", Caption, 16f, TextAlign.Right);
        }
        foreach (float x in RoundValues(range.XMin, range.XMax, 12))
        {
            Add([new(x, range.YMin), new(x, range.YMax)], Rule, 1f);
            Write(Node, new(Place(new(x, 0f)).X - 30f, -20f, 60f, 20f), $"{x:0.##}", Caption, 13f, TextAlign.Center);
        }
        Write(Node, new(Rect.Width - 608f, Rect.Height - 26f, 600f, 26f), title, Color.White, 18f, TextAlign.Right);
    }

    protected override void BuildMesh(UiMesh mesh)
    {
        UiVectorMesh.AddRect(mesh, Rect.Local, Paper);
        foreach (var (points, color, width) in lines)
            for (int i = 1; i < points.Length; i++)
                UiVectorMesh.AddLine(mesh, Place(points[i - 1]), Place(points[i]), width, color, round: false);
    }

    Vector2 Place(Vector2 value) => (value - range.Min) / range.Size * Rect.Size;

    static void Pin(UiRect rect, Rect place)
    {
        rect.Pivot = Vector2.Zero;
        rect.Set(Vector2.Zero, Vector2.Zero, place.Min, place.Size);
    }

    /// <summary>
    /// The step is 1, 2, 5 or 10 times a power of ten, so the count follows "about" only roughly:
    /// -1 to 12 in about 4 wants 3.25, takes 2 and yields seven values, 0 to 12. "to" must lie
    /// above "from".
    /// </summary>
    static IEnumerable<float> RoundValues(float from, float to, int about)
    {
        float rough = (to - from) / about, decade = MathF.Pow(10f, MathF.Floor(MathF.Log10(rough)));
        float step = decade * (rough / decade) switch { < 1.5f => 1f, < 3.5f => 2f, < 7.5f => 5f, _ => 10f };
        for (int i = Maths.CeilToInt(from / step); i * step <= to; i++) yield return i * step;
    }
}
