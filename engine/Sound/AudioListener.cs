namespace Vantor.Engine;

/// <summary>The ears: spatial sources are heard from the pose of this node. Of several, the one enabled last listens.</summary>
public sealed class AudioListener : Component
{
    static readonly List<AudioListener> running = [];

    public static AudioListener? Current => running is [.., var last] ? last : null;

    /// <summary>Holds every source that does not ignore it. They go on a frame after it has ended, so that what ends with it stays silent.</summary>
    public static bool Paused { get => AudioSystem.IsPaused; set => AudioSystem.IsPaused = value; }

    protected override void OnEnable() => running.Add(this);

    protected override void OnDisable() => running.Remove(this);
}
