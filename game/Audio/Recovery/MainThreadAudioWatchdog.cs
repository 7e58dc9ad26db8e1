namespace Vantor.Audio;

/// <summary>Tells a voice on the mixer's thread to fade out while the game's frames stand still, rather than drone on.</summary>
public sealed class MainThreadAudioWatchdog
{
    public const double StaleAfterSeconds = 0.15;

    readonly AudioFilterHeartbeat frames = new();
    volatile bool armed;

    public float TargetLevel => armed && frames.SecondsSincePulse > StaleAfterSeconds ? 0f : 1f;

    public void Arm()
    {
        frames.Pulse();
        armed = true;
    }

    public void Pulse() => frames.Pulse();
}
