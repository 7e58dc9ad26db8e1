/*
 * Builds the arrays that a tree walk searches: branches with up to four boxed children, and leaves
 * with up to four triangles. Build gathers one box per finite triangle into a shared array, then
 * AddBranch divides ranges of it recursively, while Cut reorders each range in place so that its
 * parts stay contiguous. Leaves are first noted as ranges and get their corners only once the
 * whole tree stands. Large groups recurse on several threads, which work on disjoint ranges and
 * draw numbers from interlocked counters. Those counters are not reset, so a builder serves one
 * Build.
 */
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Vantor.Engine;

public sealed partial class TriangleTree
{
    /// <summary>Sorts triangles into branches of four, cutting where the halves have the least surface for what they hold.</summary>
    sealed class Builder(Vector3[] positions, int[] indices)
    {
        const int Lanes = FourBoxes.Lanes;
        const int Bins = 16;
        const int FewTriangles = 16;
        const int WorthAThread = 16384;

        // Below this depth groups are simply halved, which keeps every walk within its stack.
        const int DeepestCarefulCut = 24;

        readonly Item[] items = GC.AllocateUninitializedArray<Item>(indices.Length / 3);
        /// <summary>
        /// Never grown, since threads hold references into it. A branch either has four children or
        /// only leaves, so each branch added to a chain uses up at least three more triangles; a
        /// third of the triangle count suffices, and the one extra is the root of a tiny or empty
        /// mesh.
        /// </summary>
        readonly Branch[] branches = GC.AllocateUninitializedArray<Branch>(indices.Length / 9 + 1);
        readonly (int Start, int Count)[] leafItems = GC.AllocateUninitializedArray<(int, int)>(indices.Length / 3);
        int branchCount, leafCount;

        public Bounds Bounds { get; private set; }

        public (Branch[] Branches, FourTriangles[] Leaves) Build()
        {
            var all = Measure(0, GatherItems());
            // Without triangles the measured box is still inside out, so Bounds keeps its default.
            if (all.Count > 0) Bounds = Bounds.FromMinMax(all.Box.Min.AsVector3(), all.Box.Max.AsVector3());
            // Runs even for an empty group, because a walk starts at branch 0 and must find one
            // there.
            AddBranch(all, 0);

            var leaves = GC.AllocateUninitializedArray<FourTriangles>(leafCount);
            const int Batch = WorthAThread / Lanes;
            // The last batch may be short or empty: 5000 leaves make batches 0 to 4096 and 4096 to
            // 5000.
            Parallel.For(0, leafCount / Batch + 1, batch => FillLeaves(leaves, batch * Batch, Math.Min(leafCount, (batch + 1) * Batch)));
            return (branches[..branchCount], leaves);
        }

        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        int GatherItems()
        {
            int count = 0;
            for (int index = 0; index < items.Length; index++)
            {
                var (a, b, c) = TriangleAt(index);
                // One sum tests three corners, as NaN and infinity survive addition. The kept
                // items close up, so each carries its triangle's own number.
                if (!(a + b + c).IsFinite()) continue;
                items[count++] = new(Vector3.MinNative(a, Vector3.MinNative(b, c)), Vector3.MaxNative(a, Vector3.MaxNative(b, c)), index);
            }
            return count;
        }

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        Triangle TriangleAt(int index) =>
            new(positions[indices[index * 3]], positions[indices[index * 3 + 1]], positions[indices[index * 3 + 2]]);

        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        void FillLeaves(FourTriangles[] leaves, int from, int to)
        {
            for (int i = from; i < to; i++)
            {
                ref var leaf = ref leaves[i];
                // Lanes beyond the leaf's count keep the index -1.
                leaf = new() { Index = Vector128.Create(-1) };
                for (int lane = 0; lane < leafItems[i].Count; lane++)
                {
                    int index = items[leafItems[i].Start + lane].Index;
                    leaf[lane] = TriangleAt(index);
                    leaf.Index = leaf.Index.WithElement(lane, index);
                }
            }
        }

        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        int AddBranch(Group group, int depth)
        {
            // The number is taken before any child's, which makes the root 0.
            int number = Interlocked.Increment(ref branchCount) - 1;
            Span<Group> parts = stackalloc Group[Lanes];
            parts = parts[..Divide(group, depth, parts)];

            ref var branch = ref branches[number];
            // One bit per part: three parts give binary 111. This assignment clears the whole
            // branch, so it must come before boxes and children are set.
            branch = new() { Used = (1u << parts.Length) - 1 };
            for (int lane = 0; lane < parts.Length; lane++)
            {
                branch.Boxes.Set(lane, parts[lane].Box.Min.AsVector3(), parts[lane].Box.Max.AsVector3());
                if (group.Count < WorthAThread) branch.Children[lane] = AddChild(parts[lane], depth);
            }
            if (group.Count >= WorthAThread) AddChildrenInParallel(number, parts.ToArray(), depth);
            return number;
        }

        /// <summary>
        /// Each lane writes its own child and reorders only its own range of items, so the threads
        /// need no lock.
        /// </summary>
        void AddChildrenInParallel(int branch, Group[] parts, int depth) =>
            Parallel.For(0, parts.Length, lane => branches[branch].Children[lane] = AddChild(parts[lane], depth));

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        int AddChild(Group group, int depth)
        {
            if (group.Count > Lanes) return AddBranch(group, depth + 1);
            int number = Interlocked.Increment(ref leafCount) - 1;
            leafItems[number] = (group.Start, group.Count);
            // The complement keeps leaves negative and apart from branch 0: leaf 0 becomes -1,
            // leaf 5 becomes -6.
            return ~number;
        }

        /// <summary>
        /// Splits the fullest part until there are four or none exceeds a leaf. Twelve triangles
        /// become 4 and 8, then 4, 4 and 4, and it stops at three parts.
        /// </summary>
        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        int Divide(Group group, int depth, Span<Group> parts)
        {
            if (group.Count == 0) return 0;
            parts[0] = group;
            for (int count = 1; count < Lanes; count++)
            {
                int fullest = 0;
                for (int i = 1; i < count; i++) fullest = parts[i].Count > parts[fullest].Count ? i : fullest;
                var whole = parts[fullest];
                if (whole.Count <= Lanes) return count;
                // Halving by count makes each of the four parts about a quarter of the group, so
                // the remaining depth grows only with the logarithm of its size.
                int low = depth > DeepestCarefulCut ? whole.Count / 2 : Cut(whole);
                // Both parts are measured after the cut, since it may have moved items between
                // them.
                parts[fullest] = Measure(whole.Start, low);
                parts[count] = Measure(whole.Start + low, whole.Count - low);
            }
            return Lanes;
        }

        /// <summary>Reorders a group along its longest axis and gives the size of its low part.</summary>
        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        int Cut(in Group group)
        {
            var span = items.AsSpan(group.Start, group.Count);
            var spread = (group.Centres.Max - group.Centres.Min).AsVector3();
            float length = spread.Largest;
            var axis = length == spread.X ? Vector3.UnitX : length == spread.Y ? Vector3.UnitY : Vector3.UnitZ;
            if (span.Length <= FewTriangles) return CutIntoFullLeaves(span, axis);
            // Centres that nearly coincide cannot be binned: the scale below would become huge or
            // infinite.
            if (length < 1e-12f) return span.Length / 2;

            var binning = new Binning(group.Centres.Min.AsVector3(), axis * (Bins / length));
            int firstHighBin = BestCut(span, binning);
            int low = 0;
            // Swaps low items to the front with the same binning that BestCut counted with, so the
            // sizes agree. Order within the parts is not kept.
            for (int i = 0; i < span.Length; i++)
            {
                var item = span[i];
                if (binning.Of(item) >= firstHighBin) continue;
                span[i] = span[low];
                span[low++] = item;
            }
            // An empty part would leave the other as large as before, so such a cut falls back to
            // halves.
            return low > 0 && low < span.Length ? low : span.Length / 2;
        }

        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        static int CutIntoFullLeaves(Span<Item> span, Vector3 axis)
        {
            for (int i = 1; i < span.Length; i++)
            {
                var item = span[i];
                float key = Vector3.Dot(item.Centre, axis);
                int place = i;
                for (; place > 0 && Vector3.Dot(span[place - 1].Centre, axis) > key; place--) span[place] = span[place - 1];
                span[place] = item;
            }
            // The low part is a multiple of four, so it can fill its leaves: 13 triangles need 4
            // leaves and give 8 low, 5 need 2 and give 4.
            return (span.Length + Lanes - 1) / Lanes / 2 * Lanes;
        }

        /// <summary>
        /// Gives the first bin of the high part. A cut costs each side's surface times its triangle
        /// count, summed; one sweep upwards stores the low sides, one downwards adds the high
        /// sides.
        /// </summary>
        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        static int BestCut(Span<Item> span, Binning binning)
        {
            Span<Box> boxes = stackalloc Box[Bins];
            Span<int> counts = stackalloc int[Bins];
            Span<float> lowCosts = stackalloc float[Bins];
            for (int bin = 0; bin < Bins; bin++) boxes[bin] = Box.Empty;
            foreach (ref readonly var item in span)
            {
                int bin = binning.Of(item);
                boxes[bin].Add(item.Min.AsVector4(), item.Max.AsVector4());
                counts[bin]++;
            }

            var (side, held) = (Box.Empty, 0);
            for (int bin = 0; bin < Bins; bin++)
            {
                side.Add(boxes[bin].Min, boxes[bin].Max);
                held += counts[bin];
                lowCosts[bin] = side.Surface * held;
            }
            (side, held) = (Box.Empty, 0);
            var (best, leastCost) = (Bins / 2, float.MaxValue);
            // Stops at 1, as a cut at bin 0 would leave nothing low.
            for (int bin = Bins - 1; bin > 0; bin--)
            {
                side.Add(boxes[bin].Min, boxes[bin].Max);
                held += counts[bin];
                float cost = lowCosts[bin - 1] + side.Surface * held;
                // An empty side has a cost of NaN, which fails this comparison, so it is not
                // chosen.
                if (cost < leastCost) (best, leastCost) = (bin, cost);
            }
            return best;
        }

        /// <summary>
        /// Box encloses the triangles and goes into the branch; Centres encloses only their middles
        /// and serves to choose the axis and bins.
        /// </summary>
        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        Group Measure(int start, int count)
        {
            var (box, centres) = (Box.Empty, Box.Empty);
            foreach (ref readonly var item in items.AsSpan(start, count))
            {
                box.Add(item.Min.AsVector4(), item.Max.AsVector4());
                centres.Add(item.Centre.AsVector4(), item.Centre.AsVector4());
            }
            return new(start, count, box, centres);
        }

        readonly record struct Item(Vector3 Min, Vector3 Max, int Index)
        {
            public Vector3 Centre => (Min + Max) * 0.5f;
        }

        readonly record struct Group(int Start, int Count, Box Box, Box Centres);

        /// <summary>
        /// Maps centres along one axis to bins. With a length of 8 the scale is 2, so a centre 3
        /// from the start falls in bin 6; the farthest reaches 16 and is held to 15.
        /// </summary>
        readonly struct Binning(Vector3 start, Vector3 binsPerMetre)
        {
            [MethodImpl(MethodImplOptions.AggressiveInlining)]
            public int Of(in Item item) =>
                Math.Min(float.ConvertToIntegerNative<int>(Vector3.Dot(item.Centre - start, binsPerMetre)), Bins - 1);
        }

        struct Box
        {
            public Vector4 Min, Max;

            /// <summary>
            /// Inside out, so the first Add replaces both corners, and adding an empty box changes
            /// nothing, which the sweeps over empty bins rely on.
            /// </summary>
            public static Box Empty => new() { Min = new(float.MaxValue), Max = new(float.MinValue) };

            public readonly float Surface
            {
                // Half the true surface, xy + yz + zx, which is enough for comparing: 2 by 3 by 4
                // gives 26. The zero drops the fourth element.
                [MethodImpl(MethodImplOptions.AggressiveInlining)]
                get => Vector4.Dot(Max - Min, Vector4.Shuffle(Max - Min, 1, 2, 0, 0).WithElement(3, 0f));
            }

            [MethodImpl(MethodImplOptions.AggressiveInlining)]
            public void Add(Vector4 min, Vector4 max) => (Min, Max) = (Vector4.MinNative(Min, min), Vector4.MaxNative(Max, max));
        }
    }
}
