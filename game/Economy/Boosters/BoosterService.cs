using Vantor.Story;

namespace Vantor.Economy;

/// <summary>Runs the player's boosters. While one runs, paying races pay more Silver.</summary>
public static class BoosterService
{
    public static event Action Changed
    {
        add => StorySave.Changed += value;
        remove => StorySave.Changed -= value;
    }

    public static int RemainingSilverSeconds => Amounts.Clamp(SilverEnd - BoosterClock.NowUnixSeconds);
    public static bool IsSilverActive => RemainingSilverSeconds > 0;

    static long SilverEnd => StorySave.Data.boosters?.silverExpiresAtUnixSeconds ?? 0;

    public static bool IsSilverActiveAt(long unixSeconds) => unixSeconds >= 0 && unixSeconds < SilverEnd;

    /// <summary>Drift matches are no races, and pay none.</summary>
    public static int BonusForFinishedRace(int baseSilver, RaceConfig? config, bool activeAtFinish) =>
        activeAtFinish && config is { PaysRace: true, IsDailyRace: false, IsRanked: false, IsDriftBattle: false }
            ? EconomyFormulas.SilverBoosterBonus(baseSilver)
            : 0;

    /// <summary>While one is running, the next adds its whole time to the end.</summary>
    public static bool TryActivateSilver()
    {
        int duration = EconomyFormulas.BoosterTuning.durationSeconds;
        long now = BoosterClock.NowUnixSeconds;
        long start = Math.Max(now, SilverEnd);
        if (SaveCoordinator.Current.WritesBlocked || duration <= 0 || start > long.MaxValue - duration) return false;

        return BoosterWallet.Count(BoosterType.Silver) > 0 && SaveCoordinator.Transact(SaveReason.Story, () =>
        {
            if (!BoosterWallet.TryConsume(BoosterType.Silver)) return false;
            StorySave.Data.boosters.silverExpiresAtUnixSeconds = start + duration;
            StorySave.Data.boosters.lastObservedUtcUnixSeconds = now;
            StorySave.Save();
            EconomyTelemetry.BoosterActivated(extended: start > now, duration, BoosterWallet.Count(BoosterType.Silver));
            return true;
        });
    }

    /// <summary>Stores how far a running booster has come, before the game stops.</summary>
    public static void PersistClockBoundary()
    {
        if (SilverEnd > 0) StorySave.Save();
    }
}
