using static Vantor.Economy.DailyMissionObjective;

namespace Vantor.Economy;

/// <summary>The figures on a mission's card.</summary>
public static class DailyMissionFormat
{
    public static float Fraction01(float progress, DailyMissionDefinition definition) =>
        definition is { Target: > 0 } ? Maths.Clamp01(progress / definition.Target) : 0;

    /// <summary>What one run added. Any gain at all shows as more than nothing.</summary>
    public static string Gain(float gained, DailyMissionDefinition? definition) => gained <= 0 ? "" : definition?.Objective switch
    {
        null => "",
        DistanceDriven or DriftDistance => $"+{Math.Max(0.1f, gained / 1000):0.#} KM",
        ActiveDrivingTime => $"+{Math.Max(1, Maths.RoundToInt(gained / 60))} MIN",
        _ => $"+{Math.Max(1, Maths.RoundToInt(gained))}",
    };

    /// <summary>Only a finished mission shows its whole target.</summary>
    public static string Progress(float progress, DailyMissionDefinition definition)
    {
        if (definition == null) return "";
        float target = definition.Target;
        float done = Math.Min(progress, target);
        return definition.Objective switch
        {
            DistanceDriven or DriftDistance => $"{(done < target ? Math.Min(done, target - 100) : target) / 1000:0.#} / {target / 1000:0.#} KM",
            ActiveDrivingTime => $"{Maths.FloorToInt(done / 60)} / {Maths.RoundToInt(target / 60)} MIN",
            _ => $"{Maths.FloorToInt(done)} / {Maths.RoundToInt(target)}",
        };
    }

    public static string TimeLeft(TimeSpan remaining)
    {
        if (remaining < TimeSpan.Zero) remaining = TimeSpan.Zero;
        long hours = (long)remaining.TotalHours;
        return hours < 1 ? $"{remaining.Minutes}M {remaining.Seconds}S" : $"{hours}H {remaining.Minutes}M";
    }
}
