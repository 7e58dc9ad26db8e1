/*
 * Carries a part's changes as amounts to add, switches to turn on and an optional architecture, so
 * that many parts fold into one through Combine. A default value changes nothing, which lets
 * ForcedInductionAudioResolver start its fold from it. The sums are not limited here; the resolver
 * clamps the finished profile.
 */
namespace Vantor.Audio;

/// <summary>What one upgrade changes about the sound of a turbo or supercharger.</summary>
public struct ForcedInductionAudioModifier(
    TurboAudioArchitecture turboArchitecture = TurboAudioArchitecture.Auto, bool compressorSurge = false,
    bool preferSequentialWhenTwin = false, float turboSizeDelta = 0, float turboResponseDelta = 0, float boostDelta = 0,
    float chargeVolumeDelta = 0)
{
    public TurboAudioArchitecture turboArchitecture = turboArchitecture;    // Auto: no change
    /// <summary>
    /// Combine joins the switches by "or", so one part can turn a switch on and no other part can
    /// turn it off again.
    /// </summary>
    public bool compressorSurge = compressorSurge;
    public bool preferSequentialWhenTwin = preferSequentialWhenTwin;
    /// <summary>
    /// The amounts are signed: a large turbo can add 0.30 to the size and take 0.18 from the
    /// response.
    /// </summary>
    public float turboSizeDelta = turboSizeDelta;
    public float turboResponseDelta = turboResponseDelta;
    public float boostDelta = boostDelta;
    public float chargeVolumeDelta = chargeVolumeDelta;

    public TurboAudioArchitecture TurboArchitecture => turboArchitecture;
    public bool CompressorSurge => compressorSurge;
    public bool PreferSequentialWhenTwin => preferSequentialWhenTwin;
    public float TurboSizeDelta => turboSizeDelta;
    public float TurboResponseDelta => turboResponseDelta;
    public float BoostDelta => boostDelta;
    public float ChargeVolumeDelta => chargeVolumeDelta;

    /// <summary>Both changes at once; the later one decides the architecture.</summary>
    public static ForcedInductionAudioModifier Combine(ForcedInductionAudioModifier a, ForcedInductionAudioModifier b) => new(
        b.turboArchitecture == TurboAudioArchitecture.Auto ? a.turboArchitecture : b.turboArchitecture,
        a.compressorSurge || b.compressorSurge,
        a.preferSequentialWhenTwin || b.preferSequentialWhenTwin,
        a.turboSizeDelta + b.turboSizeDelta,
        a.turboResponseDelta + b.turboResponseDelta,
        a.boostDelta + b.boostDelta,
        a.chargeVolumeDelta + b.chargeVolumeDelta);
}
