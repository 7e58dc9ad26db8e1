/*
 * Turns the facts of an ended run into a win or loss, pay, stars and mission progress. Settle is
 * the way in: it decides the win, works out the earnings, commits both with the career changes in
 * one transaction, and only then fills StoryRaceContext with the outcome. Settle does not check
 * Judges itself, so that question belongs to the caller. DecideWin, IsOverTime, HasTargetToBeat,
 * Objective01 and AttemptCause depend on nothing but their arguments.
 */
namespace Vantor.Story;

/// <summary>What the road has to say about a run that has ended.</summary>
public sealed record RaceFacts
{
    public float Seconds { get; init; }
    public int DriftScore { get; init; }

    /// <summary>First over the line or, in a chase, the goal reached.</summary>
    public bool BeatRivals { get; init; }

    public float Progress01 { get; init; } = 1;
    public float MetresLeft { get; init; }
    public float Clean01 { get; init; } = RaceCycle.TypicalClean;
    public bool DamageFailed { get; init; }

    /// <summary>-1 when damage was not counted.</summary>
    public float Condition01 { get; init; } = -1;

    /// <summary>The driving lesson ended before all that it asks for was done.</summary>
    public bool LessonUnfinished { get; init; }

    public bool Skipped { get; init; }
    public bool PlaytestWin { get; init; }
    public string EndCause { get; init; } = "";
}

/// <summary>Judges a configured race, pays it and moves the career on, all in one transaction.</summary>
public static class StoryRaceSettlement
{
    /// <summary>
    /// At a target of 100 s, 90 s gives an objective of 0.5, and 80 s or less gives the full 1.
    /// </summary>
    const float BestShareUnderTarget = 0.2f;

    /// <summary>Ranked runs, free chases and the workshop's jobs have their own judges.</summary>
    public static bool Judges(RaceConfig config) => config is { IsRanked: false, IsWorkshopJob: false }
        && (!config.IsChase || config.IsCareerChase || config.IsPlayerCustomRace);

    public static void Settle(RaceConfig config, RaceFacts facts)
    {
        // Comes before Earnings, which reads BoosterActiveAtFinish from the same context.
        StoryRaceContext.CaptureFinish();
        bool won = IsWon(config, facts);
        // Worked out before the transaction, because it asks whether a side work attempt is still
        // open, and ResolveAttempt below acts on that attempt.
        var earnings = Earnings(config, facts, won);
        bool star = false;
        (int Cash, int Xp) mission = default;
        SaveCoordinator.Transact(SaveReason.MissionReward, () =>
        {
            earnings.Grant(config.IsCareerRun ? CurrencyFlow.CareerRace : CurrencyFlow.Race, config.Mode.ToString());
            // Runs for losses too. What follows the check on won is for wins only.
            star = MapCareerEvents.ResolveAttempt(config, won, facts.Skipped, AttemptCause(config, won, facts));
            CarInventory.ReconcileActiveCar();
            if (!won) return;
            // The |= keeps a star that ResolveAttempt has reported, and still calls RecordWin when
            // there is one.
            star |= RecordWin(config, facts.Seconds);
            mission = AdvanceMission(config);
        });

        earnings.Show();
        Show(config, facts, won, star);
        StoryRaceContext.LastMissionCash = mission.Cash;
        // Added rather than assigned, so that the mission's reward joins what the race itself has
        // paid.
        StoryRaceContext.LastCashAwarded += mission.Cash;
        StoryRaceContext.LastXpAwarded += mission.Xp;
        if (earnings.BoosterSilver > 0)
            EconomyTelemetry.BoosterBonus(earnings.Silver, earnings.BoosterSilver, BoosterService.RemainingSilverSeconds);
    }

    /// <summary>
    /// The first matching rule decides, so a chase ignores scores and clocks. Reaching the target
    /// score exactly is a win: 5000 of 5000 wins, 4999 does not. Without rivals or a target,
    /// getting to the end is enough.
    /// </summary>
    public static bool DecideWin(RaceConfig config, RaceFacts facts)
    {
        if (config.IsChase) return facts.BeatRivals;
        if (config.IsDriftScored) return facts.DriftScore >= config.TargetScore;
        if (config.IsTimedTarget) return !IsOverTime(config, facts.Seconds);
        return !config.HasOpponents || facts.BeatRivals;
    }

    /// <summary>
    /// Exactly on the target is still in time: with 90 s, 90 passes and 90.1 does not. A target of
    /// 0 sets no limit.
    /// </summary>
    public static bool IsOverTime(RaceConfig config, float seconds) =>
        config is { IsTimedTarget: true, TargetTime: > 0 } && seconds > config.TargetTime;

    /// <summary>
    /// Matches the two cases that Objective01 can score. Deliveries are left out, though IsOverTime
    /// does hold them to a target.
    /// </summary>
    public static bool HasTargetToBeat(RaceConfig config) =>
        config is { IsDriftScored: true, TargetScore: > 0 } or { Mode: StoryRaceMode.TimeTrial, TargetTime: > 0 };

    /// <summary>By how much the target was beaten: half as many points again, or a fifth less time, is the most that counts.</summary>
    public static float Objective01(RaceConfig config, int score, float seconds) => config switch
    {
        { IsDriftScored: true, TargetScore: > 0 } => Maths.Clamp01((score / (float)config.TargetScore - 1) * 2),
        { Mode: StoryRaceMode.TimeTrial, TargetTime: > 0 } when seconds > 0 =>
            Maths.Clamp01((1 - seconds / config.TargetTime) / BestShareUnderTarget),
        _ => 0,
    };

    /// <summary>
    /// The order is the precedence: a skipped run reads "skipped" even if it won, and damage
    /// outranks a missed time. EndCause is used only when no rival explains the loss.
    /// </summary>
    public static string AttemptCause(RaceConfig config, bool won, RaceFacts facts)
    {
        if (facts.Skipped) return "skipped";
        if (won) return "finish";
        if (facts.DamageFailed) return "damage";
        if (IsOverTime(config, facts.Seconds)) return config.UsesGhost ? "ghost" : "time";
        return config.HasOpponents ? "rival" : facts.EndCause;
    }

    // Skipping wins a race, except on the map, whose stars have to be driven for.
    static bool IsWon(RaceConfig config, RaceFacts facts)
    {
        if (facts.PlaytestWin) return true;
        bool mapRace = config.IsMapEvent || PrologueProgress.IsMapRace(config);
        // Comes before the skip rule, so an unfinished lesson is lost even when skipped. A map
        // race also needs a time that CareerStars accepts.
        if (facts.LessonUnfinished || (mapRace && !CareerStars.IsRunTime(facts.Seconds))) return false;
        // A skip off the map wins without a look at damage, score or time.
        return facts.Skipped ? !mapRace : !facts.DamageFailed && DecideWin(config, facts);
    }

    static RaceEarnings Earnings(RaceConfig config, RaceFacts facts, bool won)
    {
        // Side work pays nothing when skipped or when its attempt is no longer open. Elsewhere
        // only a skipped custom race of the player goes unpaid, so other skipped races still reach
        // the payout.
        bool unpaid = config.IsSideWork ? facts.Skipped || !SideWork.AttemptOpen(config) : facts.Skipped && config.IsPlayerCustomRace;
        if (unpaid) return new(config, won, default, 0);

        var pay = RaceCycle.PayoutParts(config, won, facts.Clean01, Objective01(config, facts.DriftScore, facts.Seconds), facts.Progress01);
        // Stands in where RaceCycle.EarnsXp is false: the configured reward for a win, nothing for
        // a loss.
        int fixedXp = won ? config.XpReward : 0;
        return new(config, won, pay, RaceCycle.EarnsXp(config) ? RaceCycle.Xp(config, won, facts.Progress01) : fixedXp)
        {
            BoosterSilver = BoosterService.BonusForFinishedRace(pay.Total, config, StoryRaceContext.BoosterActiveAtFinish),
        };
    }

    /// <summary>True for a new star.</summary>
    static bool RecordWin(RaceConfig config, float seconds)
    {
        // Any star for side work can only come from ResolveAttempt, called earlier in Settle.
        if (config.IsSideWork) return false;
        if (config.IsMapEvent)
        {
            CareerChallenges.CountWin();
            return MapCareerEvents.RecordWin(config);
        }
        // Tested before HasCareerChallenge, so a career run that also names a challenge is
        // completed as a run.
        if (config.IsCareerRun) return CareerChallenges.CompleteRun(config);
        if (config.HasCareerChallenge) return CareerChallenges.Complete(config.CareerChallengeId);
        return PrologueProgress.IsFirstRunRace(config) && CareerStars.RecordFirstRun(seconds);
    }

    /// <summary>Returns the rewards of a mission that this win has completed.</summary>
    static (int Cash, int Xp) AdvanceMission(RaceConfig config)
    {
        if (config.IsMissionRace) StoryMissionFlow.NotifyRaceStageWon(config);
        // RecordVurovVictory is called for this mission alone, and when it returns false there is
        // no reward to add.
        if (config.MissionId != PrologueProgress.VurovMissionId || !PrologueProgress.RecordVurovVictory()) return default;
        var mission = ContentRegistry.GetStoryMissionById(config.MissionId)!;
        return (mission.CashReward, mission.XpReward);
    }

    static void Show(RaceConfig config, RaceFacts facts, bool won, bool star)
    {
        StoryRaceContext.LastOutcome = won ? RaceOutcome.Win : RaceOutcome.Loss;
        StoryRaceContext.LastDamageFailed = facts.DamageFailed;
        StoryRaceContext.LastCondition01 = facts.Condition01;
        StoryRaceContext.LastScore = facts.DriftScore;
        StoryRaceContext.LastTime = facts.Seconds;
        StoryRaceContext.LastMetresLeft = facts.MetresLeft;
        StoryRaceContext.LastStarAwarded = star;
        // Only a map event that was really driven leaves an outcome pending; a skipped one stops
        // here.
        if (!config.IsMapEvent || facts.Skipped) return;
        StoryRaceContext.PendingOutcomeEvent = config.MapEventId;
        StoryRaceContext.PendingOutcomeTrigger = StoryRaceContext.Trigger(won);
    }
}
