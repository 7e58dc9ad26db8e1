/*
 * Turns the tyre state into volume, pitch, pan and filter settings. OnFrame calls UpdateVolume
 * first, because it sets the activity and variation that the other two read, then UpdatePitch, and
 * last UpdateReactiveEffects, which adds its flutter to the pitch just written. The smoothed
 * fields carry over from frame to frame.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Audio;

// From the tyres' state to the source and its filters.
public sealed partial class ProceduralTyreAudio
{
    // The gap between the two keeps the voice from toggling.
    const float PauseBelow = 0.0012f, ResumeAbove = 0.002f;
    const float LowestPitch = 0.25f, HighestPitch = 2f;

    float activity, targetVolume, smoothedVolume, basePitch = 1f;
    float variationTime, variation = 0.5f;
    float smoothedActivity, smoothedScrape, speedOpening, flutterPhase;

    void UpdateVolume(float dt)
    {
        activity = useCarStateForVolume && HasCarState ? Activity() : 0f;
        variationTime += dt * (0.32f + 0.58f * activity);
        variation = Clamp01(0.7f * Noise.Perlin(timbre.seed * 0.0137f, variationTime)
            + 0.3f * Noise.Perlin(timbre.seed * 0.0211f + 17.3f, variationTime * 0.43f));
        float loudness = MathF.Pow(activity, Math.Max(0.5f, scrubLoudnessExponent)) * Math.Max(0f, fullSlideGain);
        // At full activity and a variation of 0.5 the defaults give 0.24 * 1.55 * 0.93 = 0.35.
        targetVolume = useCarStateForVolume ? Clamp01(masterVolume * loudness * (0.82f + 0.22f * variation)) : masterVolume;
        smoothedVolume =
            Smooth.Towards(smoothedVolume, targetVolume, targetVolume > smoothedVolume ? volumeAttackRate : volumeReleaseRate, dt);
        audioSource.Volume = smoothedVolume;
        PauseWhileSilent();
    }

    float Activity()
    {
        float gate = Clamp01((tyres.Speed - minSpeedMs) / Math.Max(0.01f, minSpeedMs));
        // The gate silences sideways scrub at a crawl but leaves spin alone, so a burnout on the
        // spot is heard.
        float scrub = Math.Max(gate * tyres.LateralScrub, tyres.SpinScrub);
        return InverseLerp(quietScrubSpeedMs, Math.Max(loudScrubSpeedMs, quietScrubSpeedMs + 1f), scrub);
    }

    /// <summary>
    /// Pausing waits until the smoothed volume has sunk too, so a squeal fades out instead of being
    /// cut off. Resuming looks at the target alone, since the smoothed volume starts low.
    /// </summary>
    void PauseWhileSilent()
    {
        if (silencePaused && targetVolume > ResumeAbove)
        {
            silencePaused = false;
            audioSource.Resume();
            // The filter may not have been called during the pause; a fresh pulse keeps that gap
            // from being taken for a stall.
            filterHeartbeat.Pulse();
        }
        else if (audioSource.IsPlaying && (silencePaused || Math.Max(targetVolume, smoothedVolume) <= PauseBelow))
        {
            silencePaused = true;
            audioSource.Pause();
        }
    }

    void UpdatePitch(float dt)
    {
        float rate = Lerp(Clamp(lowSpeedPlaybackRate, LowestPitch, 1f), 1f, ShareOf(fullPlaybackRateSpeedMs));
        float rise = tyres.Speed * playbackPitchFromSpeed + tyres.LateralVelocity * playbackPitchFromLatVel
            + activity * (pitchRiseAtFullSlide + (variation - 0.5f) * 0.025f) + ShareOf(fullIntensitySpeedMs) * pitchRiseAtFullSpeed;
        basePitch = Smooth.Towards(basePitch, rate * (1f + rise), Math.Max(0.01f, pitchResponseRate), dt);
        audioSource.Pitch = Clamp(basePitch, LowestPitch, HighestPitch);
    }

    void UpdateReactiveEffects(float dt)
    {
        lowPassFilter?.Enabled = enableReactiveEffects;
        highPassFilter?.Enabled = enableReactiveEffects;
        distortionFilter?.Enabled = enableReactiveEffects;
        // Centred before the early return, so that switching the effects off does not leave the
        // source panned.
        audioSource.Pan = 0f;
        if (!enableReactiveEffects) return;

        float share = Smooth.Factor(Math.Max(0.01f, reactiveResponseRate), dt);
        smoothedActivity = Lerp(smoothedActivity, activity, share);
        smoothedScrape = Lerp(smoothedScrape, tyres.Scraping ? 1f : 0f, share);
        speedOpening = Lerp(speedOpening, ShareOf(lowPassFullSpeedMs), share);
        float surface = 0.88f + 0.18f * variation;
        float bright = Clamp01((0.18f * smoothedScrape + 0.82f * MathF.Sqrt(smoothedActivity)) * surface);

        // Speed opens the low-pass, not the slide: at full speed and a surface of 0.97 the cutoff
        // is 1800 + 6000 * 0.97 = 7620 Hz.
        lowPassFilter?.Cutoff = Lerp(lowPassClosedCutoff, lowPassOpenCutoff, surface * speedOpening);
        highPassFilter?.Cutoff = Lerp(highPassBaseCutoff, highPassActiveCutoff, bright);
        highPassFilter?.Resonance = 1f + 0.2f * smoothedScrape;
        distortionFilter?.Level = Clamp01(baseDistortion + smoothedActivity * slideIntensityDistortion + smoothedScrape * scrapeDistortion);

        // The phase is wrapped and accumulated, so a change of flutter rate bends the wave without
        // a jump.
        flutterPhase = Repeat(flutterPhase + Tau * Lerp(reactiveFlutterRateMin, reactiveFlutterRateMax, bright) * dt, Tau);
        float flutter = MathF.Sin(flutterPhase) * reactiveFlutterPitchDepth * smoothedActivity;
        // UpdatePitch rewrites the pitch from basePitch each frame, so these additions do not pile
        // up.
        audioSource.Pitch = Clamp(audioSource.Pitch + flutter + smoothedScrape * scrapePitchLift, LowestPitch, HighestPitch);
        audioSource.Pan = tyres.Steer * stereoPanFromSteer * smoothedActivity;
    }

    float ShareOf(float fullSpeed) => Clamp01(tyres.Speed / Math.Max(1f, fullSpeed));
}
