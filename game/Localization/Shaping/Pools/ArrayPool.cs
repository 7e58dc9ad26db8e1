/*
 * Lends arrays whose lengths are powers of two, from 32 to 65536, with a separate pool for each T.
 * Rent looks in the calling thread's slot, then in the shared queue, and allocates only when both
 * are empty; Return fills them in the same order. A borrower must give up the array on Return and
 * return it once, or two borrowers could hold the same one. Rent and Return leave the statistics
 * fields alone, so LogStats shows what others count there.
 */
using System.Collections.Concurrent;
using System.Text;

namespace Vantor.Localization.Shaping;

/// <summary>Arrays to borrow, in twelve sizes: one of each waits with every thread, the rest in shared queues. None is cleared.</summary>
public static class ArrayPool<T>
{
    public const int BucketCount = 12, MinBucketSize = 32, MaxArraysPerShared = 1024;

    static readonly ConcurrentQueue<T[]>[] sharedBuckets = [.. Enumerable.Range(0, BucketCount).Select(_ => new ConcurrentQueue<T[]>())];
    static readonly int[] sharedCounts = new int[BucketCount];

    // For whoever investigates a pool and counts there.
    public static int totalRents, poolHits, poolMisses, sharedHits, totalReturns;
    public static int returnRejectedTooLarge, returnRejectedWrongSize, returnRejectedPoolFull;
    public static int cumulativeRents, cumulativeReturns, cumulativeAllocations, largestRentRequested;

    /// <summary>
    /// A static initializer would run for one thread only, so Own makes each thread's slots on
    /// first use.
    /// </summary>
    [ThreadStatic] static T[]?[]? threadLocalArrays;

    static T[]?[] Own => threadLocalArrays ??= new T[BucketCount][];

    /// <summary>-1 for a size that is too large to be pooled.</summary>
    public static int GetBucketIndex(int size)
    {
        if (size <= MinBucketSize) return 0;
        // Size 64 gives 63 / 32 = 1, so bucket 1 with length 64; size 65 gives 64 / 32 = 2, so
        // bucket 2 with length 128. Taking 1 off keeps exact powers of two in their own bucket.
        int bucket = BitOperations.Log2((uint)(size - 1) / MinBucketSize) + 1;
        return bucket < BucketCount ? bucket : -1;
    }

    public static T[] Rent(int minimumLength)
    {
        int bucket = GetBucketIndex(minimumLength);
        // Too large to pool: the array has exactly the length asked for, and Return will drop it.
        if (bucket < 0) return new T[minimumLength];
        if (Own[bucket] is { } own)
        {
            // The slot is emptied first, so that the next Rent on this thread cannot hand out the
            // same array.
            Own[bucket] = null;
            return own;
        }
        if (!sharedBuckets[bucket].TryDequeue(out T[]? shared)) return new T[MinBucketSize << bucket];
        Interlocked.Decrement(ref sharedCounts[bucket]);
        return shared;
    }

    /// <summary>An array of a size that the pool does not hand out is dropped.</summary>
    public static void Return(T[]? array)
    {
        int bucket = array == null ? -1 : GetBucketIndex(array.Length);
        // A length of 100 falls into bucket 2, whose arrays have 128, so it is dropped; Rent may
        // then rely on each bucket's full length.
        if (bucket < 0 || array!.Length != MinBucketSize << bucket) return;
        // The slot is that of the returning thread, which need not be the one that rented.
        if (Own[bucket] == null) Own[bucket] = array;
        else if (sharedCounts[bucket] < MaxArraysPerShared)
        {
            sharedBuckets[bucket].Enqueue(array);
            Interlocked.Increment(ref sharedCounts[bucket]);
        }
    }

    /// <summary>Empties the shared queues and what waits with this thread.</summary>
    public static void Clear()
    {
        Array.Clear(Own);
        foreach (var queue in sharedBuckets) queue.Clear();
        Array.Clear(sharedCounts);
    }

    public static void ResetStats()
    {
        totalRents = poolHits = poolMisses = sharedHits = totalReturns = 0;
        returnRejectedTooLarge = returnRejectedWrongSize = returnRejectedPoolFull = 0;
        cumulativeRents = cumulativeReturns = cumulativeAllocations = largestRentRequested = 0;
    }

    /// <summary>Silent while nothing has been counted.</summary>
    public static void LogStats()
    {
        if (totalRents == 0 && poolMisses == 0) return;
        var line = new StringBuilder($"[Pool<{typeof(T).Name}>] Rents:{totalRents} Hits:{poolHits} SharedHits:{sharedHits} ");
        line.Append($"Misses:{poolMisses} | Returns:{totalReturns} Active:{cumulativeRents - cumulativeReturns}");
        if (returnRejectedTooLarge + returnRejectedWrongSize + returnRejectedPoolFull > 0)
        {
            line.Append($" | Rejected: TooLarge:{returnRejectedTooLarge} WrongSize:{returnRejectedWrongSize} ");
            line.Append($"PoolFull:{returnRejectedPoolFull}");
        }
        if (largestRentRequested > 8192) line.Append($" | LargestRequest:{largestRentRequested}");
        Log.Info(line.ToString());
    }

    /// <summary>
    /// The thread's part covers the calling thread alone; the shared counts hold for all threads.
    /// </summary>
    public static string GetStats()
    {
        var text = new StringBuilder().AppendLine($"ArrayPool<{typeof(T).Name}>:");
        for (int bucket = 0; bucket < BucketCount; bucket++)
            text.AppendLine($"  [{MinBucketSize << bucket}]: ThreadLocal={(Own[bucket] == null ? 0 : 1)} Shared={sharedCounts[bucket]}");
        return text.ToString();
    }
}
