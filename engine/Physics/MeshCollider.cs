/*
 * Answers ray, overlap and sweep queries against a triangle tree built from the mesh's positions
 * and triangles. Place stores the node's position and inverse matrix, which every query uses to
 * enter the mesh's space, so it must have run since the node last moved. Sphere queries walk the
 * tree with a visitor that tests each leaf and returns the reach still worth searching.
 */
namespace Vantor.Engine;

/// <summary>The front faces of a mesh, as it was when it was set.</summary>
public sealed class MeshCollider : Collider
{
    [Authored] Mesh? mesh;

    TriangleTree? tree;
    Matrix4x4 toLocal;
    Vector3 position;

    public Mesh? Mesh
    {
        get => mesh;
        set
        {
            Change(ref mesh, value);
            // When not running, the old tree is only dropped, and the next use of Tree builds the
            // new one.
            tree = IsRunning ? TreeOf(value) : null;
        }
    }

    internal override OrientedBox Bulk => OrientedBox.On(Node, Tree.Bounds);

    TriangleTree Tree => tree ??= TreeOf(mesh);

    protected override void OnEnable()
    {
        tree ??= TreeOf(mesh);
        base.OnEnable();
    }

    protected override void OnDestroy() => tree = null;

    // The position is kept out of the inverse, which would lose millimetres a few kilometres from the origin.
    private protected override Bounds Place()
    {
        position = Node.Position;
        Matrix4x4.Invert(Node.LocalToWorld with { Translation = Vector3.Zero }, out toLocal);
        return Tree.Bounds.Transformed(Node.LocalToWorld);
    }

    private protected override bool Raycast(in Ray ray, float reach, out RayHit hit)
    {
        hit = default;
        // The local direction is not normalised, so distances stay those of the world: at scale 2,
        // a face 10 away lies 5 away locally, and 5 / 0.5 is 10 again.
        if (!Tree.Raycast(ToLocal(ray.Origin - position), ToLocal(ray.Direction), reach, out TriangleHit found)) return false;
        // Normals need the inverse transpose of the node's matrix to stay upright on a face under
        // uneven scale; toLocal already is the inverse.
        Vector3 normal = Vector3.Normalize(Vector3.TransformNormal(found.Normal, Matrix4x4.Transpose(toLocal)));
        hit = new(this, ray.PointAt(found.Distance), normal, found.Distance);
        return true;
    }

    private protected override bool Touches(Vector3 center, float radius)
    {
        var search = new Overlap(Node.LocalToWorld, center, radius);
        Tree.Walk(Probe(center, Vector3.Zero, radius), 0f, ref search);
        return search.Found;
    }

    private protected override bool Sweep(in Ray path, float radius, float reach, out float distance, out Vector3 point)
    {
        var search = new FirstTouch(Node.LocalToWorld, path, ToLocal(path.Direction), radius);
        Tree.Walk(Probe(path.Origin, path.Direction, radius), reach, ref search);
        distance = search.Distance;
        point = search.Touched.ClosestPoint(path.PointAt(distance));
        // A leaf within reach can hold a triangle that is touched only beyond it, hence this
        // check. On a miss the distance is infinite and the point has no meaning.
        return distance <= reach;
    }

    static TriangleTree TreeOf(Mesh? mesh) => mesh.IsAlive() ? new(mesh.ReadPositions(), mesh.ReadTriangles()) : new([], []);

    /// <summary>
    /// Turns and scales only, so a point must have the position subtracted first.
    /// </summary>
    Vector3 ToLocal(Vector3 vector) => Vector3.TransformNormal(vector, toLocal);

    // Under uneven scale a sphere is no sphere in the mesh's space: the tree is walked there, triangles are tested in the world.
    BoxProbe Probe(Vector3 origin, Vector3 direction, float radius) =>
        new(ToLocal(origin - position), ToLocal(direction), new Bounds(Vector3.Zero, new(2f * radius)).Transformed(toLocal).Extents);

    struct Overlap(Matrix4x4 toWorld, Vector3 center, float radius) : TriangleTree.ILeafVisitor
    {
        public bool Found;

        public float Visit(in FourTriangles leaf, float reach)
        {
            for (int lane = 0; lane < leaf.Count && !Found; lane++)
                Found = Vector3.Distance(leaf[lane].Transformed(toWorld).ClosestPoint(center), center) <= radius;
            // Boxes are entered at 0 or later, so a reach of -1 rules out all that remain.
            return Found ? -1f : reach;
        }
    }

    struct FirstTouch(Matrix4x4 toWorld, Ray path, Vector3 localDirection, float radius) : TriangleTree.ILeafVisitor
    {
        public float Distance = float.PositiveInfinity;
        public Triangle Touched;

        public float Visit(in FourTriangles leaf, float reach)
        {
            for (int lane = 0; lane < leaf.Count; lane++)
            {
                // Skips triangles whose backs face the movement. Tested in the mesh's space,
                // because a mirroring node would flip the winding, and so the normal, in the
                // world.
                if (Vector3.Dot(leaf[lane].Normal, localDirection) > 0f) continue;
                Triangle triangle = leaf[lane].Transformed(toWorld);
                float distance = triangle.SweepSphere(path, radius);
                if (distance < Distance) (Distance, Touched) = (distance, triangle);
            }
            // The nearest touch so far becomes the reach, which spares boxes entered later than
            // that.
            return MathF.Min(reach, Distance);
        }
    }
}
