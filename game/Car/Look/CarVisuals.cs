using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>Presents a car: its lamps, and how its body and wheels move. It may be driven, on show or replayed.</summary>
public sealed partial class CarVisuals : Component
{
    const int WheelCount = CarController_V2.WheelCount;

    [Authored(Optional = true)] public BodyController bodyController;

    readonly WheelState[] wheels = new WheelState[WheelCount];

    CarController_V2 car;
    Vector3 bodyRestLocalPosition;
    Quaternion bodyRestLocalRotation = Quaternion.Identity;
    bool restPoseCaptured;

    struct WheelState
    {
        public Vector3 RestPosition;
        public Quaternion RestRotation;
        public Vector3 ArchPointInBody;

        /// <summary>Metres, as drawn; 0 until it is measured.</summary>
        public float Radius;

        /// <summary>Metres of free travel up to the arch.</summary>
        public float ArchClearance;

        /// <summary>Metres above the rest position, as drawn.</summary>
        public Damped Travel;

        public MeshRenderer[] TuckedArt;

        /// <summary>Metres from the middle of the arch, whose top is the arch point, to where its fender stops the wheel.</summary>
        public float ArchRadius, FenderRadius;
    }

    public Node? BodyTransform => bodyController.OrNull()?.Node;

    protected override int Order => HookOrder.Presentation;

    CarController_V2? Car => car ??= Node.Get<CarController_V2>()!;

    public WheelController? WheelAt(int index) => Car?.WheelAt(index).OrNull();

    public Vector3 WheelRestPosition(int index) => wheels[index is >= 0 and < WheelCount ? index : WheelCount - 1].RestPosition;

    /// <summary>Takes the body and the wheels as they stand now for where they belong.</summary>
    public void RefreshRestPose()
    {
        if (BodyTransform is { } body) (bodyRestLocalPosition, bodyRestLocalRotation) = (body.LocalPosition, body.LocalRotation);
        if (Car == null) return;

        restPoseCaptured = true;
        for (int i = 0; i < WheelCount; i++)
        {
            Node? anchor = WheelAt(i)?.Anchor;
            wheels[i].RestRotation = anchor?.LocalRotation ?? Quaternion.Identity;
            if (anchor == null) restPoseCaptured = false;
            else wheels[i].RestPosition = anchor.LocalPosition + Vector3.Up * AppliedWheelDrop(i);
        }
    }

    /// <summary>Puts a clone's body and wheels where this car's rest, whatever they were doing when it was cloned.</summary>
    public void StampRestPoseOnto(CarVisuals target)
    {
        if (!target.IsAlive() || !restPoseCaptured) return;
        target.BodyTransform?.SetLocalPose(bodyRestLocalPosition, bodyRestLocalRotation);
        for (int i = 0; i < WheelCount; i++) target.WheelAt(i)?.Anchor.LocalPosition = wheels[i].RestPosition;
    }

    /// <summary>For measuring the car. The next frame poses it again.</summary>
    public void SnapToRest()
    {
        if (restPoseCaptured) BodyTransform?.SetLocalPose(bodyRestLocalPosition, bodyRestLocalRotation);
        SnapWheelAnchorsToRest();
    }

    public void SnapWheelAnchorsToRest()
    {
        if (!restPoseCaptured) return;
        for (int i = 0; i < WheelCount; i++)
        {
            if (WheelAt(i) is not { } wheel) continue;
            wheel.Anchor.SetLocalPose(wheels[i].RestPosition, wheels[i].RestRotation);
            wheel.ApplyBrakeCounterRoll(Quaternion.Identity);
        }
    }

    protected override void OnCreate()
    {
        SetStanceRideHeight(0, 0);
        RefreshRestPose();
        ConfigureWheelArchTravel();
        InitializeLamps();
        Car?.WallHit += OnWallHit;
    }

    protected override void OnDestroy() => car?.WallHit -= OnWallHit;

    protected override void OnLateFrame()
    {
        float dt = Time.Frame;
        UpdateCorneringLoad(dt);
        if (replaySource != null) PresentReplay(dt);
        else if (Car != null) PresentOwnCar(dt);
        TuckWheels();
    }

    void PresentOwnCar(float dt)
    {
        UpdateBrakeLights(dt, car.Brake);
        UpdateBlinkers(dt);
        if (car.IsRunning)
        {
            UpdateLiveWheels(dt);
        }
        else
        {
            UpdateDitchPose(dt);
            UpdateDisplayWheels(dt);
        }

        StepBodySprings(car.IsScraping ? Maths.Sign(car.LateralOffset) : 0, dt);
        LimitPitchAndHeave();
        PoseBody(smoothedDitchDepth, dt);
    }

    void PresentReplay(float dt)
    {
        UpdateBrakeLights(dt, replaySource is IVehiclePresentationSource source ? source.Brake : replayBrake ? 1 : 0);
        UpdateBlinkers(dt);
        UpdateReplayWheels(dt);
        StepBodySprings(replaySource.IsScraping ? replaySource.WallContactSide : 0, dt);
        PoseBody(ditchDepth: 0, dt);
    }
}
