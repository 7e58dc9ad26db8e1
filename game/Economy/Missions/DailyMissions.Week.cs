/*
 * Counts completed missions by week and grants one Superspin when the weekly goal is met. The
 * count lives in the story save beside its week number; WeekProgress shows an older week as zero
 * without changing it, and CountTowardWeek resets it at the first completion of a new week.
 */
using Vantor.Story;

namespace Vantor.Economy;

public static partial class DailyMissions
{
    /// <summary>The missions done this week, how many earn the Superspin, and whether it has been earned.</summary>
    public static (int Done, int Needed, bool Granted) WeekProgress => StorySave.Data.weekMissionsWeek >= WeekOf(StoryClock.DayIndex)
        ? (StorySave.Data.weekMissionsDone, Loop.WeeklySuperspinMissions, StorySave.Data.weekSuperspinGranted)
        : (0, Loop.WeeklySuperspinMissions, false);

    /// <summary>
    /// With a triple every 4 weeks and 5 earned, this is 4 - 1 = 3. Just after a triple it is the
    /// full 4, not 0.
    /// </summary>
    public static int WeeksToTripleSuper => TripleEvery - StorySave.Data.weeklySuperspinsEarned % TripleEvery;

    /// <summary>
    /// The setting is tested itself because TripleEvery raises 0 to 1 to avoid dividing by zero,
    /// which would make each Superspin a triple.
    /// </summary>
    public static bool LastWeeklyWasTriple =>
        Loop.MonthlyTripleSuperspinWeeks > 0 && StorySave.Data.weeklySuperspinsEarned is > 0 and var earned && earned % TripleEvery == 0;

    static EconomySpec.DailyLoop Loop => EconomyFormulas.Spec.daily;
    static int TripleEvery => Math.Max(1, Loop.MonthlyTripleSuperspinWeeks);

    /// <summary>Weeks begin on Mondays; day 0 was a Wednesday.</summary>
    public static long WeekOf(long day) => (long)Math.Floor((day + 2) / 7.0);

    static void CountTowardWeek()
    {
        var data = StorySave.Data;
        // Day 4, a Sunday, gives 6 / 7 and so week 0; day 5 gives week 1.
        long week = WeekOf(StoryClock.DayIndex);
        // Only a later week resets the count. If the clock goes back, the stored week carries on.
        if (data.weekMissionsWeek < week) (data.weekMissionsWeek, data.weekMissionsDone, data.weekSuperspinGranted) = (week, 0, false);
        data.weekMissionsDone = Amounts.Sum(data.weekMissionsDone, 1);
        // A goal of 0 turns the Superspin off, and the granted flag stops a second one in the same
        // week.
        if (WeekProgress is (var done, > 0 and var needed, false) && done >= needed) GrantWeeklySuperspin(data);
        StorySave.Save();
    }

    static void GrantWeeklySuperspin(StorySaveData data)
    {
        data.weekSuperspinGranted = true;
        // Must come before LastWeeklyWasTriple is read, since that judges the total including this
        // one.
        data.weeklySuperspinsEarned = Amounts.Sum(data.weeklySuperspinsEarned, 1);
        CompletionNotice notice = LastWeeklyWasTriple
            ? new("Weekly 3x Superspin", 1, WheelSpinType.TripleSuper)
            : new("Weekly Superspin", 1, WheelSpinType.Super);
        WheelSpinWallet.Add(notice.BonusType, notice.WheelSpins);
        Announce(notice);
    }
}
