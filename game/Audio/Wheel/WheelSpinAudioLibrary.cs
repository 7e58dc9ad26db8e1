namespace Vantor.Audio;

/// <summary>The sounds of the prize wheel. Times are in seconds; a pitch runs from a standing reel to a flying one.</summary>
public sealed class WheelSpinAudioLibrary : Asset
{
    public const string ResourcePath = "WheelSpinAudioLibrary";

    public float masterVolume = 0.9f;
    public AudioClip spinStart;
    public float spinStartVolume = 0.89f;

    public AudioClip prizeLoop;
    public float prizeLoopVolume = 0.78f, prizeLoopDelay = 0.1f, prizeLoopFadeIn = 0.1f;
    public float prizeLoopEndsBeforeLanding = 0.83f, prizeLoopFadeOut = 0.34f;

    public AudioClip motorLoop, bearingLoop;
    public float motorVolume = 0.41f, bearingVolume = 0.23f;
    public Vector2 motorPitch = new(0.54f, 1.49f), bearingPitch = new(0.72f, 1.44f);
    public float mechanismFadeIn = 0.1f, mechanismFadeOut = 0.08f;

    public AudioClip tickFast, tickMid, tickSlow;
    public float tickFastVolume = 0.24f, tickMidVolume = 0.35f, tickSlowVolume = 0.55f;
    public float fastAbove = 0.5f, midAbove = 0.18f;
    public bool thinFastDetents = true;    // as this ends, the ticks come twice as fast at once
    public Curve tickRamp = Curve.Linear(0f, 0.6f, 1f, 1f);    // gain by the spin's progress

    public AudioClip brake, tension, lockClip;
    public float brakeVolume = 0.4f, brakeLead = 0.7f, tensionVolume = 0.32f, tensionLead = 0.49f, lockVolume = 0.78f;
    public float revealDelay = 0.2f;
    public RarityVoice[] rarities = [];

    public RarityVoice[] Rarities => rarities ?? [];

    public sealed class RarityVoice
    {
        public PrizeRarity rarity;
        public AudioClip reveal;
        public float volume = 0.89f;
    }
}
