/*
 * Counts, grants and uses up the Silver boosters kept in the story save. TryConsume changes the
 * count without saving, so that BoosterService can use a booster and set its end time in one
 * transaction, while Grant saves by itself.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The boosters that the player holds and has not started.</summary>
public static class BoosterWallet
{
    static BoosterWallet() => StorySave.Changed += () => Changed.Raise(BoosterType.Silver);

    public static event Action<BoosterType>? Changed;

    public static int Count(BoosterType type) => type == BoosterType.Silver ? Math.Max(0, StorySave.Data.boosters?.silverOwned ?? 0) : 0;

    /// <summary>Leaves the commit to the caller's transaction.</summary>
    public static bool TryConsume(BoosterType type)
    {
        if (Count(type) < 1) return false;
        EnsureData().silverOwned--;
        return true;
    }

    public static void Grant(BoosterType type, int amount, string source)
    {
        if (type != BoosterType.Silver || amount <= 0) return;
        int before = Count(type);
        // The sum starts from the clamped count, so a negative stored value counts as 0 and after
        // - before is what was added.
        int after = EnsureData().silverOwned = Amounts.Sum(before, amount);
        StorySave.Save();
        if (after > before) EconomyTelemetry.BoosterGranted(after - before, source);
    }

    static BoosterSaveData EnsureData()
    {
        var data = StorySave.Data.boosters ??= new();
        data.Normalize();
        return data;
    }
}
