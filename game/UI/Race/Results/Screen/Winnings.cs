/*
 * Takes a snapshot of the run's pay, points and XP, from which the screen chooses its tiles and
 * figures.
 */
using Vantor.Story;

namespace Vantor.UI.Race;

/// <summary>What the run has brought until now. A bonus or a late evaluation may add to it.</summary>
public readonly record struct Winnings(
    int Booster, int Bonus, int SilverEarned, int Points, int XpFrom, int XpTo, bool LeveledUp, bool StarShown, bool AdShown)
{
    public int XpEarned => XpTo - XpFrom;
    public bool CoinShown => SilverEarned > 0;
    public bool WorkshopShown => Points > 0;
    public bool LevelShown => XpEarned > 0;

    public static Winnings Read()
    {
        EconomyFormulas.RacePayBreakdown pay = StoryRaceContext.LastPay;
        bool claimed = StoryRaceContext.LastAdBonusClaimed;
        int booster = StoryRaceContext.LastBoosterCashAwarded, bonus = claimed ? RaceBonus.On(pay) : 0;
        // The bonus counts only once claimed, though AdShown is already true while it is offered,
        // so claiming it raises the silver at the next Read.
        int silver = StoryRaceContext.LastCashAwarded + booster + bonus + (DailyRaceContext.Active?.Pay ?? 0);
        // The total already holds this run's award: 1,200 now with 150 awarded runs from 1,050 to
        // 1,200.
        int xpTo = StoryEconomy.Xp, xpFrom = xpTo - StoryRaceContext.LastXpAwarded;
        return new Winnings(
            booster, bonus, silver, StoryRaceContext.LastWorkshopPointsAwarded, xpFrom, xpTo, LeveledUp: LevelOf(xpFrom) < LevelOf(xpTo),
            StoryRaceContext.LastStarAwarded, AdShown: silver > 0 && (claimed || RaceBonus.Offered(pay)));
    }

    static int LevelOf(int xp) => PlayerProgression.Evaluate(Math.Max(0, xp)).Level;
}
