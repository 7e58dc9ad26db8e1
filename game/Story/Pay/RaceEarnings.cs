using static Vantor.Economy.EconomyFormulas;

namespace Vantor.Story;

/// <summary>Everything that one run has earned, on its way into the wallets and onto the results screen.</summary>
sealed class RaceEarnings(RaceConfig config, bool won, RacePayBreakdown pay, int xp)
{
    bool bonusPaid;

    public int Silver => pay.Total;
    public int Xp { get; private set; } = xp;
    public int BoosterSilver { get; init; }
    public int HotSilver { get; private set; }

    /// <summary>Pays a race into the open transaction. The ledger reads "what", followed by "win", "loss", "hot" or "booster".</summary>
    public void Grant(CurrencyFlow flow, string what)
    {
        Grant(flow, $"{what} {StoryRaceContext.Trigger(won)}", what);
        if (config.PaysRace) EconomyTelemetry.RaceResult(config, won, pay, BoosterSilver);
    }

    public void Grant(CurrencyFlow flow, string detail, string bonusDetail)
    {
        HotSilver = SideWork.HotBonus(config, won, Silver, Xp, out int hotXp);
        Xp += hotXp;
        if (Silver > 0) StoryEconomy.AddCash(Silver, flow, detail);
        if (HotSilver > 0) StoryEconomy.AddCash(HotSilver, CurrencyFlow.SideWorkHot, bonusDetail + " hot");
        if (BoosterSilver > 0) StoryEconomy.AddCash(BoosterSilver, CurrencyFlow.SilverBooster, bonusDetail + " booster");
        bonusPaid = RaceBonus.TryPay(pay, BoosterSilver);    // the results may never be reached
        if (Xp > 0) StoryEconomy.AddXp(Xp);
        RaceCycle.GrantWorkshopPoints(config, pay, detail);
    }

    public void Show()
    {
        StoryRaceContext.LastPay = pay;
        StoryRaceContext.LastCashAwarded = Silver + HotSilver;
        StoryRaceContext.LastHotCash = HotSilver;
        StoryRaceContext.LastBoosterCashAwarded = BoosterSilver;
        StoryRaceContext.LastXpAwarded = Xp + StoryRaceContext.LastXpBonusAwarded;
        StoryRaceContext.LastAdBonusClaimed = bonusPaid;
    }
}
