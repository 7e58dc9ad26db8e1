namespace Vantor.Economy;

/// <summary>
/// The balance sheet. Most prices are minutes of play, which <see cref="EconomyFormulas"/> turns into Silver.
/// Figures marked "reference" record what the design aims at; no rule reads them.
/// </summary>
public sealed partial class EconomySpec
{
    public const int Version = 1;

    public Scale scale = new();
    public CarPrices cars = new();
    public Build build = new();
    public RacePay race = new();
    public Cosmetics cosmetics = new();
    public Pacing pacing = new();
    public Market market = new();
    public Resale resale = new();
    public Spins spins = new();
    public DailyLoop daily = new();
    public Ads ads = new();
    public Store store = new();
    public Health health = new();
    public SilverBoosterBalance silverBooster = new();
    public WorkshopPointsBalance workshopPoints = new();

    public sealed class Scale
    {
        public int SilverPerMinute = 500;
        public int RaceSilverPerMinute = 380;    // reference
        public int SilverPerGold = 50;
        public float MaxFarmAdvantage = 1.15f;    // reference
    }

    /// <summary>What a race of the reference length pays, in Silver and XP.</summary>
    public sealed class RacePay
    {
        public float ReferenceCycleMinutes = 2.5f;
        public float CycleOverheadMinutes = 0.5f;    // menus, loading and countdown
        public float ReferenceAverageSpeedKmh = 75;
        public int Finish = 750;
        public IntRange Clean = new(0, 200);
        public int Win = 150;
        public IntRange Objective = new(0, 100);
        public IntRange FastDelivery = new(0, 250);
        public float FastDeliveryFullMargin = 0.25f;    // reference
        public float MinimumLossShare = 0.8f;    // reference
        public int XpFinish = 15;
        public int XpWin = 10;
    }

    public sealed class SilverBoosterBalance
    {
        public float bonusRate = 0.5f;
        public int durationSeconds = 1800;
    }

    public sealed class WorkshopPointsBalance
    {
        public int PerMinute = 30;
        public int SilverPerPoint = 10;

        public List<FirstWinBonus> FirstWinBonuses =
        [
            new() { FromOrder = 0, Points = 120 },
            new() { FromOrder = 200, Points = 350 },
            new() { FromOrder = 285, Points = 450 },
            new() { FromOrder = 340, Points = 500 },
        ];

        public int SideStarBonus = 130;
    }

    /// <summary>The workshop points for the first win of a map event, from this place in the story onwards.</summary>
    public sealed class FirstWinBonus
    {
        public int FromOrder;
        public int Points;
    }
}
