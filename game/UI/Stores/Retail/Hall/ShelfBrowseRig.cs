using Vantor.Places;

namespace Vantor.UI.Stores;

/// <summary>The camera before a row of slots. It can be pushed along the row and up it, a little past the ends, and brought nearer.</summary>
sealed class ShelfBrowseRig
{
    const float PastEndShare = 0.28f;    // of a push that goes on past the end

    Bounds slots;
    Vector3 side = Vector3.Right;    // from the slots to the camera
    Quaternion rotation = Quaternion.Identity;
    float fieldOfView = 45f;

    public float Distance { get; private set; }
    public float FarthestDistance { get; private set; }

    /// <summary>In metres, to the camera's right and upwards.</summary>
    public Vector2 Pan { get; private set; }

    public Vector2 PanLimits => new(ProjectedExtent(slots, Right), ProjectedExtent(slots, Vector3.Up));
    public Vector2 PanWithinLimits => Vector2.Clamp(Pan, -PanLimits, PanLimits);

    /// <summary>Before the middle of the row.</summary>
    public Vector3 BrowsePosition => slots.Center + side * Distance;

    public CameraPose Pose => new(BrowsePosition + Right * Pan.X + Vector3.Up * Pan.Y, rotation, fieldOfView);
    public Vector3 Forward => rotation.Forward;
    public Vector3 Right => rotation * Vector3.UnitX;

    public static float ProjectedExtent(Bounds box, Vector3 axis) => Vector3.Dot(Vector3.Abs(axis), box.Extents);

    public static float ApplyElasticPan(float current, float delta, float limit, float overshoot)
    {
        if (limit <= 0f) return 0f;
        if (MathF.Abs(current) > limit && Maths.Sign(delta) == Maths.Sign(current)) delta *= PastEndShare;
        return Maths.ClampSigned(current + delta, limit + overshoot);
    }

    /// <summary>Stands as far off as it may, before the leftmost of some points.</summary>
    public void Aim(Bounds slots, Vector3 side, float fieldOfView, float distance, IEnumerable<Vector3> stops)
    {
        (this.slots, this.side, this.fieldOfView) = (slots, side, Maths.Clamp(fieldOfView, 1f, 179f));
        (rotation, Distance, FarthestDistance) = (Turn.Look(-side), distance, distance);
        Pan = new Vector2(stops.Min(stop => Vector3.Dot(Right, stop - slots.Center)), 0f);
        Pan = PanWithinLimits;
    }

    public void PanBy(Vector2 metres, float overshoot) => Pan = new Vector2(
        ApplyElasticPan(Pan.X, metres.X, PanLimits.X, overshoot), ApplyElasticPan(Pan.Y, metres.Y, PanLimits.Y, overshoot));

    public void PanTo(Vector2 pan) => Pan = pan;

    /// <summary>Goes along the row only, since all of a shelf's height is in sight.</summary>
    public void CentreOn(Vector3 point) => Pan = Pan.WithX(Vector3.Dot(Right, point - slots.Center));

    public void ZoomBy(float metres, float nearest) =>
        Distance = Maths.Clamp(Distance - metres, nearest, MathF.Max(FarthestDistance, nearest));
}
