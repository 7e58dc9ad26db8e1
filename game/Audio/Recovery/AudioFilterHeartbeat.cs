namespace Vantor.Audio;

/// <summary>When something last ran. Any thread may pulse and ask.</summary>
public sealed class AudioFilterHeartbeat
{
    double _lastPulse = double.NegativeInfinity;

    /// <summary>Infinite before the first pulse.</summary>
    public double SecondsSincePulse => AudioSystem.WatchTime - Volatile.Read(ref _lastPulse);

    public void Pulse() => Volatile.Write(ref _lastPulse, AudioSystem.WatchTime);
}
