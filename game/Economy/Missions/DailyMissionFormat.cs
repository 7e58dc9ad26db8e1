/*
 * Turns a mission's raw progress, counted in metres, seconds or pieces, into a bar fraction and
 * short texts. Gain and Progress both round through Counted before they choose a unit, so the gain
 * follows the figures the player reads and not the raw sums. Nothing is stored here; each result
 * depends on the arguments alone.
 */
using static Vantor.Economy.DailyMissionObjective;

namespace Vantor.Economy;

/// <summary>The figures on a mission's card.</summary>
public static class DailyMissionFormat
{
    /// <summary>
    /// A missing definition or a target of zero or less gives 0, so there is no division by zero.
    /// </summary>
    public static float Fraction01(float progress, DailyMissionDefinition definition) =>
        definition is { Target: > 0 } ? Maths.Clamp01(progress / definition.Target) : 0;

    /// <summary>What one run added to the count on the card. Any gain at all shows as more than nothing.</summary>
    public static string Gain(float from, float to, DailyMissionDefinition? definition)
    {
        if (definition == null || to <= from) return "";
        // The rounded counts are subtracted, not the raw ones: 140 to 160 metres of 2000 counts as
        // 100 to 200 and reads +0.1 KM. If both round alike the difference is 0, and Math.Max
        // lifts it to one unit.
        float gained = Counted(to, definition) - Counted(from, definition);
        return definition.Objective switch
        {
            DistanceDriven or DriftDistance => $"+{Math.Max(100, gained) / 1000:0.#} KM",
            ActiveDrivingTime => $"+{Math.Max(60, gained) / 60:0} MIN",
            _ => $"+{Math.Max(1, gained):0}",
        };
    }

    public static string Progress(float progress, DailyMissionDefinition definition)
    {
        if (definition == null) return "";
        // Counted caps an unfinished distance 100 metres below the target, so 1980 of 2000 metres
        // reads 1.9 / 2 KM.
        float done = Counted(progress, definition), target = definition.Target;
        return definition.Objective switch
        {
            DistanceDriven or DriftDistance => $"{done / 1000:0.#} / {target / 1000:0.#} KM",
            ActiveDrivingTime => $"{done / 60:0} / {target / 60:0} MIN",
            _ => $"{done:0} / {target:0}",
        };
    }

    public static string TimeLeft(TimeSpan remaining)
    {
        if (remaining < TimeSpan.Zero) remaining = TimeSpan.Zero;
        // Hours are not wrapped into days: 25 hours and 3 minutes read 25H 3M.
        long hours = (long)remaining.TotalHours;
        return hours < 1 ? $"{remaining.Minutes}M {remaining.Seconds}S" : $"{hours}H {remaining.Minutes}M";
    }

    /// <summary>Whole tenths of a kilometre, minutes or pieces. Only a finished mission shows its whole target.</summary>
    static float Counted(float progress, DailyMissionDefinition definition) => definition.Objective switch
    {
        _ when progress >= definition.Target => definition.Target,
        DistanceDriven or DriftDistance => Math.Min(100 * MathF.Round(progress / 100), definition.Target - 100),
        ActiveDrivingTime => 60 * MathF.Floor(progress / 60),
        _ => MathF.Floor(progress),
    };
}
