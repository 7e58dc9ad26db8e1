/*
 * Keeps the details of one pending capture of a ranked opponent's run. ArmForRoute stores them,
 * Consume ends the capture and announces it through Captured, and Cancel or a game reset ends it
 * silently. The state is static, so arming again replaces what was there.
 */
namespace Vantor.Data;

/// <summary>While armed, the next finished run is recorded as a ranked opponent's ghost.</summary>
public static class RankedBotCapture
{
    static RankedBotCapture() => GameLoop.Resetting += Disarm;

    /// <summary>Gives the key, the name and the rating.</summary>
    public static event Action<string, string, int> Captured;

    public static bool IsArmed { get; private set; }
    public static string BotKey { get; private set; }
    public static string BotName { get; private set; }
    public static int AssignedRank { get; private set; }
    public static string ExpectedRoute { get; private set; }

    public static void ArmForRoute(string botKey, string displayName, int assignedRank, string routeId)
    {
        BotKey = botKey?.Trim().ToLowerInvariant() ?? "";
        BotName = displayName?.Trim() ?? "";
        AssignedRank = RankedLadder.ClampElo(assignedRank);
        ExpectedRoute = routeId?.Trim() ?? "";
        // Tested after trimming, so a key of one letter with spaces around it does not arm. The
        // fields above are overwritten even then.
        IsArmed = BotKey.Length >= 2 && BotName.Length > 0;
        Log.Info(IsArmed
            ? $"[Ranked] Armed bot capture for {BotName} ({BotKey}) at {AssignedRank} ELO."
            : "[Ranked] Bot capture was not armed: key and display name are required.");
    }

    public static void Cancel()
    {
        Disarm();
        Log.Info("[Ranked] Bot capture cancelled.");
    }

    public static void Consume()
    {
        // Disarming first lets a handler arm the next capture. Key, name and rating outlast
        // Disarm, so they can still be announced.
        Disarm();
        Captured?.Invoke(BotKey, BotName, AssignedRank);
    }

    static void Disarm() => (IsArmed, ExpectedRoute) = (false, "");
}
