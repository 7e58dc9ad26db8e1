namespace Vantor.Server;

/// <summary>Counts in memory how often each caller came within a window, and forgets all when the window turns.</summary>
public sealed class RateLimiter(int limit, long window)
{
    readonly Dictionary<string, int> counts = [];
    long current;

    public void Admit(string caller, long now)
    {
        lock (counts)
        {
            Turn(now);
            if ((counts[caller] = counts.GetValueOrDefault(caller) + 1) > limit) throw Refusal.RateLimited;
        }
    }

    /// <summary>Forgets the callers of a past window though nobody came since.</summary>
    public void Sweep(long now)
    {
        lock (counts) Turn(now);
    }

    void Turn(long now)
    {
        if (now / window != current) counts.Clear();
        current = now / window;
    }
}
