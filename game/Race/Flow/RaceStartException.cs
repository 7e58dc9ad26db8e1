namespace Vantor.Race;

/// <summary>A run cannot start, for a reason that the player may read.</summary>
public sealed class RaceStartException(string message) : Exception(message)
{
    public static RaceStartException NoRoad() => new(LocalizationService.Get("ui.race.failed.road", "This road could not be loaded."));

    public static RaceStartException NoCar() => new(LocalizationService.Get("ui.race.failed.car", "This car could not be loaded."));

    public static string Describe(Exception fault) =>
        fault is RaceStartException ? fault.Message : LocalizationService.Get("ui.race.failed", "The race could not start.");
}
