/*
 * Holds the clips, gains, pitches, delays and fades for the sound of a boost as one asset, which
 * Load fetches through a shared KeptAsset. Values that depend on the boost's colour are PerColour
 * triples, read with At at a position on the colour scale. The fields are plain data: no value is
 * limited or checked here.
 */
namespace Vantor.Data;

/// <summary>The sound that a boost lays over the engine. Times are in seconds.</summary>
public sealed class NitroAudioSettings : Asset
{
    static readonly KeptAsset<NitroAudioSettings> Kept = new("NitroAudioSettings");

    public AudioClip ignition, turbineRise, jetLoop, airLoop, shutdown, whineRelease;
    public float overlayGain = 1;
    public float engineCoreNitroMix = 1;
    public PerColour ignitionGain = new(0.7f, 0.85f, 1);
    public PerColour riseGain = new(0.5f, 0.75f, 1);
    public PerColour jetGain = new(0.55f, 0.8f, 1);
    public PerColour airGain = new(0.4f, 0.65f, 0.85f);
    public PerColour shutdownGain = new(0.45f, 0.5f, 0.55f);
    public PerColour jetCutoffHz = new(6500, 11000, 22000);
    public PerColour jetPitch = new(0.97f, 1, 1.03f);
    public PerColour risePitch = new(0.96f, 1, 1.04f);
    public float jetWaver = 0.012f;
    public float jetWaverHz = 0.7f;
    public PerColour whineGain = new(0.75f, 0.9f, 1);
    public PerColour whinePitch = new(0.96f, 1, 1.04f);
    public float whineDelay = 0.02f, ignitionDelay = 0.01f, riseDelay = 0.05f, jetDelay = 0.12f, airDelay = 0.15f;
    public float loopFadeIn = 0.13f;
    public float riseHandoverStart = 0.85f;
    public float riseHandoverSeconds = 0.3f;
    public float endFade = 0.14f, interruptFade = 0.06f, suspendFade = 0.12f;

    public static NitroAudioSettings? Load() => Kept.Load();

    /// <summary>One value for each colour of boost.</summary>
    public struct PerColour(float blue, float purple, float red)
    {
        /// <summary>
        /// The constructor's parameters only seed these fields. At reads the fields, so a later
        /// edit to one takes effect. For jetGain, position 2.5 lies halfway from purple to red and
        /// gives 0.9.
        /// </summary>
        public float blue = blue, purple = purple, red = red;

        /// <summary>Blue stands at 1, purple at 2 and red at 3.</summary>
        public readonly float At(float position) =>
            position <= 2 ? Maths.Lerp(blue, purple, position - 1) : Maths.Lerp(purple, red, position - 2);
    }
}
