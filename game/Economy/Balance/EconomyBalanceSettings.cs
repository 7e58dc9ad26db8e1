namespace Vantor.Economy;

/// <summary>The one asset that tunes the economy. Without it the game runs on the defaults written here.</summary>
public sealed class EconomyBalanceSettings : Asset
{
    public const string ResourcePath = "Monetization/EconomyBalanceSettings";

    static EconomyBalanceSettings? cached;

    public int startingCash = 5000;
    public int rimSilverRounding = 500;
    public int dailyMissionQuickWheelSpins = 1;
    public int dailyMissionStandardWheelSpins = 1;
    public int dailyMissionLongWheelSpins = 1;

    // The design's assumptions; no rule reads them.
    public int earlyAverageRaceCash = 1000;
    public int midAverageRaceCash = 2500;
    public int lateAverageRaceCash = 5000;
    public float assumedRewardedAdUseRate = 0.25f;

    public EconomySpec spec = new();

    static EconomyBalanceSettings() => GameLoop.Resetting += InvalidateCache;

    public static EconomyBalanceSettings Instance => cached ??= Assets.Load<EconomyBalanceSettings>(ResourcePath) ?? new();

    public int StartingCash => startingCash;
    public int RimSilverRounding => rimSilverRounding;
    public int DailyMissionQuickWheelSpins => dailyMissionQuickWheelSpins;
    public int DailyMissionStandardWheelSpins => dailyMissionStandardWheelSpins;
    public int DailyMissionLongWheelSpins => dailyMissionLongWheelSpins;
    public int EarlyAverageRaceCash => earlyAverageRaceCash;
    public int MidAverageRaceCash => midAverageRaceCash;
    public int LateAverageRaceCash => lateAverageRaceCash;
    public float AssumedRewardedAdUseRate => assumedRewardedAdUseRate;
    public EconomySpec Spec => spec ??= new();

    public static void InvalidateCache() => cached = null;

    // An edited file is read into a new object, which then takes over.
    protected override void OnLoaded() => InvalidateCache();
}
