/*
 * Adds engine, speed and impact jitter to the camera's position, so Shake has to run after the
 * frame's placement. Wall hits and scraping go through TriggerShake and share one amplitude and
 * one countdown, while the engine and speed parts follow engineShake01 and speedDolly01.
 */
namespace Vantor.Race;

public sealed partial class ChaseCameraController
{
    const float EngineShakeMeters = 0.045f, FrontEngineShakeShare = 0.55f, SpeedShakeMeters = 0.022f;
    const float SpeedShakeFrequency = 9f, ShakeFrequency = 25f, ShakeFalloff = 1.5f;
    const float ScrapeShakeIntensity = 0.05f, ScrapeShakeSeconds = 0.1f;
    const float WallHitShakeIntensityMin = 0.06f, WallHitShakeIntensityMax = 0.18f;
    const float WallHitShakeDurationMin = 0.15f, WallHitShakeDurationMax = 0.4f;

    Vector2 shakeSeed;
    float shakeTimeRemaining, shakeAmplitude;

    /// <summary>Shakes the picture by this many metres, unless a stronger shake is running.</summary>
    public void TriggerShake(float intensity, float duration)
    {
        // A running 0.18 hit drops a 0.05 scrape. An equal or stronger shake replaces both
        // strength and time, even if its time is shorter.
        if (shakeTimeRemaining > 0f && shakeAmplitude > intensity) return;
        (shakeAmplitude, shakeTimeRemaining) = (intensity, duration);
    }

    void OnWallHit(float contactSide, float severity) => TriggerShake(
        Maths.Lerp(WallHitShakeIntensityMin, WallHitShakeIntensityMax, severity),
        Maths.Lerp(WallHitShakeDurationMin, WallHitShakeDurationMax, severity));

    void ResetShake() => shakeTimeRemaining = shakeAmplitude = 0f;

    // Every frame places the camera afresh, so the offset never adds up.
    void Shake(float dt)
    {
        if (shakeTimeRemaining > 0f) shakeTimeRemaining -= dt;
        // Comes after the countdown, so a lasting scrape holds the time at its full 0.1 s unless a
        // stronger shake runs.
        if (Car is { IsScraping: true }) TriggerShake(ScrapeShakeIntensity, ScrapeShakeSeconds);

        float engine = engineShake01.Value * EngineShakeMeters * (OnBonnet ? FrontEngineShakeShare : 1f);
        float speed = SpeedShakeMeters * speedDolly01.Value * speedDolly01.Value;
        // The countdown can end below zero, and a negative base with the power 1.5 would give NaN,
        // hence the clamp.
        float impact = shakeAmplitude * MathF.Pow(Maths.Clamp01(shakeTimeRemaining), ShakeFalloff);
        Vector2 offset = Jitter(new Vector2(41f, 83f), engineShakePhase) * new Vector2(0.6f, 1f) * engine
            + Jitter(new Vector2(127f, 211f), Time.Now * SpeedShakeFrequency) * new Vector2(0.45f, 1f) * speed
            + Jitter(Vector2.Zero, Time.Now * ShakeFrequency) * impact;
        Node.Position += Node.Right * offset.X + Node.Up * offset.Y;
    }

    /// <summary>
    /// Separate lanes keep the shakes from moving in step. Noise from 0 to 1 becomes -1 to 1, so
    /// the picture moves both ways.
    /// </summary>
    Vector2 Jitter(Vector2 lane, float phase) =>
        new Vector2(Noise.Perlin(shakeSeed.X + lane.X, phase), Noise.Perlin(shakeSeed.Y + lane.Y, phase)) * 2f - Vector2.One;
}
