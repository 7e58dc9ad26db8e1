namespace Vantor.Audio;

/// <summary>Tells a voice on the mixer's thread to fade out while the game's frames stand still, rather than drone on.</summary>
public sealed class MainThreadAudioWatchdog
{
    public const double StaleAfterSeconds = 0.15;

    readonly AudioFilterHeartbeat _frames = new();
    volatile bool _armed;

    public float TargetLevel => _armed && _frames.SecondsSincePulse > StaleAfterSeconds ? 0f : 1f;

    public void Arm()
    {
        _frames.Pulse();
        _armed = true;
    }

    public void Pulse() => _frames.Pulse();
}
