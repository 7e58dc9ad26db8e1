/*
 * Reports race results, wheel spins and adverts, and holds the little state that these need
 * between calls: the last race with its run of repeats, and the adverts already reported as
 * offered. The reports go out through Emit, while that state changes at once. ResetStatics clears
 * it whenever the game loop resets.
 */
using Vantor.Story;
using Pity = Vantor.Economy.WheelSpinPool.Pity;

namespace Vantor.Economy;

public static partial class EconomyTelemetry
{
    static string? lastRaceKey;
    static int repeatCount;
    static int offerShown;    // one bit for each placement

    static EconomyTelemetry() => GameLoop.Resetting += ResetStatics;

    public static void ResetStatics() => (lastRaceKey, repeatCount, offerShown) = (null, 0, 0);

    public static void RaceResult(RaceConfig config, bool won, EconomyFormulas.RacePayBreakdown pay, int boosterSilver)
    {
        if (config == null) return;
        string? occasion = config.HasCareerChallenge ? config.CareerChallengeId : config.MissionId;
        // Two races are the same only if mode, track, direction and occasion all match. A career
        // challenge takes precedence over the mission as the occasion.
        string key = $"{config.Mode}|{config.Track?.Id}|{config.ReverseDirection}|{occasion}";
        // Counts an unbroken run: races A, A, B, A give 1, 2, 1, 1. Only the count of 2 is
        // reported as a rematch.
        repeatCount = key == lastRaceKey ? repeatCount + 1 : 1;
        lastRaceKey = key;

        // Also the divisor of silver_per_minute, which is 0 when the minutes are not above zero;
        // 900 Silver in 1.5 minutes gives 600.
        double minutes = RaceCycle.Minutes(config);
        Emit("race_result", F("race_mode", config.Mode), Text("track_id", config.Track?.Id, "none"), F("is_career", config.IsCareerRun),
            F("won", won), F("cycle_minutes", Math.Round(minutes, 2)), F("pay_total", pay.Total), F("base_silver", pay.Total),
            F("booster_silver", boosterSilver), F("pay_finish", pay.Finish), F("pay_clean", pay.Clean), F("pay_win", pay.Win),
            F("pay_objective", pay.Objective), F("fast_delivery", pay.FastDelivery), F("course_share", Math.Round((double)pay.Share, 2)),
            F("silver_per_minute", minutes > 0 ? (long)Math.Round(pay.Total / minutes) : 0),
            F("rematch", repeatCount > 1), F("repeat_count", repeatCount));
    }

    /// <summary>
    /// WheelSpinTurn calls this after spending, so spins_left no longer includes the spin being
    /// opened.
    /// </summary>
    public static void SpinOpened(WheelSpinType type, Pity pity) =>
        Emit("spin_opened", F("spin_type", type), F("spins_left", WheelSpinWallet.Count(type)),
            F("since_rare", pity.SinceRare), F("since_car", pity.SinceCar), F("welcome", pity.Welcome));

    public static void SpinReward(WheelSpinType type, WheelSpinPrize prize, Pity pityBefore, int index)
    {
        if (prize == null) return;
        bool super = WheelSpinWallet.IsSuper(type);
        // The pity must be the one from before this prize was recorded, since a due prize shows as
        // a remaining count of 1. On a triple spin WheelSpinTurn records each win before it
        // reports the next. Super spins are not recorded there, so they report -1 for both
        // counters and no pity hit.
        bool wasDue = (prize.CountsAsRare && pityBefore.RareIn == 1) || (prize.Kind == WheelSpinPrizeKind.Car && pityBefore.CarIn == 1);
        Emit("spin_reward", F("spin_type", type), F("draw_index", index), F("prize_kind", prize.Kind),
            F("prize_row", WheelSpinPool.SliceOf(prize)), Text("prize_id", prize.DefinitionId, "none"), F("amount", prize.Amount),
            F("rarity", prize.Rarity), F("value_silver", (long)Math.Round(WheelSpinPool.ValueOf(prize))),
            F("since_rare", super ? -1 : pityBefore.SinceRare), F("since_car", super ? -1 : pityBefore.SinceCar),
            F("pity_hit", wasDue && !super));
    }

    /// <summary>Reported once, however often the offer is shown, until it has paid out.</summary>
    public static void AdOffered(AdPlacement placement)
    {
        if ((offerShown & Bit(placement)) != 0) return;
        offerShown |= Bit(placement);
        Emit("ad_offer", AdFields(placement));
    }

    public static void AdStarted(AdPlacement placement) => Emit("ad_started", AdFields(placement));

    public static void AdCompleted(AdPlacement placement) => Emit("ad_completed", AdFields(placement));

    public static void AdFailed(AdPlacement placement, string reason) =>
        Emit("ad_failed", AdFields(placement), Text("reason", reason, Unknown));

    public static void AdRewarded(AdPlacement placement)
    {
        // Clearing the bit lets the next offer at this placement be reported again.
        offerShown &= ~Bit(placement);
        Emit("ad_reward", AdFields(placement), F("views_today", AdRewards.UsedToday));
    }

    static Field AdFields(AdPlacement placement) => F("placement", placement);

    /// <summary>
    /// Placement 3 gives 1 &lt;&lt; 3 = 8. An int has 32 bits and the shift wraps round, so
    /// placement values must stay within 0 to 31 to keep their bits apart.
    /// </summary>
    static int Bit(AdPlacement placement) => 1 << (int)placement;
}
