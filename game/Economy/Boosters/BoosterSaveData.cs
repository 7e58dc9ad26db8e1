namespace Vantor.Economy;

public enum BoosterType : byte { Silver = 1 }

/// <summary>The boosters that the player holds, and the one that is running.</summary>
public sealed class BoosterSaveData
{
    public int silverOwned;
    public long silverExpiresAtUnixSeconds;    // 0 while none runs
    public long lastObservedUtcUnixSeconds;

    public void Normalize()
    {
        silverOwned = Math.Max(silverOwned, 0);
        silverExpiresAtUnixSeconds = Math.Max(silverExpiresAtUnixSeconds, 0);
        // Earlier versions kept it after the booster had run out, and under a wrong date it would hold the clock for good.
        lastObservedUtcUnixSeconds = silverExpiresAtUnixSeconds > 0 ? Math.Max(lastObservedUtcUnixSeconds, 0) : 0;
    }
}
