/*
 * Turns a race's minutes into rewards. PayoutParts and JobPayParts build the silver through
 * RacePayParts, XpFor scales XP against the reference cycle, and WorkshopPoints follows from the
 * pay already worked out. Lost races and undelivered jobs are cut by ShareOf to the share driven,
 * which it also records for WorkshopPoints. The Typical and Best methods run the same calculation
 * with assumed values, so estimates follow the payment rules.
 */
using static Vantor.Economy.EconomyFormulas;

namespace Vantor.Story;

/// <summary>What a race pays: Silver, XP and workshop points, all in proportion to the time that it takes.</summary>
public static partial class RaceCycle
{
    /// <summary>How clean a run is taken to be when nobody has measured it.</summary>
    public const float TypicalClean = 0.5f;

    public static float ReferenceMinutes => Spec.race.ReferenceCycleMinutes;

    /// <summary>
    /// Exclusions come first and override the map event and custom race flags below.
    /// </summary>
    public static bool EarnsXp(RaceConfig? config)
    {
        if (config == null || config.IsDrivingTutorial || config.IsRanked || config.IsDailyRace || config.IsMissionRace) return false;
        if (config.IsPartsRunPrototype || config.IsCareerRun || config.HasCareerChallenge) return false;
        return config.IsMapEvent ? !MapCareerEvents.OpeningGuided : config.IsPlayerCustomRace;
    }

    public static int Xp(RaceConfig? config, bool won, float progress01) => EarnsXp(config) ? XpFor(Minutes(config), won, progress01) : 0;

    /// <summary>A loss pays for the share of the race that was driven.</summary>
    public static RacePayBreakdown PayoutParts(RaceConfig? config, bool won, float clean01, float objective01, float progress01)
    {
        if (config is not { PaysRace: true }) return default;
        float minutes = Minutes(config);
        bool fastDelivery = config.Mode == StoryRaceMode.Delivery;
        var parts = RacePayParts(minutes, won, clean01, objective01, fastDelivery);
        // The override replaces what a win would pay: with 600 set and 400 worked out for a win,
        // the factor is 1.5, and it applies to a loss as well. Math.Max prevents a division by
        // zero.
        if (config.CashOverride > 0)
            parts = parts.Scaled(config.CashOverride / (float)Math.Max(RacePay(minutes, true, clean01, objective01, fastDelivery), 1));
        return won ? parts : ShareOf(parts, progress01);
    }

    public static int Payout(RaceConfig? config, bool won, float clean01, float objective01, float progress01) =>
        PayoutParts(config, won, clean01, objective01, progress01).Total;

    /// <summary>
    /// A loss is paid as if driven to the end, at typical cleanness and without an objective.
    /// </summary>
    public static RacePayBreakdown MatchPayParts(RaceConfig config, bool won) =>
        PayoutParts(config, won, won ? 1 : TypicalClean, won ? 1 : 0, 1);

    public static int TypicalWin(RaceConfig? config) => Payout(config, won: true, TypicalClean, 0, 1);

    /// <summary>The most that a win can bring. Only some races have a target to beat by more than was asked.</summary>
    public static int BestWin(RaceConfig config) =>
        Payout(config, won: true, 1, config.IsDriftBattle || StoryRaceSettlement.HasTargetToBeat(config) ? 1 : 0, 1);

    public static int TypicalLoss(RaceConfig config) => Payout(config, won: false, TypicalClean, 0, 1);

    public static RacePayBreakdown JobPayParts(RaceConfig config, bool delivered, float clean01, float kept01, float share01)
    {
        if (!PaysJob(config)) return default;
        var parts = RacePayParts(Minutes(config), delivered, clean01, delivered ? kept01 : 0, false);
        return delivered ? parts : ShareOf(parts, share01);
    }

    public static int JobXp(RaceConfig config, bool delivered, float share01) =>
        PaysJob(config) ? XpFor(Minutes(config), delivered, share01) : 0;

    public static int WorkshopPoints(RaceConfig config, RacePayBreakdown pay)
    {
        if (config == null || pay.Total <= 0) return 0;
        // Pay that carries no share counts as whole. At a share of 0.4, 10 points become 4.
        float share = pay.Share > 0 ? Math.Min(pay.Share, 1) : 1;
        return Maths.RoundToInt(share * WorkshopPointsForMinutes(Minutes(config)));
    }

    /// <summary>To be called inside the transaction that pays the race.</summary>
    public static int GrantWorkshopPoints(RaceConfig config, RacePayBreakdown pay, string detail)
    {
        int points = WorkshopPoints(config, pay);
        // Qualified, because the method above hides the class of the same name.
        Economy.WorkshopPoints.Add(points, CurrencyFlow.WorkshopPointsEarned, detail);
        StoryRaceContext.SetWorkshopRacePoints(points);
        return points;
    }

    internal static int XpFor(float minutes, bool won, float progress01)
    {
        float share = won ? 1 : Maths.Clamp01(progress01);
        int forReferenceRace = Spec.race.XpFinish + (won ? Spec.race.XpWin : 0);
        // Say XpFinish is 40, XpWin is 60 and the race lasts twice the reference: a win gives 2 x
        // 100 = 200, and a loss at half way 0.5 x 2 x 40 = 40.
        return Math.Max(Maths.RoundToInt(share * (minutes / ReferenceMinutes * forReferenceRace)), 0);
    }

    static bool PaysJob(RaceConfig config) => config is { IsCareerJob: true, IsPartsRunPrototype: false } && !MapCareerEvents.OpeningGuided;

    static RacePayBreakdown ShareOf(RacePayBreakdown parts, float share01) =>
        parts.Scaled(Maths.Clamp01(share01)) with { Share = Maths.Clamp01(share01) };
}
