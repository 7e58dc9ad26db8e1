/*
 * Holds one race's outcome in static state and works out the verdict afresh from it at each read.
 * Begin wipes the previous race and opens the record; SetResults and the Mark methods write only
 * while it is open, and Clear closes it without erasing anything. Once the connection is marked
 * lost, the results freeze and the verdict rests on what had arrived by then.
 */
namespace Vantor.Multiplayer;

/// <summary>A player's result in a two-player race. The numbers travel.</summary>
public enum MultiplayerRaceResult : byte { Racing, Finished, DidNotFinish, Left }

public enum OnlineRaceVerdict : byte { Pending, Victory, Defeat, DeadHeat, NoContest }

/// <summary>What this device knows of the current or last two-player race. It outlives the race and its scene.</summary>
public static class OnlineRaceRecord
{
    public const double DeadHeatSeconds = 0.005;

    static OnlineRaceRecord() => GameLoop.Resetting += static () =>
    {
        // Listeners are dropped first, so the Changed that Begin raises reaches none of them.
        Changed = null;
        Begin("");
        // Begin has just set this to true, so it must be undone last.
        IsActive = false;
    };

    public static event Action? Changed;

    public static bool IsActive { get; private set; }
    public static string OpponentName { get; private set; } = "";
    public static MultiplayerRaceResult LocalResult { get; private set; }
    public static MultiplayerRaceResult OpponentResult { get; private set; }
    public static double LocalTime { get; private set; }
    public static double OpponentTime { get; private set; }

    /// <summary>This device lost the session during the race. From then on the results stay as they were.</summary>
    public static bool ConnectionLost { get; private set; }

    public static bool LocalCrossed { get; private set; }
    public static bool Released { get; private set; }

    public static bool IsFinal => Verdict != OnlineRaceVerdict.Pending;

    public static OnlineRaceVerdict Verdict
    {
        get
        {
            bool won = LocalResult == MultiplayerRaceResult.Finished, lost = OpponentResult == MultiplayerRaceResult.Finished;
            if (LocalResult != MultiplayerRaceResult.Racing && OpponentResult != MultiplayerRaceResult.Racing)
            {
                if (won && lost) return VerdictOnTime;
                return won ? OnlineRaceVerdict.Victory : lost ? OnlineRaceVerdict.Defeat : OnlineRaceVerdict.NoContest;
            }
            // From here at least one side still counts as racing. With the connection lost that
            // result can no longer arrive, so a lone finish decides: Finished against Racing is a
            // victory. With no finish, the verdict stays open until the local car has crossed.
            if (!ConnectionLost) return OnlineRaceVerdict.Pending;
            if (lost && !won) return OnlineRaceVerdict.Defeat;
            if (won) return OnlineRaceVerdict.Victory;
            return LocalCrossed ? OnlineRaceVerdict.NoContest : OnlineRaceVerdict.Pending;
        }
    }

    /// <summary>
    /// With both finished, 61.000 against 61.004 is a dead heat, while 61.000 against 61.010 is a
    /// victory.
    /// </summary>
    static OnlineRaceVerdict VerdictOnTime => Math.Abs(LocalTime - OpponentTime) < DeadHeatSeconds ? OnlineRaceVerdict.DeadHeat
        : LocalTime < OpponentTime ? OnlineRaceVerdict.Victory : OnlineRaceVerdict.Defeat;

    public static void Begin(string opponentName)
    {
        (IsActive, OpponentName) = (true, opponentName ?? "");
        LocalResult = MultiplayerRaceResult.Racing;
        LocalTime = 0;
        OpponentResult = MultiplayerRaceResult.Racing;
        OpponentTime = 0;
        ConnectionLost = LocalCrossed = Released = false;
        Changed.Raise();
    }

    /// <summary>Ends the recording. The values stay for a results screen that still shows them.</summary>
    public static void Clear()
    {
        if (!IsActive) return;
        IsActive = false;
        Changed.Raise();
    }

    public static void SetResults(
        MultiplayerRaceResult local, double localTime, MultiplayerRaceResult opponent, double opponentTime)
    {
        if (!IsActive || ConnectionLost) return;
        // Repeating the same values raises nothing, so callers may report as often as they like.
        if ((local, localTime, opponent, opponentTime) == (LocalResult, LocalTime, OpponentResult, OpponentTime)) return;
        LocalResult = local;
        LocalTime = localTime;
        OpponentResult = opponent;
        OpponentTime = opponentTime;
        Changed.Raise();
    }

    public static void MarkReleased()
    {
        if (!IsActive || Released) return;
        Released = true;
        Changed.Raise();
    }

    /// <summary>
    /// Unlike SetResults, this still works after the connection is lost, and can then turn a
    /// pending verdict into NoContest.
    /// </summary>
    public static void MarkLocalCrossed()
    {
        if (!IsActive || LocalCrossed) return;
        LocalCrossed = true;
        Changed.Raise();
    }

    public static void MarkConnectionLost()
    {
        if (!IsActive || ConnectionLost) return;
        ConnectionLost = true;
        Changed.Raise();
    }
}
