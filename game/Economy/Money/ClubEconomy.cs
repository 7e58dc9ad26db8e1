/*
 * Manages the Gold balance, lasting entitlements and grants that must be paid once. Each change of
 * Gold made here ends in ChangeGold, which updates the balance, asks for a save, raises Changed
 * and records the change in the ledger. Spending and adding differ only in the checks they make
 * first. Silver from adverts is handed to StoryEconomy instead.
 */
using System.Globalization;

namespace Vantor.Economy;

/// <summary>The player's Gold, what the club has given for good, and the Silver that adverts pay.</summary>
public static partial class ClubEconomy
{
    public const int MaximumGrantHistory = GrantHistory.Capacity;

    const int AdBonusStep = 50;    // Silver

    public static event Action? Changed;

    public static ClubSaveData Data => SaveCoordinator.Data.club;
    public static int Gold => Data.gold;

    /// <summary>
    /// A share of 0.5 reads x1.5, with a point in each language.
    /// </summary>
    public static string PostRaceAdMultiplierLabel =>
        "x" + (1 + RemoteTuning.RaceAdBonusShare).ToString("0.##", CultureInfo.InvariantCulture);

    public static bool CanAfford(int cost) => cost < 1 || Gold >= cost;

    public static bool HasEntitlement(string id) => !string.IsNullOrEmpty(id) && Data.permanentEntitlementIds.Contains(id);

    public static bool IsTransactionFulfilled(string grantId) =>
        !string.IsNullOrEmpty(grantId) && Data.appliedVerifiedGrantIds.Contains(grantId);

    public static void AddGold(int amount, CurrencyFlow flow, string? detail = null)
    {
        if (amount > 0) ChangeGold(amount, flow, detail, detail);
    }

    /// <summary>False when this grant has been paid already.</summary>
    public static bool AddGoldOnce(string? grantId, int amount, CurrencyFlow flow)
    {
        // The amount is tested first, so a grant of nothing does not use up its id. Recording the
        // id before paying makes a repeated call stop here.
        if (amount < 1 || !GrantHistory.TryRecord(Data.appliedVerifiedGrantIds, grantId)) return false;
        ChangeGold(amount, flow, grantId, loggedAs: null);
        return true;
    }

    public static bool TrySpendGold(int cost, CurrencyFlow flow, string? detail = null)
    {
        // A price of zero or less succeeds and changes nothing, so a negative cost cannot add
        // Gold.
        if (cost <= 0) return true;
        if (Gold < cost) return false;
        ChangeGold(-cost, flow, detail, detail);
        return true;
    }

    public static int PostRaceAdBonus(int baseCash) => Amounts.Nearest(RemoteTuning.RaceAdBonusShare * baseCash, AdBonusStep);

    /// <summary>
    /// The reason goes to StoryEconomy and the log. Gold is left alone and Changed is not raised
    /// here.
    /// </summary>
    public static bool TryGrantRewardedCash(int amount, string reason)
    {
        if (amount < 1) return false;
        StoryEconomy.AddCash(amount, CurrencyFlow.RewardedAd, reason);
        Log.Info($"[Club] Rewarded ad granted {amount:N0} Silver ({reason}).");
        return true;
    }

    /// <summary>
    /// Tells listeners to read again without asking for a save.
    /// </summary>
    public static void NotifyReplaced() => Changed.Raise();

    public static void Commit()
    {
        SaveCoordinator.RequestCommit(SaveReason.Club);
        Changed.Raise();
    }

    /// <summary>
    /// The amount is signed: positive adds, negative spends. AddGoldOnce passes null as loggedAs,
    /// so the log names the flow while the ledger still gets the grant id.
    /// </summary>
    static void ChangeGold(int amount, CurrencyFlow flow, string? detail, string? loggedAs)
    {
        Data.gold = Amounts.Sum(Gold, amount);
        Commit();
        // Comes after the balance has changed, because Gold is passed as the balance afterwards.
        EconomyLedger.Record(Currency.Gold, amount, Gold, flow, detail);
        Log.Info($"[Club] {amount:+#,0;-#,0} Gold ({loggedAs ?? flow.ToString()}).");
    }
}
