/*
 * Fills the analysis card for the whole run, for one corner or for a spot on the line. Each of the
 * three Show methods for these starts with BeginCard, which hides the optional blocks, then sets
 * three figures and ends with FillEvents for its span of samples. Incident rows are pooled, and
 * rowSamples tells by slot where a click on each leads. ShowOverviewCard copes without a run,
 * while the other two need one.
 */
using Vantor.Race;
using Vantor.UI.Widgets;
using static Vantor.UI.Race.RunAnalysisTexts;
using static Vantor.UI.Race.RunLineMeshBuilder;

namespace Vantor.UI.Race;

// The card: the figures of the whole run, of a corner or of a spot, and the incidents there.
public sealed partial class RunAnalysisScreenView
{
    const int MaxRows = 2;
    const string WideDot = "   ·   ";

    /// <summary>
    /// Paired by position with gradeCountLabels, so the labels must be authored in this order.
    /// </summary>
    static readonly CornerGrade[] CountedGrades = [CornerGrade.Perfect, CornerGrade.Good, CornerGrade.OK, CornerGrade.None];

    [Authored] Text cardTitle, cardBadge, paceLabel, adviceLabel, deltaLabel, cleanLabel;
    [Authored] Text[] statNames = [], statValues = [], gradeCountLabels = [];
    [Authored] Node scoreBars, gradeCounts, eventList;
    [Authored] Graphic paceFill;
    [Authored] RunEventRow rowTemplate;
    [Authored] Color mutedText = new(0.62f, 0.66f, 0.74f);

    readonly List<RunEventRow> rows = [];

    /// <summary>Where each row leads; -1 for the one that counts the rest.</summary>
    readonly List<int> rowSamples = [];

    static Color PaceColor(float pace) => ScoreColor(RunAnalysisData.PaceScore(pace));

    void ShowOverviewCard()
    {
        if (run == null)
        {
            BeginCard("NO RUN DATA", "", mutedText);
            for (int i = 0; i < statNames.Length; i++) SetStat(i, "", "-", Color.White);
            // The empty span still has to be filled in, as it hides rows left from a run shown
            // before.
            FillEvents(0, -1);
            return;
        }

        BeginCard("WHOLE RUN", CornerCount == 1 ? "1 CORNER" : $"{CornerCount} CORNERS", mutedText);
        run.SpeedRange(0, run.Samples.Count - 1, out _, out float topSpeed);
        SetStat(0, "TOP SPEED", Kmh(topSpeed), Color.White);
        SetStat(1, "PACE", Percent(run.Pace01), PaceColor(run.Pace01));
        // Lost time has no scale of its own here and borrows the colour of the pace.
        SetStat(2, "TIME LOST", Seconds(run.TimeLost), PaceColor(run.Pace01));
        ShowGradeCounts();
        // Negative when this run was faster: 58.20 against a best of 59.00 gives -0.80.
        if (run is { IsTimeTrial: true, HasPreviousBest: true }) ShowDelta(run.TotalTime - run.PreviousBestTime);
        FillEvents(0, run.Samples.Count - 1);
    }

    void ShowCornerCard(RunCornerRecord corner)
    {
        string side = corner.Direction switch { > 0 => Dot + "RIGHT", < 0 => Dot + "LEFT", _ => "" };
        BeginCard($"CORNER {corner.CornerIndex + 1}{side}", GradeName(corner.Grade), GradeColor(corner.Grade));
        SetSpeedStat(0, "ENTRY", run.Samples[corner.EntrySample]);
        SetSpeedStat(1, "APEX", run.Samples[corner.ApexSample]);
        SetSpeedStat(2, "EXIT", run.Samples[corner.ExitSample]);

        scoreBars.Active = true;
        BarFill.SetShare(paceFill, corner.Pace01, hideWhenEmpty: true);
        paceFill.Color = GradeColor(corner.Grade);
        paceLabel.Value = $"PACE {Percent(corner.Pace01)}{WideDot}LOST {Seconds(corner.TimeLost)}";
        // A delta over part of the run needs the profile of the best run, not just its total time,
        // hence a different test from the one in ShowOverviewCard.
        if (run is { IsTimeTrial: true, HasBestProfile: true })
            paceLabel.Value += $"{WideDot}{Signed(run.DeltaOverSpan(corner.EntryDistance, corner.ExitDistance))}s VS BEST";
        adviceLabel.Value = Advice(corner.Advice);
        adviceLabel.Color = corner.Advice == CornerAdvice.OnTheLimit ? GradeColor(CornerGrade.Perfect) : Color.White;
        FillEvents(corner.FirstSample, corner.LastSample);
    }

    void ShowSpotCard(int sample)
    {
        RunAnalysisSample spot = run.Samples[sample];
        BeginCard("ON THE STRAIGHT", PostRaceScreenView.FormatTime(spot.Time), mutedText);
        // Only an incident on this exact sample gives the card its title, as when its row was
        // clicked. The list below reaches SpotSamples to each side.
        if (IncidentsIn(sample, sample) is [var incident, ..])
            (cardTitle.Value, cardTitle.Color) = (Describe(incident), EventColor(incident.Kind));
        SetStat(0, "SPEED", Kmh(spot.Speed), Color.White);
        SetStat(1, "DRIFT", $"{Maths.RoundToInt(MathF.Abs(spot.DriftAngle))}°", Color.White);
        SetStat(2, "WHERE", NearestCornerText(run, sample), Color.White);
        FillEvents(sample - SpotSamples, sample + SpotSamples);
    }

    void BeginCard(string title, string badge, Color badgeColor)
    {
        cardTitle.Value = title;
        cardTitle.Color = Color.White;
        cardBadge.Value = badge;
        cardBadge.Color = badgeColor;
        // Each card turns on just the blocks that it uses, so without this the bar of a corner
        // would stay on the next card.
        scoreBars.Active = gradeCounts.Active = deltaLabel.Node.Active = false;
    }

    void SetStat(int index, string name, string value, Color color) =>
        (statNames[index].Value, statValues[index].Value, statValues[index].Color) = (name, value, color);

    void SetSpeedStat(int index, string name, RunAnalysisSample sample)
    {
        // Samples without an ideal speed keep the plain name, so no made-up target is shown.
        if (sample.HasIdeal) name += $"{Dot}IDEAL {WholeKmh(sample.IdealSpeed)}";
        SetStat(index, name, Kmh(sample.Speed), PaceColor(sample.Pace));
    }

    void ShowGradeCounts()
    {
        gradeCounts.Active = true;
        // Zip stops at the shorter of the two, so fewer labels than grades leave the last grades
        // out.
        foreach ((Text label, CornerGrade grade) in gradeCountLabels.Zip(CountedGrades))
        {
            int count = run.Corners.Count(corner => corner.Grade == grade);
            (label.Value, label.Color) = ($"{count} {GradeName(grade)}", count > 0 ? GradeColor(grade) : mutedText);
        }
    }

    void ShowDelta(float seconds)
    {
        deltaLabel.Node.Active = true;
        deltaLabel.Value = run.IsNewBest ? "NEW BEST  " + Signed(seconds) : Signed(seconds) + " VS BEST";
        // Only the sign counts here: any gain, or a tie, takes the colour at one end of the scale
        // and any loss the other.
        deltaLabel.Color = DeltaColor(seconds <= 0f ? 1f : -1f);
    }

    List<RunEvent> IncidentsIn(int first, int last) => run?.Events.FindAll(incident => incident.LiesIn(first, last)) ?? [];

    void FillEvents(int first, int last)
    {
        List<RunEvent> incidents = IncidentsIn(first, last);
        // When there are too many, the last row is given up for the count: 2 incidents show both,
        // while 5 show one and "+4 MORE".
        int shown = incidents.Count > MaxRows ? MaxRows - 1 : incidents.Count;
        rowSamples.Clear();
        foreach (RunEvent incident in incidents.Take(shown))
            AddRow(incident.SampleIndex).Set(Describe(incident), Where(incident), EventColor(incident.Kind));
        if (shown < incidents.Count) AddRow(sample: -1).Set($"+{incidents.Count - shown} MORE", "", Color.Clear);
        // Rows past the used slots are hidden and kept for a later card.
        for (int i = 0; i < rows.Count; i++) rows[i].Node.Active = i < rowSamples.Count;

        cleanLabel.Node.Active = incidents.Count == 0;
        // Reads the focus, so SetFocus must have run before the card is filled.
        cleanLabel.Value = Focused ? "NO HITS OR SPINS HERE" : "NO HITS OR SPINS";
    }

    /// <summary>
    /// Takes the next slot and clones a row only when the pool has none for it. The click handler
    /// is bound once per row and looks up rowSamples when clicked, so a reused row leads to its
    /// present sample. The -1 of the counting row is turned away by FocusSample.
    /// </summary>
    RunEventRow AddRow(int sample)
    {
        int slot = rowSamples.Count;
        rowSamples.Add(sample);
        if (slot < rows.Count) return rows[slot];
        rows.Add(rowTemplate.Node.Clone(eventList).Get<RunEventRow>()!);
        BindButton(rows[slot].Button, () => FocusSample(rowSamples[slot]));
        return rows[slot];
    }
}
