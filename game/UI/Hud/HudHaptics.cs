/*
 * Translates moments of a race into haptic pulses of three strengths. Wall hits and drift banks
 * pass through Gate, each with its own earliest next time, while the others fire on every call.
 */
namespace Vantor.UI.Hud;

/// <summary>How the moments of a race feel in the hand.</summary>
public static class HudHaptics
{
    const float DriftBankInterval = 0.25f, WallHitInterval = 0.2f;

    static float nextDriftBankAt, nextWallHitAt;

    static HudHaptics() => GameLoop.Resetting += static () => nextDriftBankAt = nextWallHitAt = 0f;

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

    /// <summary>
    /// A refused call does not push the time on: wall hits at 0, 0.1 and 0.21 seconds pulse at the
    /// first and the third.
    /// </summary>
    static bool Gate(ref float nextAt, float interval)
    {
        if (Time.UnscaledNow < nextAt) return false;
        nextAt = Time.UnscaledNow + interval;
        return true;
    }
}
