namespace Vantor.Engine;

/// <summary>Axes of the world along which, or about which, a body cannot move.</summary>
[Flags]
public enum FrozenAxes
{
    None = 0,
    PositionX = 1, PositionY = 2, PositionZ = 4, RotationX = 8, RotationY = 16, RotationZ = 32,
    Position = PositionX | PositionY | PositionZ,
    Rotation = RotationX | RotationY | RotationZ,
    All = Position | Rotation,
}

/// <summary>
/// A rigid body that forces move and that touches nothing by itself. Its node shows it between the last two steps;
/// moving the node by hand moves the body there. Angular speeds are in radians a second.
/// </summary>
public sealed partial class Body : Component
{
    const float LeastMass = 1e-7f;

    [Authored] float mass = 1f;
    [Authored] float linearDamping;
    [Authored] float angularDamping = 0.05f;
    [Authored] float maxAngularSpeed = 7f;
    [Authored] bool useGravity = true;
    [Authored] bool isKinematic;
    [Authored] bool interpolate;
    [Authored] bool detectCollisions = true;
    [Authored] FrozenAxes frozen;
    [Authored] Vector3 centerOfMass;

    public float Mass { get => MathF.Max(mass, LeastMass); set => mass = value; }
    public float LinearDamping { get => linearDamping; set => linearDamping = value; }
    public float AngularDamping { get => angularDamping; set => angularDamping = value; }
    public float MaxAngularSpeed { get => maxAngularSpeed; set => maxAngularSpeed = value; }
    public bool UseGravity { get => useGravity; set => useGravity = value; }
    public bool Interpolate { get => interpolate; set => interpolate = value; }
    public FrozenAxes Frozen { get => frozen; set => frozen = value; }

    /// <summary>A wish for the code that resolves contacts; queries hit the body's colliders either way.</summary>
    public bool DetectCollisions { get => detectCollisions; set => detectCollisions = value; }

    /// <summary>A kinematic body has no speed of its own and only follows its node.</summary>
    public bool IsKinematic
    {
        get => isKinematic;
        set
        {
            isKinematic = value;
            if (value) Velocity = AngularVelocity = Vector3.Zero;
        }
    }

    /// <summary>Along the body's axes from its origin, in metres whatever the node's scale.</summary>
    public Vector3 CenterOfMass
    {
        get => centerOfMass;
        set
        {
            centerOfMass = value;
            ForgetInertia();
        }
    }

    public Vector3 WorldCenterOfMass => Position + Rotation * centerOfMass;

    /// <summary>Of the centre of mass.</summary>
    public Vector3 Velocity { get; set; }
    public Vector3 AngularVelocity { get; set; }

    /// <summary>The sum of the forces and accelerations added since the last step, in newtons. Gravity is not in it.</summary>
    public Vector3 GatheredForce { get; private set; }

    /// <summary>The sum of the torques and angular accelerations added since the last step, about the centre of mass.</summary>
    public Vector3 GatheredTorque { get; private set; }

    /// <summary>A <see cref="RigidWorld"/> moves it, once its forces have changed its velocities.</summary>
    internal bool IsInRigidWorld { get; set; }

    public Vector3 VelocityAt(Vector3 point) => Velocity + Vector3.Cross(AngularVelocity, point - WorldCenterOfMass);

    public void AddForce(Vector3 force) => GatheredForce += force;

    public void AddForceAt(Vector3 force, Vector3 point)
    {
        GatheredForce += force;
        GatheredTorque += Vector3.Cross(point - WorldCenterOfMass, force);
    }

    public void AddAcceleration(Vector3 acceleration) => GatheredForce += acceleration * Mass;

    public void AddAngularAcceleration(Vector3 acceleration) => GatheredTorque += AlongPrincipalAxes(acceleration, Inertia);

    protected override void OnEnable() => Physics.Bodies.Add(this);

    protected override void OnDisable()
    {
        Physics.Bodies.Remove(this);
        GatheredForce = GatheredTorque = Vector3.Zero;
    }

    // The contact world predicts this arithmetic and must hit it: keep its order.
    internal void Integrate(float dt)
    {
        (Vector3 force, Vector3 torque) = (GatheredForce, GatheredTorque);
        GatheredForce = GatheredTorque = Vector3.Zero;
        FollowNode();
        (lastPosition, lastRotation) = (position, rotation);
        if (isKinematic) return;

        Vector3 acceleration = force / Mass + (useGravity ? Physics.Gravity : Vector3.Zero);
        Velocity = WithoutAxes((1f - MathF.Min(linearDamping * dt, 1f)) * (Velocity + acceleration * dt), (int)frozen);
        Vector3 spin = (1f - MathF.Min(angularDamping * dt, 1f)) * (AngularVelocity + AngularAccelerationOf(torque) * dt);
        AngularVelocity = WithoutAxes(spin, (int)frozen >> 3).ClampLength(maxAngularSpeed);
        if (IsInRigidWorld) return;

        float speed = AngularVelocity.Length();
        if (speed > 0f) rotation = Quaternion.Normalize(Quaternion.CreateFromAxisAngle(AngularVelocity / speed, speed * dt) * rotation);
        position += Velocity * dt + (lastRotation * centerOfMass - rotation * centerOfMass);
    }

    static Vector3 WithoutAxes(Vector3 vector, int bits) =>
        new((bits & 1) == 0 ? vector.X : 0f, (bits & 2) == 0 ? vector.Y : 0f, (bits & 4) == 0 ? vector.Z : 0f);
}
