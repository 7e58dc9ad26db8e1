using Vantor.Bakery.Levels;

namespace Vantor.Tools;

/// <summary>A drawing of a level straight from its text. It shows a faulty road too, which is when it is needed most.</summary>
public abstract class LevelChartSubject : IPictureSubject
{
    protected const float Margin = 70f;

    static readonly Color[] StageColors = [Color.Parse("#59D9FF"), Color.Parse("#FFB45E"), Color.Parse("#8FE388"), Color.Parse("#F28AC4")];

    public abstract string Name { get; }
    public string Example => "Vuzezad";
    public abstract Int2 Size { get; }

    protected LevelSource Source { get; private set; }
    protected LevelLayout Layout { get; private set; }
    protected LevelGeometry Road => Layout.Geometry;

    public Texture Draw(string what, Arguments arguments)
    {
        var draft = LevelDraft.Of(LevelsCommand.KeyOf(what));
        foreach (LevelFault fault in draft.Faults) Log.Fault(LevelDraft.FileOf(draft.Source.Key), fault.Line, fault.Text);
        (Source, Layout) = (draft.Source, draft.Layout ?? new LevelLayout(draft.Source.Data));

        var chart = Chart.Create();
        Draw(chart, new Vector2(Screen.Size.X, Screen.Size.Y));
        chart.Label(new Vector2(Screen.Size.X / 2f, Screen.Size.Y - Margin / 2.5f),
            $"{Source.Data.displayName}, {Layout.Length:0} m", 26f, Chart.Ink);
        return chart.Capture();
    }

    protected abstract void Draw(Chart chart, Vector2 size);

    /// <summary>Each stage has a colour of its own.</summary>
    protected Color ColorAt(int sample)
    {
        float metres = Source.Course.NodeMetres[Road.SegmentOf(sample)];
        int stage = Source.Stages.FindIndex(stage => stage.Start.Metres <= metres && metres < stage.End.Metres);
        return stage < 0 ? Chart.Ink : StageColors[stage % StageColors.Length];
    }

    /// <summary>The sample halfway through a leg.</summary>
    protected int MiddleOf(RoadCourse.Leg leg) => Layout.SampleAt((leg.Start + leg.Length / 2f) / Source.Course.Length * Layout.Length);

    /// <summary>The multiples of a step between two values.</summary>
    protected static IEnumerable<float> Ticks(float from, float to, float step) =>
        Enumerable.Range(Maths.CeilToInt(from / step), Maths.FloorToInt(to / step) - Maths.CeilToInt(from / step) + 1)
            .Select(k => k * step);
}
