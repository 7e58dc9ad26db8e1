namespace Vantor.Engine;

/// <summary>A shape that queries can hit. It follows its node and lies on its node's layer.</summary>
public abstract class Collider : Component
{
    // Covers the rounding of world bounds a few kilometres from the origin.
    const float BoundsSlack = 0.01f;

    [Authored] bool isTrigger;

    Bounds bounds;
    int? placedVersion;

    private protected Collider()
    {
    }

    /// <summary>A trigger only marks a space: queries pass through it and it adds nothing to a body.</summary>
    public bool IsTrigger
    {
        get => isTrigger;
        set => Change(ref isTrigger, value);
    }

    /// <summary>The nearest body on this node or above it, or null.</summary>
    public Body? Body => Node.FindInParents<Body>();

    /// <summary>In the world.</summary>
    public Bounds Bounds
    {
        get
        {
            FollowNode();
            return bounds;
        }
    }

    /// <summary>The box whose weight stands for this shape's in a body.</summary>
    internal abstract OrientedBox Bulk { get; }

    protected override void OnEnable()
    {
        Physics.Colliders.Add(this);
        Reshape();
    }

    protected override void OnDisable()
    {
        Physics.Colliders.Remove(this);
        Reshape();
    }

    internal bool Answers(int mask) => (mask & 1 << Node.Layer) != 0 && !isTrigger;

    internal bool Overlaps(Vector3 center, float radius) =>
        Bounds.Grown(BoundsSlack).SqrDistance(center) <= radius * radius && Touches(center, radius);

    /// <summary>A ray when the radius is 0, else a moving sphere.</summary>
    internal bool Cast(in Ray path, float radius, float reach, out RayHit hit)
    {
        hit = default;
        if (!Bounds.Grown(radius + BoundsSlack).Intersects(path, out float entry) || entry > reach) return false;
        if (radius <= 0f) return Raycast(path, reach, out hit);
        if (Touches(path.Origin, radius))
        {
            hit = new(this, path.Origin, -path.Direction, 0f);
            return true;
        }
        if (!Sweep(path, radius, reach, out float distance, out Vector3 point)) return false;
        hit = new(this, point, (path.PointAt(distance) - point).NormalizedOr(-path.Direction), distance);
        return true;
    }

    private protected void Change<T>(ref T setting, T value)
    {
        setting = value;
        Reshape();
    }

    private protected void Reshape()
    {
        placedVersion = null;
        Node?.FindInParents<Body>()?.ForgetInertia();
    }

    /// <summary>Takes the shape to where its node now stands and gives its bounds.</summary>
    private protected abstract Bounds Place();

    private protected abstract bool Raycast(in Ray ray, float reach, out RayHit hit);

    private protected abstract bool Touches(Vector3 center, float radius);

    private protected abstract bool Sweep(in Ray path, float radius, float reach, out float distance, out Vector3 point);

    void FollowNode()
    {
        if (placedVersion == Node.PoseVersion) return;
        placedVersion = Node.PoseVersion;
        bounds = Place();
    }
}
