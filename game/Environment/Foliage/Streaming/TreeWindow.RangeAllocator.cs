/*
 * Tracks which slots of a linear store are taken, without touching the store itself. TryAllocate
 * shrinks a gap or raises Top; Free adds a gap, joins it with its neighbours and lowers Top when
 * the last gap reaches it. Callers must keep start and length, since only the gaps are recorded
 * here, and give each run back once.
 */
namespace Vantor.Environment;

public sealed partial class TreeWindow
{
    /// <summary>Hands out runs of slots: from the smallest gap that fits, else from the top.</summary>
    public sealed class RangeAllocator
    {
        /// <summary>In order; none touches another or the top.</summary>
        readonly List<(int Start, int Length)> free = [];

        public int Top { get; private set; }
        public int Capacity { get; private set; }
        public int FreeBelowTop { get; private set; }
        public int Used => Top - FreeBelowTop;
        public int LargestFree => free.Count == 0 ? 0 : free.Max(block => block.Length);

        /// <summary>
        /// Forgets every run handed out, so none from before may be freed afterwards.
        /// </summary>
        public void Reset(int capacity)
        {
            free.Clear();
            (Top, FreeBelowTop, Capacity) = (0, 0, capacity);
        }

        public void ReserveBlocks(int blocks) => free.EnsureCapacity(blocks);

        public bool TryAllocate(int length, out int start)
        {
            int best = -1;
            // With gaps of 10 and 6, a request for 5 takes the 6 and leaves a gap of 1.
            for (int i = 0; i < free.Count; i++)
                if (free[i].Length >= length && (best < 0 || free[i].Length < free[best].Length)) best = i;

            if (best < 0)
            {
                // A request that does not fit below Capacity gives -1 and changes nothing.
                start = Top + length <= Capacity ? Top : -1;
                if (start >= 0) Top += length;
                return start >= 0;
            }
            start = free[best].Start;
            FreeBelowTop -= length;
            if (free[best].Length == length) free.RemoveAt(best);
            else free[best] = (start + length, free[best].Length - length);
            return true;
        }

        public void Free(int start, int length)
        {
            if (length < 1) return;
            int place = 0;
            while (place < free.Count && free[place].Start < start) place++;
            free.Insert(place, (start, length));
            FreeBelowTop += length;
            // The next gap is joined first: that removes only the entry behind place, so place - 1
            // still names the gap before.
            JoinWithNext(place);
            JoinWithNext(place - 1);

            // With Top 30 and a gap at 10 of length 10, freeing 20 to 30 joins both into one of
            // length 20; it ends at Top, so Top falls to 10 and FreeBelowTop to 0.
            var last = free[^1];
            if (last.Start + last.Length != Top) return;
            (Top, FreeBelowTop) = (last.Start, FreeBelowTop - last.Length);
            free.RemoveAt(free.Count - 1);
        }

        void JoinWithNext(int place)
        {
            if (place < 0 || place + 1 >= free.Count || free[place].Start + free[place].Length != free[place + 1].Start) return;
            free[place] = (free[place].Start, free[place].Length + free[place + 1].Length);
            free.RemoveAt(place + 1);
        }
    }
}
