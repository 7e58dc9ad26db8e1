using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The player's Silver and XP. Nothing else changes them.</summary>
public static class StoryEconomy
{
    public static event Action? Changed;

    /// <summary>The level before and the level after; several may be gained at once.</summary>
    public static event Action<int, int>? LeveledUp;

    public static int Cash => StorySave.Data.cash;
    public static int Xp => StorySave.Data.xp;
    public static PlayerProgression.Progress LevelProgress => PlayerProgression.Evaluate(Xp);
    public static int Level => LevelProgress.Level;

    public static bool CanAfford(int cost) => cost < 1 || Cash >= cost;

    /// <summary>A negative amount takes Silver away, as far as there is any.</summary>
    public static void AddCash(int amount, CurrencyFlow flow, string? detail = null)
    {
        if (amount == 0) return;
        int before = Cash;
        StorySave.Data.cash = Amounts.Sum(before, amount);
        Publish(Cash - before, flow, detail);
    }

    /// <summary>False when this transaction has been paid already.</summary>
    public static bool AddCashOnce(string? transactionId, int amount, CurrencyFlow flow)
    {
        if (amount < 1 || !GrantHistory.TryRecord(StorySave.Data.grantedCashTransactionIds ??= [], transactionId)) return false;
        StorySave.Data.cash = Amounts.Sum(Cash, amount);
        Publish(amount, flow, transactionId);
        return true;
    }

    public static bool TrySpend(int cost, CurrencyFlow flow, string? detail = null)
    {
        if (cost <= 0) return true;
        if (Cash < cost) return false;
        AddCash(-cost, flow, detail);
        return true;
    }

    /// <summary>For a caller with an open transaction, who calls <see cref="NotifyTransactionCommitted"/> after it.</summary>
    public static bool TrySpendInTransaction(int cost, CurrencyFlow flow, string? detail = null)
    {
        if (cost <= 0) return true;
        if (Cash < cost) return false;
        StorySave.Data.cash -= cost;
        EconomyLedger.Record(Currency.Silver, -cost, Cash, flow, detail);
        return true;
    }

    public static void NotifyTransactionCommitted() => Changed.Raise();

    /// <summary>Each level gained also pays Gold.</summary>
    public static void AddXp(int amount)
    {
        if (amount < 1 || Xp == int.MaxValue) return;
        int fromLevel = Level;
        int total = Amounts.Sum(Math.Max(0, Xp), amount);
        int toLevel = PlayerProgression.Evaluate(total).Level;
        SaveCoordinator.Transact(SaveReason.Economy, () =>
        {
            StorySave.Data.xp = total;
            StorySave.Save();
            ClubEconomy.AddGold(EconomyFormulas.LevelUpGold(fromLevel, toLevel), CurrencyFlow.LevelUp, $"level {toLevel}");
        });
        Changed.Raise();

        // A level that the caller's transaction takes back again is not celebrated.
        if (toLevel > fromLevel) SaveCoordinator.AfterCommit(() => LeveledUp.Raise(fromLevel, toLevel));
    }

    static void Publish(int amount, CurrencyFlow flow, string? detail)
    {
        StorySave.Save();
        EconomyLedger.Record(Currency.Silver, amount, Cash, flow, detail);
        Changed.Raise();
    }
}
