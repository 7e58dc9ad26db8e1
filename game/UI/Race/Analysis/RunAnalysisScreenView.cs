/*
 * Runs the analysis screen for the last recorded run. OnShow builds the map, its camera flight and
 * the chips, then picks the rating lens and the overview. Every change of focus goes through
 * SetFocus, after which the caller sends the flight off and fills the card. Tick advances the
 * flight and then places the chips. The run, the map and the flight may each be null, and the
 * screen then shows what it can.
 */
using Vantor.Places;
using Vantor.Race;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;
using static Vantor.UI.Race.RunLineMeshBuilder;

namespace Vantor.UI.Race;

/// <summary>Explains the last run: its line on a model of the road, a grade for each corner, and a card on whatever is in focus.</summary>
public sealed partial class RunAnalysisScreenView : ScreenController
{
    /// <summary>Samples to each side of a spot that count as part of it.</summary>
    const int SpotSamples = 18;

    const float IdleTabAlpha = 0.6f;

    [Authored] ArcadeText trackName;
    [Authored] Text subtitle, legendLow, legendHigh, overviewLabel;
    [Authored] Plate legendLowBar, legendHighBar;
    [Authored] UiRect mapArea;
    [Authored] TurntableDragSurface dragSurface;
    [Authored] Button ratingTab, speedTab, bestTab, previousButton, nextButton, overviewButton;
    [Authored] Color tabSelected = new(0.357f, 0.847f, 1f), tabIdle = new(1f, 1f, 1f, 0.35f);

    RunAnalysisData run;
    Camera areaCamera;
    RunMap map;
    /// <summary>
    /// At most one of these is 0 or more; both at -1 mean the overview. focusRecord is a position
    /// in run.Corners, not a CornerIndex.
    /// </summary>
    int focusRecord = -1, spotSample = -1;

    public RunMapFlight? Flight { get; private set; }

    public override bool HasInternalBack => Focused;

    bool Focused => focusRecord >= 0 || spotSample >= 0;

    int CornerCount => run?.Corners.Count ?? 0;

    /// <summary>
    /// The first press leaves the focus for the overview; only from there does false pass the
    /// request on.
    /// </summary>
    public override bool OnBackRequested()
    {
        if (!Focused) return false;
        FocusOverview();
        return true;
    }

    public override void Tick()
    {
        if (Flight == null) return;
        // The flight goes first, so that the chips are projected with this frame's view. A flight
        // exists only with a map, which PlaceChips needs.
        Flight.Tick(Time.UnscaledFrame);
        PlaceChips(Time.UnscaledFrame);
    }

    protected override void OnBind()
    {
        chipTemplate.Node.Active = rowTemplate.Node.Active = false;
        BindButton(ratingTab, () => SetLens(RunLens.Rating));
        BindButton(speedTab, () => SetLens(RunLens.Speed));
        BindButton(bestTab, () => SetLens(RunLens.VsBest));
        BindButton(previousButton, () => StepCorner(-1));
        BindButton(nextButton, () => StepCorner(1));
        BindButton(overviewButton, OnOverviewButton);
        // These handlers are added once but look up Flight at each event, since every showing gets
        // a new one and hiding clears it.
        dragSurface.DragBegan += () => Flight?.BeginDrag();
        dragSurface.Dragged += pixels => Flight?.Drag(pixels);
        dragSurface.DragEnded += () => Flight?.EndDrag();
    }

    protected override void OnShow()
    {
        run = RunAnalysisRecorder.LastRun!;
        trackName.Text = run?.TrackDisplayName?.ToUpperInvariant() ?? "";
        subtitle.Value = run == null ? "" : PostRaceScreenView.FormatTime(run.TotalTime);
        if (run is { Reversed: true })
            subtitle.Value += RunAnalysisTexts.Dot + LocalizationService.Get("ui.daily.direction.reverse", "REVERSE");
        bestTab.Node.Active = run is { IsTimeTrial: true, HasBestProfile: true };

        // The order matters: ChipCount is 0 until the map exists, and FocusOverview needs the
        // chips to set their focus and order.
        BuildModel();
        BuildChips();
        SetLens(RunLens.Rating);
        FocusOverview();
        Flight?.Arrive();
    }

    protected override void OnHide()
    {
        // Clearing Flight as well makes Tick stop, so the chips are not placed on a destroyed map.
        map?.Destroy();
        (map, Flight) = (null!, null);
    }

    void BuildModel()
    {
        TrackSelectionArea? area = MenuAreaManager.Instance?.Get<TrackSelectionArea>();
        areaCamera = (area?.AreaCamera)!;
        map = RunMap.Create(run, area?.PreviewPivot)!;
        // Without a map there is no flight and there are no chips, but the card and the legend
        // still work.
        Flight = map == null ? null : new RunMapFlight(map, areaCamera!, mapArea);
    }

    void SetLens(RunLens lens)
    {
        map?.Paint(lens);
        foreach ((int index, Button tab) in ((Button[])[ratingTab, speedTab, bestTab]).Index())
        {
            // The tabs are matched by position, so their order in the array must follow the values
            // of RunLens.
            bool chosen = index == (int)lens;
            tab.Node.Find("mark")!.Get<Graphic>()!.Color = chosen ? tabSelected : tabIdle;
            tab.Node.GetOrAdd<OpacityGroup>().Alpha = chosen ? 1f : IdleTabAlpha;
        }

        (float slowest, float fastest) = (0f, 0f);
        // Without a run both speeds stay 0 and the speed legend reads "0 KM/H" at both ends.
        run?.SpeedRange(0, run.Samples.Count - 1, out slowest, out fastest);
        // DeltaColor is fed from -1 to 1, so a share of 0 becomes -1, 0.5 becomes 0 and 1 stays 1.
        if (lens == RunLens.VsBest) ShowLegend("LOSING", "GAINING", share => DeltaColor(2f * share - 1f));
        else if (lens == RunLens.Speed) ShowLegend(RunAnalysisTexts.Kmh(slowest), RunAnalysisTexts.Kmh(fastest), SpeedColor);
        else ShowLegend("OFF THE PACE", "ON THE PACE", ScoreColor);
    }

    /// <summary>
    /// Takes the colours from the lens's own scale. Each bar covers half of it, and they meet at
    /// 0.5, so the middle colour is shown too.
    /// </summary>
    void ShowLegend(string low, string high, Func<float, Color> scale)
    {
        legendLow.Value = low;
        legendLow.Color = scale(0f);
        legendHigh.Value = high;
        legendHigh.Color = scale(1f);
        legendLowBar.Top = scale(0f);
        legendLowBar.Bottom = scale(0.5f);
        legendHighBar.Top = scale(0.5f);
        legendHighBar.Bottom = scale(1f);
    }

    void FocusOverview()
    {
        SetFocus(record: -1, sample: -1);
        Flight?.FlyToOverview();
        ShowOverviewCard();
    }

    void FocusCorner(int record)
    {
        // As uint a negative record becomes huge, so one test turns away both ends.
        if ((uint)record >= CornerCount) return;
        SetFocus(record, sample: -1);
        RunCornerRecord corner = run.Corners[record];
        Flight?.FlyTo(corner.FirstSample, corner.LastSample);
        ShowCornerCard(corner);
    }

    void FocusSample(int sample)
    {
        if (run == null || (uint)sample >= run.Samples.Count) return;
        // A sample inside a corner, both ends included, shows that corner's card; only the
        // stretches between are treated as spots.
        if (run.Corners.FindIndex(corner => corner.FirstSample <= sample && sample <= corner.LastSample) is >= 0 and var record)
        {
            FocusCorner(record);
            return;
        }
        SetFocus(record: -1, sample);
        Flight?.FlyTo(sample - SpotSamples, sample + SpotSamples);
        ShowSpotCard(sample);
    }

    void StepCorner(int step)
    {
        // With no corner in focus, next gives 0, the first corner, and previous gives -1, which
        // wraps to the last. With 8 corners, next from record 7 gives 8, which wraps to 0.
        if (CornerCount > 0) FocusCorner(Maths.Wrap(focusRecord >= 0 ? focusRecord + step : Math.Min(step, 0), CornerCount));
    }

    void OnOverviewButton()
    {
        if (Focused) FocusOverview();
        else if (CornerCount > 0) FocusCorner(run.Corners.Index().MaxBy(each => each.Item.TimeLost).Index);
    }

    void SetFocus(int record, int sample)
    {
        (focusRecord, spotSample) = (record, sample);
        // The calls from here on read the focus through the fields, so those are set first.
        RefreshChipFocus();
        overviewLabel.Value = Focused ? "WHOLE RUN" : "WORST CORNER";
        overviewButton.Interactable = Focused || CornerCount > 0;
        previousButton.Interactable = nextButton.Interactable = CornerCount > 0;
        // HasInternalBack depends on Focused and may have just changed.
        MenuNavigator.RefreshBackState();
    }
}
