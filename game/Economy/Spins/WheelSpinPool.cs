/*
 * Draws weighted prizes from two pools that are built on first use and dropped when the language
 * changes or the game loop resets. For the regular wheel, Pity carries the saved waits, Guarantee
 * turns them into a filter, and Pick draws among the prizes that pass. Drawing changes no saved
 * state: RecordWin must be called with the regular prize so that the counters move on. Super spins
 * have no pity. The chance methods use the same filter as Draw, so they match the guarantee in
 * force.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>Draws the prizes of the two wheels. The regular one guarantees a rare prize and a car after so many spins without.</summary>
public static class WheelSpinPool
{
    static List<WheelSpinPrize>? prizes, superPrizes;
    static Random? luck;

    /// <summary>How long the player has waited for a rare prize and for a car, and whether the first spin is still to come.</summary>
    public readonly record struct Pity(int SinceRare, int SinceCar, bool Welcome)
    {
        /// <summary>
        /// Negative counts in the save are read as zero.
        /// </summary>
        public static Pity Current => new(
            Math.Max(0, StorySave.Data.wheelSpinsSinceRare),
            Math.Max(0, StorySave.Data.wheelSpinsSinceCar),
            Welcome: !WheelSpinWallet.FirstSpinTaken);

        /// <summary>
        /// Counts the spin about to be made: with a pity of 10 and 7 spins without, this is 3, and
        /// after 9 it is 1, which triggers the guarantee. It never falls below 1, even if the limit
        /// is lowered later.
        /// </summary>
        public int RareIn => Math.Max(1, RarePity - SinceRare);
        public int CarIn => Math.Max(1, CarPity - SinceCar);

        /// <summary>
        /// The two waits are separate: a car resets the rare wait only if it is also marked as
        /// rare. A null prize changes nothing.
        /// </summary>
        public Pity After(WheelSpinPrize prize) => prize == null
            ? this
            : new(IsRare(prize) ? 0 : Math.Max(0, SinceRare + 1), IsCar(prize) ? 0 : Math.Max(0, SinceCar + 1), Welcome: false);
    }

    static WheelSpinPool()
    {
        // Prizes hold label text from when they were built, so they must be rebuilt in the new
        // language.
        LocalizationService.Changed += Invalidate;
        GameLoop.Resetting += () =>
        {
            Invalidate();
            luck = null;
        };
    }

    public static IReadOnlyList<WheelSpinPrize> Prizes => prizes ??= PrizePoolBuilder.BuildWheel(Rules.Wheel);
    public static IReadOnlyList<WheelSpinPrize> SuperPrizes => superPrizes ??= PrizePoolBuilder.BuildSuper(Rules.Superspin);
    public static int RarePity => Math.Max(1, Rules.RarePity);
    public static int CarPity => Math.Max(1, Rules.CarPity);

    /// <summary>Tests may load the dice.</summary>
    internal static Random Luck { private get => luck ?? Chance.Source; set => luck = value; }

    static EconomySpec.Spins Rules => EconomyFormulas.Spec.spins;

    public static void Invalidate() => (prizes, superPrizes) = (null, null);

    public static WheelSpinPrize Draw() => Draw(Pity.Current);

    /// <summary>
    /// If the pool holds nothing that meets the guarantee, the draw falls back to the whole pool.
    /// </summary>
    public static WheelSpinPrize Draw(Pity pity) => Pick(Prizes, Guarantee(pity)) ?? Pick(Prizes, Any)!;

    public static WheelSpinPrize DrawSuper() => Pick(SuperPrizes, Any)!;

    /// <summary>Never three plain sums of money.</summary>
    public static WheelSpinPrize[] DrawTripleSuper()
    {
        WheelSpinPrize[] drawn = [DrawSuper(), DrawSuper(), DrawSuper()];
        // Only the third prize is drawn again, this time among those that aren't basic. If the
        // pool has none, the three sums stand.
        if (drawn.All(IsBasicSuper)) drawn[^1] = Pick(SuperPrizes, prize => !IsBasicSuper(prize)) ?? drawn[^1];
        return drawn;
    }

    public static bool IsBasicSuper(WheelSpinPrize prize) => prize is { CountsAsRare: false, IsCurrency: true };

    /// <summary>For the regular wheel only. The first win starts the daily spins.</summary>
    public static void RecordWin(WheelSpinPrize prize)
    {
        if (prize == null) return;
        // The waits are read from the save, advanced by this prize and written back, so recording
        // the same win twice counts two spins.
        var data = StorySave.Data;
        (data.wheelSpinsSinceRare, data.wheelSpinsSinceCar, _) = Pity.Current.After(prize);
        // Must come before the flag is set below, as it is meant for the first win only; a daily
        // time that is already stored stays.
        if (!data.welcomeSpinTaken && data.dailyWheelLastUsedUtcTicks < 1) data.dailyWheelLastUsedUtcTicks = StoryClock.NowUtcTicks;
        data.welcomeSpinTaken = true;
        StorySave.Save();
    }

    /// <summary>Something to show on a reel's other places.</summary>
    public static WheelSpinPrize DrawFiller(bool super) => Pick(super ? SuperPrizes : Prizes, Any)!;

    /// <summary>For the places beside the winner, so that a reel never seems to have just missed something better.</summary>
    public static WheelSpinPrize DrawFiller(WheelSpinPrize atMost, bool super) =>
        Pick(super ? SuperPrizes : Prizes, prize => atMost == null || ValueOf(prize) <= ValueOf(atMost)) ?? atMost;

    /// <summary>
    /// A booster without a stored value is worth the extra Silver it should earn: at 100 per
    /// minute, 600 seconds, a rate of 0.5 and an amount of 2, that is 100 × 10 × 0.5 × 2 = 1000.
    /// Other prizes without a value count as 0.
    /// </summary>
    public static float ValueOf(WheelSpinPrize prize)
    {
        if (prize is not { Kind: WheelSpinPrizeKind.SilverBooster, Value: null }) return prize?.Value ?? 0;
        var booster = EconomyFormulas.BoosterTuning;
        return EconomyFormulas.Spec.scale.SilverPerMinute * (booster.durationSeconds / 60f) * booster.bonusRate * Math.Max(1, prize.Amount);
    }

    public static string SliceOf(WheelSpinPrize prize) =>
        prize?.Slice ?? (prize?.Kind == WheelSpinPrizeKind.SilverBooster ? PrizeTaxonomy.LabelOf(prize.Kind) : "?");

    public static float CarChance(Pity pity) => ChanceOf(IsCar, Guarantee(pity));

    public static float RareChance(Pity pity) => ChanceOf(IsRare, Guarantee(pity));

    static bool Any(WheelSpinPrize prize) => true;

    static bool IsRare(WheelSpinPrize prize) => prize.CountsAsRare;

    static bool IsCar(WheelSpinPrize prize) => prize.Kind == WheelSpinPrizeKind.Car;

    /// <summary>
    /// The order decides when several are due: the welcome spin asks for a rare prize first, then a
    /// car that is due goes before a rare one.
    /// </summary>
    static Predicate<WheelSpinPrize> Guarantee(Pity pity) => pity switch
    {
        { Welcome: true } => IsRare,
        { CarIn: 1 } => IsCar,
        { RareIn: 1 } => IsRare,
        _ => Any,
    };

    /// <summary>
    /// Prizes that aren't allowed stay in the list with weight 0, which keeps them from being
    /// drawn.
    /// </summary>
    static WheelSpinPrize? Pick(IReadOnlyList<WheelSpinPrize> pool, Predicate<WheelSpinPrize> allowed) =>
        Weighted.Pick(pool, prize => allowed(prize) ? prize.Weight : 0, Luck);

    /// <summary>
    /// Covers the regular wheel only. With allowed weights of 6, 3 and 1, where the last is a car,
    /// the car's chance is 0.1. No allowed weight gives 0 rather than a division by zero.
    /// </summary>
    static float ChanceOf(Predicate<WheelSpinPrize> wanted, Predicate<WheelSpinPrize> allowed)
    {
        float matching = 0, total = 0;
        for (int index = 0; index < Prizes.Count; index++)
        {
            var prize = Prizes[index];
            if (!allowed(prize)) continue;
            total += prize.Weight;
            if (wanted(prize)) matching += prize.Weight;
        }
        return total > 0 ? matching / total : 0;
    }
}
