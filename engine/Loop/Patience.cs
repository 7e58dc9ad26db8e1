using System.Diagnostics;

namespace Vantor.Engine;

/// <summary>A time limit that counts only while this program runs. After the computer slept or stood still, an answer may be just in.</summary>
public sealed class Patience(TimeSpan limit)
{
    static readonly TimeSpan longestLook = TimeSpan.FromSeconds(1);

    TimeSpan left = limit;
    long looked = Stopwatch.GetTimestamp();

    /// <summary>To be asked again and again: of the time between two looks a second counts at most.</summary>
    public bool IsOver
    {
        get
        {
            TimeSpan since = Stopwatch.GetElapsedTime(looked);
            looked = Stopwatch.GetTimestamp();
            left -= since < longestLook ? since : longestLook;
            return left <= TimeSpan.Zero;
        }
    }

    /// <summary>False when the work has not ended in time, or was no longer to be waited for.</summary>
    public static async Task<bool> Outlasts(Task work, TimeSpan limit, CancellationToken cancel = default)
    {
        for (var patience = new Patience(limit); !work.IsCompleted && !cancel.IsCancellationRequested && !patience.IsOver;)
            await Task.WhenAny(work, Task.Delay(patience.left < longestLook ? patience.left : longestLook, cancel)).ConfigureAwait(false);
        return work.IsCompleted;
    }
}
