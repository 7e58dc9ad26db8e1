using System.Runtime.CompilerServices;

namespace Vantor.Engine;

/// <summary>Which sides of a triangle a ray can hit.</summary>
public enum Faces { Front, Both }

/// <summary>Where a ray met a mesh: the triangle's number, its front normal, and the weights of its second and third corner.</summary>
public readonly record struct TriangleHit(int Triangle, float Distance, Vector3 Normal, float WeightB, float WeightC);

/// <summary>
/// Finds what a ray or a sphere meets among millions of triangles. It copies what it needs, never changes, and may be asked
/// from many threads at once.
/// </summary>
public sealed partial class TriangleTree
{
    const int StackSize = 128;

    readonly Branch[] branches;
    readonly FourTriangles[] leaves;

    /// <summary>Three indices make a triangle. Triangles with a corner that is not finite are left out.</summary>
    public TriangleTree(ReadOnlySpan<Vector3> positions, ReadOnlySpan<int> indices)
    {
        TriangleCount = indices.Length / 3;
        var builder = new Builder(positions.ToArray(), indices.ToArray());
        (branches, leaves) = builder.Build();
        Bounds = builder.Bounds;
    }

    public int TriangleCount { get; }
    public Bounds Bounds { get; }

    /// <summary>The nearest hit. Distances count in lengths of the direction, so a ray may be carried into a scaled space.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public bool Raycast(Vector3 origin, Vector3 direction, float maxDistance, out TriangleHit hit, Faces faces = Faces.Front)
    {
        var search = new NearestHit(origin, direction, faces);
        Walk(new(origin, direction, Vector3.Zero), maxDistance, ref search);
        hit = search.Hit;
        return search.Found;
    }

    /// <summary>Shows the visitor every leaf that the probe may touch, the nearer ones first.</summary>
    [SkipLocalsInit]
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    internal void Walk<TVisitor>(in BoxProbe probe, float reach, ref TVisitor visitor) where TVisitor : struct, ILeafVisitor
    {
        Span<(int Child, float Entry)> stack = stackalloc (int, float)[StackSize];
        stack[0] = (0, 0f);
        for (int count = 1; count > 0;)
        {
            var (child, entry) = stack[--count];
            if (entry > reach) continue;
            if (child < 0)
            {
                reach = visitor.Visit(leaves[~child], reach);
                continue;
            }
            ref readonly var branch = ref branches[child];
            int first = count;
            for (uint lanes = branch.Boxes.Hit(probe, reach, out var entries) & branch.Used; lanes != 0; lanes &= lanes - 1)
            {
                int lane = BitOperations.TrailingZeroCount(lanes);
                int place = count++;
                for (; place > first && stack[place - 1].Entry < entries[lane]; place--) stack[place] = stack[place - 1];
                stack[place] = (branch.Children[lane], entries[lane]);
            }
        }
    }

    internal interface ILeafVisitor
    {
        /// <summary>Gives the reach that is still worth searching; a negative one ends the walk.</summary>
        float Visit(in FourTriangles leaf, float reach);
    }

    struct Branch
    {
        public FourBoxes Boxes;

        /// <summary>The number of a branch, or the complement of the number of a leaf.</summary>
        public FourChildren Children;

        public uint Used;
    }

    [InlineArray(FourBoxes.Lanes)]
    struct FourChildren
    {
        int first;
    }

    struct NearestHit(Vector3 origin, Vector3 direction, Faces faces) : ILeafVisitor
    {
        public TriangleHit Hit;
        public bool Found;

        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        public float Visit(in FourTriangles leaf, float reach)
        {
            for (uint lanes = leaf.Hit(origin, direction, reach, faces, out var found); lanes != 0; lanes &= lanes - 1)
            {
                int lane = BitOperations.TrailingZeroCount(lanes);
                if (found.X[lane] > reach) continue;
                reach = found.X[lane];
                Hit = new(leaf.Index[lane], reach, Triangle.UnitCross(leaf.ToB[lane], leaf.ToC[lane]), found.Y[lane], found.Z[lane]);
                Found = true;
            }
            return reach;
        }
    }
}
