namespace Vantor.Places;

/// <summary>Lets a buyer walk round a car that is for sale. It opens on a front three-quarter view that the car just fills.</summary>
public sealed class CarVisitOrbitCamera : Component
{
    const float ReferenceWidth = 1080f, PitchShare = 0.5f, PortraitAspect = 0.5f;

    [Authored] public float heroYaw = 38f, heroPitch = 9f, frameFill = 1f;

    /// <summary>How far above the middle of the screen the car stands, in half heights.</summary>
    [Authored] public float lift = 0.2f;

    /// <summary>The same in a window as wide as it is high, or wider: there the page would hide the car's wheels.</summary>
    [Authored] public float liftWhenWide = 0.2f;
    [Authored] public float minPitch = 2f, maxPitch = 32f, minZoom = 0.55f, maxZoom = 1.08f, maxDistance = 7.8f;
    [Authored] public float degreesPerPixel = 0.22f, zoomPerPixel = 0.0016f, sharpness = 14f;

    Vector3 pivot;
    OrbitAngles angles, shownAngles;
    float carYaw, carRadius, lens, zoom = 1f, shownZoom = 1f;
    bool hasTarget;

    public static float ReferenceScale => ReferenceWidth / Math.Max(Screen.Width, 1);

    public Camera Cam => (field ??= Node.Get<Camera>())!;
    public float MaxZoom => MathF.Min(maxZoom, maxDistance / MathF.Max(HeroDistance(carRadius), 0.01f));

    protected override int Order => HookOrder.Cameras;

    float HalfHeightSlope => MathF.Tan(lens / 2f * Maths.Deg2Rad);

    public float HeroDistance(float radius) => MathF.Min(WholeDistance(radius), maxDistance);

    public void Frame(Vector3 center, float radius, float carHeading)
    {
        if (!hasTarget) lens = Cam.fieldOfView;
        pivot = center;
        carYaw = carHeading;
        carRadius = radius;
        hasTarget = true;
        ResetView(immediate: true);
    }

    public void ResetView(bool immediate)
    {
        (angles, zoom) = (new OrbitAngles(heroYaw, heroPitch), 1f);
        if (immediate && hasTarget) Follow(1f);
    }

    public void Orbit(Vector2 screenDelta)
    {
        if (!hasTarget) return;
        Vector2 turn = screenDelta * degreesPerPixel * ReferenceScale;
        angles = new(angles.Yaw + turn.X, Maths.Clamp(angles.Pitch - turn.Y * PitchShare, minPitch, maxPitch));
    }

    /// <summary>A positive delta moves closer.</summary>
    public void Pinch(float pixelDelta)
    {
        if (hasTarget) zoom = Maths.Clamp(zoom - zoomPerPixel * pixelDelta * ReferenceScale, minZoom, MaxZoom);
    }

    protected override void OnLateFrame()
    {
        if (hasTarget) Follow(Smooth.Factor(sharpness, Time.UnscaledFrame));
    }

    float WholeDistance(float radius) => frameFill * radius / (HalfHeightSlope * Maths.Clamp(Cam.Aspect, 0.1f, 1f));

    void Follow(float share)
    {
        // In a narrow window the walls keep it too near to a long car, which a wider lens then shows whole.
        float distance = HeroDistance(carRadius), slope = HalfHeightSlope * WholeDistance(carRadius) / distance;
        Cam.fieldOfView = 2f * MathF.Atan(slope) * Maths.Rad2Deg;
        (shownAngles, shownZoom) = (shownAngles.Towards(angles, share), Maths.Lerp(shownZoom, zoom, share));
        Vector3 toCamera = Turn.AboutUp(carYaw) * shownAngles.Direction;
        float above = Maths.Remap(Cam.Aspect, PortraitAspect, 1f, lift, liftWhenWide);
        float tip = MathF.Atan(above * slope) * Maths.Rad2Deg;

        // The window may change its shape meanwhile.
        Node.SetPose(pivot + toCamera * distance * shownZoom, Turn.Look(-toCamera) * Turn.AboutRight(tip));
    }
}
