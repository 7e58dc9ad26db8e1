using Vantor.UI.Online;

namespace Vantor.Story;

public enum RaceOutcome { None, Win, Loss }

/// <summary>Carries a configured race from the menu that set it up to the road, and its result on to the screens after it.</summary>
public static class StoryRaceContext
{
    public const string WinTrigger = "win";
    public const string LossTrigger = "loss";

    static readonly TrackConditions ClearDay = new(TrackTimeOfDay.Day, TrackWeather.Clear);

    static StoryRaceContext() => GameLoop.Resetting += () =>
    {
        (DebugConditions, RecordsConditions) = (null, ClearDay);
        Begin(null);
    };

    public static RaceConfig? Active { get; set; }
    public static bool IsActive => Active != null;
    public static TrackConditions RecordsConditions { get; set; } = ClearDay;

    /// <summary>Set by the makers' tools, it wins over everything.</summary>
    public static TrackConditions? DebugConditions { get; set; }

    public static RaceOutcome LastOutcome { get; set; }
    public static bool LastDamageFailed { get; set; }

    /// <summary>What is left of the car; -1 when damage was not counted.</summary>
    public static float LastCondition01 { get; set; } = -1;

    public static int LastScore { get; set; }
    public static float LastTime { get; set; }

    /// <summary>To the line when the run ended. The car still rolls on after that.</summary>
    public static float LastMetresLeft { get; set; }

    public static int LastCashAwarded { get; set; }
    public static int LastBoosterCashAwarded { get; set; }
    public static long FinishUnixSeconds { get; set; }
    public static bool HasFinishTimestamp { get; set; }
    public static bool BoosterActiveAtFinish { get; set; }
    public static bool BoosterExpiredAtFinish { get; set; }
    public static EconomyFormulas.RacePayBreakdown LastPay { get; set; }

    /// <summary>The bonus included.</summary>
    public static int LastXpAwarded { get; set; }

    /// <summary>What a star has brought since the run began.</summary>
    public static int LastXpBonusAwarded { get; set; }

    /// <summary>The bonus included.</summary>
    public static int LastWorkshopPointsAwarded { get; set; }

    public static int LastWorkshopBonusAwarded { get; set; }
    public static bool LastStarAwarded { get; set; }

    /// <summary>What the event gives once in a career, until it has been shown.</summary>
    public static WheelSpinPrize? LastPrize { get; set; }

    public static bool LastAdBonusClaimed { get; set; }
    public static int LastHotCash { get; set; }
    public static int LastMissionCash { get; set; }

    /// <summary>The map event whose scene for a win or a loss is still to be played after the results.</summary>
    public static string? PendingOutcomeEvent { get; set; }

    public static string? PendingOutcomeTrigger { get; set; }

    public static void Begin(RaceConfig? config)
    {
        Active = config;
        ResetResult();
    }

    /// <summary>Sets the present race up for another try.</summary>
    public static void BeginAgain()
    {
        RaceConfig? config = Active is { IsMapEvent: true } ? MapCareerEvents.Rebuild(Active) : Active;
        if (config == null) return;
        if (config.IsMissionRace) PlayerSupport.Grant(config);
        Begin(config);
        if (config.IsMapEvent) MapCareerEvents.ArmGhost(config);
    }

    /// <summary>The result stays, for the screens that still show it.</summary>
    public static void Clear() => Active = null;

    public static void ResetResult()
    {
        (LastOutcome, LastDamageFailed, LastCondition01) = (RaceOutcome.None, false, -1);
        (LastScore, LastTime, LastMetresLeft) = (0, 0, 0);
        FinishUnixSeconds = 0;
        HasFinishTimestamp = BoosterActiveAtFinish = BoosterExpiredAtFinish = false;
        LastPay = default;
        LastCashAwarded = LastBoosterCashAwarded = LastHotCash = LastMissionCash = 0;
        LastXpAwarded = LastXpBonusAwarded = LastWorkshopPointsAwarded = LastWorkshopBonusAwarded = 0;
        LastStarAwarded = LastAdBonusClaimed = false;
        LastPrize = null;
        PendingOutcomeEvent = PendingOutcomeTrigger = null;
    }

    public static TrackConditions ConditionsFor(TrackDefinition? track)
    {
        if (DebugConditions is { } forced) return forced;
        if (IsActive) return Active!.ConditionsFor(track);
        if (VersusContext.IsActive) return VersusContext.Conditions;
        return RecordsRaceContext.Active ? RecordsConditions : TrackConditions.Default(track);
    }

    /// <summary>Stamps the finish once, so that a booster which runs out during the results still counts for this race.</summary>
    public static void CaptureFinish()
    {
        if (!IsActive || HasFinishTimestamp) return;
        FinishUnixSeconds = BoosterClock.NowUnixSeconds;
        HasFinishTimestamp = true;
        long expiry = StorySave.Data.boosters?.silverExpiresAtUnixSeconds ?? 0;
        BoosterActiveAtFinish = FinishUnixSeconds < expiry;
        BoosterExpiredAtFinish = expiry > 0 && !BoosterActiveAtFinish;
    }

    public static void SetWorkshopRacePoints(int points) => LastWorkshopPointsAwarded = Math.Max(points, 0) + LastWorkshopBonusAwarded;

    public static void AddWorkshopBonus(int points)
    {
        if (points <= 0) return;
        LastWorkshopBonusAwarded += points;
        LastWorkshopPointsAwarded += points;
    }

    internal static string Trigger(bool won) => won ? WinTrigger : LossTrigger;
}
