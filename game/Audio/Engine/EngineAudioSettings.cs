namespace Vantor.Audio;

public enum TurboAudioArchitecture { Auto, Single, TwinParallel, TwinSequential, TwinScroll }

/// <summary>How a car model's engine sounds as it leaves the factory.</summary>
public sealed class EngineAudioSettings
{
    public ProceduralEngineAudio.EngineVariant engineVariant;
    public ProceduralEngineAudio.MufflerVariant mufflerVariant;
    public TurboAudioArchitecture turboArchitecture;
}
