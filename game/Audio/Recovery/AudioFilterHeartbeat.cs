namespace Vantor.Audio;

/// <summary>When something last ran. Any thread may pulse and ask.</summary>
public sealed class AudioFilterHeartbeat
{
    double lastPulse = double.NegativeInfinity;

    /// <summary>Infinite before the first pulse.</summary>
    public double SecondsSincePulse => AudioSystem.WatchTime - Volatile.Read(ref lastPulse);

    public void Pulse() => Volatile.Write(ref lastPulse, AudioSystem.WatchTime);
}
