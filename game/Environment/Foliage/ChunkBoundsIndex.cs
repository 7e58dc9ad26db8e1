namespace Vantor.Environment;

/// <summary>
/// Finds which of many fixed boxes touch a sphere or a view. The tree lies flat, each node before its children, so that a search is one
/// walk forward that jumps over what it can rule out.
/// </summary>
public sealed class ChunkBoundsIndex
{
    /// <param name="Item">The box's place in the list that it came from; -1 for an inner node.</param>
    /// <param name="Escape">The first node after this one's subtree.</param>
    readonly record struct Node(Bounds Bounds, int Item, int Escape);

    /// <summary>By the centre along one axis, then by place.</summary>
    sealed class CentreComparer(Bounds[] boxes, int axis) : IComparer<int>
    {
        public int Compare(int a, int b)
        {
            int order = boxes[a].Center[axis].CompareTo(boxes[b].Center[axis]);
            return order != 0 ? order : a.CompareTo(b);
        }
    }

    Node[] nodes = [];
    int nextNode;

    public int Count { get; private set; }

    /// <summary>How many nodes the last search looked at.</summary>
    public int LastEvaluatedBounds { get; private set; }

    public void Build(Bounds[] boxes)
    {
        Count = boxes?.Length ?? 0;
        (nodes, nextNode, LastEvaluatedBounds) = (new Node[Math.Max(0, 2 * Count - 1)], 0, 0);
        if (Count > 0) Build(boxes!, [.. Enumerable.Range(0, Count)], 0, Count);
    }

    public void QuerySphere(Vector3 centre, float radius, List<int> found)
    {
        found.Clear();
        LastEvaluatedBounds = 0;
        float reach = Maths.Square(Math.Max(radius, 0f));
        for (int i = 0; i < nodes.Length;) i = Visit(i, nodes[i].Bounds.SqrDistance(centre) <= reach, found);
    }

    /// <param name="maxDistance">From the camera; 0 for any.</param>
    public void QueryFrustum(in Frustum view, List<int> found, float maxDistance, Vector3 cameraPosition)
    {
        found.Clear();
        LastEvaluatedBounds = 0;
        for (int i = 0; i < nodes.Length;)
        {
            bool near = maxDistance <= 0f || nodes[i].Bounds.SqrDistance(cameraPosition) <= maxDistance * maxDistance;
            i = Visit(i, near && view.Intersects(nodes[i].Bounds), found);
        }
    }

    int Visit(int node, bool touches, List<int> found)
    {
        LastEvaluatedBounds++;
        if (!touches) return nodes[node].Escape;
        if (nodes[node].Item >= 0) found.Add(nodes[node].Item);
        return node + 1;
    }

    void Build(Bounds[] boxes, int[] order, int start, int count)
    {
        int here = nextNode++;
        Bounds bounds = boxes[order[start]], centres = new(bounds.Center, Vector3.Zero);
        foreach (int box in order.AsSpan(start, count))
        {
            bounds.Encapsulate(boxes[box]);
            centres.Encapsulate(boxes[box].Center);
        }
        if (count > 1)
        {
            var size = centres.Size;
            int axis = size.X >= size.Y && size.X >= size.Z ? 0 : size.Y >= size.Z ? 1 : 2;
            Array.Sort(order, start, count, new CentreComparer(boxes, axis));
            Build(boxes, order, start, count / 2);
            Build(boxes, order, start + count / 2, count - count / 2);
        }
        nodes[here] = new Node(bounds, count == 1 ? order[start] : -1, nextNode);
    }
}
