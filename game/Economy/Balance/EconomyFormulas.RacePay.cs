/*
 * Works out the Silver for a race from its length in minutes and from how it was driven.
 * RacePayParts scales each line by the time against a reference cycle and rounds it. RacePay and
 * the typical win and loss are totals of those same lines, so estimates follow the rules of real
 * pay.
 */
namespace Vantor.Economy;

public static partial class EconomyFormulas
{
    /// <summary>
    /// Keeps the pay above a floor when the time given is zero or negative.
    /// </summary>
    const float ShortestCycleMinutes = 0.1f;

    /// <summary>A race's Silver, line by line, as the results show it.</summary>
    public record struct RacePayBreakdown(int Finish, int Clean, int Win, int Objective, bool FastDelivery, float Share)
    {
        /// <summary>
        /// Added as long, so large lines stop at the largest int instead of wrapping.
        /// </summary>
        public readonly int Total => Amounts.Clamp((long)Finish + Clean + Win + Objective);

        /// <summary>
        /// Rounds each line by itself, so the total matches the lines shown. Lines of 250 and 50 at
        /// a factor of 0.5 become 120 and 20, so 140, not 150. Share is left as it was.
        /// </summary>
        public readonly RacePayBreakdown Scaled(float factor) => this with
        {
            Finish = RoundPay(Finish * factor),
            Clean = RoundPay(Clean * factor),
            Win = RoundPay(Win * factor),
            Objective = RoundPay(Objective * factor),
        };
    }

    /// <summary>How long a race takes a player, with everything around the driving.</summary>
    public static float CycleMinutes(float courseMetres, int laps) =>
        Spec.race.CycleOverheadMinutes + Math.Max(laps, 1) * courseMetres / (Spec.race.ReferenceAverageSpeedKmh / 3.6f) / 60;

    /// <summary>
    /// Pays in tens, halves to the even ten: 125 gives 120 and 135 gives 140. Negative amounts give
    /// 0.
    /// </summary>
    public static int RoundPay(float silver) => Amounts.Nearest(silver, 10);

    public static RacePayBreakdown RacePayParts(float cycleMinutes, bool won, float clean01, float objective01, bool fastDelivery)
    {
        var race = Spec.race;
        var objective = fastDelivery ? race.FastDelivery : race.Objective;
        float scale = Math.Max(cycleMinutes, ShortestCycleMinutes) / race.ReferenceCycleMinutes * RemoteTuning.RacePayScale;
        return new(
            Finish: RoundPay(scale * race.Finish),
            Clean: RoundPay(scale * Maths.Lerp(race.Clean.Min, race.Clean.Max, clean01)),
            Win: won ? RoundPay(scale * race.Win) : 0,
            Objective: RoundPay(scale * Maths.Lerp(objective.Min, objective.Max, objective01)),
            FastDelivery: fastDelivery,
            Share: 1);
    }

    public static int RacePay(float cycleMinutes, bool won, float clean01, float objective01, bool fastDelivery) =>
        RacePayParts(cycleMinutes, won, clean01, objective01, fastDelivery).Total;

    public static int TypicalWin(float cycleMinutes) => RacePay(cycleMinutes, won: true, 0.5f, 0, fastDelivery: false);

    public static int TypicalLoss(float cycleMinutes) => RacePay(cycleMinutes, won: false, 0.5f, 0, fastDelivery: false);

    /// <summary>
    /// Gives only the extra, not the base. The rate is held between 0 and 1, so the bonus at most
    /// matches the base before rounding; 250 at 0.5 gives 120. NaN is tested separately because
    /// clamping would not reliably remove it.
    /// </summary>
    public static int SilverBoosterBonus(int baseSilver) =>
        baseSilver < 1 || float.IsNaN(BoosterTuning.bonusRate) ? 0 : RoundPay(Maths.Clamp01(BoosterTuning.bonusRate) * baseSilver);
}
