/*
 * Drives one race to its finish and only then draws six charts from the samples that each Conduct
 * gathered, with a curve for each car. Unless --rivals says otherwise, the player meets a single
 * rival.
 */
using Vantor.Race;

namespace Vantor.Tools;

/// <summary>A race in charts over its metres. The player is white.</summary>
public sealed class RivalsSubject : IPictureSubject
{
    /// <summary>
    /// Only the first of every five samples is drawn, so twelve samples give three points: 0, 5 and
    /// 10.
    /// </summary>
    const int StepsAPoint = 5;

    static readonly Color[] Inks = [Color.White, .. new[] { "#59D9FF", "#FFA02E", "#73FF99", "#FF7DC8" }.Select(Color.Parse)];

    static readonly (string Title, Func<Conduct.Sample, float> Value)[] Charts =
    [
        ("lead over the player, m", sample => sample.Lead),
        ("speed, km/h", sample => sample.Kmh),
        ("line, m right of the centre", sample => sample.Lateral),
        ("slip of the body, degrees", sample => sample.Slip),
        ("assist of the pace script", sample => sample.Assist),
        ("pace, with mistakes", sample => sample.Pace),
    ];

    public string Name => "rivals";
    public string Example => "vuzezad-s1 [--skill novice|regular|expert] [--equal] [options of a drive]";
    public Int2 Size => new(1800, 1200);

    public Texture Draw(string what, Arguments arguments)
    {
        DriveSetup setup = DriveSetup.From(what, arguments) with { Rivals = arguments.Get("rivals", 1) };
        PlayerSkill skill = arguments.Get("skill", PlayerSkill.Regular);
        Conduct[] cars = TrialRace.Start(TestDrive.Open(setup), setup, skill, RivalsCommand.Match(setup, arguments)).Finish().Cars;
        // The race's own displays would be in the picture too. The copy lets Running change while
        // they are switched off.
        foreach (Canvas hud in Canvases.Running.ToArray()) hud.Enabled = false;

        var canvas = Canvas.Create("Rivals");
        canvas.ReferenceSize = new(Size.X, Size.Y);
        new Node("Ground", canvas.Node).Add(new Image { Color = Color.Parse("#050C1C") }).Rect.Fill();
        foreach (var (row, chart) in Charts.Index())
        {
            Vector2[][] curves = [.. cars.Select(car =>
                car.Samples.Chunk(StepsAPoint).Select(steps => new Vector2(steps[0].Progress, chart.Value(steps[0]))).ToArray())];
            // Rows are 197 apart and 172 high, which leaves 25 between them. The sixth lies at
            // 1010 - 5 * 197 = 25, so a seventh would not fit.
            Plot.Chart(canvas.Node, new(80f, 1010f - 197f * row, 1700f, 172f), chart.Title, curves, Inks);
        }
        return Pictures.Capture();
    }
}
