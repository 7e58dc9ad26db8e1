using Vantor.Save;

namespace Vantor.UI.Hud;

/// <summary>How the moments of a race feel in the hand.</summary>
public static class HudHaptics
{
    const float DriftBankInterval = 0.25f, WallHitInterval = 0.2f;

    static float nextDriftBankAt, nextWallHitAt;

    public static void CountdownTick() => Haptics.Light();

    public static void Go() => Haptics.Medium();

    public static void NitroFired() => Haptics.Medium();

    public static void Finish() => Haptics.Heavy();

    public static void WallHit()
    {
        if (Gate(ref nextWallHitAt, WallHitInterval)) Haptics.Medium();
    }

    public static void DriftBank()
    {
        if (Gate(ref nextDriftBankAt, DriftBankInterval)) Haptics.Light();
    }

    // A time further off than one interval dates from before the clock was reset.
    static bool Gate(ref float nextAt, float interval)
    {
        float now = Time.UnscaledNow;
        if (now < nextAt && nextAt <= now + interval) return false;
        nextAt = now + interval;
        return true;
    }
}
