/*
 * Holds the tunable levels, speeds and rates that the ambience reads, with defaults for a settings
 * asset that leaves them out. LoadDefault fetches the shared asset through Kept, and Master and
 * RuleOrFallback turn raw fields into values that callers can use directly. Code that edits the
 * fields while the game runs has to call MarkChanged, since nothing here notices a change by
 * itself.
 */
namespace Vantor.Audio;

/// <summary>The levels and rules of the world's sound that hold everywhere.</summary>
public sealed class AmbienceSettings : Asset
{
    public const string ResourcePath = "AmbienceSettings";

    static readonly KeptAsset<AmbienceSettings> Kept = new(ResourcePath);

    public float masterVolume = 1f;
    public bool muted, playWhileFinished, playDuringReplay;
    public AmbienceProfile garageProfile;
    public float bedCrossfadeSeconds = 2f;
    public float speedMinKmh = 20f, speedRangeKmh = 140f, speedSmoothSeconds = 0.4f;
    public float rainSpeedSlope = -0.65f;
    public float spotGainJitterDb = 3f, spotPanMin = 0.3f, spotPanMax = 0.8f;

    public AudioClip[] whooshClips = [];
    public float whooshMinKmh = 80f, whooshFullKmh = 250f;
    public float whooshRateMin = 0.2f, whooshRateMax = 2.2f, whooshRateCurve = 1.6f;    // a second
    public float whooshMinGapSeconds = 0.15f;
    public float whooshGainMin = 0.0375f, whooshGainMax = 0.12f, whooshGainJitterDb = 3f;
    public float whooshPanMin = 0.25f, whooshPanMax = 0.6f;
    public float whooshPitchMin = 0.78f, whooshPitchMax = 0.9f, whooshPitchJitter = 0.04f;

    public AmbienceCategoryRule[] categoryRules = AmbienceCategoryRule.CreateDefaults();

    /// <summary>Rises with each <see cref="MarkChanged"/>; the ambience then chooses its sounds again.</summary>
    public static int Version { get; private set; }

    /// <summary>
    /// Muting wins over the volume, and a volume outside 0 to 1 is clamped.
    /// </summary>
    public float Master => muted ? 0f : Maths.Clamp01(masterVolume);

    public static AmbienceSettings? LoadDefault() => Kept.Load();

    public static void MarkChanged() => Version++;

    /// <summary>
    /// The first match wins, so a second rule for the same category has no effect. A missing array
    /// or empty entries give null, which RuleOrFallback replaces with a newly made rule.
    /// </summary>
    public AmbienceCategoryRule? GetRule(AmbienceCategory category) => categoryRules?.FirstOrDefault(rule => rule?.category == category);

    public AmbienceCategoryRule RuleOrFallback(AmbienceCategory category) => GetRule(category) ?? AmbienceCategoryRule.Fallback(category);
}
