/*
 * Moves the card's disc and bars by the frame time that OnFrame passes in, not by the sound. The
 * bars get new target heights once per equalizerStepSeconds and glide towards them in between;
 * Show sets the clock to zero, so the first frame chooses targets at once.
 */
namespace Vantor.Audio;

// The turning disc and the bouncing bars.
public sealed partial class RadioNowPlayingPresenter
{
    [Authored] UiRect disc;
    [Authored] float discDegreesPerSecond = 22f;
    [Authored] UiRect[] equalizerBars = [];
    [Authored] Vector2 equalizerBarHeight = new(36f, 96f);    // lowest, highest
    [Authored] float equalizerStepSeconds = 0.085f, equalizerResponse = 14f;

    /// <summary>
    /// OnCreate makes this as long as equalizerBars, and the two share their index.
    /// </summary>
    float[] barTargets;
    float discAngle, equalizerTime, nextEqualizerStep;

    void TurnDisc(float dt)
    {
        discAngle = Maths.Repeat(discAngle + dt * discDegreesPerSecond, 360f);
        disc.Node.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -discAngle * Maths.Deg2Rad);
    }

    void AnimateEqualizer(float dt)
    {
        equalizerTime += dt;
        bool steps = equalizerTime >= nextEqualizerStep;
        if (steps) nextEqualizerStep = equalizerTime + equalizerStepSeconds;
        for (int i = 0; i < equalizerBars.Length; i++)
        {
            if (steps) barTargets[i] = Maths.Lerp(equalizerBarHeight.X, equalizerBarHeight.Y, LevelOfBar(i, equalizerTime));
            if (equalizerBars[i] is { } bar) bar.Height = Smooth.Towards(bar.Height, barTargets[i], equalizerResponse, dt);
        }
    }

    static float LevelOfBar(int bar, float time)
    {
        // The swell lies between 0 and 1, with a phase and pace that differ from bar to bar. Bar 0
        // at time 0 has 0.5, which adds 0.21 to the noise.
        float swell = 0.5f + 0.5f * MathF.Sin(0.67f * bar + (0.07f * bar + 2.15f) * time);
        return 0.7f * Noise.Perlin(0.283f * bar + 2.37f, 1.31f * time) + 0.42f * swell;
    }
}
