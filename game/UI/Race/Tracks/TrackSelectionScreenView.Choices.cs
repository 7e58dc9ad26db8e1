/*
 * Lets the player choose stage, direction, hour and weather, and lights the chips to match.
 * BindChoices joins the chips to their handlers; a tap then writes its choice to the shared static
 * setup and calls Picked, which has the view redrawn. Redraw calls FillStageChoices and
 * FillConditionChoices, which read the setup back to light the chips. While picking for records
 * the full loop lives in RecordKey, otherwise in CustomRaceSetup.
 */
using Vantor.Audio;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Online;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

// The chips below the chosen pass: stage, direction, hour and weather.
public sealed partial class TrackSelectionScreenView
{
    [Authored] Node stageChipRoot;
    [Authored] Template stageChipTemplate;
    [Authored] ChoiceChip fullLoopChip, forwardChip, reverseChip, dayChip, sunsetChip, nightChip, dryChip, rainChip;
    [Authored] Node[] customOnlyRows = [];

    readonly List<ChoiceChip> stageChips = [];

    static bool FullLoop => PickingForRecords ? RecordKey.RacingFullLoop : CustomRaceSetup.FullLoop;

    void BindChoices()
    {
        fullLoopChip.Bind(_ => PickFullLoop());
        forwardChip.Bind(_ => PickDirection(reversed: false));
        reverseChip.Bind(_ => PickDirection(reversed: true));
        dayChip.Bind(_ => PickTime(TrackTimeOfDay.Day));
        sunsetChip.Bind(_ => PickTime(TrackTimeOfDay.Sunset));
        nightChip.Bind(_ => PickTime(TrackTimeOfDay.Night));
        dryChip.Bind(_ => PickWeather(TrackWeather.Clear));
        rainChip.Bind(_ => PickWeather(TrackWeather.Rain));
    }

    /// <summary>
    /// Repairs the choice before showing it. A selected stage that isn't open on this pass gives
    /// way to the first open one, and a full loop that the records don't offer is switched off.
    /// Both must come before the chips are lit, since those read the same values.
    /// </summary>
    void FillStageChoices(TrackDefinition track)
    {
        TrackStageDefinition[] open = [.. track.Stages.Where(stage => TrackUnlocks.IsStageUnlocked(track, stage.Id))];
        if (open.Length > 0 && !SelectedStageOpen(track)) SelectionState.SelectedStage = open[0];
        bool loopOffered = PickingForCustom || RecordsSelection.LoopOpen(track);
        if (!loopOffered) RecordKey.SetFullLoop(false);

        stageChips.Fit(open.Length, stageChipTemplate, stageChipRoot, chip => chip.Bind(OnStageChip));
        for (int i = 0; i < open.Length; i++)
        {
            (stageChips[i].Value, stageChips[i].Node.SiblingIndex) = (open[i], i);
            stageChips[i].SetLabel(open[i].Code.ToUpperInvariant());
            stageChips[i].SetOn(!FullLoop && open[i] == SelectionState.SelectedStage);
        }
        fullLoopChip.Node.Active = loopOffered;
        // A pass without stages has nothing but the loop to race, so the chip is lit whatever the
        // flag says.
        Show(fullLoopChip, "ui.custom.full_loop", "FULL LOOP", FullLoop || !track.HasStages);
        Show(forwardChip, "ui.custom.forward", "FORWARD", !CustomRaceSetup.Reversed);
        Show(reverseChip, "ui.custom.reverse", "REVERSE", CustomRaceSetup.Reversed);
    }

    void FillConditionChoices()
    {
        (TrackTimeOfDay time, TrackWeather weather) = CustomRaceSetup.Conditions;
        Show(dayChip, "ui.map.day", "DAY", time == TrackTimeOfDay.Day);
        Show(sunsetChip, "ui.map.sunset", "SUNSET", time == TrackTimeOfDay.Sunset);
        Show(nightChip, "ui.map.night", "NIGHT", time == TrackTimeOfDay.Night);
        Show(dryChip, "ui.custom.no_rain", "NO RAIN", weather != TrackWeather.Rain);
        Show(rainChip, "ui.map.rain", "RAIN", weather == TrackWeather.Rain);
    }

    static void Show(ChoiceChip chip, string key, string english, bool on)
    {
        chip.SetLabel(LocalizationService.Get(key, english));
        chip.SetOn(on);
    }

    /// <summary>
    /// For a custom race the stage brings its default direction, which the direction chips can then
    /// turn round. For records the direction is left as it is.
    /// </summary>
    void OnStageChip(ChoiceChip chip)
    {
        var stage = (TrackStageDefinition)chip.Value;
        SelectionState.SelectedStage = stage;
        if (PickingForRecords) RecordKey.SetFullLoop(false);
        else (CustomRaceSetup.FullLoop, CustomRaceSetup.Reversed) = (false, stage.ReversedByDefault);
        Picked(UICue.RouteSelected);
    }

    /// <summary>
    /// Records also move the stage to the pass's default, while a custom race keeps the selected
    /// stage and merely leaves its chip unlit.
    /// </summary>
    void PickFullLoop()
    {
        if (PickingForRecords)
        {
            RecordKey.SetFullLoop(true);
            SelectionState.SelectedStage = Track.DefaultStage;
        }
        else CustomRaceSetup.FullLoop = true;
        Picked(UICue.RouteSelected);
    }

    void PickDirection(bool reversed)
    {
        CustomRaceSetup.Reversed = reversed;
        Picked(UICue.Press);
    }

    void PickTime(TrackTimeOfDay time)
    {
        CustomRaceSetup.TimeOfDay = time;
        Picked(UICue.Press);
    }

    void PickWeather(TrackWeather weather)
    {
        CustomRaceSetup.Weather = weather;
        Picked(UICue.Press);
    }

    /// <summary>
    /// Callers write their choice first, because the redraw reads it back. Without a respawn the
    /// model keeps its turn, and just its tint and overlay change.
    /// </summary>
    void Picked(UICue cue)
    {
        UIAudio.Play(cue);
        Redraw(respawn: false);
    }
}
