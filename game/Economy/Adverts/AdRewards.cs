/*
 * Decides which extra rewards can be claimed today and pays them. Watch checks the offer and goes
 * through AdsService to Pay, which checks again, then runs the caller's payment and Count inside
 * one save transaction. The counters live in the story save beside the day they belong to, and a
 * different day makes them read as zero.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>An offer of something extra. The numbers are the places of the day's counters in the save.</summary>
public enum AdPlacement { RaceBonus, ExtraSpin, WorkshopSkip, MissionReroll, MarketRefresh, DailyBonus }

/// <summary>Which rewards are on offer, how often in a day, and the one way to claim them.</summary>
public static class AdRewards
{
    public const int NoLimit = int.MaxValue;
    public const bool AdsInBuild = true;

    const string UsedUpMessage = "That reward has been used for today.";

    public static readonly int PlacementCount = Enum.GetValues<AdPlacement>().Length;

    public static event Action? Changed;

    public static bool Introduced => AdsInBuild && RemoteTuning.AdsEnabled;
    public static EconomySpec.Ads Rules => EconomyFormulas.Spec.ads;

    public static int UsedToday
    {
        get
        {
            int total = 0;
            for (int placement = 0; placement < PlacementCount; placement++) total = Amounts.Sum(total, Used((AdPlacement)placement));
            return total;
        }
    }

    /// <summary>
    /// Below 1, the race bonus has no limit, while for the other placements 0 switches the offer
    /// off. A placement without an arm gets 0 and is not offered.
    /// </summary>
    public static int Cap(AdPlacement placement) => placement switch
    {
        AdPlacement.RaceBonus => Rules.RaceBonusPerDay >= 1 ? Rules.RaceBonusPerDay : NoLimit,
        AdPlacement.ExtraSpin => Rules.ExtraSpinPerDay,
        AdPlacement.MissionReroll => Rules.MissionRerollsPerDay,
        AdPlacement.MarketRefresh => Rules.MarketRefreshesPerDay,
        AdPlacement.DailyBonus => Rules.DailyBonusSilver > 0 ? 1 : 0,
        _ => 0,
    };

    public static string CapText(AdPlacement placement) => Cap(placement) is var cap && cap == NoLimit ? "no limit" : cap.ToString();

    /// <summary>
    /// Counters of another day read as 0 before Count has replaced them, and so does a saved list
    /// too short to hold this placement.
    /// </summary>
    public static int Used(AdPlacement placement) =>
        StorySave.Data.adViewsDay == StoryClock.DayIndex ? StorySave.Data.adViews.ElementAtOrDefault((int)placement) : 0;

    public static bool Offered(AdPlacement placement) => IsOpen(placement) && Used(placement) < Cap(placement);

    /// <summary>
    /// Leaves out a cap of 0, which means switched off rather than used up, and no limit, which
    /// cannot be reached. With a cap of 3, the third claim makes this true.
    /// </summary>
    public static bool UsedUpToday(AdPlacement placement) =>
        IsOpen(placement) && Cap(placement) is > 0 and < NoLimit and var cap && Used(placement) >= cap;

    public static string ButtonLabel(string reward) => reward;

    /// <summary>Claims a reward. <paramref name="earn"/> pays it and says whether it did; the claim counts only then.</summary>
    public static void Watch(AdPlacement placement, Func<bool> earn, Action<string>? unavailable = null)
    {
        if (!Offered(placement))
        {
            unavailable?.Invoke(UsedUpMessage);
            return;
        }
        EconomyTelemetry.AdStarted(placement);
        AdsService.ShowRewarded(() => Pay(placement, earn, unavailable), reason =>
        {
            EconomyTelemetry.AdFailed(placement, reason);
            unavailable?.Invoke(reason);
        });
    }

    public static void Count(AdPlacement placement)
    {
        var data = StorySave.Data;
        long today = StoryClock.DayIndex;
        // The day and the list change together, so old counts are never taken for today's. The
        // loop below then fills the list up to one entry per placement, which the indexing needs.
        if (data.adViewsDay != today) (data.adViewsDay, data.adViews) = (today, []);
        while (data.adViews.Count < PlacementCount) data.adViews.Add(0);
        data.adViews[(int)placement] = Amounts.Sum(data.adViews[(int)placement], 1);
        StorySave.Save();
        Log.Info($"[Ads] {placement} rewarded ({Used(placement)}/{CapText(placement)}, {UsedToday} today).");
        Changed.Raise();
    }

    /// <summary>
    /// The race bonus needs neither adverts nor a finished prologue; the others need both.
    /// </summary>
    static bool IsOpen(AdPlacement placement) => placement == AdPlacement.RaceBonus || (Introduced && PrologueProgress.Complete);

    static void Pay(AdPlacement placement, Func<bool> earn, Action<string>? unavailable)
    {
        EconomyTelemetry.AdCompleted(placement);
        // Payment comes through a callback, so the cap is checked again here in case it was
        // reached after Watch looked.
        if (!Offered(placement))
        {
            EconomyTelemetry.AdFailed(placement, "cap reached");
            unavailable?.Invoke(UsedUpMessage);
            return;
        }
        bool paid = SaveCoordinator.Transact(SaveReason.RewardedAd, () =>
        {
            // A missing or failed payment leaves before Count, so it uses up none of the day's
            // claims.
            if (earn?.Invoke() != true) return false;
            Count(placement);
            return true;
        });
        if (paid) EconomyTelemetry.AdRewarded(placement);
        else EconomyTelemetry.AdFailed(placement, "reward not paid");
    }
}
