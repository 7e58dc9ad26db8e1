namespace Vantor.App;

/// <summary>The player's choice of 30 or 60 frames a second.</summary>
public static class PerformanceController
{
    public const string TargetFrameRateKey = "settings_target_frame_rate_v1";

    const int Slow = 30, Fast = 60;

    public static int EffectiveFrameRate => ClampFrameRate(Preferences.GetInt(TargetFrameRateKey, Fast), DeviceCapabilityService.MaxFps);

    public static int ClampFrameRate(int requested, int ceiling) => Math.Min(requested <= Slow ? Slow : Fast, ceiling);

    public static void SetTargetFrameRate(int value)
    {
        Preferences.SetInt(TargetFrameRateKey, ClampFrameRate(value, Fast));
        Preferences.Save();
        ApplyCurrent();
    }

    public static void ApplyCurrent() => Application.TargetFrameRate = EffectiveFrameRate;
}
