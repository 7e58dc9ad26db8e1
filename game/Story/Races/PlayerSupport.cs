namespace Vantor.Story;

/// <summary>How much the rivals ease off for a player who keeps losing. A little of it is carried from event to event.</summary>
public static class PlayerSupport
{
    public const float PerLoss = 0.2f;
    public const int CountedLossesPerEvent = 3;
    public const float FirstTryClear = 0.25f;
    public const float CarriedMin = -0.5f, CarriedMax = 1.5f;
    public const float PerEventLoss = 0.5f;
    public const int EventLossCap = 5;
    public const float LevelMin = -0.5f, LevelMax = 3;

    const int HighestAssistTier = 3;
    const int LossesUntilAllHelp = 4;
    const float KeptPerFurtherLoss = 0.9f, PointsPerFurtherLoss = 0.2f;

    public static float Carried
    {
        get => Math.Clamp(SaveCoordinator.Data.onboarding.driverSupport, CarriedMin, CarriedMax);
        private set => SaveCoordinator.Data.onboarding.driverSupport = Math.Clamp(value, CarriedMin, CarriedMax);
    }

    public static float LevelFor(int lossesInARow) => Math.Clamp(Carried + EventLevelFor(lossesInARow), LevelMin, LevelMax);

    public static float EventLevelFor(int lossesInARow) => Math.Clamp(lossesInARow, 0, EventLossCap) * PerEventLoss;

    /// <summary>Clocks, ghosts and damage limits loosen from the second loss on.</summary>
    public static int AssistTierFor(int lossesInARow) => Math.Clamp(lossesInARow - 1, 0, HighestAssistTier);

    /// <summary>
    /// What is left of whatever has to be beaten. Where the other help ends, it yields with every further loss, so that nobody is ever stuck.
    /// </summary>
    public static float ResistanceOf(RaceConfig? config) => MathF.Pow(KeptPerFurtherLoss, FurtherLosses(config));

    /// <summary>
    /// The share of a drift rival's points that counts. In the end none do, since whoever slides along the walls has none himself.
    /// </summary>
    public static float DriftPointsLeft(RaceConfig? config) => MathF.Max(1f - PointsPerFurtherLoss * FurtherLosses(config), 0f);

    /// <summary>Gives a race the help that the losses so far have earned.</summary>
    public static void Grant(RaceConfig config)
    {
        int inARow = MapCareerEvents.LossesInARow(config);
        (config.AssistTier, config.SupportLevel) = (AssistTierFor(inARow), LevelFor(inARow));
        config.AttemptIndex = MapCareerEvents.FindRecord(MapCareerEvents.EventIdFor(config))?.losses ?? 0;
    }

    /// <summary>Takes the event's totals with this attempt in them. The caller commits.</summary>
    public static void NoteResult(bool won, int totalLosses, int totalWins)
    {
        if (!won && totalLosses <= CountedLossesPerEvent) Carried += PerLoss;
        if (won && totalLosses == 0 && totalWins == 1) Carried -= FirstTryClear;
    }

    static int FurtherLosses(RaceConfig? config) => Math.Max(MapCareerEvents.LossesInARow(config) - LossesUntilAllHelp, 0);
}
