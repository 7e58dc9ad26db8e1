namespace Vantor.Economy;

/// <summary>One change of a balance: positive for a grant, negative for a payment.</summary>
public readonly record struct LedgerEntry(Currency Currency, int Amount, int BalanceAfter, CurrencyFlow Flow, string? Detail, DateTime Utc)
{
    public override string ToString() =>
        $"{Utc:HH:mm:ss} {Currency} {Amount:+#,0;-#,0} → {BalanceAfter:N0}  {Flow}{(string.IsNullOrEmpty(Detail) ? "" : " · " + Detail)}";
}

/// <summary>The latest changes of Silver, Gold and workshop points in this run. One that was rolled back never shows here.</summary>
public static class EconomyLedger
{
    public const int HistorySize = 200;

    static readonly Queue<LedgerEntry> history = new();

    static EconomyLedger() => GameLoop.Resetting += history.Clear;

    public static event Action<LedgerEntry>? Recorded;

    /// <summary>Oldest first.</summary>
    public static IReadOnlyCollection<LedgerEntry> History => history;

    /// <summary>Only for the owner of a currency, right after it has changed the balance.</summary>
    public static void Record(Currency currency, int amount, int balanceAfter, CurrencyFlow flow, string? detail)
    {
        if (amount == 0) return;
        var entry = new LedgerEntry(currency, amount, balanceAfter, flow, detail, TimeProvider.System.GetUtcNow().UtcDateTime);
        SaveCoordinator.AfterCommit(() => Publish(entry));
    }

    static void Publish(LedgerEntry entry)
    {
        history.Enqueue(entry);
        while (history.Count > HistorySize) history.Dequeue();
        if (entry.Flow == CurrencyFlow.Unknown) Log.Warning($"[Economy] Untagged {entry.Currency} change: {entry}");
        Recorded.Raise(entry);
    }
}
