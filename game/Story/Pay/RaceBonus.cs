using static Vantor.Economy.EconomyFormulas;

namespace Vantor.Story;

/// <summary>What is paid on top of a run's pay while the day has uses left.</summary>
public static class RaceBonus
{
    public static int On(RacePayBreakdown pay) => ClubEconomy.PostRaceAdBonus(pay.Total);

    public static bool Offered(RacePayBreakdown pay) => On(pay) > 0 && AdRewards.Offered(AdPlacement.RaceBonus);

    /// <summary>Whoever calls this keeps it to once a run.</summary>
    public static bool TryPay(RacePayBreakdown pay, int boosterSilver, Action<string>? unavailable = null)
    {
        bool paid = false;
        if (Offered(pay))
            AdRewards.Watch(AdPlacement.RaceBonus, () => paid = ClubEconomy.TryGrantRewardedCash(On(pay), "post-race bonus"), unavailable);
        if (paid) EconomyTelemetry.PostRaceAdBonus(pay.Total, boosterSilver, On(pay));
        return paid;
    }
}
