namespace Vantor.AI;

/// <summary>Spreads the opponents' planning over the physics steps, so that a full field costs a step little more than one car.</summary>
public static class BotPredictionScheduler
{
    public const int MaxSlots = 16;

    static readonly BotDriver?[] slots = new BotDriver[MaxSlots];
    static int lastStep = -1, guardsThisTick, budgetThisTick = 1;

    static BotPredictionScheduler() => GameLoop.Resetting += static () =>
    {
        lastStep = -1;
        budgetThisTick = 1;
        guardsThisTick = CurrentTick = 0;
        ResetCounters();
    };

    public static int CurrentTick { get; private set; }
    public static int TotalGuards { get; private set; }
    public static int DeadlineOverrides { get; private set; }
    public static int DeferredGuards { get; private set; }

    /// <returns>-1 when all are taken.</returns>
    public static int Acquire(BotDriver bot)
    {
        int slot = Array.FindIndex(slots, holder => holder == bot || !holder.IsAlive());
        if (slot >= 0) slots[slot] = bot;
        return slot;
    }

    public static void Release(int slot, BotDriver bot)
    {
        if (slot is >= 0 and < MaxSlots && slots[slot] == bot) slots[slot] = null;
    }

    /// <summary>Every driver calls it; the first in a step begins the tick.</summary>
    public static int BeginTick(int budget)
    {
        if (lastStep != Time.StepCount)
        {
            lastStep = Time.StepCount;
            guardsThisTick = 0;
            CurrentTick++;
        }
        budgetThisTick = Math.Max(1, budget);
        return CurrentTick;
    }

    public static bool IsDue(int slot, int interval) => (CurrentTick - 2 * Math.Max(slot, 0)) % Math.Max(1, interval) == 0;

    /// <summary>A plan at its deadline is renewed even past the budget.</summary>
    public static bool TryClaimGuard(bool deadline)
    {
        bool spent = guardsThisTick >= budgetThisTick;
        if (spent && !deadline)
        {
            DeferredGuards++;
            return false;
        }
        if (spent) DeadlineOverrides++;
        guardsThisTick++;
        TotalGuards++;
        return true;
    }

    public static void ResetCounters() => TotalGuards = DeadlineOverrides = DeferredGuards = 0;
}
