/*
 * Fills the chips under the course from the day's event and the track's default conditions, then
 * scales their row down if it has grown too wide. Present calls PresentConditions for each status
 * it draws, and FitConditionRow runs last because it measures the labels and chips set before it.
 */
using Vantor.Online;
using Vantor.UI.Online;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.Widgets;

// The chips below the course: which part of it, which way round, at what hour and in what weather.
public sealed partial class DailyRacePanel
{
    [Authored] Text stageChipLabel, directionChipLabel, timeOfDayChipLabel, weatherChipLabel, lapsChipLabel;
    [Authored] UiRect conditionRow;
    [Authored] Node directionChip, timeOfDayChip, weatherChip, lapsChip, collisionsChip;
    [Authored] Image timeOfDayChipIcon, weatherChipIcon;
    [Authored] Sprite daySprite, sunsetSprite, nightSprite, clearSprite, clearNightSprite, rainSprite;

    /// <summary>
    /// Width of the row before the first fitting. FitConditionRow overwrites conditionRow.Width, so
    /// reading it afresh each time would measure against an already stretched row.
    /// </summary>
    float? conditionRowWidth;

    void PresentConditions(DailyEventStatus today, TrackDefinition? track)
    {
        stageChipLabel.Value = DailyRaceScreenView.StageName(track, today.track_stage_id);
        directionChip.Active = today.reverse_direction;
        directionChipLabel.Value = Get(LocKey.UiDailyDirectionReverse, "REVERSE");

        TrackConditions conditions = TrackConditions.Default(track);
        (timeOfDayChipIcon.Sprite, timeOfDayChipLabel.Value) = conditions.TimeOfDay switch
        {
            TrackTimeOfDay.Day => (daySprite, Get("ui.map.day", "DAY")),
            TrackTimeOfDay.Sunset => (sunsetSprite, Get("ui.map.sunset", "SUNSET")),
            _ => (nightSprite, Get("ui.map.night", "NIGHT")),
        };
        (weatherChipIcon.Sprite, weatherChipLabel.Value) = conditions.IsRaining
            ? (rainSprite, Get("ui.map.rain", "RAIN"))
            : (conditions.TimeOfDay == TrackTimeOfDay.Night ? clearNightSprite : clearSprite, Get(LocKey.UiDailyConditionsClear, "CLEAR"));

        // Missing conditions count as no laps and no collisions. Time of day and weather appear
        // only on a plain race: 1 lap without collisions shows both, while 3 laps hide them and
        // show "3 LAPS".
        int laps = today.conditions?.laps ?? 0;
        bool collisions = today.conditions?.collisions ?? false, plain = laps < 2 && !collisions;
        lapsChip.Active = laps > 1;
        lapsChipLabel.Value = Format(LocKey.UiDailyraceLaps, "{laps} LAPS", new { laps });
        collisionsChip.Active = collisions;
        (timeOfDayChip.Active, weatherChip.Active) = (plain, plain);
        FitConditionRow();
    }

    /// <summary>Chips that are too wide together shrink to the width of the row.</summary>
    void FitConditionRow()
    {
        conditionRowWidth ??= conditionRow.Width;
        float wanted = Layouts.Measure(conditionRow.Node, 0).Preferred;
        // With a row of 600 and chips wanting 800, the scale is 0.75 and the width becomes 800,
        // which covers 600 again once scaled. The floor of 1 prevents a division by zero.
        float scale = Math.Min(1f, conditionRowWidth.Value / MathF.Max(wanted, 1f));
        (conditionRow.Node.LocalScale, conditionRow.Width) = (new Vector3(scale, scale, 1f), conditionRowWidth.Value / scale);
        Layouts.RebuildNow(conditionRow.Node);
    }
}
