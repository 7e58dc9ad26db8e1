/*
 * Holds the numbers that turn scrub and speed into loudness, pitch and filter colour. Most are
 * read afresh each frame and so can be tuned while the voice plays, but the loop itself is chosen
 * in Start.
 */
namespace Vantor.Audio;

// How the tyres answer a slide. Speeds are in m/s, rates in 1/s, frequencies in Hz.
public sealed partial class ProceduralTyreAudio
{
    [Authored] public TyreSquealTimbre timbre = new();
    [Authored] public bool generateOnStart = true, autoPlay = true;
    [Authored] public AudioClip bakedClip;
    [Authored] public bool useBakedClipAtRuntime = true;

    [Authored] public float masterVolume = 0.24f;
    [Authored] public bool useCarStateForVolume = true;
    /// <summary>
    /// Sideways scrub begins to count at minSpeedMs and counts in full at twice that, 5 m/s.
    /// Between the other two activity climbs evenly: a scrub of 17 m/s gives (17 - 2) / 30 = 0.5.
    /// </summary>
    [Authored] public float minSpeedMs = 2.5f, quietScrubSpeedMs = 2f, loudScrubSpeedMs = 32f;
    [Authored] public float scrubLoudnessExponent = 1f, fullSlideGain = 1.55f;
    [Authored] public float spinScrubFraction = 0.85f, burnoutScrubSpeedMs = 13f;
    [Authored] public float volumeAttackRate = 9f, volumeReleaseRate = 10f;

    [Authored] public float fullIntensitySpeedMs = 38f, pitchRiseAtFullSlide = 0.05f, pitchRiseAtFullSpeed = 0.03f, pitchResponseRate = 9f;
    [Authored] public float playbackPitchFromSpeed, playbackPitchFromLatVel;
    /// <summary>
    /// Before any rise the loop plays at 0.8 at rest and at 0.9 at 27.78 m/s.
    /// </summary>
    [Authored] public float lowSpeedPlaybackRate = 0.8f, fullPlaybackRateSpeedMs = 55.56f, lowPassFullSpeedMs = 55.56f;

    [Authored] public bool enableReactiveEffects = true, autoCreateFiltersAtRuntime = true;
    [Authored] public float reactiveResponseRate = 12f;
    [Authored] public float lowPassClosedCutoff = 1800f, lowPassOpenCutoff = 7800f, highPassBaseCutoff = 120f, highPassActiveCutoff = 650f;
    [Authored] public float baseDistortion = 0.03f, scrapeDistortion = 0.24f, slideIntensityDistortion = 0.18f;
    [Authored] public float reactiveFlutterPitchDepth = 0.018f, reactiveFlutterRateMin = 6f, reactiveFlutterRateMax = 21f;
    [Authored] public float scrapePitchLift = 0.02f, stereoPanFromSteer = 0.18f;
}
