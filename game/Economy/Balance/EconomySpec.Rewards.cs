/*
 * Holds the default reward tables and limits for spins, the daily loop and ads. Each wheel is a
 * list of SpinOutcome rows, which EconomyFormulas.Value can average into Silver to compare one
 * table with another. Some figures in Ads also serve as fallbacks for RemoteTuning, which prefers
 * an active remote value.
 */
namespace Vantor.Economy;

public sealed partial class EconomySpec
{
    /// <summary>
    /// Value sums Silver and Gold separately and treats any other kind as goods, so a new kind
    /// needs a Silver worth on its row to count.
    /// </summary>
    public enum SpinOutcomeKind { Silver, Gold, Cosmetic, Coupon, Car, SilverBooster }

    /// <summary>One row of a wheel's table.</summary>
    public sealed class SpinOutcome
    {
        public string Label;
        public SpinOutcomeKind Kind;
        /// <summary>
        /// Out of 100, not a fraction: 2.5 means one spin in 40.
        /// </summary>
        public float Percent;
        public int Silver;    // paid by a Silver row; for goods, what they are worth
        public int SilverMax;    // 0 unless the row is a range
        public int Gold;
        public bool Rare;

        /// <summary>
        /// 10,000 to 20,000 averages 15,000. A SilverMax that is not above Silver is ignored. The
        /// cast comes before the sum, so two large amounts cannot overflow an int.
        /// </summary>
        public float MeanSilver => Silver < SilverMax ? ((float)Silver + SilverMax) / 2 : Silver;
    }

    public sealed class Spins
    {
        /// <summary>
        /// The percentages add up to 100; keep it so when changing a row, as Value does not rescale
        /// them. At 50 Silver per Gold a spin averages 3,072.5: 937.5 in Silver, 2,105 in prizes
        /// and 30 from 0.6 Gold. Rare rows make up 8 percent.
        /// </summary>
        public List<SpinOutcome> Wheel =
        [
            new() { Label = "Small Silver", Kind = SpinOutcomeKind.Silver, Percent = 25, Silver = 1250 },
            new() { Label = "Medium Silver", Kind = SpinOutcomeKind.Silver, Percent = 9, Silver = 2500 },
            new() { Label = "Large Silver", Kind = SpinOutcomeKind.Silver, Percent = 8, Silver = 5000 },
            new() { Label = "Silver Booster", Kind = SpinOutcomeKind.SilverBooster, Percent = 30, Silver = 2500 },
            new() { Label = "Coupons", Kind = SpinOutcomeKind.Coupon, Percent = 10, Silver = 1250 },
            new() { Label = "20 Gold", Kind = SpinOutcomeKind.Gold, Percent = 3, Gold = 20 },
            new() { Label = "Small cosmetic", Kind = SpinOutcomeKind.Cosmetic, Percent = 7, Silver = 4000 },
            new() { Label = "Rims / body part", Kind = SpinOutcomeKind.Cosmetic, Percent = 5, Silver = 8000, Rare = true },
            new() { Label = "Large prize", Kind = SpinOutcomeKind.Cosmetic, Percent = 2.5f, Silver = 15000, Rare = true },
            new() { Label = "Used car", Kind = SpinOutcomeKind.Car, Percent = 0.5f, Silver = 35000, Rare = true },
        ];

        /// <summary>
        /// Also adds up to 100. A spin averages 18,500 Silver: 3,000 in Silver, 14,000 in prizes
        /// and 1,500 from 30 Gold. Rare rows make up 45 percent, and cars 20.
        /// </summary>
        public List<SpinOutcome> Superspin =
        [
            new() { Label = "10–20k Silver", Kind = SpinOutcomeKind.Silver, Percent = 20, Silver = 10000, SilverMax = 20000 },
            new() { Label = "12 Performance Coupons", Kind = SpinOutcomeKind.Coupon, Percent = 20, Silver = 15000 },
            new() { Label = "Premium cosmetic", Kind = SpinOutcomeKind.Cosmetic, Percent = 20, Silver = 20000, Rare = true },
            new() { Label = "Used / collector car", Kind = SpinOutcomeKind.Car, Percent = 20, Silver = 35000, Rare = true },
            new() { Label = "100 Gold", Kind = SpinOutcomeKind.Gold, Percent = 15, Gold = 100 },
            new() { Label = "300 Gold", Kind = SpinOutcomeKind.Gold, Percent = 5, Gold = 300, Rare = true },
        ];

        public int RarePity = 20;    // a rare prize comes with this spin at the latest
        public int CarPity = 60;
        public bool Purchasable;    // reference
        public bool WelcomeSpinRareOrBetter = true;    // reference
    }

    /// <summary>What a daily race pays to those within this top share of the board.</summary>
    public sealed class PlacementReward
    {
        public float TopPercent;
        public int Silver;
        public int Spins;
        public int TripleSpins;
        public int Superspins;
    }

    public sealed class DailyLoop
    {
        public int Missions = 3;    // reference
        public int SpinsPerMission = 1;    // reference
        public int FreeRerollsPerDay = 1;    // reference
        public int AdFreeRerollsPerDay = 4;
        public int WeeklySuperspinMissions = 18;
        public int MonthlyTripleSuperspinWeeks = 4;
        public int DailyRaceFirstRun = 2250;
        public int NormalDayRaceMinutes = 25;    // reference

        /// <summary>
        /// Runs from the narrowest share to the widest, and the shares overlap: a place in the top
        /// 2 percent lies within all four rows. Keep this order when adding one.
        /// </summary>
        public List<PlacementReward> DailyRacePlacement =
        [
            new() { TopPercent = 3, Superspins = 1 },
            new() { TopPercent = 10, TripleSpins = 1 },
            new() { TopPercent = 25, Silver = 4000 },
            new() { TopPercent = 50, Silver = 2000 },
        ];
    }

    public sealed class Ads
    {
        /// <summary>
        /// The fallback for RemoteTuning.RaceAdBonusShare. Remote values are held between 0 and 1,
        /// but this one is used as written.
        /// </summary>
        public float RaceBonusShare = 1;
        public int RaceBonusPerDay;    // below 1: no cap
        public int ExtraSpinPerDay = 1;
        public int MissionRerollsPerDay = 3;
        public int MarketRefreshesPerDay = 3;
        public int TestDrivesPerDay = 1;    // reference
        public int TestDriveRaces = 3;    // reference
        public int DailyBonusSilver = 1000;
        public float MaxAdSilverAdvantage = 1.55f;    // reference
    }
}
