namespace Vantor.Engine;

/// <summary>The ears: spatial sources are heard from the pose of this node. Of several, the one enabled last listens.</summary>
public sealed class AudioListener : Component
{
    static readonly List<AudioListener> running = [];

    public static AudioListener? Current => running is [.., var last] ? last : null;

    /// <summary>Holds every source that does not ignore it.</summary>
    public static bool Paused
    {
        get => AudioSystem.Renderer.GlobalPause;
        set => AudioSystem.Renderer.GlobalPause = value;
    }

    protected override void OnEnable() => running.Add(this);

    protected override void OnDisable() => running.Remove(this);
}
