namespace Vantor.Multiplayer;

/// <summary>
/// The one time line of a race: the host's clock. A guest measures how far its own is off, and drifts there so slowly that
/// nobody sees it.
/// </summary>
public sealed class RaceClock
{
    const int SampleCount = 16, SyncedSampleCount = 5;
    const double HardResetSeconds = 0.1, SlewRate = 0.02, LongestRoundTrip = 2;
    const float FastPingInterval = 0.2f, SlowPingInterval = 0.5f;

    readonly (double Offset, double Rtt)[] kept = new (double, double)[SampleCount];
    int sampleHead, samples;
    double targetOffset, lastUpdate;
    float nextPingAt;

    static RaceClock() => GameLoop.Resetting += static () => LocalClock = RealTime;

    /// <summary>This device's own clock, which no slow motion or pause touches.</summary>
    public static double LocalNow => LocalClock();

    internal static Func<double> LocalClock { get; set; } = RealTime;

    public double Now => LocalNow + Offset;

    /// <summary>When this frame began. Cars are shown and told of at that moment: by the work done since, they would tremble.</summary>
    public double Frame { get; private set; }

    public double Offset { get; private set; }
    public bool IsHost { get; private set; }
    public double Rtt { get; private set; }
    public double Jitter { get; private set; }
    public bool IsSynced => IsHost || samples >= SyncedSampleCount;

    public void Reset(bool isHost)
    {
        IsHost = isHost;
        targetOffset = 0;
        Offset = 0;
        Rtt = 0;
        Jitter = 0;
        sampleHead = 0;
        samples = 0;
        nextPingAt = 0;
        lastUpdate = LocalNow;
    }

    public bool PingDue()
    {
        if (IsHost || Time.UnscaledNow < nextPingAt) return false;
        nextPingAt = Time.UnscaledNow + (samples < SampleCount ? FastPingInterval : SlowPingInterval);
        return true;
    }

    /// <summary>Takes an answer in at the moment of its arrival. All times are of the clock of whoever stamped them.</summary>
    public void AddSample(double clientSent, double hostReceived, double hostSent)
    {
        double now = LocalNow, rtt = now - clientSent - (hostSent - hostReceived);
        if (rtt is not (>= 0 and <= LongestRoundTrip)) return;
        double offset = (hostReceived - clientSent + (hostSent - now)) / 2;
        // One of the computers slept meanwhile, and its clock stood still: all that was measured before is wrong by as much.
        if (Math.Abs(offset - targetOffset) > LongestRoundTrip) samples = sampleHead = 0;
        kept[sampleHead] = (offset, rtt);
        sampleHead = (sampleHead + 1) % SampleCount;
        samples = Math.Min(samples + 1, SampleCount);
        Smooth(rtt);

        int best = 0;
        for (int i = 1; i < samples; i++)
        {
            if (kept[i].Rtt < kept[best].Rtt) best = i;
        }
        targetOffset = kept[best].Offset;
        if (samples == 1 || Math.Abs(targetOffset - Offset) > HardResetSeconds) Offset = targetOffset;
    }

    /// <summary>As each frame begins.</summary>
    public void Tick()
    {
        double step = (LocalNow - lastUpdate) * SlewRate;
        lastUpdate = LocalNow;
        Offset += Math.Clamp(targetOffset - Offset, -step, step);
        Frame = Now;
    }

    /// <summary>For show only: the host's clock needs no correction.</summary>
    public void SetHostRtt(double seconds)
    {
        if (IsHost && seconds > 0) Smooth(seconds);
    }

    static double RealTime() => Time.Real;

    void Smooth(double rtt)
    {
        if (Rtt <= 0)
        {
            (Rtt, Jitter) = (rtt, 0);
            return;
        }
        Jitter += (Math.Abs(rtt - Rtt) - Jitter) / 8;
        Rtt += (rtt - Rtt) / 8;
    }
}
