namespace Vantor.Vehicle;

/// <summary>Feels ahead of a car, along its path, for the nearest wall. It only senses; the controller decides what that means.</summary>
public sealed class CarAssistSystem_V2 : Component
{
    const int RaycastBufferSize = 16;

    [Authored] float detectionDistance = 20f;
    [Authored] float detectionArc = 70f;        // degrees
    [Authored] int rayCount = 13;
    [Authored] float minimumScanSpeed = 0.5f;

    /// <summary>From the centre of mass, along the car's axes.</summary>
    [Authored] public Vector3 originOffset = new(0f, 0.5f, 0f);

    /// <summary>A surface that leans less than this against the car, in degrees, is no wall.</summary>
    [Authored] float minimumWallAngle = 60f;

    readonly RayHit[] raycastBuffer = new RayHit[RaycastBufferSize];
    Body vehicleBody;

    public bool HasClosestWall { get; private set; }
    public RayHit ClosestWallHit { get; private set; }
    public float ClosestWallDistance => HasClosestWall ? ClosestWallHit.Distance : float.PositiveInfinity;
    public Vector3 MovementDirection { get; private set; }

    protected override int Order => -30;

    protected override void OnPhysicsStep() => ScanForWalls();

    protected override void OnDisable() => ClearScan();

    public void ScanForWalls()
    {
        ClearScan();
        vehicleBody ??= Node.Get<Body>()!;
        if (vehicleBody == null) return;

        Vector3 up = vehicleBody.Rotation.Up, origin = GetScanOrigin();
        Vector3 velocity = vehicleBody.Velocity.ProjectOnPlane(up);
        if (!(origin + velocity).IsFinite() || velocity.Length() < minimumScanSpeed) return;

        MovementDirection = velocity.Normalized();
        Vector3 right = Vector3.Cross(up, MovementDirection);
        float maximumWallUpDot = MathF.Cos(minimumWallAngle * Maths.Deg2Rad);
        for (int ray = 0; ray < rayCount; ray++)
            if (TryGetClosestWallOnRay(origin, GetProbeDirection(ray, right), up, maximumWallUpDot, out RayHit hit))
                (HasClosestWall, ClosestWallHit) = (true, hit);
    }

    Vector3 GetScanOrigin() => vehicleBody.WorldCenterOfMass + vehicleBody.Rotation * (originOffset * Node.Scale);

    /// <summary>The outermost rays go first: they find the near walls, which shortens all the others.</summary>
    Vector3 GetProbeDirection(int ray, Vector3 right)
    {
        float degrees = rayCount < 2 ? 0f : (ray % 2 == 0 ? -1f : 1f) * detectionArc * (0.5f - ray / 2 / (rayCount - 1f));
        var (sin, cos) = MathF.SinCos(degrees * Maths.Deg2Rad);
        return MovementDirection * cos + right * sin;
    }

    /// <summary>Looks no further than the nearest wall of the rays before.</summary>
    bool TryGetClosestWallOnRay(Vector3 origin, Vector3 direction, Vector3 up, float maximumWallUpDot, out RayHit wall)
    {
        float reach = MathF.Min(detectionDistance, ClosestWallDistance);
        int count = Physics.Raycast(origin, direction, raycastBuffer, reach, CarController_V2.wallLayers);
        foreach (ref readonly RayHit hit in raycastBuffer.AsSpan(0, count))
        {
            if (!IsWallHit(hit, up, maximumWallUpDot)) continue;
            wall = hit;
            return true;
        }
        wall = default;
        return false;
    }

    bool IsWallHit(in RayHit hit, Vector3 up, float maximumWallUpDot) =>
        MathF.Abs(Vector3.Dot(hit.Normal, up)) <= maximumWallUpDot && hit.Body != vehicleBody;

    void ClearScan()
    {
        HasClosestWall = false;
        ClosestWallHit = default;
        MovementDirection = Vector3.Zero;
    }
}
