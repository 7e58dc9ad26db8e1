/*
 * Splits the bytes that the current thread allocates among the methods and types which
 * GameLoop.Working reports. Note is called at the start and the end of each piece of work and
 * keeps a stack, so that nested work is charged to itself and not to its caller. EndFrame closes a
 * frame and adds to the totals, and Report prints them with the remainder that no work accounts
 * for. The counter belongs to one thread, so the constructor, Note and EndFrame have to run on the
 * same one.
 */
using System.Reflection;

namespace Vantor.Tools;

/// <summary>Who makes garbage on the main thread, frame by frame.</summary>
public sealed class Allocations : IDisposable
{
    const int Named = 30;

    /// <summary>
    /// Keyed by the method for a delegate and by the type for other workers. Times counts only the
    /// turns that allocated something.
    /// </summary>
    readonly Dictionary<MemberInfo, (long Bytes, int Times)> sums = new(512);
    /// <summary>
    /// Start is the counter when the work began, Within the bytes to leave out of its own share:
    /// those of nested work and of Note itself.
    /// </summary>
    readonly Stack<(long Start, long Within)> working = new(64);
    long all, frameStart;
    int frames, without;

    public Allocations()
    {
        GameLoop.Working += Note;
        frameStart = GC.GetAllocatedBytesForCurrentThread();
    }

    public void Dispose() => GameLoop.Working -= Note;

    /// <summary>After each frame.</summary>
    public void EndFrame()
    {
        long bytes = GC.GetAllocatedBytesForCurrentThread() - frameStart;
        (all, frames, without) = (all + bytes, frames + 1, without + (bytes == 0 ? 1 : 0));
        // Read afresh instead of reusing the value above, so that what is allocated between the
        // two readings falls into no frame.
        frameStart = GC.GetAllocatedBytesForCurrentThread();
    }

    public void Report(string name)
    {
        Bench.Report($"{name}: frames that allocate nothing", without, $"of {frames}");
        foreach (var (who, (bytes, times)) in sums.OrderByDescending(static entry => entry.Value.Bytes).Take(Named))
            Console.WriteLine($"{bytes,10} bytes in {times,5} turns  {who.DeclaringType?.FullName} {who.Name}");
        Console.WriteLine($"{all - sums.Values.Sum(static sum => sum.Bytes),10} bytes elsewhere, such as in drawing");
    }

    // What one calls in turn is the other's. Whatever this itself should allocate is taken out again.
    void Note(object worker, bool ended)
    {
        long now = GC.GetAllocatedBytesForCurrentThread();
        if (!ended) working.Push((now, 0));
        else if (working.TryPop(out var work))
        {
            // With a start at 1000, a counter of 1500 and 200 bytes within, the whole is 500 and
            // its own share 300.
            long whole = now - work.Start, own = whole - work.Within;
            if (own > 0)
            {
                MemberInfo who = worker is Delegate subscriber ? subscriber.Method : worker.GetType();
                var (bytes, times) = sums.GetValueOrDefault(who);
                sums[who] = (bytes + own, times + 1);
            }
            // The entry is a value, so it is popped and pushed again to change it. The outer work
            // must leave out the whole of the inner one, not just its own share, plus what Note
            // has allocated since it read the counter.
            if (working.TryPop(out var outer)) working.Push((outer.Start, outer.Within + whole + GC.GetAllocatedBytesForCurrentThread() - now));
        }
        // Moving the start of the frame forward keeps Note's own garbage out of the bytes that
        // EndFrame counts.
        frameStart += GC.GetAllocatedBytesForCurrentThread() - now;
    }
}
