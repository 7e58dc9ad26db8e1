namespace Vantor.Engine;

public sealed partial class Body
{
    (Vector3 PerKilogram, Quaternion Axes)? principal;

    /// <summary>The principal moments, in kg m²: those of the solid colliders at even density, about the centre of mass.</summary>
    public Vector3 Inertia => Principal.PerKilogram * Mass;

    /// <summary>The principal axes in the body's space.</summary>
    public Quaternion InertiaRotation => Principal.Axes;

    (Vector3 PerKilogram, Quaternion Axes) Principal => principal ??= MeasureInertia();

    /// <summary>What a torque in the world does to the body, in radians a second squared.</summary>
    public Vector3 AngularAccelerationOf(Vector3 torque) => AlongPrincipalAxes(torque, Vector3.One / Inertia);

    /// <summary>Has the inertia measured again; needed only after moving or scaling the node of a collider within the body.</summary>
    public void ForgetInertia() => principal = null;

    Vector3 AlongPrincipalAxes(Vector3 vector, Vector3 factors)
    {
        Quaternion axes = Rotation * InertiaRotation;
        return axes * (axes.Inverted() * vector * factors);
    }

    (Vector3, Quaternion) MeasureInertia()
    {
        var tensor = new InertiaTensor();
        Quaternion toBody = Node.Rotation.Inverted();
        List<Collider> colliders = ListPool<Collider>.Take();
        Node.CollectInChildren(colliders, Search.ActiveOnly);
        foreach (Collider collider in colliders)
        {
            if (!collider.Enabled || collider.IsTrigger || collider.Body != this) continue;
            OrientedBox box = collider.Bulk;
            tensor.Add(new(toBody * (box.Center - Node.Position) - centerOfMass, box.Extents, toBody * box.Rotation));
        }
        ListPool<Collider>.Return(colliders);
        return tensor.Principal();
    }
}
