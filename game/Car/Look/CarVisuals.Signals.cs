/*
 * Drives the brake lights and hazard blinkers, each through the light controller and through the
 * alpha of glow sprites. UpdateBrakeLights holds and fades the pedal pressure, while FlashHazards
 * starts a timer that UpdateBlinkers counts down, toggling the lamps. InitializeLamps must run
 * while the sprites still have their authored alphas, because ScaleAlphas multiplies those and not
 * the current ones.
 */
using Vantor.Car.Effects;

namespace Vantor.Car.Look;

// Brake lights and hazard blinkers.
public sealed partial class CarVisuals
{
    const float LeastBrakePressure = 0.01f;
    /// <summary>
    /// Full braking therefore shows a sprite at 1 + 3 = 4 times its authored alpha.
    /// </summary>
    const float BrakeGlowBoost = 3;    // on top of the tail lamps' own glow

    [Authored] public List<GlowSprite> brakeLights = [];
    [Authored] float brakeLightFadeDuration = 0.12f, brakeLightHoldDuration = 0.2f;
    [Authored] public List<GlowSprite> blinkerLights = [];
    [Authored] float blinkerActiveDuration = 3, blinkerFlashInterval = 0.25f;

    CarLightController? carLightController;
    bool blinkerFlashOn;
    float brakeLightOffTimer, brakeLightHeldPressure, brakeLightBlend;
    /// <summary>
    /// FlashHazards sets the flash timer to 0, so the next update toggles at once.
    /// </summary>
    float blinkerActiveTimer, blinkerFlashTimer;
    float[] brakeLightStartingAlphas = [], blinkerOnAlphas = [];

    /// <summary>
    /// A destroyed controller is turned into null and looked up again.
    /// </summary>
    CarLightController? LightController => carLightController = carLightController.OrNull() ?? Node.Get<CarLightController>();

    public void SetReplayBrakeSignal(bool signal, float deltaTime) => UpdateBrakeLights(Math.Max(deltaTime, 0), signal);

    public void UpdateBrakeLights(float dt, bool signal) => UpdateBrakeLights(dt, signal ? 1f : 0f);

    /// <summary>
    /// They show the hardest braking until the pedal has been up for a moment: brakes that are felt for in a bend would make them flicker.
    /// </summary>
    public void UpdateBrakeLights(float dt, float pressure)
    {
        bool isBraking = pressure > LeastBrakePressure;
        brakeLightOffTimer = isBraking ? 0 : brakeLightOffTimer + dt;
        // The held value is the lower bound, so it can only rise while braking: 0.8 followed by
        // 0.3 stays 0.8. It never passes 1, which keeps the bounds in order.
        if (isBraking) brakeLightHeldPressure = Math.Clamp(pressure, brakeLightHeldPressure, 1);
        else if (brakeLightOffTimer >= brakeLightHoldDuration) brakeLightHeldPressure = 0;

        // A full fade takes 0.12 s, so the lamps are dark about 0.32 s after full braking ends.
        brakeLightBlend = Maths.MoveTowards(brakeLightBlend, brakeLightHeldPressure, dt / Math.Max(brakeLightFadeDuration, 0.01f));
        LightController?.SetSignal(CarLightSignal.Brake, brakeLightBlend);
        ScaleAlphas(brakeLights, brakeLightStartingAlphas, 1 + BrakeGlowBoost * brakeLightBlend);
    }

    /// <summary>What a wall strike sets off.</summary>
    public void FlashHazards() => (blinkerActiveTimer, blinkerFlashTimer) = (blinkerActiveDuration, 0);

    public void UpdateBlinkers(float dt)
    {
        if (blinkerActiveTimer <= 0)
        {
            SetBlinkerPhase(false);
            return;
        }
        blinkerActiveTimer -= dt;
        blinkerFlashTimer -= dt;
        if (blinkerFlashTimer > 0) return;
        // Restarted and not carried over, so a long frame toggles once at most.
        blinkerFlashTimer = blinkerFlashInterval;
        SetBlinkerPhase(!blinkerFlashOn);
    }

    void InitializeLamps()
    {
        // Dead sprites get a 0, which keeps the array indices in line with the list.
        brakeLightStartingAlphas = [.. brakeLights.Select(glow => glow.OrNull()?.Alpha ?? 0)];
        blinkerOnAlphas = [.. blinkerLights.Select(glow => glow.OrNull()?.Alpha ?? 0)];
        ApplyHeadlightTint();
        LightController?.SetHeadlights(headlightsOn);
        LightController?.SetBrake(false);
        // Comes after the alphas are recorded, because it sets the blinker sprites to 0.
        SetBlinkerPhase(false);
    }

    void SetBlinkerPhase(bool lit)
    {
        blinkerFlashOn = lit;
        LightController?.SetBlinkers(lit ? 1 : 0);
        ScaleAlphas(blinkerLights, blinkerOnAlphas, lit ? 1 : 0);
    }

    static void ScaleAlphas(List<GlowSprite> glows, float[] authored, float scale)
    {
        for (int i = 0; i < glows.Count; i++)
        {
            // Sprites added after the recording have no entry and count as 1.
            if (glows[i].IsAlive()) glows[i].Alpha = (i < authored.Length ? authored[i] : 1) * scale;
        }
    }
}
