namespace Vantor.Vehicle;

/// <summary>A car's outline against other cars: round ends let two cars slide past each other where corners would hook.</summary>
readonly struct Capsule
{
    const float Tolerance = 1e-8f;

    readonly Vector2 start, span;
    readonly float radius;

    public Capsule(in CollisionBody body, float turn)
    {
        CarCollisionSolver.Heading(body.Yaw + turn, out var forward, out var left);
        Vector2 centre = body.Com + forward * body.HullOffset.X + left * body.HullOffset.Y;
        Vector2 half = forward * MathF.Max(0f, body.HalfLength - body.HalfWidth);
        start = centre - half;
        span = half * 2f;
        radius = body.HalfWidth;
    }

    /// <summary>The distance between the two outlines, negative when they overlap, and the way from this core to the other.</summary>
    public float GapTo(in Capsule other, out Vector2 direction)
    {
        var (here, there) = ClosestShares(other);
        direction = other.start + other.span * there - (start + span * here);
        return direction.Length() - radius - other.radius;
    }

    (float Here, float There) ClosestShares(in Capsule other)
    {
        Vector2 offset = start - other.start;
        float mine = span.LengthSquared();
        float theirs = other.span.LengthSquared();
        float alongMine = Vector2.Dot(span, offset);
        float alongTheirs = Vector2.Dot(other.span, offset);
        if (mine <= Tolerance) return (0f, theirs <= Tolerance ? 0f : Math.Clamp(alongTheirs / theirs, 0f, 1f));
        if (theirs <= Tolerance) return (Math.Clamp(-alongMine / mine, 0f, 1f), 0f);

        float shared = Vector2.Dot(span, other.span);
        float skew = mine * theirs - shared * shared;
        float here = skew > Tolerance ? Math.Clamp((shared * alongTheirs - alongMine * theirs) / skew, 0f, 1f) : 0f;
        float there = (shared * here + alongTheirs) / theirs;
        if (there is >= 0f and <= 1f) return (here, there);

        there = Math.Clamp(there, 0f, 1f);
        return (Math.Clamp((shared * there - alongMine) / mine, 0f, 1f), there);
    }
}
