/*
 * Keeps the player's four spin counts in the save and refills the regular one on a 24-hour clock.
 * EnsureInitialized drives that clock: most entry points call it first, so even reading Spins can
 * grant the day's spins. Add, AddOnce, TrySpend and Refund meet in Change, which updates the
 * count, saves and then raises Changed. Count and SetCount are the bare access below that; they
 * neither run the clock nor save. Two session flags live outside the save and fall back to false
 * when the game loop resets.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>
/// The order matters: BestAvailable steps down through these values, so a better spin must stand
/// later.
/// </summary>
public enum WheelSpinType { Regular, Triple, Super, TripleSuper }

/// <summary>The spins that the player holds. From the first spin on, two more come every 24 hours.</summary>
public static class WheelSpinWallet
{
    public const int DailyAllowance = 2;

    public static readonly TimeSpan DailyCooldown = TimeSpan.FromHours(24);

    /// <summary>Proof that a spin was taken, which gives it back.</summary>
    public readonly record struct SpendReceipt(bool IsValid, WheelSpinType Type);

    static WheelSpinWallet() => GameLoop.Resetting += () => (GrantedThisSession, SpecialGrantPending) = (false, false);

    public static event Action? Changed;

    /// <summary>The daily spins have come in this run of the game.</summary>
    public static bool GrantedThisSession { get; set; }

    /// <summary>A spin other than a regular one has come, and the wheel has not been shown since.</summary>
    public static bool SpecialGrantPending { get; set; }

    public static bool FirstSpinTaken => Data.welcomeSpinTaken;
    public static bool HasSpin => Spins > 0;

    // No advert buys a spin beyond the daily ones.
    public static bool AdSpinAvailable => false;
    public static bool AdSpinOffered => false;

    /// <summary>
    /// Reading this can write: when a cycle is due, the getter adds the daily spins, saves and
    /// raises Changed before it counts.
    /// </summary>
    public static int Spins
    {
        get
        {
            EnsureInitialized();
            return Count(WheelSpinType.Regular);
        }
    }

    /// <summary>
    /// With one Triple and no super spins it steps from TripleSuper over Super and stops at Triple.
    /// Regular also comes back when nothing is left, so the result alone does not prove that there
    /// is a spin to take.
    /// </summary>
    public static WheelSpinType BestAvailable
    {
        get
        {
            EnsureInitialized();
            var type = WheelSpinType.TripleSuper;
            while (type > WheelSpinType.Regular && Count(type) == 0) type--;
            return type;
        }
    }

    public static TimeSpan DailyTimeRemaining
    {
        get
        {
            EnsureInitialized();
            long start = Data.dailyWheelLastUsedUtcTicks;
            // Zero when no cycle has begun, and never below zero.
            return TimeSpan.FromTicks(start > 0 ? Math.Max(0, ReadyAtTicks(start) - StoryClock.NowUtcTicks) : 0);
        }
    }

    static StorySaveData Data => StorySave.Data;

    public static bool IsTriple(WheelSpinType type) => type is WheelSpinType.Triple or WheelSpinType.TripleSuper;

    public static bool IsSuper(WheelSpinType type) => type is WheelSpinType.Super or WheelSpinType.TripleSuper;

    public static string NameOf(WheelSpinType type) => type switch
    {
        WheelSpinType.Triple => "3x SPIN",
        WheelSpinType.Super => "SUPER SPIN",
        WheelSpinType.TripleSuper => "3x SUPER SPIN",
        _ => "SPIN",
    };

    public static int Count(WheelSpinType type) => Math.Max(0, Stored(type));

    /// <summary>Leaves the commit to the caller.</summary>
    public static void SetCount(WheelSpinType type, int value) => Stored(type) = Math.Max(0, value);

    /// <summary>
    /// The start is capped before the cooldown is added, so a start near long.MaxValue gives
    /// long.MaxValue instead of overflowing to a negative time.
    /// </summary>
    public static long ReadyAtTicks(long start) => Math.Min(start, long.MaxValue - DailyCooldown.Ticks) + DailyCooldown.Ticks;

    /// <summary>Starts the next daily cycle when the last is over. Missed days are not made up.</summary>
    public static void EnsureInitialized()
    {
        // Until the first spin is taken no cycle runs, so no daily spins come.
        if (!StorySave.HasProfile || !FirstSpinTaken) return;
        long now = StoryClock.NowUtcTicks;
        long start = Data.dailyWheelLastUsedUtcTicks;
        // A cycle counts as running only if it began in the past. A start of 0 means none has
        // begun, and the spins then come at once.
        if (start > 0 && start <= now && now < ReadyAtTicks(start)) return;

        // Stamped before Change raises Changed, so a listener that reads Spins finds a running
        // cycle and brings no second grant.
        Data.dailyWheelLastUsedUtcTicks = now;
        // The clock now stands before the recorded start. The cycle begins anew from the present
        // time without a grant; otherwise turning the clock back would bring spins early, and
        // leaving the start ahead would prolong the wait.
        if (now < start)
        {
            StorySave.Save();
            return;
        }
        Data.dailyWheelAdSpinUsed = false;
        GrantedThisSession = true;
        // The save inside Change also stores the new start time.
        Change(WheelSpinType.Regular, DailyAllowance);
    }

    /// <summary>
    /// The first call settles a cycle that is already due, and the second grants again because the
    /// start is 0. A player with a due cycle therefore gains 2 + 2 spins, and one in mid-cycle
    /// gains 2.
    /// </summary>
    public static void ResetDailyCycle()
    {
        EnsureInitialized();
        (Data.dailyWheelLastUsedUtcTicks, Data.dailyWheelAdSpinUsed) = (0, false);
        StorySave.Save();
        EnsureInitialized();
    }

    public static void Add(int amount) => Add(WheelSpinType.Regular, amount);

    /// <summary>A negative amount takes spins away, as far as there are any.</summary>
    public static void Add(WheelSpinType type, int amount)
    {
        if (amount == 0 || !Enum.IsDefined(type)) return;
        EnsureInitialized();
        Receive(type, amount);
    }

    public static bool AddOnce(string? transactionId, int amount) => AddOnce(transactionId, WheelSpinType.Regular, amount);

    /// <summary>False when this transaction has brought spins of this type already.</summary>
    public static bool AddOnce(string? transactionId, WheelSpinType type, int amount)
    {
        if (amount < 1 || string.IsNullOrWhiteSpace(transactionId) || !Enum.IsDefined(type)) return false;
        EnsureInitialized();
        // The type is part of the key, so one transaction can bring several types, each once: "t1"
        // for regular spins and "t1:Triple" for triple ones. The keys are kept in the save, so
        // renaming an enum member would make old grants look new.
        string key = type == WheelSpinType.Regular ? transactionId : $"{transactionId}:{type}";
        if (!GrantHistory.TryRecord(Data.grantedWheelSpinTransactionIds ??= [], key)) return false;
        Receive(type, amount);
        return true;
    }

    public static bool TrySpend(out SpendReceipt receipt) => TrySpend(WheelSpinType.Regular, out receipt);

    public static bool TrySpend(WheelSpinType type, out SpendReceipt receipt)
    {
        EnsureInitialized();
        // Stored treats an undefined type as Regular; this check keeps such a value from spending
        // a regular spin.
        receipt = Enum.IsDefined(type) && Count(type) > 0 ? new(IsValid: true, type) : default;
        if (receipt.IsValid) Change(type, -1);
        return receipt.IsValid;
    }

    /// <summary>
    /// A failed spend leaves a default receipt, which is not valid and returns nothing. The receipt
    /// does not remember being used, so the caller hands it in once.
    /// </summary>
    public static void Refund(SpendReceipt receipt)
    {
        if (receipt.IsValid) Change(receipt.Type, 1);
    }

    public static bool TryClaimAdSpin() => AdSpinAvailable;

    public static void ResetSpecialGrant() => SpecialGrantPending = false;

    public static void AcknowledgeSpecialGrant() => ResetSpecialGrant();

    static void Receive(WheelSpinType type, int amount)
    {
        // Waits for the commit, so a grant that is rolled back leaves no flag behind. Refund goes
        // straight to Change and never sets it.
        if (type != WheelSpinType.Regular && amount > 0) SaveCoordinator.AfterCommit(() => SpecialGrantPending = true);
        Change(type, amount);
    }

    static void Change(WheelSpinType type, int amount)
    {
        // SetCount stops at zero: taking 3 from a count of 1 leaves 0.
        SetCount(type, Amounts.Sum(Count(type), amount));
        StorySave.Save();
        Changed.Raise();
    }

    /// <summary>
    /// Returns a reference into the save data, so that Count reads and SetCount writes through the
    /// same choice of field.
    /// </summary>
    static ref int Stored(WheelSpinType type)
    {
        switch (type)
        {
            case WheelSpinType.Triple: return ref Data.tripleWheelSpins;
            case WheelSpinType.Super: return ref Data.superWheelSpins;
            case WheelSpinType.TripleSuper: return ref Data.tripleSuperWheelSpins;
            default: return ref Data.wheelSpins;
        }
    }
}
