namespace Vantor.Localization.Shaping;

/// <summary>Where whoever investigates the pools hangs what is to be logged and reset.</summary>
public static class PoolStats
{
    static readonly List<Action> registeredLogActions = [], registeredResetActions = [];

    public static void Register(Action logStats) => registeredLogActions.Add(logStats);
    public static void RegisterReset(Action resetStats) => registeredResetActions.Add(resetStats);
    public static void LogAll() => registeredLogActions.ForEach(log => log());
    public static void ResetAll() => registeredResetActions.ForEach(reset => reset());
}
