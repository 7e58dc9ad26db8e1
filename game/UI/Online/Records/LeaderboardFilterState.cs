namespace Vantor.UI.Online;

/// <summary>Whether the boards rank all cars together or the chosen one alone. It holds until the game is quit.</summary>
public static class LeaderboardFilterState
{
    static LeaderboardFilterState() => GameLoop.Resetting += () => FilterByCar = false;

    public static bool FilterByCar { get; set; }
    public static string FilterLabel => FilterByCar ? "MY CAR" : "ALL CARS";

    public static void ToggleCarFilter() => FilterByCar = !FilterByCar;

    /// <summary>Null is the board of all cars.</summary>
    public static string? CarIdOrNull(CarDefinition car) => FilterByCar ? car?.Id : null;
}
