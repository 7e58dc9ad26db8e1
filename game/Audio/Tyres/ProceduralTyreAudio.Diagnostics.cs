/*
 * Shows the tyre state, the smoothed values and the audio source to a reader without changing
 * them, with a fixed number in place of a component that is absent.
 */
namespace Vantor.Audio;

// What the voice is doing, for whoever tunes it.
public sealed partial class ProceduralTyreAudio
{
    public float DebugSpeedMs => tyres.Speed;
    public float DebugLateralScrubMs => tyres.LateralScrub;
    public float DebugSpinScrubMs => tyres.SpinScrub;
    public float DebugScrub01 => activity;
    public float DebugTargetVolume => targetVolume;
    public float DebugFilterGain => audioSource?.Volume ?? 0f;
    public bool DebugIs2D => audioSource is not { Spatial: true };
    /// <summary>
    /// A missing source also counts as 2D, so it is tested first and gives -1 rather than 0.
    /// </summary>
    public float DebugSpatialBlend => audioSource == null ? -1f : DebugIs2D ? 0f : 1f;
    public float DebugLowPassOpen01 => speedOpening;
    public float DebugLowPassHz => lowPassFilter?.Cutoff ?? 0f;
    public float DebugListenerDistance => AudioListener.Current is { } ears ? Vector3.Distance(ears.Node.Position, Node.Position) : -1f;
    public bool DebugHasSmokeSource => liveSmoke.IsAlive();
    public bool DebugSourcePlaying => audioSource is { IsPlaying: true };
    public float DebugPlaybackPitch => audioSource?.Pitch ?? 1f;
}
