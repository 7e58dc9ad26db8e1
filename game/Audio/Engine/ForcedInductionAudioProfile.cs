namespace Vantor.Audio;

/// <summary>The turbo or supercharger that a car is heard to have. The amounts run from 0 to 1.</summary>
public struct ForcedInductionAudioProfile
{
    public CarInductionType induction;
    public TurboAudioArchitecture turboArchitecture;
    public float turboSize;
    public float turboResponse;
    public float boost;
    public float chargeVolume;
    public bool stuTuTuEnabled;    // the turbo flutters when the throttle closes

    public readonly bool IsTurbo => induction == CarInductionType.Turbocharged;
}
