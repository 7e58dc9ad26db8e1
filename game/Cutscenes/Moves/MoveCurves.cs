namespace Vantor.Cutscenes;

/// <summary>How much of its way a car has made at a share u of its time. A rate is that share's slope.</summary>
static class MoveCurves
{
    const float DriveStopAccelerateShare = 0.5f, DriveAwayAccelerateShare = 0.55f, BrakeEaseSeconds = 0.3f;

    /// <summary>Gathers speed for half the time, then brakes evenly, with the bite and the release of the brake rounded.</summary>
    public static float DriveStop(float u, float seconds, out float rate)
    {
        u = Maths.Clamp01(u);
        if (u <= DriveStopAccelerateShare)
        {
            float v = 2f * u;
            rate = 2f * Maths.SmoothStep(v);
            return v * v * v * (1f - v / 2f);
        }
        float braked = 2f * (u - DriveStopAccelerateShare), left = 1f - braked;
        float rounding = Math.Clamp(BrakeEaseSeconds / Math.Max(seconds / 2f, 0.01f), 0.05f, 0.5f);
        var (speed, way) = (left, braked - braked * braked / 2f + rounding * rounding / 12f);
        if (braked <= rounding) (speed, way) = (1f - RoundedRamp(braked, rounding), braked - RoundedRampArea(braked, rounding));
        else if (left <= rounding) (speed, way) = (RoundedRamp(left, rounding), 0.5f - RoundedRampArea(left, rounding));
        rate = 2f * speed;
        return 0.5f + way;
    }

    public static float EaseInThenCruise(float u, out float rate) => RampThenCruise(u, DriveAwayAccelerateShare, out rate);

    /// <summary>Gathers speed evenly over the share "ramp", and then keeps it.</summary>
    public static float RampThenCruise(float u, float ramp, out float rate)
    {
        float cruise = 2f / (2f - ramp);
        rate = cruise * Math.Min(u / ramp, 1f);
        return u < ramp ? rate * u / 2f : cruise * (u - ramp / 2f);
    }

    public static float HermiteShare(float u, float startRate, float endRate) =>
        Maths.Hermite(0f, startRate, 1f, endRate, Maths.Clamp01(u));

    static float RoundedRamp(float z, float r) => z * z * (2f / r - z / (r * r));

    static float RoundedRampArea(float z, float r) => z * z * z * (2f / (3f * r) - z / (4f * r * r));
}
