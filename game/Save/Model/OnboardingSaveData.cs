using Vantor.App;

namespace Vantor.Save;

/// <summary>How far a new player has come through their first session and the early career.</summary>
public sealed class OnboardingSaveData
{
    public OnboardingState state;
    public bool requiresExplicitDriverName;
    public List<string> completedTutorialIds = [];
    public int earlyCareerDesignVersion;
    public List<string> earlyCareerReceiptIds = [];
    public List<string> earlyCareerGrantIds = [];
    public List<EventAttemptRecord> eventAttempts = [];
    public float driverSupport;

    internal void Normalize()
    {
        completedTutorialIds ??= [];
        earlyCareerReceiptIds ??= [];
        earlyCareerGrantIds ??= [];
        eventAttempts ??= [];
    }
}

/// <summary>The player's tries at one career event.</summary>
public sealed class EventAttemptRecord
{
    public string eventId;
    public int attempts;
    public int wins;
    public int losses;
    public int consecutiveLosses;
    public bool lossPaid;    // since the last win
    public int aborts;
    public string lastOutcome;    // "started", "win", "skipped", or "loss:" and the cause
    public string lastAttemptId;
}
